#include "game/story/cutscene/AniUpdateOrder.h"

#include "engine/base/Maths.h"
#include "engine/picture/Renderer.h"

CLASS(AniUpdateOrder, Base<Component>, KEEPS(AniUpdateOrder, m_meshRenderer, m_position, m_xorder, sortingOrder),
      Call<&AniUpdateOrder::CheckSort>, Call<&AniUpdateOrder::Xorder>);

void AniUpdateOrder::Start() {
    HOOK(this);
    m_meshRenderer = Owner().Get<engine::Renderer>();
    m_position = GetTransform().Position();
    Xorder();
}

void AniUpdateOrder::CheckSort() {
    HOOK(this);
    const Vector3 now = GetTransform().Position();
    if (!m_meshRenderer || now == m_position) return;
    m_position = now;
    Xorder();
}

void AniUpdateOrder::Xorder() {
    HOOK(this);
    m_xorder = std::clamp(engine::RoundHalfEven(m_position.x * -20), -999, 999);
    sortingOrder = engine::RoundHalfEven(m_position.y * -1000) + m_xorder;
    m_meshRenderer->order = sortingOrder;
}
