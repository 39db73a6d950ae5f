// Plays a motion from the beginning whenever it is enabled. At the end everything stays as it is.
#pragma once
#include "engine/cutscene/Motion.h"
#include "engine/object/Component.h"

namespace engine {

class MotionPlayer : public Component {
public:
    std::vector<MotionLine> lines;
    bool loop = false;
    float speed = 1;

    void Restart();
    bool Playing() const { return playing_; }

    void OnEnable() override { Restart(); }
    void Update() override;

private:
    float time_ = 0;
    bool playing_ = false;
};

} // namespace engine
