#include "game/platform/channels/AdjustSDK.h"

#include "engine/base/Strings.h"
#include "engine/service/Attribution.h"
#include "game/config/rows/ShopRows.h"
#include "game/config/rows/StoryRows.h"
#include "game/facade/NotifyConst.h"
#include "game/facade/Tol.h"
#include "game/platform/ClientSettings.h"
#include "game/platform/channels/IGamePot.h"
#include "game/platform/channels/SDKHandler_GamePot.h"

using engine::Outcome;

CLASS(AdjustSDK, Base<Component>, Call<&AdjustSDK::trackEvent>);

AdjustKey AdjustKey::OfThisBuild() {
    const ClientSettings& settings = ClientSettings::Inst();
    const auto parts = engine::Split(settings.AdjustAppSecret, "|");
    auto number = [&](size_t place) { return place < parts.size() ? engine::ToInt64(parts[place]) : 0; };
    return {settings.AdjustAppToken, number(0), number(1), number(2), number(3), number(4)};
}

template <auto Handler> static Tol::NotifyDelegate Calls(AdjustSDK* sdk) {
    return Tol::NotifyDelegate::Of<Handler>(sdk);
}

void AdjustSDK::OnCreate() {
    HOOK(this);
    SingletonBehaviour::OnCreate();
    if (!IsCurrentSingleton()) return;
    Owner().SetName("Adjust");
    Init();
}

void AdjustSDK::Init() {
    HOOK(this);
    m_adjust = &engine::Attribution::Inst();
    m_adjust->deferredLink.Add(Action<std::string>::Of<&AdjustSDK::DeferredDeeplinkCallback>(this));
    m_adjust->sessionCounted.Add({this, [this](const engine::Answer<>& answer) {
                                      if (answer.outcome == Outcome::Success)
                                          SessionSuccessCallback();
                                      else
                                          SessionFailureCallback();
                                  }});
    const AdjustKey key = AdjustKey::OfThisBuild();
    m_adjust->Begin({.appToken = key.APP_TOKEN, .secret = {key.secretId, key.info1, key.info2, key.info3, key.info4}});
    Tol::inst().AddNotifyListener(NotifyConst::TRACK_EVENT, Calls<&AdjustSDK::On_TRACK_EVENT>(this));
    Tol::inst().AddNotifyListener(NotifyConst::TRACK_EVENT_RECHARE, Calls<&AdjustSDK::On_TRACK_EVENT_RECHARE>(this));
}

void AdjustSDK::OnDestroy() {
    HOOK(this);
    SingletonBehaviour::OnDestroy();
    Tol::inst().RemoveNotifyListener(NotifyConst::TRACK_EVENT, Calls<&AdjustSDK::On_TRACK_EVENT>(this));
    Tol::inst().RemoveNotifyListener(NotifyConst::TRACK_EVENT_RECHARE, Calls<&AdjustSDK::On_TRACK_EVENT_RECHARE>(this));
}

// ---- events. Those without a row or a token are skipped silently.

static std::string TokenOf(int eventId) {
    auto& event = Tol::inst().dataManager.TryGet<SdkeventData>(eventId);
    return event ? event->AdjustGoogleIOS : "";
}

void AdjustSDK::On_TRACK_EVENT(const Value::List& params) {
    HOOK(this, params);
    if (params.empty()) return;
    const int id = params[0].To<int>();
    auto& recharge = Tol::inst().dataManager.TryGet<RechargeData>(id);
    if (const std::string token = TokenOf(recharge ? recharge->sdkEventId : id); !token.empty())
        trackEvent(token, recharge);
}

void AdjustSDK::trackEvent(const std::string& eventToken, Ptr<RechargeData> _recharge) {
    HOOK(this, eventToken, _recharge);
    m_adjust->Track({eventToken, _recharge ? _recharge->rice : 0, _recharge ? "KRW" : ""}, EventReport());
}

void AdjustSDK::On_TRACK_EVENT_RECHARE(const Value::List& params) {
    HOOK(this, params);
    if (params.empty() || !params[0]) return;
    const NPurchaseInfo& purchase = *params[0].To<Ptr<NPurchaseInfo>>();
    engine::LogInfo("AdjustSDK TRACK_EVENT_RECHARE: {0} price:{1}  adjustKey：{2} currency: {3} uniqueId: {4}",
                    purchase.productName, purchase.price, purchase.trackingKey, purchase.currency, purchase.uniqueId);
    double price = 0;
    SDKHandler_GamePot::PurchaseUniqueId uniqueId;
    if (!engine::TryParse(purchase.price, price) || !engine::FromJson(purchase.uniqueId, uniqueId)) return;
    auto& recharge = Tol::inst().dataManager.TryGet<RechargeData>(uniqueId.rechargeID);
    const std::string token = recharge ? TokenOf(recharge->sdkEventId) : "";
    if (token.empty()) return;
    engine::LogInfo("AdjustSDK AdjustEvent setRevenue   eventToken : {0} amount:{1} currency: {2}", token, price,
                    purchase.currency);
    m_adjust->Track({token, price, purchase.currency}, EventReport());
}

// ---- what the service reports

Action<engine::Answer<>> AdjustSDK::EventReport() {
    return {this, [this](const engine::Answer<>& answer) {
                if (answer.outcome == Outcome::Success)
                    EventSuccessCallback();
                else
                    EventFailureCallback();
            }};
}

void AdjustSDK::EventSuccessCallback() { HOOK(this); }
void AdjustSDK::EventFailureCallback() { HOOK(this); }
void AdjustSDK::SessionSuccessCallback() { HOOK(this); }
void AdjustSDK::SessionFailureCallback() { HOOK(this); }

void AdjustSDK::DeferredDeeplinkCallback(const std::string& deeplinkURL) {
    HOOK(this, deeplinkURL);
    engine::LogInfo("Deeplink URL: {0}", deeplinkURL);
}
