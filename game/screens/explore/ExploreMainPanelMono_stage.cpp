// The stage behind the exploration's screen, and the figures on it.
#include "game/screens/explore/ExploreMainPanelMono.h"

#include "engine/picture/Camera.h"
#include "engine/skeleton/FigureRenderer.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/tween/Tween.h"
#include "game/battle/director/BattleCache.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/data/DataCache.h"
#include "game/data/HeroInfo.h"
#include "game/framework/base/AniType.h"
#include "game/framework/base/Constants.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/framework/extensions/ScreenExtensions.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/net/wire/SocialRecords.h"
#include "game/screens/campaign/Chapters.h"
#include "game/ui/kit/Numbered.h"
#include "game/ui/widgets/EffectComponents.h"
#include "game/ui/widgets/Followers.h"

using Tolvan::W5::Common::ExploreFloorState;

static constexpr float BeforeMarch = 20, AfterMarch = -10, MarchSeconds = 2.5f;
static constexpr float CardLeavesEarlier = 0.7f; // seconds before a hero's animation ends
static constexpr const char* Marker = "self_tip0{0}";

static std::string Idle(int actorId) { return TolvanExtensions::GetActorAniName(actorId, AniType::IDLE2); }

static void Order(SceneObject& effect, int order) { effect.GetOrAdd<ParticleOrderMono>().SortingOrder(order); }

static Ref<SceneObject> AddEffect(const char* name, SceneObject* point, int order, bool shown) {
    const auto effect = BaseMono::AddChildSync(name, point);
    Order(*effect, order - 1); // under the feet of whoever stands there
    effect->SetActive(shown);
    return effect;
}

static void Remove(Ref<SceneObject>& model) { BaseMono::DestroyEnhance(std::exchange(model, nullptr).get()); }

static void Stand(SceneObject& model, int actorId, int order) {
    auto& actor = Tol::inst().GetExcelData<ActorData>(actorId);
    auto& show = Tol::inst().GetExcelData<ActorshowData>(actor->actorShowId);
    const float size = show ? show->setModelSize : 1;
    model.GetTransform().SetLocalEuler({});
    model.GetTransform().SetLocalScale({size, size, size});
    BaseMono::Setlayer(model, LayerConst::Terrain);
    if (auto* renderer = model.Get<engine::Renderer>()) renderer->order = order;
}

// Plays those of the two animations that the figure has, and returns the length of the first.
static float Play(SceneObject& model, const std::string& name, bool loop, const std::string& next = "") {
    auto* figure = model.Get<engine::FigureRenderer>();
    if (!figure || !figure->Ready()) return 0;
    auto* animation = figure->skeleton->FindAnimation(name);
    if (!animation) {
        if (!next.empty()) Play(model, next, true);
        return 0;
    }
    BaseMono::PlaySkeletonAni(&model, 0, name, loop, figure->skeleton->FindAnimation(next) ? next : "");
    return animation->duration;
}

SceneObject* ExploreMainPanelMono::Point(std::string_view name, int slot) {
    return ::Numbered(*m_backNode, name, slot).SceneObject().get();
}

void ExploreMainPanelMono::InitBackGround() {
    HOOK(this);
    if (!m_ui_eff_play) {
        m_ui_eff_play = AddChildSync("ui_eff_herolvup", n.leftSelf.SceneObject().get());
        Setlayer(*m_ui_eff_play, LayerConst::UI);
    }
    if (m_backNode) return;
    m_backNode = &BaseNode::Of<ExplorebackgroundNode>(*AddChildSync(ExplorebackgroundNode::Asset));
    l_camera = m_backNode->maincam.SceneObject()->Get<engine::Camera>();
    l_camera->Owner().GetOrAdd<TolvanEngine::ScaleCamera>();

    const auto follow = [this](const UINode& label, SceneObject* point, float below) {
        label.SceneObject()->GetOrAdd<UIFollower>().SetFollower(&point->GetTransform(), l_camera, {0, -below, 0});
    };
    m_chooseEff = AddEffect("eff1_heroaura3", Point(OwnPoint, 0), m_selfOrder[0], false);
    m_chooseEff_before = AddEffect("eff1_heroaura2", Point(OwnPoint, 0), m_selfOrder[0], false);
    for (int slot = 0; slot < Slots; ++slot) {
        follow(Numbered(OwnLabel, slot), Point(OwnPoint, slot), 0.3f);
        follow(Numbered(FoeLabel, slot), Point(FoePoint, slot), slot < 2 ? 0.3f : 0);
        m_selfHalo[slot] = AddEffect("eff1_heroaura1", Point(OwnPoint, slot), m_selfOrder[slot], true);
        m_enemyHalo[slot] = AddEffect("eff1_foecircle", Point(FoePoint, slot), m_enemyOrder[slot], false);
    }
    const bool marched = Run().Status == ExploreFloorState::PreFight || Run().Status == ExploreFloorState::Reward;
    m_backNode->before.Transform()->SetLocalPosition({marched ? AfterMarch : BeforeMarch, 0, 0});
}

void ExploreMainPanelMono::ResetLastCache() {
    HOOK(this);
    ++run_;
    enemylist.clear();
    m_heroInfos.clear();
    m_myTeam = {};
    m_team = engine::New<ProtoTeam>({});
    HandOverTeam();
    Tol::inst().dataCache->missionID = 0;
    for (int slot = 0; slot < Slots; ++slot) {
        Remove(m_selfModels[slot]);
        Remove(m_enemyModels[slot]);
        Numbered(OwnLabel, slot).text("").hide();
        Numbered(FoeLabel, slot).text("").hide();
    }
    HideHalo(false);
    m_backNode->before.Transform()->SetLocalPosition({BeforeMarch, -0.05f, 0});
    m_loadingModelNum = 0;
}

// Counts the load. Whichever of the two callbacks runs must count it down, and so must a script that replaces
// `AddEnemyModelEnd` or `LoadModelAndPlayEnd`. After a reset neither is called.
void ExploreMainPanelMono::LoadModel(const std::string& name, SceneObject* point, Action<SceneObject&> arrived,
                                     Action<> failed) {
    ++m_loadingModelNum;
    const auto loaded = [=, this, run = run_](Ref<SceneObject> model, const Value::List&) {
        if (run != run_) return DestroyEnhance(model.get());
        model->SetName(name);
        arrived(*model);
    };
    const auto missing = [=, this, run = run_] {
        if (run == run_) failed();
    };
    AddChild(name, point, {this, loaded}, {}, {this, missing});
}

// ---- the team

void ExploreMainPanelMono::RefreshSelfHero() {
    HOOK(this);
    for (int slot = 0; slot < Slots; ++slot) RefreshSelfHeroOne(slot);
}

void ExploreMainPanelMono::RefreshSelfHeroOne(int slot) {
    HOOK(this, slot);
    if (!m_backNode) return;
    Point(Marker, slot)->SetActive(Run().Status == ExploreFloorState::Selection);
    const auto hero = m_myTeam[slot];
    if (!hero) {
        Remove(m_selfModels[slot]);
        Numbered(OwnLabel, slot).hide();
        return;
    }
    const std::string name = BattleCache::Inst().GetModelName(hero->Id, hero.get(), nullptr);
    if (!m_selfModels[slot] || m_selfModels[slot]->Name() != name) {
        LoadModel(name, Point(OwnPoint, slot),
                  {this, [=, this](SceneObject& model) { AddSelfModelEnd(model, slot, hero); }},
                  {this, [this] { FinishShow(0); }});
    } else if (hero->Id == m_playHeroID) {
        m_playHeroID = 0;
        ++m_loadingModelNum;
        PlayRoleChooseEff(slot);
        Perform(slot, hero->Id, "show");
    }
}

void ExploreMainPanelMono::AddSelfModelEnd(SceneObject& model, int slot, Ptr<HeroInfo> hero) {
    HOOK(this, model, slot, hero);
    const bool replaced = bool(m_selfModels[slot]);
    Remove(m_selfModels[slot]);
    m_selfModels[slot] = &model;
    Stand(model, hero->Id, m_selfOrder[slot]);
    Numbered(OwnLabel, slot).show().text(hero->Prototype->NameByWord());
    if (hero->Id != m_playHeroID) return Perform(slot, hero->Id, Idle(hero->Id));
    m_playHeroID = 0;
    PlayRoleChooseEff(slot);
    Perform(slot, hero->Id, replaced ? "show" : TolvanExtensions::GetActorAniName(hero->Id, AniType::DOWN1));
}

void ExploreMainPanelMono::Perform(int slot, int heroId, const std::string& animation) {
    FinishShow(Play(*m_selfModels[slot], GetAniName(heroId, animation), false, Idle(heroId)));
}

void ExploreMainPanelMono::FinishShow(float seconds) {
    if (currentIndex >= 1 && currentIndex <= Cards)
        StartRoutineSafeExt(Wait(currentIndex - 1, false, seconds - CardLeavesEarlier));
    StartRoutineSafeExt(LoadModelAndPlayEnd(seconds));
}

Routine ExploreMainPanelMono::LoadModelAndPlayEnd(float seconds) {
    HOOK_ROUTINE(this, seconds);
    const int run = run_;
    if (seconds > 0) co_await Seconds(seconds);
    if (run == run_) --m_loadingModelNum;
}

std::string ExploreMainPanelMono::GetAniName(int actorId, const std::string& name) {
    HOOK_RETURN(actorId, name);
    if (name == AniConst::RUN1) return TolvanExtensions::GetActorAniName(actorId, AniType::RUN1);
    if (name == AniConst::IDLE1) return TolvanExtensions::GetActorAniName(actorId, AniType::IDLE1);
    if (name == AniConst::DOWN1) return TolvanExtensions::GetActorAniName(actorId, AniType::DOWN1);
    return name;
}

void ExploreMainPanelMono::PlaySelfAni(int slot, const std::string& name, bool loop, const std::string& next) {
    HOOK(this, slot, name, loop, next);
    if (const auto hero = m_myTeam[slot]; hero && m_selfModels[slot])
        Play(*m_selfModels[slot], GetAniName(hero->Id, name), loop, GetAniName(hero->Id, next));
}

Ptr<HeroInfo> ExploreMainPanelMono::GetInitedHero(int heroId) const {
    HOOK_RETURN(this, heroId);
    for (auto& hero : m_myTeam)
        if (hero && hero->Id == heroId) return hero;
    return nullptr;
}

// ---- the foes

void ExploreMainPanelMono::RefreshEnemy() {
    HOOK(this);
    auto& tol = Tol::inst();
    if (Run().SectionID < 1) return;
    tol.dataCache->missionID = Run().SectionID;
    auto& mission = tol.GetExcelData<MissionData>(Run().SectionID);
    if (!mission) return;
    n.lbl_gataTitle.show().text(mission->nameId);
    n.lbl_gateDesc.show().text(mission->describeId);

    enemylist = chapters::Foes(*mission);
    for (int slot = 0; slot < Slots; ++slot) {
        if (slot >= int(enemylist.size())) {
            Remove(m_enemyModels[slot]);
            continue;
        }
        const int actor = enemylist[slot];
        const HeroInfo* noHero = nullptr;
        const std::string name = BattleCache::Inst().GetModelName(actor, noHero, nullptr);
        if (m_enemyModels[slot] && m_enemyModels[slot]->Name() == name) continue;
        LoadModel(name, Point(FoePoint, slot),
                  {this, [=, this](SceneObject& model) { AddEnemyModelEnd(model, slot, actor); }},
                  {this, [this] { --m_loadingModelNum; }});
    }
}

void ExploreMainPanelMono::AddEnemyModelEnd(SceneObject& model, int slot, int actorId) {
    HOOK(this, model, slot, actorId);
    --m_loadingModelNum;
    Remove(m_enemyModels[slot]);
    m_enemyModels[slot] = &model;
    Stand(model, actorId, m_enemyOrder[slot]);
    m_enemyHalo[slot]->SetActive(true);
    Play(model, Idle(actorId), true);
    Numbered(FoeLabel, slot).text(Tol::inst().GetExcelData<ActorData>(actorId)->NameByWord());
}

// ---- effects

void ExploreMainPanelMono::PlayRoleChooseEff(int slot) {
    HOOK(this, slot);
    if (!m_ui_eff_play) return;
    m_ui_eff_play->GetOrAdd<UIFollower>().SetFollower(&Point(OwnPoint, slot)->GetTransform(), l_camera);
    PlayUISkeletonAni(m_ui_eff_play.get(), 0, "in", false);
}

Routine ExploreMainPanelMono::HideEffPlay() {
    HOOK_ROUTINE(this);
    co_await Seconds(0.55f);
    if (m_ui_eff_play) m_ui_eff_play->SetActive(false);
}

void ExploreMainPanelMono::HideChooseEffs() {
    m_showChooseCoroutine.Stop();
    for (auto& effect : {m_chooseEff, m_chooseEff_before})
        if (effect) effect->SetActive(false);
}

Routine ExploreMainPanelMono::ShowChoose(int slot) {
    HOOK_ROUTINE(this, slot);
    if (slot >= 0 && m_chooseEff->Active() && m_chooseEff->Parent() == Point(OwnPoint, slot)) co_return;
    HideChooseEffs();
    if (slot < 0) co_return;
    for (auto& effect : {m_chooseEff, m_chooseEff_before}) {
        SetParentZero(effect.get(), Point(OwnPoint, slot));
        Order(*effect, m_selfOrder[slot] - 1);
    }
    m_chooseEff_before->SetActive(true);
    co_await Seconds(0.3f);
    m_chooseEff_before->SetActive(false);
    m_chooseEff->SetActive(true);
}

void ExploreMainPanelMono::PlayMoveAni() {
    HOOK(this);
    n.obj_info.hide();
    HideHalo(true);
    for (int slot = 0; slot < Slots; ++slot) {
        Point(Marker, slot)->SetActive(false);
        PlaySelfAni(slot, AniConst::RUN1, true);
    }
    const auto arrive = [this] {
        n.obj_info.show();
        for (int slot = 0; slot < Slots; ++slot) PlaySelfAni(slot, AniConst::IDLE1, true);
        ShowHalo();
        WaitPlay(false);
    };
    engine::Tween::LocalX(*m_backNode->before.Transform(), AfterMarch, MarchSeconds)
        .Ease(engine::Ease::Linear)
        .OnComplete({this, arrive});
}

void ExploreMainPanelMono::ShowHalo() {
    HOOK(this);
    for (int slot = 0; slot < Slots; ++slot) {
        m_selfHalo[slot]->SetActive(true);
        Numbered(OwnLabel, slot).show();
        if (!m_enemyModels[slot]) continue;
        m_enemyHalo[slot]->SetActive(true);
        Numbered(FoeLabel, slot).show();
    }
}

void ExploreMainPanelMono::HideHalo(bool all) {
    HOOK(this, all);
    for (int slot = 0; slot < Slots; ++slot) {
        m_enemyHalo[slot]->SetActive(false);
        Numbered(FoeLabel, slot).hide();
        if (!all) continue;
        m_selfHalo[slot]->SetActive(false);
        Numbered(OwnLabel, slot).hide();
    }
}
