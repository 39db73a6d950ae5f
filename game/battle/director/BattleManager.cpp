// The set-up: the mission, the lay-out of a wave, and the units' views.
#include "game/battle/director/BattleManager_steps.h"

#include "engine/cutscene/Cutscene.h"
#include "game/assets/loading/PreLoad.h"
#include "game/battle/BattleConfigExtra.h"
#include "game/battle/ai/AICommander.h"
#include "game/battle/ai/AIManager.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/director/WaveLayout.h"
#include "game/battle/effects/BaseSkillEff.h"
#include "game/battle/effects/SkillEffPlay.h"
#include "game/battle/view/EffLiveMono.h"
#include "game/config/rows/SkillRows.h"
#include "game/config/rows/TextRows.h"
#include "game/data/DataCenter.h"
#include "game/facade/StartTestData.h"
#include "game/net/Request.h"
#include "game/net/wire/BattleRecords.h"
#include "game/net/wire/Enumerations.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"

using namespace director;
using namespace Tolvan::W5::Common;

CLASS(BattleManager, Base<BaseMono>, engine::Kept<BattleManager::Private>,
      KEEPS(BattleManager, m_chapter, m_playerAttrPro, m_monsterAttrPro, list_BattleBuff, m_tollgate, roleDic,
            deadRoleDic, m_sceneMonitor, m_newRoleNewsIDs, m_roleInitNum, tollgateIDs, startcs, charlist, go4cslist,
            listcount, m_aniDialog, m_ui_dialog, m_DialogStoryMono, m_Cutscene, weatherEffes, m_readyRoles,
            propRefreshDic, propNumDic, m_skillStack, m_currentPlay, m_skillPlayEndAct, speedLine, m_newBreakIds,
            list_playDead, list_deadTrigger, list_killTrigger, eff_moveLight, m_endReq, act_battleEnd2),
      Call<&BattleManager::m_mission>, Call<&BattleManager::m_wave>, Call<&BattleManager::m_halfRound>,
      Call<&BattleManager::Round>, Call<&BattleManager::actGroup>, Call<&BattleManager::currentRole>,
      Call<&BattleManager::GetRoleNews>, Call<&BattleManager::GetGroupRoleNews>, Call<&BattleManager::FightHeroes>,
      Call<&BattleManager::GetTerrain>, Call<&BattleManager::GetAttrPro>, Call<&BattleManager::RandomValue>,
      Call<&BattleManager::CreatProp>, Call<&BattleManager::AddNewRole>, Call<&BattleManager::ActionNet>,
      Call<&BattleManager::StartSkillPlay>, Call<&BattleManager::BattleEnd>, Call<&BattleManager::GiveUp>,
      Call<&BattleManager::SlowPlay>, Call<&BattleManager::StopWeather>, Member<&BattleManager::m_tollgateId>,
      Member<&BattleManager::m_chaosLevel>, Member<&BattleManager::IsFlyed>,
      Member<&BattleManager::m_isPlayAniOrDialog>, Member<&BattleManager::m_isEnterNoClear>,
      Member<&BattleManager::currentMap>, Member<&BattleManager::m_deading>, Member<&BattleManager::challengeSucc>);

namespace {
enum { OpenModeEntered = 75000033, ExamEntered = 75000035 }; // attribution events
enum { ForFoes = 2, ForTeam = 3, ForBosses = 4 };            // who gets a battle buff
std::vector<float> ReadFactors(const MissionData& mission, const std::string& text) {
    const auto read = BaseData::SplitListToDict<float>(text, '|');
    std::vector<float> factors(MissionFactors, 1);
    for (int index = 0; !text.empty() && index < int(MissionFactors); ++index) {
        if (read.contains(index))
            factors[size_t(index)] = read.at(index);
        else
            engine::LogError("MissionData {0}: \"{1}\" lacks the factor {2}", mission.id, text, index);
    }
    return factors;
}

void AddUnit(BattleManager& director, int actorId, int group, Ptr<HeroInfo> hero, Vector2 place) {
    RoleNews* unit = RoleNews::Create(actorId, group, std::move(hero), 0);
    if (!unit) return;
    unit->PlaceTo(place);
    director.roleDic[unit->newsID()] = unit;
}

void AddTeamUnit(BattleManager& director, const WaveLayout& layout, size_t slot, int actorId, Ptr<HeroInfo> hero) {
    if (slot < layout.team.size() && layout.team[slot])
        AddUnit(director, actorId, PlayerSide, std::move(hero), *layout.team[slot]);
    else
        engine::LogError("TollgateData {0}: playerPosition has no cell for {1}", director.m_tollgateId, actorId);
}

void PlaceSurvivors(BattleManager& director, const WaveLayout& layout) {
    constexpr int trialSlot = 1;
    const auto heroes = director.RoleNewsList();
    std::vector<int> slots;
    for (RoleNews* hero : heroes)
        slots.push_back(director.m_mission()->type == TrialMission
                            ? trialSlot
                            : director.GetReadyIndex(hero->m_HeroInfo ? hero->m_HeroInfo->Id : hero->FirstActorID()));
    // A hero who isn't in the team's record takes the first place that no other survivor has.
    for (int& slot : slots)
        for (int free = 0; slot < 0 && free < WaveLayout::TeamSize; ++free)
            if (!std::ranges::count(slots, free)) slot = free;

    for (size_t i = 0; i < heroes.size(); ++i) {
        const bool hasCell = slots[i] >= 0 && layout.team[size_t(slots[i])];
        heroes[i]->PlaceTo(hasCell ? *layout.team[size_t(slots[i])] : heroes[i]->m_realPlace());
        heroes[i]->RoleReset();
    }
}

void PlaceTeam(BattleManager& director, const WaveLayout& layout) {
    const auto& team = Session().m_myTeam;
    int levels = 0, count = 0;
    for (auto& hero : team)
        if (hero) {
            levels += hero->Level;
            ++count;
        }
    director.m_chaosLevel = count ? levels / count : 0;
    for (size_t slot = 0; slot < team.size(); ++slot)
        if (team[slot]) AddTeamUnit(director, layout, slot, team[slot]->Id, team[slot]);
}

void PlaceTrialTeam(BattleManager& director, const WaveLayout& layout) {
    auto& trials = Tol::inst().m_StartTestData;
    if (!trials) return;
    auto& lineUp = Tol::inst().GetExcelData<SysconfData>(trials->GetPlayerConfigId());
    if (!lineUp) return;
    const auto actors = engine::Split(lineUp->value, "|");
    for (size_t slot = 0; slot < actors.size(); ++slot)
        if (const int actorId = engine::ToInt(actors[slot])) AddTeamUnit(director, layout, slot, actorId, nullptr);
}

void PlaceEnemies(BattleManager& director, const WaveLayout& layout) {
    const auto& rivals = Session().m_enemyTeam;
    const auto& chapter = director.m_chapter;
    const bool isFought = chapter && (chapter->Is(ChapterType::Exam) || chapter->Is(ChapterType::FriendChallenge2));
    for (auto& enemy : layout.enemies) {
        const bool isRival = isFought && size_t(enemy.entry) < rivals.size();
        Ptr<HeroInfo> hero = isRival ? rivals[size_t(enemy.entry)] : nullptr;
        if (hero || enemy.actorId) AddUnit(director, enemy.actorId, EnemySide, hero, enemy.place);
    }
}

// Call it when one of the wave's first views is ready. After the last one the wave begins.
void CountFirstView(BattleManager& director) {
    if (--director.m_roleInitNum == 0)
        director.TriggerMoreRole(TRIGGER::INIT, Step<&BattleManager::BattleStartGoon>(&director), true);
}
} // namespace

BattleManager::BattleManager() = default;
BattleManager::~BattleManager() = default;

void BattleManager::OnCreate() {
    HOOK(this);
    Tol::inst().battleManager = this;
    m_preload = std::make_shared<PreLoad>(this);
}

void BattleManager::Start() {
    HOOK(this);
    engine::LogInfo("Battle Init ......");
    Setm_halfRound(1);
    SetisActing(true);
    State().AutoType = State().TotalRound = 0;

    using Listener = Tol::NotifyDelegate;
    RegisterDataProccessCallBack(OperationCode::CloseBattle,
                                 Tol::OnProccessRequestFinish::Of<&BattleManager::NetCloseBatlle>(this));
    AddNotifyListener(NotifyConst::CLICK_TERRAIN, Listener::Of<&BattleManager::OnClickTerrain>(this));
    AddNotifyListener(NotifyConst::ROUND_CLEAR, Listener::Of<&BattleManager::RoundClear>(this));
    AddNotifyListener(NotifyConst::SKILL_CLICK, Listener::Of<&BattleManager::OnClickSKill>(this));
    AddNotifyListener(NotifyConst::START_LOADSHOW, Listener::Of<&BattleManager::StartLoadShow>(this));
    AddNotifyListener(NotifyConst::BATTLE_ROLE_DEAD, Listener::Of<&BattleManager::RoleDeadEnd>(this));
    AddNotifyListener(NotifyConst::OPERATION_REQUEST_ERROR, Listener::Of<&BattleManager::OnRequestRefused>(this));

    if (!eff_moveLight) {
        eff_moveLight = AddChildSync("t_eff1_movelight");
        StopMoveEff();
    }
    InitSence();
}

void BattleManager::OnDestroy() {
    HOOK(this);
    charlist.clear();
    go4cslist.clear();
    if (m_preload) m_preload->Unload();
    BaseMono::OnDestroy();
    SkillPlayReset();
    DestroyAI();
    if (Tol::inst().battleManager != this) return;
    // A battle that is left half-way must not leave its speed, a press on the board or pointers into itself behind.
    Tol::inst().m_battleConfigExtra().Stop();
    State().Reset();
    Tol::inst().battleManager = nullptr;
}

void BattleManager::InitSence() {
    HOOK(this);
    State().Reset(); // before the HUD asks whether the battle is decided
    if (!m_mission()) return TellNoBattle(*this);
    InitAI();
    if (Hud()) Hud()->BtnInit();
    currentMap = AddChildSync(m_mission()->backGround);
    if (!currentMap) return TellNoBattle(*this); // its camera is the only one that sees the board
    Centre().SetMainCamAndElse();
    InitSenceNodeEnd();
}

// ---- the computer player

void BattleManager::InitAI() {
    HOOK(this);
    AIManager().Initialize();
}

AIManager& BattleManager::AIManager() {
    HOOK_RETURN(this);
    if (!l_aiManager) l_aiManager = &SceneObject::Make("AIManager").Add<::AIManager>();
    return *l_aiManager;
}

void BattleManager::DestroyAI() {
    HOOK(this);
    if (!l_aiManager) return;
    // Stops the trees first, because a tree that ends with its unit's view would start the next unit.
    for (auto& [_, commander] : l_aiManager->AICommanders)
        if (commander) commander->StopAI();
    Destroy(&l_aiManager->Owner());
    l_aiManager = nullptr;
}

bool Tol::isAIEnable(int groupID) const {
    HOOK_RETURN(this, groupID);
    return battleManager && battleCenter && battleManager->AIManager().isEnable(groupID);
}

// ---- the mission

Ptr<MissionData> BattleManager::m_mission() {
    HOOK_RETURN(this);
    if (mission) return mission;
    Tol& tol = Tol::inst();
    ProtoCampaign& record = m_protoCampaign();
    if (record.MissionId == 0) record.MissionId = Session().missionID;
    mission = tol.GetExcelData<MissionData>(record.MissionId);
    if (!mission) return mission;

    m_playerAttrPro = ReadFactors(*mission, mission->playerAttrPro);
    m_monsterAttrPro = ReadFactors(*mission, mission->monsterAttrPro);
    RandomBattleBuff(mission->SkillRandId);
    record.ChaosId = Session().chaosId;
    if (mission->chapter > 0) m_chapter = tol.GetExcelData<ChapterData>(mission->chapter);
    if (IsCVC()) Notify(NotifyConst::TRACK_EVENT, {int(ExamEntered)});
    if (m_chapter && m_chapter->Is(ChapterType::FriendChallenge))
        Notify(NotifyConst::TRACK_EVENT, {int(OpenModeEntered)});
    m_isEnterNoClear = !DataCenter::Instance()->IsSectionClear(Session().missionID);
    m_isPlayAniOrDialog = mission->type == TrialMission || m_isEnterNoClear || tol.m_isPlayMoreTimes();
    return mission;
}

bool BattleManager::IsCVC() const {
    HOOK_RETURN(this);
    return m_chapter && m_chapter->Is(ChapterType::Exam);
}

float BattleManager::GetAttrPro(int index, int group) {
    HOOK_RETURN(this, index, group);
    if (!mission && !m_mission()) return 0;
    return (group == PlayerSide ? m_playerAttrPro : m_monsterAttrPro).at(size_t(index));
}

void BattleManager::RandomBattleBuff(const std::string& randomIDs) {
    HOOK(this, randomIDs);
    for (auto& [_, id] : BaseData::SplitToInt32List(randomIDs, '|')) {
        auto& row = Tol::inst().GetExcelData<SkillrandData>(id);
        if (!row) continue;
        std::vector<std::array<int, 2>> entries; // an effect, and the sum of the weights up to its own
        int sum = 0;
        for (auto& entry : BaseData::SplitToStringList(row->skilleffId, '|')) {
            const auto fields = BaseData::SplitToInt32List(entry, '*');
            if (!fields.contains(0) || !fields.contains(1)) {
                engine::LogError("SkillrandData {0}: \"{1}\" can't be read", id, entry);
                continue;
            }
            sum += fields.at(1);
            entries.push_back({fields.at(0), sum});
        }
        const int drawn = RandomRange(0, sum);
        auto chosen = std::ranges::find_if(entries, [&](auto& entry) { return entry[1] > drawn; });
        if (chosen != entries.end()) list_BattleBuff.push_back({(*chosen)[0], row->effectTarget});
    }
}

// The unit only decides whether an effect runs. Whom the effect hits is up to its own range and targets.
void BattleManager::BattleBuffCheck(RoleNews* unit) {
    HOOK(this, unit);
    const bool inTeam = unit->group() == PlayerSide;
    for (auto [effectId, kind] : list_BattleBuff) {
        if ((kind == ForFoes && inTeam) || (kind == ForTeam && !inTeam)) continue;
        if (kind == ForBosses && (inTeam || !unit->isBoss())) continue;
        BaseSkillEff* effect = State().NewBaseSkillEff(effectId, nullptr);
        if (!effect) continue;
        effect->CheckRangeCurrentAll();
        effect->ExecuteAll(SkillShowEvent::Special, nullptr);
    }
}

// ---- the lay-out of a wave

void BattleManager::InitTollgate() {
    HOOK(this);
    for (auto& weather : std::vector(weatherEffes))
        if (auto* life = weather ? weather->Get<EffLiveMono>() : nullptr) life->WeatherCheck();

    const WaveLayout layout(*m_tollgate);
    for (auto& fault : layout.faults) engine::LogError("TollgateData {0}, {1}", m_tollgateId, fault);
    for (auto& prop : layout.props) propRefreshDic[prop.halfRound].push_back(prop.fields);
    for (int cell = 0; cell < int(layout.terrains.size()); ++cell)
        GetTerrain({float(cell % WaveLayout::Columns), float(cell / WaveLayout::Columns)})
            ->FirstTerrain(layout.terrains[size_t(cell)]);

    // A later wave whose heroes all fell with the last foes gets a fresh team.
    if (!roleDic.empty())
        PlaceSurvivors(*this, layout);
    else if (m_mission()->chapter != 0)
        PlaceTeam(*this, layout);
    else
        PlaceTrialTeam(*this, layout);

    for (auto& monitor : layout.monitor) {
        m_sceneMonitor = RoleNews::Create(monitor.actorId, EnemySide, nullptr, 0);
        if (!m_sceneMonitor) continue;
        m_sceneMonitor->m_place = monitor.place;
        m_protoCampaign().MonitorId = m_sceneMonitor->newsID();
    }
    PlaceEnemies(*this, layout);
    for (auto& neutral : layout.neutrals)
        AddUnit(*this, neutral.actorId, RoleNews::NeutralSide, nullptr, neutral.place);
}

int BattleManager::GetReadyIndex(int heroId) const {
    HOOK_RETURN(this, heroId);
    auto& team = Session().m_protoTeam;
    if (!team) return -1;
    const std::array heroes{team->Hero1, team->Hero2, team->Hero3, team->Hero4};
    auto found = std::ranges::find(heroes, heroId);
    return found == heroes.end() ? -1 : int(found - heroes.begin());
}

int BattleManager::NextNewsID() {
    HOOK_RETURN(this);
    return ++m_protoCampaign().NextNewsId;
}

// ---- the units' views

void BattleManager::InitSencePrefab() {
    HOOK(this);
    m_roleInitNum = 1; // not 0, so that the wave can't begin before this loop has ended
    for (RoleNews* unit : AllRoles()) {
        if (!unit->isLive()) continue;
        Statistics().AddRoleNews(unit);
        ++m_roleInitNum;
        if (unit->m_roleMono)
            unit->m_roleMono->CreateBody();
        else {
            AddNewRole(unit);
            if (!m_newRoleNewsIDs.contains(unit->newsID())) --m_roleInitNum; // it gets no view
        }
    }
    CountFirstView(*this);
}

void BattleManager::AddNewRole(RoleNews* unit) {
    HOOK(this, unit);
    if (roleDic.emplace(unit->newsID(), unit).second) Statistics().AddRoleNews(unit);
    SceneObject* cell = State().GetTerrain(unit->m_place);
    if (!cell)
        return engine::LogError("{0}=={1}==({2:0.0}, {3:0.0}) === is Error", unit->actor->id, unit->actor->NameByWord(),
                                unit->m_place.x, unit->m_place.y);
    auto view = AddChildSync("AI", cell);
    if (!view) return;
    m_newRoleNewsIDs.insert(unit->newsID());
    view->GetOrAdd<RoleMono>().news = unit;
}

void BattleManager::RoleMonoInitEnd(RoleMono* view) {
    HOOK(this, view);
    RoleNews& unit = *view->news;
    if (m_roleInitNum < 1) {
        if (SkillEffPlay* play = nullptr; unit.TriggerSkill(TRIGGER::INIT, play, 0)) m_skillStack.push_back(play);
        m_newRoleNewsIDs.erase(unit.newsID());
        return;
    }
    if (unit.group() != PlayerSide) view->HideOrShowBody(false);
    m_newRoleNewsIDs.erase(unit.newsID());
    CountFirstView(*this);
}

Routine BattleManager::WaitInitRoleEnd() {
    HOOK_ROUTINE(this);
    while (!m_newRoleNewsIDs.empty()) co_await EndOfFrame();
    StartSkillPlay();
}
