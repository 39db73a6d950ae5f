#include "game/facade/NotifyConst.h"
#include "game/facade/Tol.h"
#include "game/net/Request.h"
#include "game/net/wire/OpInfo.h"
#include "game/ui/screens/GUIScreen.h"
#include "game/ui/screens/GUIScreenManager.h"

using Tolvan::W5::Common::OperationCode;
using Tolvan::W5::Net::Request;

void NotifyEvent::Notify(const Value::List& arguments) const {
    HOOK(this, arguments);
    execute(arguments);
}

void NetEvent::callBack(Ptr<Request> request) const {
    HOOK(this, request);
    execute(request);
}

// ---- notifications

void Tol::AddNotifyListener(std::string_view key, NotifyDelegate listener) {
    HOOK(this, key, listener);
    notifyDic[key].execute.Add(std::move(listener));
}

void Tol::RemoveNotifyListener(std::string_view key, const NotifyDelegate& listener) {
    HOOK(this, key, listener);
    auto event = notifyDic.find(key);
    if (event == notifyDic.end()) return engine::LogWarning("error: {0} remove fail!", key);
    event->second.execute.Remove(listener);
}

void Tol::Notify(std::string_view key, const Value::List& arguments) {
    HOOK(this, key, arguments);
    if (auto event = notifyDic.find(key); event != notifyDic.end()) event->second.Notify(arguments);
}

// ---- answers of the game server

void Tol::RegisterDataProccessCallBack(OperationCode code, OnProccessRequestFinish callback) {
    HOOK(this, code, callback);
    netDic[code].execute.Add(std::move(callback));
}

void Tol::UnRegisterDataProccessCallBack(OperationCode code, const OnProccessRequestFinish& callback) {
    HOOK(this, code, callback);
    if (auto event = netDic.find(code); event != netDic.end()) return event->second.execute.Remove(callback);
    std::string_view name = engine::NameOfValue(code);
    engine::LogWarning("error: {0} UnRegister fail!", name.empty() ? std::to_string(int(code)) : std::string(name));
}

// What the player can do about an answer that says no.
static void TellRefusal(int code) {
    constexpr int noEnergy = 80150061, noCrystals = 80150032, noCrystalsAskShop = 80320028;
    if (code == noEnergy)
        Tol::inst().TipsText(code, 0, [] { GUIScreenManager::ShowScreen("BuyEnergyPanel"); }, 0);
    else if (code == noCrystals)
        Tol::inst().TipsText(
            noCrystalsAskShop, 0,
            [] {
                auto openTab = [](Ref<TolvanEngine::GUIScreen> shop) {
                    if (shop) shop->DemandOpen("10");
                };
                GUIScreenManager::ShowScreen("ShopNewPanel", openTab, nullptr, true);
            },
            0);
    else
        Tol::inst().TipsText(code); // the server's codes are words
}

void Tol::DataProccessCallBack(Ptr<Request> request) {
    HOOK(this, request);
    const auto& answer = *request->Res;
    if (answer.ReturnCode != 0) {
        Notify(NotifyConst::OPERATION_REQUEST_ERROR, {request});
        TellRefusal(answer.ReturnCode);
    } else if (GUIScreenManager::RequsetBack(answer.OpCode)) {
        return; // it opened the screen that waited for it
    } else if (auto event = netDic.find(answer.OpCode); event != netDic.end())
        event->second.callBack(request);
}

// ---- answers of the web

void Tol::RegisterHttpCallBack(std::string_view code, OnHttpRequestFinish callback) {
    HOOK(this, code);
    HttpDic[code].Add(std::move(callback));
}

void Tol::UnRegisterHttpCallBack(std::string_view code, const OnHttpRequestFinish& callback) {
    HOOK(this, code);
    if (auto event = HttpDic.find(code); event != HttpDic.end()) return event->second.Remove(callback);
    engine::LogWarning("error: {0} UnRegister fail!", code);
}
