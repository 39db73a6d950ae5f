// A clip that lifts the particles of its actor in front of or behind other things. They stay there after its end.
#pragma once
#include "engine/cutscene/CutscenePart.h"
#include "engine/picture/Renderer.h"
#include "game/Common.h"

class RendersChangeSortingLayer : public engine::CutsceneClip {
public:
    int sortingOrder = 0; // added to the particles' own orders
    std::vector<Ref<engine::Renderer>> Renderers;
    std::vector<int> sortingOrders; // the particles' own orders

    void OnCreate() override { OnInitialise(); }
    bool OnInitialise() override;
    void OnEnter() override { Shift(sortingOrder); }
    void OnReverse() override { Shift(0); }

private:
    void Shift(int by);
};
