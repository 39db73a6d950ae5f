// A clip whose actor says something. The story panel of a battle shows it, see DialogStoryMono::TalkEvent.
#pragma once
#include "engine/cutscene/CutscenePart.h"
#include "game/Common.h"

class PlayTalk : public engine::CutsceneClip {
public:
    static constexpr const char* Stop = "stop";

    std::string param;
    int direction = 0; // the bubble reaches to the right with 0, to the left with 1
    engine::SpacedPoint targetPosition;

    std::string info() const;
    bool isValid() const;
    bool OnInitialise() override { return isValid(); }
    void OnEnter() override;
};
