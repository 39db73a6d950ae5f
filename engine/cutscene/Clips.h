// The clips that every cutscene can use.
#pragma once
#include "engine/cutscene/CutscenePart.h"
#include "engine/cutscene/Motion.h"

#include <string>

namespace engine {

class MotionClip : public CutsceneClip { // moves its actor, or the objects named by its lines
public:
    std::vector<MotionLine> lines;
    void OnUpdate(float time, float previous) override;
};

class FigureClip : public CutsceneClip { // its actor, a figure in the world, plays an animation from here on
public:
    std::string animation;
    bool loop = true;
    int order = 0; // the figure's sorting order
    void OnEnter() override;
};

class LetterboxClip : public CutsceneClip { // adds black bars as in a film, according to its weight
public:
    void OnUpdate(float time, float previous) override;
    void OnExit() override;
    void OnReverse() override { OnExit(); }
};

} // namespace engine
