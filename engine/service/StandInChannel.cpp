// The publishing platform's stand-in. Its members are made on this device, and it takes no money.
#include "engine/service/StandIns.h"

#include "engine/base/Format.h"
#include "engine/io/Codec.h"
#include "engine/io/Json.h"
#include "engine/io/Preferences.h"
#include "engine/io/ProtectedStore.h"
#include "engine/io/WebRequest.h"
#include "engine/object/PerGame.h"
#include "engine/service/Reply.h"
#include "engine/service/ServiceSheet.h"

#include <algorithm>

namespace engine {

static constexpr const char *LastLoginKey = "channel.login", *DeviceKey = "channel.key";
static constexpr size_t IdDigits = 16;

Channel& Channel::Inst() { return StandInChannel::Inst(); }
StandInChannel& StandInChannel::Inst() {
    static PerGame<StandInChannel> one;
    return *one;
}

ServiceTexts StandInChannel::Texts() const {
    return ServiceTexts::Load(settings_.language ? settings_.language() : "en");
}

// Whether the player is asked, and not the script.
static bool Asks(Outcome scripted) { return scripted == Outcome::Success && ServiceScript::Inst().sheets; }

// ---- the account

int StandInChannel::LastLogin() const { return Preferences::GetInt(LastLoginKey); }

// The same member each time, and another one on every device. Losing the key would lose the player's game.
static ChannelMember MemberOf(int provider) {
    std::string key = ProtectedStore::Get(DeviceKey);
    if (key.size() <= IdDigits) ProtectedStore::Put(DeviceKey, key = Hex(SecureRandom(IdDigits / 2 + 16)));
    return {Format("{0}-{1}", provider, key.substr(0, IdDigits)), key.substr(IdDigits), "Player " + key.substr(0, 4)};
}

void StandInChannel::Remember(int provider, ChannelMember member) {
    member_ = std::move(member);
    Preferences::SetInt(LastLoginKey, provider);
    Preferences::Save();
}

void StandInChannel::Login(int provider, Action<Answer<ChannelMember>> done) {
    const Outcome outcome = ServiceScript::Inst().login;
    const ChannelMember member = outcome == Outcome::Success ? MemberOf(provider) : ChannelMember();
    Reply("login", outcome, member, [=, this] { Remember(provider, member); }, done);
}

void StandInChannel::Logout(Action<Answer<>> done) {
    Reply("logout", ServiceScript::Inst().logout, [this] { Remember(0, {}); }, done);
}

void StandInChannel::DeleteMember(Action<Answer<>> done) {
    auto forget = [this] {
        links_.clear();
        ProtectedStore::Delete(DeviceKey);
        Remember(0, {});
    };
    Reply("deletion of the member", ServiceScript::Inst().deletion, forget, done);
}

void StandInChannel::Link(int provider, Action<Answer<ChannelMember>> done) {
    auto link = [this, provider] {
        if (std::ranges::find(links_, provider) == links_.end()) links_.push_back(provider);
    };
    Reply("link", ServiceScript::Inst().link, member_, link, done);
}

void StandInChannel::Unlink(int provider, Action<Answer<>> done) {
    Reply("unlink", ServiceScript::Inst().link, [this, provider] { std::erase(links_, provider); }, done);
}

// ---- the shop

void StandInChannel::Buy(std::string productId, std::string uniqueId, Action<Answer<ChannelPurchase>> done) {
    const ServiceScript& script = ServiceScript::Inst();
    ChannelProduct product = settings_.product ? settings_.product(productId) : ChannelProduct{productId};
    if (!script.price.empty()) product.price = script.price;
    if (!script.currency.empty()) product.currency = script.currency;
    const ChannelPurchase order{
        productId,          product.name, product.price, product.currency, "order-" + Hex(SecureRandom(12)),
        std::move(uniqueId)};
    if (script.purchase != Outcome::Success) return Reply("purchase", script.purchase, order, nullptr, done);
    if (!script.sheets) return Pay(order, done);

    const ServiceTexts texts = Texts();
    ShowServiceSheet(
        texts, Format(texts["Purchase"], product.name, product.price, product.currency), texts["Pay"], texts["Cancel"],
        [=, this](bool pays) { pays ? Pay(order, done) : Reply("purchase", Outcome::Cancel, order, nullptr, done); });
}

// The game's server hears of a purchase from the platform, never from the game. One that it hasn't taken has failed.
void StandInChannel::Pay(const ChannelPurchase& order, Action<Answer<ChannelPurchase>> done) {
    auto paid = [=, this] {
        Reply("purchase", Outcome::Success, order, [=, this] { purchases.push_back(order); }, done);
    };
    if (!settings_.orderAddress) return paid();

    const std::map<std::string, std::string> fields{{"u", member_.id},
                                                    {"p", member_.token},
                                                    {"order", order.orderId},
                                                    {"product", order.productId},
                                                    {"uniqueId", order.uniqueId}};
    WebForm form;
    std::string signedText;
    for (auto& [name, value] : fields) form.AddText(name, value), signedText += value + ".";
    form.AddText("sign", Md5Hex(signedText + settings_.key));

    const auto call = calls_.emplace(calls_.end(), settings_.orderAddress());
    call->SetForm(std::move(form));
    call->SetTimeout(25);
    call->SetWhenDone([=, this] {
        int status = -1;
        if (call->Status() == 200 && !call->NetworkError())
            ParseJson(call->Reply(), [&](const JsonValue& reply) {
                if (const JsonValue* member = JsonMember(reply, "Status")) ReadJson(*member, status);
            });
        if (status == 0)
            paid();
        else
            Deliver<ChannelPurchase>("purchase",
                                     {Outcome::Failure, status, Texts()[status < 0 ? "NotTold" : "NotTaken"]}, done);
        calls_.erase(call);
    });
    call->Send();
}

void StandInChannel::UseCoupon(std::string, Action<Answer<>> done) {
    Reply("coupon", ServiceScript::Inst().coupon, nullptr, done);
}

// ---- pages and messages

void StandInChannel::AskTerms(TermsDialog dialog, Action<Answer<TermsAnswer>> done) {
    auto answer = [=, this](Outcome outcome) {
        if (outcome != Outcome::Cancel)
            return Reply("terms", outcome, TermsAnswer{true, dialog.asksNightPush}, nullptr, done);
        Deliver<TermsAnswer>("terms", {.outcome = outcome, .message = Texts()["Declined"]}, done);
    };
    if (!Asks(ServiceScript::Inst().terms)) return answer(ServiceScript::Inst().terms);
    const ServiceTexts texts = Texts();
    ShowServiceSheet(texts, texts["Terms"], texts["Agree"], texts["Decline"],
                     [answer](bool agrees) { answer(agrees ? Outcome::Success : Outcome::Cancel); });
}

void StandInChannel::Show(ChannelPage page) {
    shownPages.push_back(page);
    if (!ServiceScript::Inst().sheets) return;
    const ServiceTexts texts = Texts();
    ShowServiceSheet(texts, texts[std::string(NameOfValue(page))], texts["Close"], "");
}

void StandInChannel::ShowStatus(std::string status) {
    if (!ServiceScript::Inst().sheets) return;
    std::string message;
    ParseJson(status, [&](const JsonValue& value) {
        if (const JsonValue* member = JsonMember(value, "message")) ReadJson(*member, message);
    });
    const ServiceTexts texts = Texts();
    ShowServiceSheet(texts, texts["Status"] + "\n" + message, texts["Close"], "");
}

void StandInChannel::SetPush(bool on, Action<Answer<>> done) {
    Reply("push", ServiceScript::Inst().push, [this, on] { push_ = on; }, done);
}

void StandInChannel::SetNightPush(bool on, Action<Answer<>> done) {
    Reply("night push", ServiceScript::Inst().push, [this, on] { nightPush_ = on; }, done);
}

void StandInChannel::SetAdPush(bool on, Action<Answer<>> done) {
    Reply("advertising push", ServiceScript::Inst().push, [this, on] { adPush_ = on; }, done);
}

void StandInChannel::SetAllPush(bool on, bool atNight, bool ads, Action<Answer<>> done) {
    Reply("push", ServiceScript::Inst().push, [=, this] { push_ = on, nightPush_ = atNight, adPush_ = ads; }, done);
}

void StandInChannel::LoadAchievements(Action<Answer<std::vector<std::string>>> done) {
    Deliver<std::vector<std::string>>("achievements", {}, done);
}

} // namespace engine
