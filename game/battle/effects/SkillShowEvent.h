// One timed event of an effect's show: a hit, the effect's own action, something to see or to hear, or the end.
#pragma once
#include "engine/base/Fields.h"

#include <string>

class SkillShowEvent {
public:
    enum Kind : int { End = 0, Hit = 1, Special = 2, Ghost = 3, EffOnTargets = 4, EffOnRaider = 5, Sound = 9 };
    static constexpr float FramesPerSecond = 30;

    SkillShowEvent(int _frame = 0, int _eventType = End)
        : eventType(_eventType), Time(float(_frame) / FramesPerSecond), Frame(_frame) {}

    void SetTime(float _time);
    int CompareTo(const SkillShowEvent& other) const; // by frame, then by kind; the end is the last of its frame

    int eventType;
    float Time; // seconds since the show began
    int Frame;
    float Param_float0 = 0;                    // a hit's share of the whole value
    int Param_int0 = 0;                        // a row of Eff or of Sound
    std::string Param_str0;                    // the colour of an after-image
    bool Type1Start = false, Type1End = false; // the first hit, the last hit
    bool ExecuteFinal = false;                 // the last of the show's main events before its end

    using Members = MEMBERS(SkillShowEvent, eventType, Time, Frame, Param_float0, Param_int0, Param_str0, Type1Start,
                            Type1End, ExecuteFinal);
};
