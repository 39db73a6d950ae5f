// The figures on the stage of the ready screen.
#include "game/facade/CommonWords.h"
#include "game/screens/campaign/ReadyMono.h"

#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "game/battle/director/BattleCache.h"
#include "game/config/TextList.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/framework/base/AniType.h"
#include "game/framework/base/Constants.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/web/ProtocolGame_HttpRequest.h"
#include "game/screens/campaign/Chapters.h"
#include "game/screens/campaign/Teams.h"
#include "game/ui/kit/FigureShelf.h"
#include "game/ui/kit/Numbered.h"
#include "game/ui/kit/SkillSigns.h"
#include "game/ui/widgets/EffectComponents.h"
#include "game/ui/widgets/Followers.h"

static constexpr int BreakKinds = 5;
static constexpr const char *OwnPoint = "self_0{0}", *FoePoint = "enemy_0{0}";

static void Idle(SceneObject* model, int actorId) {
    BaseMono::PlaySkeletonAni(model, 0, TolvanExtensions::GetActorAniName(actorId, AniType::IDLE2), true);
}

static void Stand(SceneObject& model, int actorId, int order) {
    auto& actor = Tol::inst().GetExcelData<ActorData>(actorId);
    auto& show = Tol::inst().GetExcelData<ActorshowData>(actor ? actor->actorShowId : 0);
    const float size = show ? show->setModelSize : 1;
    float further = 0; // a figure several cells wide has its feet in the first, but should stand in the middle
    if (show)
        for (auto& cell : engine::Split(show->formRange, "|")) further = std::max(further, Lenient::Point(cell).x);
    model.GetTransform().SetLocalPosition({-further / 2 * Tol::Dir * size, 0, 0});
    model.GetTransform().SetLocalEuler({});
    model.GetTransform().SetLocalScale({size, size, size});
    BaseMono::Setlayer(model, LayerConst::Terrain);
    if (auto* renderer = model.Get<engine::Renderer>()) renderer->order = order;
    Idle(&model, actorId);
}

// Shows or removes the ring under somebody's feet.
static void ShowRing(Ref<SceneObject>& ring, bool shown, const char* effect, SceneObject* point, int order) {
    if (!shown) return BaseMono::DestroyEnhance(std::exchange(ring, nullptr).get());
    if (ring) return;
    ring = BaseMono::AddChildSync(effect, point);
    if (ring) ring->GetOrAdd<ParticleOrderMono>().SortingOrder(order);
}

SceneObject* ReadyMono::Point(std::string_view name, int slot) {
    return Numbered(*m_backNode, name, slot).SceneObject().get();
}

void ReadyMono::Stage(std::string_view name, int slot, const std::string& model, Action<SceneObject&> arrived) {
    FigureShelf& shelf = FigureShelf::Of(Numbered(*m_backNode, name, slot));
    if (model.empty()) return shelf.Clear();
    shelf.onShown = std::move(arrived);
    shelf.Want(model);
    shelf.Prune();
    shelf.Show(model, {});
}

SceneObject& ReadyMono::MakePlate(const UINode& pattern, SceneObject& point, int place) {
    SceneObject& plate = pattern.SceneObject()->Copy(n.obj_nameParent.SceneObject().get());
    plate.GetTransform().SetSiblingIndex(place);
    plate.GetOrAdd<UIFollower>().SetFollower(&point.GetTransform(), l_camera, m_nameDownPos);
    return plate;
}

// ---- the team

void ReadyMono::GetTeamBack(Ptr<Request> request) {
    HOOK(this, request);
    if (teams::Saved(teamid)) return SaveTeamBack(request);
    const auto [first, second, third, fourth] = teams::FirstFour();
    Setprot(engine::New<teams::ProtoTeam>(
        {.Id = teamid, .Hero1 = first, .Hero2 = second, .Hero3 = third, .Hero4 = fourth}));
    send::SaveTeam(teamid, first, second, third, fourth);
}

void ReadyMono::SaveTeamBack(Ptr<Request> request) {
    HOOK(this, request);
    if (const auto team = teams::Saved(teamid)) Setprot(team);
    SetTeamMembers();
}

void ReadyMono::SetTeamMembers() {
    HOOK(this);
    const teams::Heroes heroes = teams::Of(teams::Fit(prot()));
    m_totalLevel = 0;
    int count = 0;
    for (int slot = 0; slot < Slots; ++slot) {
        const int id = heroes[slot];
        RefreshMyNameStyle(slot, id);
        ShowRing(m_myShowEffs[slot], id > 0, "eff1_heroaura1", Point(OwnPoint, slot), m_selfOrder[slot] - 1);
        if (id < 1) {
            Stage(OwnPoint, slot, "");
            continue;
        }
        AddMyModel(slot, id);
        if (const auto hero = GetHeroInfo(id)) m_totalLevel += hero->Level;
        ++count;
    }
    ProtocolGame_HttpRequest::POST_API_SECTION_RANK(sectiondata()->id, count ? m_totalLevel / count : 0);
}

void ReadyMono::AddMyModel(int slot, int heroId) {
    HOOK(this, slot, heroId);
    const std::string model = BattleCache::Inst().GetModelName(heroId, GetHeroInfo(heroId).get(), nullptr);
    if (m_myModels[slot] && m_myModels[slot]->Name() == model) return Idle(m_myModels[slot].get(), heroId);
    Stage(OwnPoint, slot, model, {this, [=, this](SceneObject& made) { AddSelfModelEnd(made, slot, heroId); }});
}

void ReadyMono::AddSelfModelEnd(SceneObject& model, int slot, int heroId) {
    HOOK(this, model, slot, heroId);
    m_myModels[slot] = &model;
    Stand(model, heroId, m_selfOrder[slot]);
}

void ReadyMono::RefreshMyNameStyle(int slot, int heroId) {
    HOOK(this, slot, heroId);
    auto& plate = myNameStyles[slot];
    if (!plate) plate = &BaseNode::Of<MynamestyleNode>(MakePlate(n.MyNameStyle, *Point(OwnPoint, slot), 3 - slot));
    const auto hero = heroId > 0 ? GetHeroInfo(heroId) : nullptr;
    plate->Owner().SetActive(bool(hero));
    if (!hero) return;
    auto& weapon = Tol::inst().GetExcelData<WeaponData>(hero->Weapon);
    const auto effect = weapon ? TolvanExtensions::Skill(*weapon, hero.get()) : nullptr;
    plate->spr_my_destroypart.freshSprite(skill_signs::Break(effect ? effect->breakType : 0));
    plate->lbl_myName.text(hero->Prototype->NameByWord());
    plate->lbl_myLv.text(words::LevelInList, hero->Level);
    TolvanExtensions::ShowStar(*plate, hero->Star);
}

// ---- the foes

void ReadyMono::SetEnemyList() {
    HOOK(this);
    for (int kind = 1; kind <= BreakKinds; ++kind) Part("spr_destroypart_{0}", kind).hide();
    enemylist = chapters::Foes(*sectiondata());
}

void ReadyMono::ShowEnemyWig() {
    HOOK(this);
    auto& tol = Tol::inst();
    SetEnemyList();
    const auto hasParts = [&](int actor) { return !tol.GetExcelData<ActorData>(actor)->plug.empty(); };
    bool nothingBreaks = std::ranges::none_of(enemylist, hasParts);
    if (const std::string& kinds = sectiondata()->attributes; kinds != "0") { // "0" keeps them secret
        const auto breaks = [&](int kind) {
            const UINode& icon = Part("spr_destroypart_{0}", kind);
            if (!icon) return;
            icon.show();
            nothingBreaks = false;
        };
        for (auto& [place, kind] : BaseData::SplitToInt32List(kinds, '|')) breaks(kind);
        for (int actor : enemylist)
            for (auto& [place, id] : BaseData::SplitToInt32List(tol.GetExcelData<ActorData>(actor)->plug, '|'))
                if (auto& part = tol.GetExcelData<BosspartData>(id)) breaks(part->breakpart);
    }
    if (n.obj_nothingBreaks) n.obj_nothingBreaks.show(nothingBreaks); // content downloaded earlier lacks it

    for (int slot = 0; slot < Slots; ++slot) {
        const int actor = slot < int(enemylist.size()) ? enemylist[slot] : 0;
        const HeroInfo* noHero = nullptr;
        Stage(FoePoint, slot, actor ? BattleCache::Inst().GetModelName(actor, noHero, nullptr) : "",
              {this, [=, this](SceneObject& made) { AddEnemyModelEnd(made, slot, actor); }});
        ShowRing(m_enemyShowEffs[slot], actor != 0, "eff1_foecircle", Point(FoePoint, slot), m_enemyOrder[slot] - 1);
        RefreshEnemyNameStyle(slot, actor);
    }
}

void ReadyMono::AddEnemyModelEnd(SceneObject& model, int slot, int actorId) {
    HOOK(this, model, slot, actorId);
    m_enemyModels[slot] = &model;
    Stand(model, actorId, m_enemyOrder[slot]);
}

void ReadyMono::RefreshEnemyNameStyle(int slot, int actorId) {
    HOOK(this, slot, actorId);
    auto& plate = enemyNameStyles[slot];
    if (!plate)
        plate = &BaseNode::Of<EnemynamestyleNode>(MakePlate(n.EnemyNameStyle, *Point(FoePoint, slot), 6 - slot));
    plate->Owner().SetActive(actorId > 0);
    if (actorId > 0) plate->lbl_enemyName.text(Tol::inst().GetExcelData<ActorData>(actorId)->NameByWord());
}
