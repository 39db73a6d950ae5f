#include "engine/service/StandIns.h"

#include "engine/object/Class.h"
#include "engine/object/PerGame.h"
#include "engine/object/Time.h"
#include "engine/service/Community.h"
#include "engine/service/Reply.h"
#include "engine/service/ServiceSheet.h"

namespace engine {

ServiceScript& ServiceScript::Inst() {
    static PerGame<Held<ServiceScript>> one;
    if (!*one)
        *one = dynamic_cast<ServiceScript*>(Assets::BuiltIn().Load("ServiceScript", typeid(ServiceScript)).get());
    if (!*one) *one = MakeAsset<ServiceScript>("ServiceScript");
    return **one;
}

// ---- notifications, attribution, community
LocalNotifications& LocalNotifications::Inst() { return StandInNotifications::Inst(); }
StandInNotifications& StandInNotifications::Inst() {
    static PerGame<StandInNotifications> one;
    return *one;
}
void StandInNotifications::Schedule(LocalNotification notification) {
    pending[notification.id] = std::move(notification);
}

Attribution& Attribution::Inst() { return StandInAttribution::Inst(); }
StandInAttribution& StandInAttribution::Inst() {
    static PerGame<StandInAttribution> one;
    return *one;
}
void StandInAttribution::Begin(AttributionSettings) {
    begun = true;
    Reply("session", Outcome::Success, nullptr, [this](Answer<> answer) { sessionCounted(answer); });
}
void StandInAttribution::Track(AttributionEvent event, Action<Answer<>> done) {
    Reply("tracking", ServiceScript::Inst().tracking, [this, event] { events.push_back(event); }, done);
}

Community& Community::Inst() {
    struct StandIn : Community {
        void Begin(int, std::string, std::string) override {}
        void setWidgetStartPosition(bool, int) override { placedIn = Time::Frame(); }
        // If the game opens the page in the same frame as it places the button, it means to greet the player with news.
        // This page never has any, so it is only shown when the player asks for it.
        void executeHome() override {
            if (placedIn == Time::Frame() || !ServiceScript::Inst().sheets) return;
            const ServiceTexts texts = StandInChannel::Inst().Texts();
            ShowServiceSheet(texts, texts["Social"], texts["Close"], "");
        }
        int64_t placedIn = -1;
    };
    static PerGame<StandIn> one;
    return *one;
}

CLASS(ServiceScript, Base<DataAsset>, Member<&ServiceScript::login>, Member<&ServiceScript::logout>,
      Member<&ServiceScript::deletion>, Member<&ServiceScript::link>, Member<&ServiceScript::purchase>,
      Member<&ServiceScript::coupon>, Member<&ServiceScript::terms>, Member<&ServiceScript::push>,
      Member<&ServiceScript::tracking>, Member<&ServiceScript::webPage>, Member<&ServiceScript::sheets>,
      Member<&ServiceScript::errorCode>, Member<&ServiceScript::errorMessage>, Member<&ServiceScript::price>,
      Member<&ServiceScript::currency>, Member<&ServiceScript::webMessage>);

} // namespace engine
