// Decides whether a group of the guide begins, and with which step. It stores nothing itself: the session holds the
// present step, the player's data the finished groups. Reached as Tol::inst().m_guideCheck().
#pragma once
#include "game/Common.h"

struct GuidenoviceData;

class GuideCheck : public engine::Object {
public:
    enum BootType { ScreenStep, OverlayStep, BoardStep };
    enum TriggerPoint { ScreenOpens = 1, PlayersTurn, PartBreaks };
    static constexpr const char* SkipKey = "TolGuideSkip"; // a device with this preference has no guide

    bool isGuide() const;                           // whether this device has a guide at all
    bool IsGuiding() const;                         // whether one of its steps is under way
    OrderedMap<int, int>& GuideNoviceCache() const; // the player's finished groups

    bool CheckTrigger(const GuidenoviceData& step) const; // all its conditions hold
    // While a step is under way no group begins; but that step's own screen gets the step again.
    bool CheckUIOpenGuide(const std::string& panelName, Ptr<GuidenoviceData>& guideData) const;
    bool CheckTriggerPoint(int triggerPoint, Ptr<GuidenoviceData>& guideData) const;

private:
    Ptr<GuidenoviceData> FirstStep(int triggerPoint, const std::string* screen) const;
};
