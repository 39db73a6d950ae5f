// The stand-ins for the payment plug-ins. They store nothing and take no money.
#include "engine/base/Format.h"
#include "engine/base/Strings.h"
#include "engine/io/Json.h"
#include "engine/service/PayPlugIns.h"
#include "engine/service/Phone.h"
#include "engine/service/StandInKit.h"

#include <boost/json/serialize.hpp>
#include <boost/json/value.hpp>

namespace engine {
namespace {

// One value of an order such as "out_trade_no=12-345&subject=Crystals&total_amount=120".
std::string Term(const std::string& order, const std::string& name) {
    for (const std::string& term : Split(order, "&"))
        if (term.starts_with(name + "=")) return term.substr(name.size() + 1);
    return "";
}

struct Statuses {
    const char *paid, *failed, *cancelled;
};

void PayAndTell(const char* object, Statuses statuses, const std::string& id, const std::string& terms) {
    StandInKit::Inst().Pay(id, Term(terms, "subject"), Term(terms, "total_amount"), [=](const Answer<>& answer) {
        if (answer.outcome == Outcome::Success) return StandInKit::Message(object, "OnPurchaseSuccess", statuses.paid);
        StandInKit::Message(object, "OnPurchaseFailed",
                            answer.outcome == Outcome::Cancel ? statuses.cancelled : statuses.failed);
    });
}

struct StandInOrderTextWallet : OrderTextWallet {
    void SetSandBoxEnable(bool) override {}
    void Pay(std::string order) override {
        PayAndTell("AliPayManager", {"9000", "4000", "6001"}, Term(order, "out_trade_no"), order);
    }
};

struct StandInPrepaidWallet : PrepaidWallet {
    void Init() override {}
    bool isPaySupported() const override { return Phone::Inst(); }
    void Pay(Order order) override { PayAndTell("WePayManager", {"0", "-1", "-2"}, order.prepayId, order.package); }
};

struct StandInPortal : GamePortal {
    static constexpr int Success = 10010, Failed = 200;

    static std::string Text(const boost::json::object& object) { return boost::json::serialize(object); }

    static void Tell(const char* type, Outcome outcome, const std::string& data) {
        const int code = outcome == Outcome::Success ? Success : Failed;
        StandInKit::Message("BiliSDKManager", "OnBSGameSdkCallback",
                            Text({{"callbackType", type}, {"code", code}, {"data", data}}));
    }

    void init(bool, std::string, std::string, std::string, std::string) override {
        Tell("Init", Outcome::Success, "ready");
    }
    void logout() override { Tell("Logout", ServiceScript::Inst().logout, "done"); }
    void notifyZone(std::string, std::string, std::string, std::string) override {}
    void createRole(std::string, std::string) override {}

    void login() override {
        StandInKit::Inst().Login("portal", [](const Answer<ChannelMember>& answer) {
            if (answer.outcome != Outcome::Success) return Tell("Login", answer.outcome, answer.message);
            const std::string uid = std::to_string(1 + std::stoi(answer.value.id.substr(0, 7), nullptr, 16));
            Tell("Login", answer.outcome,
                 Text({{"uid", uid}, {"username", answer.value.name}, {"nickname", answer.value.name}}));
        });
    }

    void pay(Order order) override {
        StandInKit::Inst().Pay(
            order.outTradeNo, order.subject, Format("{0}", order.totalFee / 100.0), [order](const Answer<>& answer) {
                Tell("Pay", answer.outcome,
                     Text({{"out_trade_no", order.outTradeNo}, {"bs_trade_no", "0"}, {"message", answer.message}}));
            });
    }

    void showToast(std::string text) override {
        if (Phone* phone = Phone::Inst()) phone->Toast(std::move(text), false);
    }
};

StandInOrderTextWallet orderTextWallet;
StandInPrepaidWallet prepaidWallet;
StandInPortal portal;

} // namespace

OrderTextWallet& OrderTextWallet::Named(const std::string&) { return orderTextWallet; }
PrepaidWallet& PrepaidWallet::Named(const std::string&) { return prepaidWallet; }
GamePortal& GamePortal::Inst() { return portal; }

} // namespace engine
