// Reports milestones and purchases to the attribution service. A milestone is any "TRACK_EVENT" with the id of a row of
// the table Sdkevent, which holds the service's token for it.
#pragma once
#include "engine/service/Answer.h"
#include "game/framework/core/SingletonBehaviour.h"

struct RechargeData;

namespace engine {
class Attribution;
}

struct AdjustKey { // secrets of a build, from ClientSettings
    std::string APP_TOKEN;
    int64_t secretId = 0, info1 = 0, info2 = 0, info3 = 0, info4 = 0;
    static AdjustKey OfThisBuild();
};

class AdjustSDK : public SingletonBehaviour<AdjustSDK> {
public:
    void Init();
    void On_TRACK_EVENT(const Value::List& params);         // gets the id of an event, or of a recharge
    void On_TRACK_EVENT_RECHARE(const Value::List& params); // gets the platform's record of a purchase
    void trackEvent(const std::string& eventToken, Ptr<RechargeData> _recharge);

    // ---- for scripts to replace
    void EventSuccessCallback();
    void EventFailureCallback();
    void SessionSuccessCallback();
    void SessionFailureCallback();

    void DeferredDeeplinkCallback(const std::string& deeplinkURL);

    void OnCreate() override;
    void OnDestroy() override;

    engine::Attribution* m_adjust = nullptr;

private:
    Action<engine::Answer<>> EventReport();
};
