// Darkens the screen around a hole, and takes every press, even in the hole. In a step on the board it passes presses
// and drags on to the board.
#pragma once
#include "engine/ui/Graphic.h"
#include "game/Common.h"

class TerrainEvent;

namespace engine {
class PointerEvent;
}

class GuideMask : public engine::Graphic {
public:
    engine::Color l_color{1, 1, 1, 0}, l_color2{0, 0, 0, 0.6f}; // of the hole, and around it
    Ref<SceneObject> obj; // the hole: a child of its own object. While that is hidden, nothing is dark

    void Start() override;
    void BuildMesh(engine::Mesh& mesh) override { OnPopulateMesh(mesh); }
    void OnPopulateMesh(engine::Mesh& mesh);

    bool IsBattleGuide() const;
    Ref<TerrainEvent> m_terrainEvent() const;
    void OnPointerDownDelegate(engine::PointerEvent& data);
    void OnPointerDragDelegate(engine::PointerEvent& data);
    void OnPointerBeginDragDelegate(engine::PointerEvent& data);
};
