#include "game/story/guide/GuideMask.h"

#include "engine/input/EventTrigger.h"
#include "engine/input/PointerEvent.h"
#include "game/battle/board/NodeManager.h"
#include "game/battle/view/TerrainEvent.h"
#include "game/config/rows/StoryRows.h"
#include "game/data/DataCache.h"
#include "game/story/guide/GuideCheck.h"

using engine::PointerEvent;

CLASS(GuideMask, Base<engine::Graphic>, Member<&GuideMask::l_color>, Member<&GuideMask::l_color2>,
      Member<&GuideMask::obj>, Call<&GuideMask::SetAllDirty>);

void GuideMask::Start() {
    HOOK(this);
    using Handler = Action<PointerEvent&>;
    auto& trigger = Owner().GetOrAdd<engine::EventTrigger>();
    trigger.Add(engine::PointerKind::Down, Handler::Of<&GuideMask::OnPointerDownDelegate>(this));
    trigger.Add(engine::PointerKind::Drag, Handler::Of<&GuideMask::OnPointerDragDelegate>(this));
    trigger.Add(engine::PointerKind::BeginDrag, Handler::Of<&GuideMask::OnPointerBeginDragDelegate>(this));
}

void GuideMask::OnPopulateMesh(engine::Mesh& mesh) {
    HOOK(this, mesh);
    mesh.Clear();
    const auto quad = [&](Vector2 low, Vector2 high, engine::Color tint) {
        const engine::Color32 c = tint.Bytes();
        mesh.AddQuad({{low.x, low.y}, {}, c}, {{low.x, high.y}, {}, c}, {{high.x, high.y}, {}, c},
                     {{high.x, low.y}, {}, c});
    };
    const Vector2 low = Rect().Area().Min(), high = Rect().Area().Max();
    if (!obj || !obj->Rect()) return quad(low, high, l_color);
    if (!obj->ActiveInHierarchy()) return;

    const UIRect& target = *obj->Rect();
    const Vector2 at = target.LocalPosition().XY();
    const Vector2 holeLow = at + target.Area().Min(), holeHigh = at + target.Area().Max();
    quad(holeLow, holeHigh, l_color);
    quad(low, {holeLow.x, high.y}, l_color2);
    quad({holeHigh.x, low.y}, high, l_color2);
    quad({holeLow.x, holeHigh.y}, {holeHigh.x, high.y}, l_color2);
    quad({holeLow.x, low.y}, {holeHigh.x, holeLow.y}, l_color2);
}

bool GuideMask::IsBattleGuide() const {
    HOOK_RETURN(this);
    auto& session = Tol::inst().dataCache;
    return session && session->m_guideNoviceData && session->m_guideNoviceData->bootType == GuideCheck::BoardStep;
}

Ref<TerrainEvent> GuideMask::m_terrainEvent() const {
    HOOK_RETURN(this);
    auto board = Tol::inst().nodeManager;
    return board ? board->m_terrainEvent : nullptr;
}

void GuideMask::OnPointerDownDelegate(PointerEvent& data) {
    HOOK(this, data);
    if (IsBattleGuide() && m_terrainEvent()) m_terrainEvent()->OnPointerDownDelegate(data);
}

void GuideMask::OnPointerDragDelegate(PointerEvent& data) {
    HOOK(this, data);
    if (IsBattleGuide() && m_terrainEvent()) m_terrainEvent()->OnPointerDragDelegate(data);
}

void GuideMask::OnPointerBeginDragDelegate(PointerEvent& data) {
    HOOK(this, data);
    if (IsBattleGuide() && m_terrainEvent()) m_terrainEvent()->OnPointerBeginDragDelegate(data);
}
