// Draws figures that stand lower on the screen in front of others; at the same height, the one further left.
#pragma once
#include "game/Common.h"

namespace engine {
class Renderer;
}

class AniUpdateOrder : public Component {
public:
    Ref<engine::Renderer> m_meshRenderer;
    Vector3 m_position; // the one it was last sorted by
    int m_xorder = 0;
    int sortingOrder = 0;

    void Start() override;
    void CheckSort(); // does nothing while it stands still
    void Xorder();
};
