// The guide that leads new players from screen to screen.
#pragma once
#include "game/framework/core/Service.h"

struct GuidenoviceData;

class GuideServices : public Service<GuideServices> {
public:
    // The step that begins on a screen, or none.
    virtual Ptr<GuidenoviceData> CheckUIOpenGuide(const std::string& /*screen*/) { return {}; }
    // The step that begins at a point of a battle, or none.
    virtual Ptr<GuidenoviceData> CheckTriggerPoint(int /*triggerPoint*/) { return {}; }
};

// A component that the guide puts onto the widget it points at. A tap there goes to all that answer "GuideClick".
class GuideHighlight {
public:
    virtual ~GuideHighlight() = default;
};
