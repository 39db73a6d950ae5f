#include "game/platform/stores/PayBridges.h"

#include "engine/base/Strings.h"
#include "engine/service/PayPlugIns.h"
#include "game/platform/ClientSettings.h"

using engine::OrderTextWallet;
using engine::PrepaidWallet;
using engine::hook::Out;

CLASS(AliPayManager, Base<Component>, KEEPS(AliPayManager, ActionOnPurchaseSuccess, ActionOnPurchaseFailed),
      Call<&AliPayManager::OnPurchaseSuccess>, Call<&AliPayManager::OnPurchaseFailed>,
      Call<&AliPayManager::SetSandBoxEnable>);
CLASS(WePayManager, Base<Component>, KEEPS(WePayManager, ActionOnPurchaseSuccess, ActionOnPurchaseFailed),
      Call<&WePayManager::OnPurchaseSuccess>, Call<&WePayManager::OnPurchaseFailed>,
      Call<&WePayManager::isPaySupported>);

template <class Code> static bool ParseCode(const std::string& text, Code& value) {
    if (int number = 0; engine::TryParse(text, number)) {
        value = Code(number);
        return true;
    }
    for (auto& [name, code] : engine::MembersOf<Code>)
        if (engine::ToLower(name) == engine::ToLower(engine::Trim(text))) {
            value = Code(code);
            return true;
        }
    value = Code::Other;
    return false;
}

template <class Code> static std::string NameOrNumber(Code code) {
    const std::string_view name = engine::NameOfValue(code);
    return name.empty() ? std::to_string(int(code)) : std::string(name);
}

// ---- the wallet that takes an order as one text

std::string AliPayManager::fullClassName() { return ClientSettings::Inst().AliPayClass; }

void AliPayManager::OnCreate() {
    HOOK(this);
    SingletonBehaviour::OnCreate();
    Owner().SetName("AliPayManager");
}

void AliPayManager::SetSandBoxEnable(bool enable) {
    HOOK(this, enable);
    OrderTextWallet::Named(fullClassName()).SetSandBoxEnable(enable);
}

void AliPayManager::Purchase(const std::string& orderInfo) {
    HOOK(this, orderInfo);
    engine::LogInfo("Purchase orderInfo: ***"); // it is signed
    OrderTextWallet::Named(fullClassName()).Pay(orderInfo);
}

void AliPayManager::OnPurchaseSuccess(const std::string& status) {
    HOOK(this, status);
    ResultStatus value;
    TryParse(status, value);
    ActionOnPurchaseSuccess(value, status);
}

void AliPayManager::OnPurchaseFailed(const std::string& status) {
    HOOK(this, status);
    ResultStatus value;
    TryParse(status, value);
    ActionOnPurchaseFailed(value, NameOrNumber(value));
}

bool AliPayManager::TryParse(const std::string& text, ResultStatus& value) {
    HOOK_RETURN(text, Out(value));
    const bool known = ParseCode(text, value);
    if (known) engine::LogInfo("Parse reuslt: {0}", NameOrNumber(value));
    return known;
}

// ---- the wallet that takes a prepaid order

std::string WePayManager::fullClassName() { return ClientSettings::Inst().WePayClass; }

void WePayManager::OnCreate() {
    HOOK(this);
    SingletonBehaviour::OnCreate();
    Owner().SetName("WePayManager");
    Init("");
}

void WePayManager::Init(const std::string& appId) {
    HOOK(this, appId);
    PrepaidWallet::Named(fullClassName()).Init();
}

bool WePayManager::isPaySupported() {
    HOOK_RETURN(this);
    return PrepaidWallet::Named(fullClassName()).isPaySupported();
}

void WePayManager::Purchase(Text appId, Text partnerId, Text prepayId, Text package, Text nonceStr, Text timeStamp,
                            Text sign) {
    HOOK(this, appId, partnerId, prepayId, package, nonceStr, timeStamp, sign);
    PrepaidWallet::Named(fullClassName()).Pay({appId, partnerId, prepayId, package, nonceStr, timeStamp, sign});
}

void WePayManager::OnPurchaseSuccess(const std::string& status) {
    HOOK(this, status);
    ErrCode value;
    TryParse(status, value);
    ActionOnPurchaseSuccess(value, status);
}

void WePayManager::OnPurchaseFailed(const std::string& status) {
    HOOK(this, status);
    ErrCode value;
    TryParse(status, value);
    ActionOnPurchaseFailed(value, std::string(engine::NameOfValue(value)));
}

bool WePayManager::TryParse(const std::string& text, ErrCode& value) {
    HOOK_RETURN(text, Out(value));
    if (!ParseCode(text, value)) {
        engine::LogError("The wallet's answer \"{0}\" is not a code.", text);
        return false;
    }
    engine::LogInfo("Parse result: {0}", NameOrNumber(value));
    return true;
}
