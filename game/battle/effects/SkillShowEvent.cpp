#include "game/battle/effects/SkillShowEvent.h"

#include "game/Common.h"

#include <cmath>

void SkillShowEvent::SetTime(float _time) {
    HOOK(this, _time);
    Frame = int(std::ceil(_time * FramesPerSecond));
    Time = _time;
}

int SkillShowEvent::CompareTo(const SkillShowEvent& other) const {
    HOOK_RETURN(this, other);
    const auto rank = [](const SkillShowEvent& e) { return std::pair(e.Frame, e.eventType == End ? 99 : e.eventType); };
    return rank(*this) < rank(other) ? -1 : rank(other) < rank(*this) ? 1 : 0;
}
