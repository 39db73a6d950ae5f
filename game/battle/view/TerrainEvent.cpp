#include "game/battle/view/TerrainEvent.h"

#include "engine/base/Strings.h"
#include "engine/input/BoxCollider2D.h"
#include "engine/input/EventTrigger.h"
#include "engine/input/PointerEvent.h"
#include "engine/picture/Camera.h"
#include "engine/tween/Tween.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/hud/BattleMainMono.h"
#include "game/battle/hud/BattlePanelMono.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/BattleCenter.h"
#include "game/battle/view/RoleMono.h"
#include "game/battle/view/TerrainMono.h"
#include "game/config/Settings.h"
#include "game/config/rows/StoryRows.h"
#include "game/data/DataCache.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/TolvanExtensions.h"

using engine::PointerEvent;

CLASS(TerrainEvent, Base<BaseMono>,
      KEEPS(TerrainEvent, m_pointEventData, m_currentRole, m_startPoint, m_longCorou, _vec3TargetScreenSpace,
            _vec3TargetWorldSpace, _trans, _vec3MouseScreenSpace, _vec3Offset, m_lastShowPlace, m_guidePlace),
      Implements<engine::ColliderReleaseHandler>);

namespace {

constexpr int BoardStep = 2; // the `bootType` of a guide's step on the board
constexpr float SlideBackTime = 0.2f;

BattleManager& Director() { return *Tol::inst().battleManager; }
engine::Camera& MapCamera() { return *Tol::inst().battleCenter->mainCamera; }
const Ptr<GuidenoviceData>& GuideStep() { return Tol::inst().dataCache->m_guideNoviceData; }
bool IsPrimary(const PointerEvent& data) { return data.button == engine::PointerButton::Primary; }
std::string PlaceText(Vector2 place) { return Format("{0}*{1}", int(place.x), int(place.y)); }

} // namespace

void TerrainEvent::Start() {
    HOOK(this);
    using Handler = Action<PointerEvent&>;
    auto& trigger = Owner().GetOrAdd<engine::EventTrigger>();
    trigger.Add(engine::PointerKind::Down, Handler::Of<&TerrainEvent::OnPointerDownDelegate>(this));
    trigger.Add(engine::PointerKind::Drag, Handler::Of<&TerrainEvent::OnPointerDragDelegate>(this));
    trigger.Add(engine::PointerKind::BeginDrag, Handler::Of<&TerrainEvent::OnPointerBeginDragDelegate>(this));
}

bool TerrainEvent::IsNoCanClick() const {
    HOOK_RETURN(this);
    return BattleCache::Inst().isActing() || Tol::inst().battleCenter->isSkillPlay;
}

bool TerrainEvent::IsBattleGuide() const {
    HOOK_RETURN(this);
    return GuideStep() && GuideStep()->bootType == BoardStep;
}

bool TerrainEvent::IsHandled(const PointerEvent& data) const {
    return IsPrimary(data) && m_pointEventData && m_pointEventData->id == data.id;
}

bool TerrainEvent::RayCastPlace(float screenX, float screenY, Vector2& place) const {
    HOOK_RETURN(this, screenX, screenY, engine::hook::Out(place));
    place = {0, 0};
    if (!Tol::inst().battleCenter->mainCamera) return false;
    for (auto& hit : engine::CastRay2D(MapCamera().ScreenRay({screenX, screenY})))
        if (auto* cell = hit.collider->Owner().Get<TerrainNews>()) {
            place = cell->m_place();
            return true;
        }
    return false;
}

// ---- a press

void TerrainEvent::OnPointerDownDelegate(PointerEvent& data) {
    HOOK(this, data);
    bool& pressed = BattleCache::Inst().m_terrainClick;
    if (!IsPrimary(data) || IsNoCanClick() || pressed || m_pointEventData) return;
    pressed = true;
    m_pointEventData = &data;
    m_guidePlace = IsBattleGuide() ? engine::Split(GuideStep()->clickName, "|") : std::vector<std::string>{};
    if (!RayCastPlace(data.position.x, data.position.y, m_lastShowPlace) ||
        (!m_guidePlace.empty() && PlaceText(m_lastShowPlace) != m_guidePlace[0]))
        return ResetPointEvent();
    m_lastShowPlace = {-1, -1};
    StopLongPress();
    if (!GuideStep()) m_longCorou = StartRoutineSafeExt(LongPress(&data));
}

Routine TerrainEvent::LongPress(Ref<PointerEvent> data) {
    HOOK_ROUTINE(this, data);
    co_await engine::RealSeconds(Tol::inst().m_longClickTime()); // even while the battle runs faster
    m_pointEventData = nullptr;
    if (Vector2 place; data && RayCastPlace(data->position.x, data->position.y, place)) {
        SoundPlay_SysConfig(settings::CellHeldSound);
        Notify(NotifyConst::CLICK_TERRAIN_TIPS, {place});
    }
    BattleCache::Inst().m_terrainClick = false;
}

void TerrainEvent::StopLongPress() {
    HOOK(this);
    std::exchange(m_longCorou, {}).Stop();
}

// ---- a drag

void TerrainEvent::OnPointerBeginDragDelegate(PointerEvent& data) {
    HOOK(this, data);
    if (!IsHandled(data)) return;
    StopLongPress();
    m_pointEventData = &data;
    Vector2 place;
    if (!RayCastPlace(data.pressPosition.x, data.pressPosition.y, place)) return;
    if (IsBattleGuide() && !(GuideStep()->clickName + "|").starts_with(PlaceText(place) + "|")) return;
    RoleNews* unit = BattleCache::Inst().GetTerrainNews(place)->m_roleNews;
    if (!TolvanExtensions::IsHaveMono(unit) || !unit->m_isCanDrag() || IsNoCanClick()) return;

    RoleMono& view = *unit->m_roleMono;
    m_currentRole = unit;
    _trans = &view.GetTransform();
    engine::Tween::Kill(*_trans); // it may still be sliding to its cell
    _vec3TargetScreenSpace = MapCamera().WorldToScreen(_trans->Position());
    _vec3MouseScreenSpace = {data.position.x, data.position.y, _vec3TargetScreenSpace.z};
    _vec3Offset = _trans->Position() - MapCamera().ScreenToWorld(_vec3MouseScreenSpace);

    Director().SetcurrentRole(unit);
    Director().ChooseRole(true, true);
    Notify(NotifyConst::CLICK_TERRAIN_TIPS_HIDE);
    view.OrderFirst();
    Director().PlayMoveEff(view.Owner());
    ConfirmPlace(place.x, place.y, true);
}

void TerrainEvent::OnPointerDragDelegate(PointerEvent& data) {
    HOOK(this, data);
    if (!IsHandled(data) || !m_currentRole || !_trans) return;
    m_pointEventData = &data;
    _vec3MouseScreenSpace = {data.position.x, data.position.y, _vec3TargetScreenSpace.z};
    _vec3TargetWorldSpace = MapCamera().ScreenToWorld(_vec3MouseScreenSpace) + _vec3Offset;
    _trans->SetPosition(_vec3TargetWorldSpace);
    if (Vector2 place; RayCastPlace(data.position.x, data.position.y, place) && m_currentRole->IsCanMoveTo(place))
        ConfirmPlace(place.x, place.y, false);
}

void TerrainEvent::ConfirmPlace(float x, float y, bool first) {
    HOOK(this, x, y, first);
    const Vector2 place{x, y};
    if (!m_currentRole || (!first && place == m_lastShowPlace)) return;
    m_lastShowPlace = place;
    Director().ShowAtkTips(m_currentRole.get(), place.x, place.y);

    const Vector2 home = m_currentRole->m_realPlace();
    TolvanExtensions::SetActiveCheck(m_startPoint, false);
    m_startPoint = BattleCache::Inst().GetTerrainMono(home)->startPoint;
    TolvanExtensions::SetActiveCheck(m_startPoint, true);

    if (place == home) return Director().ShowPathPoint({}, false);
    std::vector<Vector2> way{home};
    for (const Point& step : m_currentRole->path().FindPath(home, place, true)) way.push_back(step.place);
    Director().ShowPathPoint(way, true);
}

// ---- the release

void TerrainEvent::OnColliderRelease(PointerEvent& data) {
    HOOK(this, data);
    if (IsHandled(data)) OnPointerEndDelegate(*m_pointEventData);
}

void TerrainEvent::OnPointerEndDelegate(PointerEvent& data) {
    HOOK(this, data);
    if (!IsHandled(data)) return;
    StopLongPress();
    // A new wave or a widget may have cleared the flag meanwhile. The press ends all the same.
    try {
        if (BattleCache::Inst().m_terrainClick) Command(data);
    } catch (...) { engine::LogException("a command on the board"); }
    ResetPointEvent();
}

void TerrainEvent::Command(const PointerEvent& release) {
    Vector2 place;
    const bool onCell = RayCastPlace(release.position.x, release.position.y, place);
    if (m_currentRole && (!onCell || !m_currentRole->IsCanMoveTo(place)))
        place = m_lastShowPlace;
    else if (!onCell)
        return;
    if (!ClickValidEnd(place.x, place.y)) { // the unit goes back, and so do the marks on what it would strike
        if (m_currentRole) ConfirmPlace(m_currentRole->m_realPlace().x, m_currentRole->m_realPlace().y, false);
        return;
    }

    const std::string move = PlaceText(m_currentRole ? m_currentRole->m_realPlace() : place) + "|" + PlaceText(place);
    if (m_currentRole)
        m_currentRole->MoveTo(place, false, true, 0);
    else {
        SoundPlay_SysConfig(settings::CellTappedSound);
        Notify(NotifyConst::CLICK_TERRAIN, {place});
    }
    if (IsBattleGuide() && move == GuideStep()->clickName)
        Notify(NotifyConst::UIGUIDE_NEXT, {Tol::inst().dataCache->GuideProgressId()});
}

bool TerrainEvent::ClickValidEnd(float x, float y) const {
    HOOK_RETURN(this, x, y);
    return m_guidePlace.empty() || (m_guidePlace.size() > 1 && PlaceText({x, y}) == m_guidePlace[1]);
}

void TerrainEvent::ResetPointEvent() {
    HOOK(this);
    if (Ref<RoleNews> unit = std::exchange(m_currentRole, nullptr)) {
        unit->m_place = unit->m_realPlace();
        if (Ref<RoleMono> view = unit->m_roleMono) {
            engine::Tween::LocalPosition(view->GetTransform(), {0, 0, 0}, SlideBackTime);
            view->m_isMoveComplete = true;
            view->ActionTip(true);
            view->OrderNormalBody();
        }
        if (BattleCache::Inst().IsReadyUniqueSkill) {
            Director().SkillRoleShow();
            if (BattleCache::Inst().IsHaveMainUI())
                Tol::inst().battleCenter->m_battlePanelMono->battleMainMono->CheckUniqueSkillBtnState();
        }
        _trans = nullptr;
    }
    StopMoveLight();
    BattleCache::Inst().m_terrainClick = false;
    m_pointEventData = nullptr;
}

void TerrainEvent::StopMoveLight() {
    HOOK(this);
    if (!Tol::inst().battleManager) return;
    // The start marker proves a drag even if the light is missing.
    const Ref<SceneObject> light = Director().eff_moveLight;
    if (!m_startPoint && !(light && light->Active())) return;
    Director().StopMoveEff();
    Director().ShowPathPoint({}, false);
    TolvanExtensions::SetActiveCheck(std::exchange(m_startPoint, nullptr), false);
    AllBackToRealPlace();
}

void TerrainEvent::AllBackToRealPlace() {
    HOOK(this);
    for (TerrainNews* cell : Director().AllCells()) {
        RoleNews* unit = cell->m_roleNews;
        if (!TolvanExtensions::IsHaveMono(unit)) continue;
        Transform& view = unit->m_roleMono->GetTransform();
        if (view.LocalPosition() == Vector3{0, 0, 0}) continue;
        engine::Tween::LocalPosition(view, {0, 0, 0}, SlideBackTime);
        unit->m_place = unit->m_realPlace();
    }
}
