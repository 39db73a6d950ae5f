// The stand-ins for the login services: the two providers, the desktop's launcher and the aggregator.
#include "engine/base/Format.h"
#include "engine/io/Device.h"
#include "engine/io/ThreadPool.h"
#include "engine/object/Class.h"
#include "engine/object/Game.h"
#include "engine/object/PerGame.h"
#include "engine/object/SceneObject.h"
#include "engine/service/Aggregator.h"
#include "engine/service/DesktopShop.h"
#include "engine/service/Providers.h"
#include "engine/service/Reply.h"
#include "engine/service/StandInKit.h"

namespace engine {

CLASS(AggregatorListener, Base<Component>);

namespace {

using Person = Answer<ChannelMember>;

struct StandInSignIn : SignInService {
    void Configure(SignInConfiguration configuration) override { givesToken = configuration.RequestIdToken; }
    void SignOut() override {}
    void Disconnect() override {}

    void SignIn(std::function<void(Answer<SignInUser>)> done) override {
        StandInKit::Inst().Login("sign-in", [done, this](const Person& person) {
            const SignInUser user{person.value.id, person.value.name, givesToken ? person.value.token : ""};
            RunJob([done, answer = Answer<SignInUser>{person.outcome, person.code, person.message, user}] {
                done(answer);
            });
        });
    }

    bool givesToken = false;
};

struct StandInPlayerService : PlayerService {
    const LocalPlayer& Player() const override { return player; }

    void Authenticate(Action<bool> done) override {
        StandInKit::Inst().Login("players", [done, this](const Person& person) {
            player = {person.value.id, person.value.name};
            done(person.outcome == Outcome::Success);
        });
    }

    LocalPlayer player;
};

struct StandInDesktopShop : DesktopShop {
    std::string UserId() const override { return StandInKit::PersonAt("desktop").id; }

    void RequestTicket(Action<Answer<DesktopTicket>> done) override { // the player is whoever has started the launcher
        const ChannelMember person = StandInKit::PersonAt("desktop");
        Reply("ticket", ServiceScript::Inst().login, DesktopTicket{person.id, person.token}, nullptr, done);
    }

    void Pay(std::string order, std::string goodsName, std::string price, Action<Answer<>> done) override {
        StandInKit::Inst().Pay(order, goodsName, price, done);
    }
};

struct StandInAggregator : Aggregator {
    static constexpr int Channel = 134, AgeOfItsUsers = 30;

    void setListener(AggregatorListener& to) override {
        listener = &to;
        Tell([](auto& heard) { heard.onInitSuccess(); });
    }

    void login() override {
        StandInKit::Inst().Login("aggregator", [this](const Person& person) {
            user = {person.value.id, person.value.name, person.value.token};
            if (!listener) return;
            if (person.outcome == Outcome::Success)
                listener->onLoginSuccess(user);
            else
                listener->onLoginFailed(person.message);
        });
    }

    void logout() override {
        const ServiceScript& script = ServiceScript::Inst();
        if (script.logout != Outcome::Success)
            return Tell([why = script.errorMessage](auto& heard) { heard.onFailed(why); });
        user = {};
        Tell([](auto& heard) { heard.onLogoutSuccess(); });
    }

    void pay(AggregatorOrder order, AggregatorRole) override {
        StandInKit::Inst().Pay(order.orderId, order.goodsName, Format("{0}", order.amount),
                               [=, this](const Answer<>& answer) {
                                   if (!listener) return;
                                   switch (answer.outcome) {
                                   case Outcome::Success: return listener->onPaySuccess({order.orderId});
                                   case Outcome::Failure: return listener->onPayFailed({order.orderId});
                                   case Outcome::Cancel: return listener->onPayCancel({order.orderId});
                                   }
                               });
    }

    bool isFunctionSupported(int type) const override {
        return type == Forum || type == UserCenter || type == RealName || type == CustomerCenter;
    }

    static const char* PageOf(int type) {
        return type == Forum ? "Social" : type == UserCenter ? "UserCenter" : "Contact";
    }

    void callFunction(int type) override {
        if (!isFunctionSupported(type))
            return Tell([](auto& heard) { heard.onFailed("The channel has no such function."); });
        if (type != RealName) return StandInKit::Inst().Show(PageOf(type));
        const char* passes = ServiceScript::Inst().terms == Outcome::Success ? "true" : "false";
        const std::string infos = "{" +
                                  Format(R"("FunctionType":{0},"uid":"{1}","age":{2},"realName":{3},"resumeGame":{3})",
                                         type, user.uid, AgeOfItsUsers, passes) +
                                  "}";
        Tell([infos](auto& heard) { heard.onSucceed(infos); });
    }

    bool isChannelHasExitDialog() const override { return true; }
    void exitGame() override { Game::Quit(); }

    void exit() override {
        if (std::exchange(asksToExit, true)) return;
        StandInKit& kit = StandInKit::Inst();
        kit.Confirm(Outcome::Success, kit.Texts()["Exit"], "Leave", [this](const Answer<>& answer) {
            asksToExit = false;
            if (answer.outcome == Outcome::Success && listener) listener->onExitSuccess();
        });
    }

    void showToolbar(ToolbarPlace place) override {
        hideToolbar();
        if (!ServiceScript::Inst().sheets) return;
        std::vector<ServiceTool> tools;
        for (const int page : {UserCenter, Forum, CustomerCenter})
            tools.push_back({PageOf(page), [this, page] { callFunction(page); }});
        using enum ToolbarPlace;
        const Vector2 corner{float(place == TopRight || place == BottomRight),
                             float(place == TopLeft || place == TopRight)};
        toolbar = ShowServiceToolbar(StandInKit::Inst().Texts(), corner, tools);
    }

    void hideToolbar() override {
        if (toolbar) Destroy(std::exchange(toolbar, nullptr).get());
    }

    // It keeps no statistics and has no settings.
    void createRole(AggregatorRole) override {}
    void enterGame(AggregatorRole) override {}
    void updateRole(AggregatorRole) override {}
    std::string configValue(const std::string&) const override { return ""; }

    std::string userId() const override { return user.uid; }
    int channelType() const override { return Channel; }
    std::string deviceId() const override { return StandInKit::PersonAt("device").id; }

    void Tell(std::function<void(AggregatorListener&)> news) {
        StandInKit::Later([news, to = listener] {
            if (to) news(*to);
        });
    }

    Ref<AggregatorListener> listener;
    Ref<SceneObject> toolbar;
    AggregatorUser user;
    bool asksToExit = false;
};

template <class T> T& TheOne() {
    static PerGame<T> one;
    return *one;
}

} // namespace

SignInService& SignInService::Inst() { return TheOne<StandInSignIn>(); }
PlayerService& PlayerService::Inst() { return TheOne<StandInPlayerService>(); }
DesktopShop& DesktopShop::Inst() { return TheOne<StandInDesktopShop>(); }
Aggregator& Aggregator::Inst() { return TheOne<StandInAggregator>(); }

} // namespace engine
