// The publishing platform's stand-in. It creates its members on this device, and takes no money.
#include "engine/service/StandIns.h"

#include "engine/base/Format.h"
#include "engine/io/Codec.h"
#include "engine/io/Json.h"
#include "engine/io/Preferences.h"
#include "engine/io/ProtectedStore.h"
#include "engine/object/PerGame.h"
#include "engine/service/OwnMembers.h"
#include "engine/service/PaidOrders.h"
#include "engine/service/Reply.h"
#include "engine/service/StandInKit.h"

#include <algorithm>

namespace engine {

static constexpr const char *LastLoginKey = "channel.login", *DeviceKey = "channel.key";
static constexpr const char* FreedKey = "channel.freed"; // how often a provider has been unlinked from its member
static constexpr const char *PushKey = "channel.push", *NightPushKey = "channel.nightPush",
                            *AdPushKey = "channel.adPush";
static constexpr size_t IdDigits = 16;
static constexpr int Providers = 16; // the highest provider number

Channel& Channel::Inst() { return StandInChannel::Inst(); }
StandInChannel& StandInChannel::Inst() {
    static PerGame<StandInChannel> one;
    return *one;
}

ServiceTexts StandInChannel::Texts() const {
    return ServiceTexts::Load(settings_.language ? settings_.language() : "en");
}

// Whether the player decides rather than the script.
static bool Asks(Outcome scripted) { return scripted == Outcome::Success && ServiceScript::Inst().sheets; }

static void Keep(const char* key, int value) {
    Preferences::SetInt(key, value);
    Preferences::Save();
}

template <class T>
void StandInChannel::Refuse(const char* what, int code, const char* why, Action<Answer<T>> done) const {
    Deliver<T>(what, {Outcome::Failure, code, Texts()[why]}, done);
}

void StandInChannel::Tell(const char* name, std::map<std::string, std::string> fields, std::function<void(int)> heard) {
    if (!settings_.address) return heard(0);
    fields.insert({{"u", member_.id}, {"p", member_.token}});
    StandInKit::Inst().Tell(settings_.address(name), settings_.key, fields, std::move(heard));
}

// ---- the account

int StandInChannel::LastLogin() const { return Preferences::GetInt(LastLoginKey); }

// The id of the member that a provider logs in; empty for none.
static std::string LinkKey(int provider) { return Format("channel.member.{0}", provider); }
static std::string LinkOf(int provider) { return Preferences::GetText(LinkKey(provider)); }

// When the key is lost, so are the secrets of its members, and no server would let them in again. Each is replaced by a
// new member that keeps its providers.
static void RenewMembers(const std::string& digits) {
    for (int provider = 1; provider <= Providers; ++provider)
        if (std::string id = LinkOf(provider); !id.empty())
            Preferences::SetText(LinkKey(provider), id.replace(id.find('-') + 1, IdDigits, digits));
}

// The same member each time, but different on every device. Losing the key would lose the player's game.
static ChannelMember MemberOf(int provider) {
    std::string key = ProtectedStore::Get(DeviceKey);
    if (key.size() <= IdDigits) {
        key = Hex(SecureRandom(IdDigits / 2 + 16));
        RenewMembers(key.substr(0, IdDigits)); // saved in one step with the key, or a crash could separate them
        ProtectedStore::Put(DeviceKey, key);
    }
    std::string id = LinkOf(provider);
    if (id.empty()) {
        id = Format("{0}-{1}", provider, key.substr(0, IdDigits));
        if (const int freed = Preferences::GetInt(FreedKey)) id += Format("-{0}", freed);
    }
    const ChannelMember member{id, key.substr(IdDigits), "Player " + key.substr(0, 4)};
    OwnMembers::Add(member, key.substr(0, IdDigits));
    return member;
}

// The provider's next login creates a new member.
static void Free(int provider) {
    Preferences::Delete(LinkKey(provider));
    Preferences::SetInt(FreedKey, Preferences::GetInt(FreedKey) + 1);
    Preferences::Save();
}

void StandInChannel::Remember(int provider, ChannelMember member) {
    member_ = std::move(member);
    if (provider) Preferences::SetText(LinkKey(provider), member_.id);
    Keep(LastLoginKey, provider);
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
    constexpr const char* what = "deletion of the member";
    const Outcome outcome = ServiceScript::Inst().deletion;
    if (outcome != Outcome::Success) return Reply(what, outcome, nullptr, done);
    Tell("API_ChannelWithdrawal", {}, [=, this](int status) {
        if (status != 0) return Refuse(what, status, status < 0 ? "NotReached" : "NotDeleted", done);
        for (int provider : Links()) Free(provider);
        Reply(what, outcome, [this] { Remember(0, {}); }, done);
    });
}

std::vector<int> StandInChannel::Links() const {
    std::vector<int> links;
    for (int provider = 1; provider <= Providers && !member_.id.empty(); ++provider)
        if (LinkOf(provider) == member_.id) links.push_back(provider);
    return links;
}

void StandInChannel::Link(int provider, Action<Answer<ChannelMember>> done) {
    const Outcome outcome = ServiceScript::Inst().link;
    if (const std::string other = LinkOf(provider);
        outcome == Outcome::Success && !other.empty() && other != member_.id)
        return Refuse("link", 1, "LinkTaken", done);
    auto link = [provider, id = member_.id] {
        Preferences::SetText(LinkKey(provider), id);
        Preferences::Save();
    };
    Reply("link", outcome, member_, link, done);
}

// The provider of the current login can't be unlinked, so that one always remains for the member.
void StandInChannel::Unlink(int provider, Action<Answer<>> done) {
    const Outcome outcome = ServiceScript::Inst().link;
    if (outcome == Outcome::Success && provider == LastLogin()) return Refuse("unlink", 1, "LinkInUse", done);
    auto unlink = [this, provider] {
        if (LinkOf(provider) == member_.id) Free(provider);
    };
    Reply("unlink", outcome, unlink, done);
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
    const StandInKit::Fields fields{{"order", order.orderId},
                                    {"product", order.productId},
                                    {"uniqueId", order.uniqueId},
                                    {"u", member_.id},
                                    {"p", member_.token}};
    StandInKit::AskToPay(Texts(), product, [=, this](Outcome outcome) {
        if (outcome != Outcome::Success) return Reply("purchase", outcome, order, nullptr, done);
        // The platform reports purchases to the game's server, never the game itself.
        PaidOrders::Tell("API_ChannelOrder", fields, [=, this](int refusal) {
            if (refusal) return Refuse("purchase", refusal, PaidOrders::WhyNot(refusal), done);
            Reply("purchase", Outcome::Success, order, [=, this] { purchases.push_back(order); }, done);
        });
    });
}

void StandInChannel::UseCoupon(std::string code, Action<Answer<>> done) {
    const Outcome outcome = ServiceScript::Inst().coupon;
    if (outcome != Outcome::Success) return Reply("coupon", outcome, nullptr, done);
    Tell("API_ChannelCoupon", {{"code", std::move(code)}}, [=, this](int status) {
        if (status != 0) return Refuse("coupon", status, status < 0 ? "NotReached" : "NoCoupon", done);
        Reply("coupon", outcome, nullptr, done);
    });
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

bool StandInChannel::Push() const { return Preferences::GetInt(PushKey, 1); }
bool StandInChannel::NightPush() const { return Preferences::GetInt(NightPushKey); }
bool StandInChannel::AdPush() const { return Preferences::GetInt(AdPushKey); }

void StandInChannel::SetPush(bool on, Action<Answer<>> done) {
    Reply("push", ServiceScript::Inst().push, [on] { Keep(PushKey, on); }, done);
}

void StandInChannel::SetNightPush(bool on, Action<Answer<>> done) {
    Reply("night push", ServiceScript::Inst().push, [on] { Keep(NightPushKey, on); }, done);
}

void StandInChannel::SetAdPush(bool on, Action<Answer<>> done) {
    Reply("advertising push", ServiceScript::Inst().push, [on] { Keep(AdPushKey, on); }, done);
}

void StandInChannel::SetAllPush(bool on, bool atNight, bool ads, Action<Answer<>> done) {
    Reply(
        "push", ServiceScript::Inst().push,
        [=] {
            Keep(PushKey, on);
            Keep(NightPushKey, atNight);
            Keep(AdPushKey, ads);
        },
        done);
}

void StandInChannel::LoadAchievements(Action<Answer<std::vector<std::string>>> done) {
    Deliver<std::vector<std::string>>("achievements", {}, done);
}

} // namespace engine
