// The player's commands on the board, what the board shows, and look-ups of units and cells.
#include "game/battle/director/BattleManager_steps.h"

#include "engine/base/Random.h"
#include "engine/object/Layers.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/script/HookKept.h"
#include "game/battle/board/PropNews.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/view/CurrentDownMono.h"
#include "game/battle/view/PropPlayMono.h"
#include "game/battle/view/TerrainMono.h"
#include "game/framework/base/Constants.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/net/wire/BattleRecords.h"

#include <cmath>

using namespace director;

namespace {
constexpr int PathSound = 86001008;
constexpr const char* Brightening = "brighten";
constexpr int LandingChoices = 8; // a unit knocked away lands on one of this many cells nearest its own side

template <class F> void EachCellView(const BattleManager& director, F call) {
    for (auto& [_, cell] : director.m_battleItemDic())
        if (auto view = cell->m_terrainMono()) call(*view);
}

template <class F> void EachUnitView(const BattleManager& director, F call) {
    for (auto& [_, unit] : director.roleDic)
        if (auto* view = unit->m_roleMono.get()) call(*unit, *view);
}

template <class F> BattleManager::Roles RolesWhere(const OrderedMap<int, RoleNews*>& table, F test) {
    BattleManager::Roles found;
    found.reserve(table.size());
    for (auto& [_, unit] : table)
        if (test(*unit)) found.push_back(unit);
    return found;
}

void PlayClickVoice(const RoleNews& unit) {
    const auto voices = engine::Split(unit.actorShow ? unit.actorShow->clickAudio : "", "|", true);
    if (!voices.empty())
        BaseMono::SoundPlay(engine::ToInt(voices[size_t(engine::effectRandom.Int(0, int(voices.size())))]));
}

void TapWhileAiming(BattleManager& director, Vector2 place) {
    if (!director.currentRole()) {
        if (!Hud())
            State().IsReadyUniqueSkill = false;
        else if (RoleNews* own = Hud()->currentSelf())
            director.SetcurrentRole(own);
        else
            Hud()->PowerClose(false);
    }
    RoleNews* unit = director.currentRole();
    if (!unit || !unit->IsCanMoveTo(place)) return;
    director.ShowAtkTips(unit, place.x, place.y);
    unit->MoveTo(place, false, true);
    director.MoveToComplete();
}
} // namespace

// ---- selecting, moving, aiming

RoleNews* BattleManager::currentRole() const {
    HOOK_RETURN(this);
    return p_currentRole;
}

void BattleManager::SetcurrentRole(RoleNews* role) {
    HOOK(this, role);
    if (role == p_currentRole) return;
    if (TolvanExtensions::IsHaveMono(p_currentRole)) p_currentRole->m_roleMono->ShowDestroyHp(false);
    if (TolvanExtensions::IsHaveMono(role)) role->m_roleMono->ShowDestroyHp(true);
    p_currentRole = role;
}

void BattleManager::OnClickTerrain(const Value::List& param) {
    HOOK(this, param);
    if (param.empty() || isActing()) return;
    const Vector2 place = param[0].To<Vector2>();
    TerrainNews* cell = GetTerrain(place);
    if (!cell) return;
    if (State().IsReadyUniqueSkill) return TapWhileAiming(*this, place);
    if (cell->m_roleNews) {
        if (currentRole()) HideCurrentChoose();
        SetcurrentRole(cell->m_roleNews);
        return ChooseRole(true, true);
    }
    RoleNews* unit = currentRole();
    if (!State().IsActRole(unit) || !cell->m_terrainMono()->isShowMoveTip()) return HideCurrentChoose();
    if (!unit->IsCanMove() || !unit->IsCanMoveTo(place) || Tol::inst().isAIEnable(actGroup())) return;
    unit->MoveTo(place, false, true);
    MoveToComplete();
}

void BattleManager::OnClickSKill(const Value::List& param) {
    HOOK(this, param);
    SetcurrentRole(param.at(0).To<RoleNews*>());
    if (param.at(1).To<bool>())
        SkillRoleShow();
    else
        ChooseRole(true, false);
}

void BattleManager::ChooseRole(bool isNews, bool isPlayAudio) {
    HOOK(this, isNews, isPlayAudio);
    RoleNews* unit = currentRole();
    if (!unit) return;
    if (isNews) Notify(NotifyConst::CLICK_ROLE, {unit});
    ShowCurrentChoose();
    if (isNews) {
        unit->ShowMoveRange();
        EachCellView(*this, [](TerrainMono& view) { view.ShowNormalFrame(); });
        if (unit->group() == PlayerSide) {
            EachUnitView(*this, [&](RoleNews& other, RoleMono& view) { view.ActionTip(&other == unit); });
            if (isPlayAudio && !Tol::inst().isAIEnable(PlayerSide)) PlayClickVoice(*unit);
        }
    }
    if (State().IsReadyUniqueSkill) return unit->ShowSkillRange(false);
    unit->ShowAtkRange(true);
    unit->ShowATKInfoRoleDarkerTip();
}

void BattleManager::MoveToComplete() {
    HOOK(this);
    if (State().IsReadyUniqueSkill)
        SkillRoleShow();
    else
        ChooseRole(false, false);
}

void BattleManager::ShowAtkTips(RoleNews* role, float x, float y) {
    HOOK(this, role, x, y);
    const Vector2 place(x, y);
    if (!currentRole()) SetcurrentRole(role);
    RoleNews* unit = currentRole();
    if (!unit || unit->m_place == place) return;
    unit->m_place = place;
    ShowCurrentChoose();
    HideAllAtkTip();
    if (!State().IsReadyUniqueSkill) return unit->ShowAtkRange(false);
    unit->ShowSkillRange(false);
    if (Hud()) Hud()->CheckUniqueSkillBtnState();
}

void BattleManager::SkillRoleShow() {
    HOOK(this);
    HideAllTip();
    ShowCurrentChoose();
    if (RoleNews* unit = currentRole()) {
        unit->ShowMoveRange();
        unit->ShowSkillRange(false);
    }
}

void BattleManager::ShowCurrentChoose() {
    HOOK(this);
    auto marker = Tol::inst().nodeManager->m_currentTip;
    if (marker && currentRole() && currentRole()->isLive()) marker->ShowCurrent(currentRole());
}

void BattleManager::HideCurrentChoose() {
    HOOK(this);
    SetDarker(nullptr);
    SetcurrentRole(nullptr);
    if (auto marker = Tol::inst().nodeManager->m_currentTip) marker->Hide();
    if (!isActing())
        EachUnitView(*this, [](RoleNews& unit, RoleMono& view) {
            if (unit.group() == PlayerSide) view.ActionTip(true);
        });
    HideAllTip();
}

void BattleManager::ActionNet(int newsId, float x, float y, int skill) {
    HOOK(this, newsId, x, y, skill);
    if (!Session().m_isTeam) return ActionExecute(newsId, {x, y}, skill);
    // This is what the other members of a team would be told; nothing sends it to them.
    [[maybe_unused]] const Tolvan::W5::Common::ProtoActionInfo command{newsId, int(x), int(y), skill};
}

void BattleManager::ActionExecute(int newsId, Vector2 place, int skill) {
    HOOK(this, newsId, place, skill);
    RoleNews* unit = GetRoleNews(newsId);
    if (!unit) return;
    if (unit->m_place != place) {
        unit->MoveTo(place, true);
        if (Session().m_isLeader || unit == currentRole()) MoveToComplete();
    }
    if (skill != 1) return;
    const bool onCard = Hud() && Hud()->currentSelf() == unit;
    unit->UseSkillAndPlayAni(RoleNews::UniqueSkillId,
                             onCard ? Action<>::Of<&BattleMainMono::FireComplete>(Hud()) : Action<>());
}

// ---- what the board shows

void BattleManager::HideAllTip() {
    HOOK(this);
    const bool byComputer = Tol::inst().isAIEnable(actGroup());
    EachCellView(*this, [&](TerrainMono& view) {
        view.HideMoveTip();
        view.HideAttackTip();
        if (byComputer)
            view.ShowNoneFrame();
        else
            view.ShowThinFrame();
    });
}

void BattleManager::HideAllAtkTip() {
    HOOK(this);
    EachCellView(*this, [](TerrainMono& view) {
        view.HideAttackTip();
        if (RoleNews* unit = view.news()->m_roleNews; TolvanExtensions::IsHaveMono(unit)) unit->m_roleMono->HideSign();
    });
}

void BattleManager::HideAllSign() {
    HOOK(this);
    EachUnitView(*this, [](RoleNews&, RoleMono& view) { view.HideSign(); });
}

void BattleManager::SetDarker(const std::vector<int>* lights) {
    HOOK(this, lights);
    if (!lights) {
        // If the next effect follows within a few frames, the units that it darkens again would flicker.
        if (!HasTimer(Brightening)) CallAfter(0.1f, Action<>::Of<&BattleManager::Brighten>(this), Brightening);
        return;
    }
    CancelTimer(Brightening);
    EachUnitView(
        *this, [&](RoleNews& unit, RoleMono& view) { view.ColorDarker(!std::ranges::count(*lights, unit.newsID())); });
}

void BattleManager::Brighten() {
    CancelTimer(Brightening);
    EachUnitView(*this, [](RoleNews&, RoleMono& view) { view.ColorDarker(false); });
}

void BattleManager::SetRoleDarker(const Roles* darkers) {
    HOOK(this, darkers);
    if (HasTimer(Brightening)) Brighten();
    EachUnitView(*this, [&](RoleNews& unit, RoleMono& view) {
        if (unit.group() == EnemySide && unit.isLive())
            view.ColorDarker(darkers && std::ranges::count(*darkers, &unit));
    });
}

void BattleManager::ShowTime(const std::vector<SkillTarget>* targetList, RoleNews* skiller, bool showDead,
                             bool onlyNew) {
    HOOK(this, targetList, skiller, showDead, onlyNew);
    Roles units = AllRoles();
    for (auto& [_, dead] : deadRoleDic) units.push_back(dead);
    const int hide = engine::LayerOf(LayerConst::hide);
    for (RoleNews* unit : units) {
        if (!unit->m_roleMono || (showDead && !unit->isLive())) continue;
        const bool hidden = unit->m_roleMono->Owner().Layer() == hide;
        const bool wanted = unit == skiller || (targetList && std::ranges::count(*targetList, SkillTarget(unit)));
        if ((onlyNew || hidden) && wanted == hidden) unit->m_roleMono->HideOrShowBody(wanted);
    }
}

void BattleManager::NormalLayer() {
    HOOK(this);
    EachUnitView(*this, [](RoleNews&, RoleMono& view) {
        if (!view.isBodyNull()) view.HideOrShowBody(true);
    });
}

void BattleManager::ShowPathPoint(const std::vector<Vector2>& points, bool isShow) {
    HOOK(this, points, isShow);
    if (isShow) SoundPlay(PathSound);
    EachCellView(*this, [&](TerrainMono& view) { view.ShowPoint(points, isShow); });
}

void BattleManager::PlayMoveEff(SceneObject& role) {
    HOOK(this, role);
    if (!eff_moveLight) return;
    SetParentZero(eff_moveLight.get(), &role);
    engine::ParticleSystem::PlayBelow(*eff_moveLight);
}

void BattleManager::StopMoveEff() {
    HOOK(this);
    if (!eff_moveLight) return;
    eff_moveLight->GetTransform().SetParent(nullptr);
    engine::ParticleSystem::StopBelow(*eff_moveLight);
}

void BattleManager::TempBattleItem(SceneObject& parent) {
    HOOK(this, parent);
    for (RoleNews* unit : AllRoles()) {
        if (unit->m_roleMono) unit->m_roleMono->GetTransform().SetParent(&parent.GetTransform());
        if (!IsHero(*unit)) RoleGoToDead(unit->newsID(), false);
    }
    for (TerrainNews* cell : AllCells()) {
        if (cell->m_propNews && cell->m_propNews->m_propPlayMono)
            cell->m_propNews->m_propPlayMono->GetTransform().SetParent(&parent.GetTransform());
        cell->m_propNews = nullptr;
        cell->m_roleNews = nullptr;
    }
    // Units that fell as the wave ended haven't shown their death, and would stand around in the next wave.
    for (auto& [_, dead] : deadRoleDic)
        if (dead->m_roleMono) dead->m_roleMono->GetTransform().SetParent(&parent.GetTransform());
    if (m_sceneMonitor) m_sceneMonitor->GotoDead(false);
    m_sceneMonitor = nullptr;
}

// ---- units

RoleNews* BattleManager::GetRoleNews(int newsId) const {
    HOOK_RETURN(this, newsId);
    if (auto live = roleDic.find(newsId); live != roleDic.end()) return live->second;
    if (auto dead = deadRoleDic.find(newsId); dead != deadRoleDic.end()) return dead->second;
    return m_sceneMonitor && m_sceneMonitor->newsID() == newsId ? m_sceneMonitor : nullptr;
}

RoleMono* BattleManager::GetRoleMono(int newsID) const {
    HOOK_RETURN(this, newsID);
    RoleNews* unit = GetRoleNews(newsID);
    return unit ? unit->m_roleMono.get() : nullptr;
}

RoleNews* BattleManager::GetRoleNewsByShowPlace(Vector2 showPlace) const {
    HOOK_RETURN(this, showPlace);
    for (auto& [_, unit] : roleDic)
        if (unit->IsInPlace(showPlace)) return unit;
    return nullptr;
}

bool BattleManager::IsActRole(RoleNews* news) {
    HOOK_RETURN(this, news);
    return State().IsActRole(news) && news->isLive();
}

BattleManager::Roles BattleManager::AllRoles() const {
    return RolesWhere(roleDic, [](RoleNews&) { return true; });
}

BattleManager::Roles BattleManager::FightHeroes() const {
    HOOK_RETURN(this);
    auto isOwn = [](RoleNews& unit) { return unit.group() == PlayerSide && unit.m_HeroInfo; };
    Roles heroes = RolesWhere(roleDic, isOwn);
    for (RoleNews* fallen : RolesWhere(deadRoleDic, isOwn)) heroes.push_back(fallen);
    return heroes;
}

BattleManager::Roles BattleManager::RoleNewsList() const {
    HOOK_RETURN(this);
    return RolesWhere(roleDic, IsHero);
}

BattleManager::Roles BattleManager::GetEnemyRoleNews(RoleNews* roleNews) const {
    HOOK_RETURN(this, roleNews);
    return RolesWhere(roleDic, [&](RoleNews& unit) { return unit.group() != roleNews->group() && unit.isLive(); });
}

BattleManager::Roles BattleManager::GetGroupRoleNews(int groupId) const {
    HOOK_RETURN(this, groupId);
    return RolesWhere(roleDic, [&](RoleNews& unit) { return unit.group() == groupId && unit.isLive(); });
}

std::vector<RoleMono*> BattleManager::GetGroupRoleMonos(int groupId) const {
    HOOK_RETURN(this, groupId);
    std::vector<RoleMono*> views;
    for (RoleNews* unit : GetGroupRoleNews(groupId))
        if (unit->m_roleMono) views.push_back(unit->m_roleMono.get());
    return views;
}

// ---- cells

const OrderedMap<Vector2, TerrainNews*>& BattleManager::m_battleItemDic() const {
    using Cells = OrderedMap<Vector2, TerrainNews*>;
    HOOK_RETURN_KEPT(Cells, this);
    static const OrderedMap<Vector2, TerrainNews*> none;
    auto* board = Tol::inst().nodeManager.get();
    return board ? board->dic_terrainNews : none;
}

std::vector<TerrainNews*> BattleManager::AllCells() const {
    std::vector<TerrainNews*> cells;
    cells.reserve(m_battleItemDic().size());
    for (auto& [_, cell] : m_battleItemDic()) cells.push_back(cell);
    return cells;
}

TerrainNews* BattleManager::GetTerrain(Vector2 place) const {
    HOOK_RETURN(this, place);
    return State().GetTerrainNews(place);
}

std::vector<TerrainNews*> BattleManager::GetAllTerrainNewsWithEff() const {
    HOOK_RETURN(this);
    auto cells = AllCells();
    std::erase_if(cells, [](TerrainNews* cell) { return !cell->m_terrainData(); });
    return cells;
}

std::vector<PropNews*> BattleManager::GetAllPropNews() const {
    HOOK_RETURN(this);
    std::vector<PropNews*> props;
    for (auto& [_, cell] : m_battleItemDic())
        if (cell->m_propNews) props.push_back(cell->m_propNews);
    return props;
}

std::vector<Vector2> BattleManager::GetCanGoto(RoleNews* roleNews) const {
    HOOK_RETURN(this, roleNews);
    std::vector<Vector2> places;
    for (auto& [place, cell] : m_battleItemDic())
        if (cell->isEnter(roleNews, false)) places.push_back(place);
    return places;
}

bool BattleManager::GetCurrentPositionTerrain(Vector3 point, Vector2& place) const {
    HOOK_RETURN(this, point, engine::hook::Out(place));
    for (auto& [at, cell] : m_battleItemDic()) {
        const Vector3 middle = cell->GetTransform().Position();
        if (std::abs(middle.x - point.x) > m_halfDir || std::abs(middle.y - point.y) > m_halfDir) continue;
        place = at;
        return true;
    }
    place = {0, 0};
    return false;
}

// ---- random numbers

float BattleManager::RandomValue() {
    HOOK_RETURN(this);
    float value = 0;
    int& cursor = m_protoCampaign().RandomPlus;
    cursor = Tol::inst().RandomValue(cursor, value);
    return value;
}

int BattleManager::RandomRange(int min, int max) {
    HOOK_RETURN(this, min, max);
    return min + int(std::floor(RandomValue() * float(max - min)));
}

float BattleManager::RandomRange(float min, float max) {
    HOOK_RETURN(this, min, max);
    return RandomValue() * (max - min) + min;
}

bool BattleManager::GetRandomPlace(RoleNews* role, const OrderedSet<Vector2>* v2s, Vector2& outV2) {
    HOOK_RETURN(this, role, v2s, engine::hook::Out(outV2));
    auto isFree = [&](TerrainNews* cell) { return cell && !cell->m_roleNews && cell->isEnter(role, false); };
    std::vector<Vector2> places;
    for (auto& [place, cell] : m_battleItemDic())
        if (place != role->m_place && !(v2s && v2s->contains(place)) && isFree(cell)) places.push_back(place);
    if (places.empty() && v2s)
        for (Vector2 place : *v2s)
            if (isFree(GetTerrain(place))) places.push_back(place);
    if (places.empty()) places = GetCanGoto(role);

    outV2 = {0, 0};
    if (places.empty()) return false;
    std::ranges::stable_sort(places, [](Vector2 a, Vector2 b) { return SortLefttoRight(a, b) < 0; });
    if (role->group() == EnemySide) std::ranges::reverse(places);
    outV2 = places.at(size_t(RandomRange(0, std::min(int(places.size()), LandingChoices))));
    return true;
}

int BattleManager::SortLefttoRight(Vector2 data1, Vector2 data2) {
    HOOK_RETURN(data1, data2);
    return data1.x < data2.x ? -1 : data1.x > data2.x;
}
