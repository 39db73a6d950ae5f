// The clips that every cutscene can use.
#pragma once
#include "engine/cutscene/CutscenePart.h"
#include "engine/cutscene/Motion.h"

#include <string>

namespace engine {

class MotionClip : public CutsceneClip { // moves its actor, or the objects its lines name
public:
    std::vector<MotionLine> lines;
    void OnUpdate(float time, float previous) override;
};

class FigureClip : public CutsceneClip { // its actor, a figure of the world, plays an animation from here on
public:
    std::string animation;
    bool loop = true;
    int order = 0; // the figure's sorting order
    void OnEnter() override;
};

class LetterboxClip : public CutsceneClip { // gives the picture the shape of a film, as far as its weight says
public:
    void OnUpdate(float time, float previous) override;
    void OnExit() override;
    void OnReverse() override { OnExit(); }
};

} // namespace engine
