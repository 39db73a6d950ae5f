// Touches on the exploration's stage: a tap describes a hero, and before a fight a drag changes their place.
#include "game/screens/explore/ExploreMainPanelMono.h"

#include "engine/input/BoxCollider2D.h"
#include "engine/input/PointerEvent.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "engine/tween/Tween.h"
#include "game/config/rows/ActorRows.h"
#include "game/data/HeroInfo.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/Request.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/SocialRecords.h"
#include "game/screens/hero/HeroInfoPanelMono.h"

using engine::PointerButton, engine::PointerEvent;
using Tolvan::W5::Common::ExploreFloorState;

static void GlideBack(Ref<Transform> model) {
    if (model) engine::Tween::LocalPosition(*model, {0, 0, 0}, 0.2f).Ease(engine::Ease::Linear);
}

static bool TakesTouches(int state) {
    return state == ExploreFloorState::Selection || state == ExploreFloorState::PreFight;
}

bool ExploreMainPanelMono::RayCastPlace(Vector2 position, int& slot) const {
    HOOK_RETURN(this, position, engine::hook::Out(slot));
    for (auto& hit : engine::CastRay2D(l_camera->ScreenRay(position))) {
        const std::string& name = hit.collider->Owner().Name();
        if (name.find("spr_clickRange_") != name.npos && engine::TryParse(name.substr(name.rfind('_') + 1), slot) &&
            slot >= 0 && slot < Slots)
            return true;
    }
    slot = -1;
    return false;
}

bool ExploreMainPanelMono::Follows(const PointerEvent& event) const {
    return event.button == PointerButton::Primary && m_pointEventData && m_pointEventData->id == event.id;
}

void ExploreMainPanelMono::OnPointerDownDelegate(PointerEvent& event) {
    HOOK(this, event);
    if (!TakesTouches(Run().Status) || event.button != PointerButton::Primary || m_pointEventData) return;
    GlideBack(std::exchange(_trans, nullptr));
    downIndex = -1;
    m_pointEventData = &event;
}

void ExploreMainPanelMono::OnPointerBeginDragDelegate(PointerEvent& event) {
    HOOK(this, event);
    if (Run().Status != ExploreFloorState::PreFight || !Follows(event)) return;
    if (!RayCastPlace(event.position, downIndex) || !m_myTeam[downIndex] || !m_selfModels[downIndex]) return;
    _trans = &m_selfModels[downIndex]->GetTransform();
    _vec3TargetScreenSpace = l_camera->WorldToScreen(_trans->Position());
    _vec3MouseScreenSpace = {event.position.x, event.position.y, _vec3TargetScreenSpace.z};
    _vec3Offset = _trans->Position() - l_camera->ScreenToWorld(_vec3MouseScreenSpace);
}

void ExploreMainPanelMono::OnPointerDragDelegate(PointerEvent& event) {
    HOOK(this, event);
    if (Run().Status != ExploreFloorState::PreFight || !Follows(event) || !_trans) return;
    _vec3MouseScreenSpace = {event.position.x, event.position.y, _vec3TargetScreenSpace.z};
    _vec3TargetWorldSpace = l_camera->ScreenToWorld(_vec3MouseScreenSpace) + _vec3Offset;
    _trans->SetPosition(_vec3TargetWorldSpace);
}

void ExploreMainPanelMono::OnPointerEndDelegate(PointerEvent& event) {
    HOOK(this, event);
    if (!TakesTouches(Run().Status) || !Follows(event)) return;
    const Ref<Transform> dragged = std::exchange(_trans, nullptr);
    const int from = std::exchange(downIndex, -1);
    m_pointEventData = nullptr;

    int slot = -1;
    const bool onSlot = RayCastPlace(event.position, slot);
    if (dragged) {
        if (!onSlot || slot == from || !send::ExploreFloorSwapLocation(from, slot)) GlideBack(dragged);
    } else if (onSlot && m_myTeam[slot]) {
        HeroInfoPanelMono::Open(nullptr, m_myTeam[slot], m_myTeam[slot]->Id);
    }
}

void ExploreMainPanelMono::ExploreFloorSwapLocationBack(Ptr<Request> request) {
    HOOK(this, request);
    const int from = request->Req->Int32_0, to = request->Req->Int32_1;
    UpdateExploreHeroInfo();
    std::swap(m_selfModels.at(from), m_selfModels.at(to));
    for (int slot : {to, from}) {
        const auto model = m_selfModels[slot];
        const bool taken = model && m_myTeam[slot];
        Numbered(OwnLabel, slot).show(taken).text(taken ? m_myTeam[slot]->Prototype->NameByWord() : "");
        if (!model) continue;
        SetParentZero(model.get(), Point(OwnPoint, slot));
        if (auto* renderer = model->Get<engine::Renderer>()) renderer->order = m_selfOrder[slot];
    }
    RefreshSelfHero();
}

void ExploreMainPanelMono::SwapRefused(const Request& request) {
    if (!request.Req || request.Req->OpCode != OperationCode::ExploreFloorSwapLocation) return;
    if (const auto model = m_selfModels.at(request.Req->Int32_0)) GlideBack(&model->GetTransform());
}
