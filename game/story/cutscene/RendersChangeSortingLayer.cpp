#include "game/story/cutscene/RendersChangeSortingLayer.h"

#include "engine/picture/ParticleSystem.h"

CLASS(RendersChangeSortingLayer, Base<engine::CutsceneClip>, KEEPS(RendersChangeSortingLayer, Renderers, sortingOrders),
      Member<&RendersChangeSortingLayer::sortingOrder>);

bool RendersChangeSortingLayer::OnInitialise() {
    Renderers.clear();
    sortingOrders.clear();
    if (!Actor()) return false;
    for (auto* particles : Actor()->GetAllInChildren<engine::ParticleSystem>(true)) {
        Renderers.push_back(particles);
        sortingOrders.push_back(particles->order);
    }
    return true;
}

void RendersChangeSortingLayer::Shift(int by) {
    for (size_t i = 0; i < Renderers.size(); ++i)
        if (Renderers[i]) Renderers[i]->order = sortingOrders[i] + by;
}
