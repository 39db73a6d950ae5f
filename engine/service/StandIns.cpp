#include "engine/service/StandIns.h"

#include "engine/base/Format.h"
#include "engine/input/EventTrigger.h"
#include "engine/io/Preferences.h"
#include "engine/object/Class.h"
#include "engine/object/PerGame.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/service/Community.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Taps.h"

#include <algorithm>
#include <functional>
#include <random>

namespace engine {

namespace {
// In the next frame, always. `effect` is what a success changes at the service itself.
template <class T>
void Reply(const char* what, Outcome outcome, T value, std::function<void()> effect, Action<Answer<T>> done) {
    Answer<T> answer;
    answer.outcome = outcome;
    if (outcome == Outcome::Success) answer.value = std::move(value);
    if (outcome == Outcome::Failure) {
        answer.code = ServiceScript::Inst().errorCode;
        answer.message = ServiceScript::Inst().errorMessage;
    }
    auto work = [outcome, effect = std::move(effect)]() -> Held<Asset> {
        if (outcome == Outcome::Success && effect) effect();
        return nullptr;
    };
    Assets::Later(what, work, [done, answer](Held<Asset>) { done(answer); });
}
void Reply(const char* what, Outcome outcome, std::function<void()> effect, Action<Answer<>> done) {
    Reply(what, outcome, Nothing(), std::move(effect), std::move(done));
}
} // namespace

ServiceScript& ServiceScript::Inst() {
    static PerGame<Held<ServiceScript>> one;
    if (!*one)
        *one = dynamic_cast<ServiceScript*>(Assets::BuiltIn().Load("ServiceScript", typeid(ServiceScript)).get());
    if (!*one) *one = MakeAsset<ServiceScript>("ServiceScript");
    return **one;
}

// ---- the channel
Channel& Channel::Inst() { return StandInChannel::Inst(); }
StandInChannel& StandInChannel::Inst() {
    static PerGame<StandInChannel> one;
    return *one;
}

int StandInChannel::LastLogin() const { return Preferences::GetInt("channel.login"); }

// The same account each time, and another one on every device.
static ChannelMember MemberOf(int provider) {
    std::string key = Preferences::GetText("channel.key");
    if (key.empty()) {
        std::random_device random;
        key = Format("{0:0000000000}{1:0000000000}", random(), random());
        Preferences::SetText("channel.key", key);
    }
    return {Format("{0}-{1}", provider, key.substr(0, 10)), key.substr(10), "Player " + key.substr(6, 4)};
}

void StandInChannel::Login(int provider, Action<Answer<ChannelMember>> done) {
    const Outcome outcome = ServiceScript::Inst().login;
    const ChannelMember member = outcome == Outcome::Success ? MemberOf(provider) : ChannelMember();
    auto remember = [this, provider, member] { member_ = member, Preferences::SetInt("channel.login", provider); };
    Reply("login", outcome, member, remember, done);
}
void StandInChannel::Logout(Action<Answer<>> done) {
    Reply("logout", ServiceScript::Inst().logout, [this] { member_ = {}, Preferences::Delete("channel.login"); }, done);
}
void StandInChannel::DeleteMember(Action<Answer<>> done) {
    auto forget = [this] {
        member_ = {}, links_.clear();
        Preferences::Delete("channel.login");
        Preferences::Delete("channel.key");
    };
    Reply("deletion of the member", ServiceScript::Inst().deletion, forget, done);
}
void StandInChannel::Link(int provider, Action<Answer<>> done) {
    auto link = [this, provider] {
        if (std::ranges::find(links_, provider) == links_.end()) links_.push_back(provider);
    };
    Reply("link", ServiceScript::Inst().link, link, done);
}
void StandInChannel::Unlink(int provider, Action<Answer<>> done) {
    Reply("unlink", ServiceScript::Inst().link, [this, provider] { std::erase(links_, provider); }, done);
}

void StandInChannel::Buy(std::string productId, std::string uniqueId, Action<Answer<ChannelPurchase>> done) {
    const ServiceScript& script = ServiceScript::Inst();
    const ChannelPurchase bought{
        productId,           productId, script.price, script.currency, Format("order-{0}", purchases.size() + 1),
        std::move(uniqueId), ""};
    Reply("purchase", script.purchase, bought, [this, bought] { purchases.push_back(bought); }, done);
}
void StandInChannel::UseCoupon(std::string, Action<Answer<>> done) {
    Reply("coupon", ServiceScript::Inst().coupon, nullptr, done);
}

void StandInChannel::AskTerms(TermsDialog dialog, Action<Answer<TermsAnswer>> done) {
    Reply("terms", ServiceScript::Inst().terms, TermsAnswer{true, dialog.asksNightPush}, nullptr, done);
}
void StandInChannel::SetPush(bool on, Action<Answer<>> done) {
    Reply("push", ServiceScript::Inst().push, [this, on] { push_ = on; }, done);
}
void StandInChannel::SetNightPush(bool on, Action<Answer<>> done) {
    Reply("night push", ServiceScript::Inst().push, [this, on] { nightPush_ = on; }, done);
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
void StandInAttribution::Track(AttributionEvent event, Action<Answer<>> done) {
    Reply("tracking", ServiceScript::Inst().tracking, [this, event] { events.push_back(event); }, done);
}

Community& Community::Inst() {
    struct StandIn : Community {
        void Begin(int, std::string, std::string) override {}
        void setWidgetStartPosition(bool, int) override {}
        void executeHome() override {}
    };
    static PerGame<StandIn> one;
    return *one;
}

// ---- the web view
WebView& WebView::Attach(SceneObject& widget) {
    WebView* there = widget.Get<WebView>();
    return there ? *there : widget.Add<StandInWebView>();
}

void StandInWebView::Send(std::string message) {
    Assets::Later("a web page", [] { return nullptr; },
                  {this, [this, message](Held<Asset>) { events_.message(message); }});
}

void StandInWebView::Load(std::string to) {
    address = to;
    const Outcome outcome = ServiceScript::Inst().webPage;
    Assets::Later("a web page", [] { return nullptr; }, {this, [this, to, outcome](Held<Asset>) {
                                                             events_.started(to);
                                                             if (outcome == Outcome::Success)
                                                                 events_.loaded(to);
                                                             else
                                                                 events_.error(ServiceScript::Inst().errorMessage);
                                                         }});
}

void StandInWebView::SetMargins(int left, int top, int right, int bottom) {
    left_ = left, top_ = top, right_ = right, bottom_ = bottom;
    Place();
}
void StandInWebView::Place() {
    if (!page_) return;
    UIRect& sheet = *page_->Child(0).Rect();
    sheet.SetSizeDelta(Vector2(float(-left_ - right_), float(-top_ - bottom_)));
    sheet.SetAnchoredPosition(Vector2(float(left_ - right_), float(bottom_ - top_)) * 0.5f);
}

void StandInWebView::SetVisible(bool visible) {
    if (!visible) {
        if (page_) Destroy(page_.get());
        page_ = nullptr;
        return;
    }
    if (page_) return;
    page_ = &SceneObject::MakeUI("WebPage"); // an overlay: its units are the screen's pixels
    page_->Add<Canvas>().SetOrder(32000);
    page_->Add<TapTester>();
    SceneObject& sheet = SceneObject::MakeUI("sheet", page_.get());
    sheet.Rect()->Stretch();
    sheet.Add<Image>().SetColor({0.96f, 0.96f, 0.94f, 1});
    sheet.Add<EventTrigger>().Add(PointerKind::Click,
                                  {this, [this](PointerEvent&) { Send(ServiceScript::Inst().webMessage); }});
    Place();
}

CLASS(ServiceScript, Base<DataAsset>, Member<&ServiceScript::login>, Member<&ServiceScript::logout>,
      Member<&ServiceScript::deletion>, Member<&ServiceScript::link>, Member<&ServiceScript::purchase>,
      Member<&ServiceScript::coupon>, Member<&ServiceScript::terms>, Member<&ServiceScript::push>,
      Member<&ServiceScript::tracking>, Member<&ServiceScript::webPage>, Member<&ServiceScript::errorCode>,
      Member<&ServiceScript::errorMessage>, Member<&ServiceScript::price>, Member<&ServiceScript::currency>,
      Member<&ServiceScript::webMessage>);
CLASS(WebView, Base<Component>);
CLASS(StandInWebView, Base<WebView>);

} // namespace engine
