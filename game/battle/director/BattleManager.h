// The director of one battle: it lays out the waves, runs the half-rounds, plays every action through one stack of
// skill plays, takes the player's commands, and tells the server how it ended. The board adds it to the game's root;
// everybody reaches it as Tol::inst().battleManager.
//
// Nothing here runs every frame. Each step calls the next, or has the stack run it once all plays are over.
// docs/battle.md lists the places where a step waits for a view.
#pragma once
#include "engine/base/Fields.h"
#include "game/battle/effects/TRIGGER.h"
#include "game/framework/base/BaseMono.h"

#include <array>

class AIManager;
class BaseBuff;
class EffInfo;
class PreLoad;
class PropNews;
class RoleMono;
class RoleNews;
class SkillEffPlay;
class TerrainNews;
struct ChapterData;
struct SkillTarget;
struct TollgateData;

namespace Tolvan::W5::Common {
struct FightUnit;
struct LandInfo;
struct PropInfo;
struct ProtoBattleResult;
struct ProtoCampaign;
} // namespace Tolvan::W5::Common
namespace engine {
class Cutscene;
}

class BattleManager : public BaseMono {
public:
    using Request = Tolvan::W5::Net::Request;
    using Roles = std::vector<RoleNews*>;

    BattleManager();
    ~BattleManager() override;
    void OnCreate() override;
    void Start() override;
    void OnDestroy() override;

    // ================ the set-up
    void InitSence();
    void InitAI();
    ::AIManager& AIManager(); // made on first use
    void DestroyAI();

    Ptr<MissionData> m_mission();           // the first call reads it and draws the battle's random buffs
    bool IsCVC() const;                     // the ranked exam
    float GetAttrPro(int index, int group); // factors of 0 health, 1 attack, 2 defence, 3 magic defence, 4 shield
    void RandomBattleBuff(const std::string& randomIDs);
    void BattleBuffCheck(RoleNews* unit);
    Ptr<ChapterData> m_chapter; // null in a trial
    bool m_isPlayAniOrDialog = false;
    bool m_isEnterNoClear = false;
    std::vector<float> m_playerAttrPro, m_monsterAttrPro;
    std::vector<std::array<int, 2>> list_BattleBuff; // an effect, and for whom: 2 foes, 3 the team, 4 bosses, else all
    Ptr<PreLoad> m_preload;
    Ref<SceneObject> currentMap;

    void InitTollgate();
    int GetReadyIndex(int heroId) const; // the hero's place in the team; -1 if there is none
    int NextNewsID();
    void InitSencePrefab();
    void AddNewRole(RoleNews* unit);
    void RoleMonoInitEnd(RoleMono* view); // call it when the view's body is built, or can't be
    Routine WaitInitRoleEnd();
    Ptr<TollgateData> m_tollgate;
    int m_tollgateId = 0;
    int m_chaosLevel = 0;                       // the team's average level, which intruders get
    engine::ReusingMap<int, RoleNews*> roleDic; // by newsID
    OrderedMap<int, RoleNews*> deadRoleDic;
    RoleNews* m_sceneMonitor = nullptr; // carries the wave's own triggers; on no cell and in no table
    OrderedSet<int> m_newRoleNewsIDs;   // whose views are being built
    int m_roleInitNum = 0;              // how many views the wave's start waits for

    // ================ waves and their openings
    float m_wave(); // 1, 2, 3; an intrusion comes at a half, such as 1.5
    void Setm_wave(float wave);
    bool isFinalWave();
    void InitSenceNodeEnd();
    bool HaveNextTollgate(float& nextWave, int& nextTollgateId);
    void NextWave();
    void ResetBattleData();
    void BattleStartGoon();
    void ShowAllInitChange();
    void CutscenesEnd();
    std::vector<std::string> tollgateIDs;
    bool IsFlyed = false; // the first wave's opening has begun

    void BattleStartCutscene();
    void StartLoadTempModel(Ref<SceneObject> inst, const Value::List& args);
    void StartLoadCS(Ref<SceneObject> inst, const Value::List& args);
    void FinishCS();
    void CharJumpIn();
    Routine JumpIn(Ref<RoleMono> view, float delay);
    Ref<SceneObject> startcs;
    std::vector<Ref<RoleMono>> charlist;
    std::vector<Ref<SceneObject>> go4cslist;
    int listcount = 0;

    void AddDialogEnd(Ref<SceneObject> inst, const Value::List& args);
    void CutSceneEnd(Ref<SceneObject> inst, const Value::List& args); // a mission's show is loaded, and begins
    void PlayAniDialogEnd();
    Ref<SceneObject> m_aniDialog, m_ui_dialog;
    Ref<Component> m_DialogStoryMono;
    Ref<engine::Cutscene> m_Cutscene;

    void WeatherManage();
    void WeatherEnd(EffInfo* effInfo);
    void StopWeather();
    std::vector<Ref<SceneObject>> weatherEffes;

    void LoadShowPoint();
    void LoadShowPoint2(); // goes on after the wave's banner
    Routine PlayBossShow(int index, std::vector<int> bossNewsIds);
    void StartLoadShow(const Value::List& args);
    Routine PlayFrameOpen(Ref<SceneObject> opening);

    // ================ a half-round, step by step
    float m_halfRound();
    void Setm_halfRound(float halfRound);
    int actGroup();
    int Round();
    bool isPlayerGroup();
    bool isActing() const;
    void SetisActing(bool value);

    void NextRound();
    void NextRound2();
    void PlayRoundTurnAniEnd(); // after the HUD's banner
    void RoundTurnAniEnd2();
    Routine RoundTurnAniEnd_ROLE();
    void RoundStartTrigger();
    void RoundStart(); // the side plays, until it raises "round_clear"
    void RoundClear(const Value::List& param);
    void ClearPropTime();
    void ClearTerrainTime();
    void AllnormalBefore();
    void ClearRoleTime();
    void NextRole();
    void UseNormalSkill();
    void BuffCheck();
    Routine ExecuteBuffTrigger(std::vector<BaseBuff*> buffs, RoleNews* unit);
    void RoleUseEnd();
    void TriggerRoundEnd();
    void RoundEnd();
    Routine BossShowNextRange();
    void RoundEnd2();
    RoleNews* actingRole() const; // whose normal attack is due
    Roles m_readyRoles;

    // ---- props. The place (-1, -1) is any free cell; a liveRound of 0 means the row's own.
    void CreatProp(int propID, Vector2 place, float liveRound);
    void CreatProp_load(const Ptr<Tolvan::W5::Common::PropInfo>& propInfo);
    void CreatePropFinal(PropNews* prop);
    void PropUsed(int propId);
    OrderedMap<float, std::vector<std::vector<std::string>>> propRefreshDic; // by half-round: prop, half-round, x, y
    OrderedMap<int, int> propNumDic;                                         // how many of each are on the board

    // ================ the stack of plays
    // Plays what is pushed and all that it sets off, then runs a method of `owner` once.
    template <auto Method> void PlayStackThen(auto* owner) {
        PlayStackThen(Action<>::Of<Method>(owner), engine::NameOf<Method>());
    }
    void PlayStackThen(Action<> next, std::string_view step); // `step` names it in the log
    void TriggerMoreRole(TRIGGER trigger, Action<> nextAct, bool isAllGroup = false, int skillSource = 0);
    void StartSkillPlay();
    void SkillPlayEnd();
    void SkillPlayReset();
    std::vector<SkillEffPlay*> m_skillStack; // the last one plays first
    SkillEffPlay* m_currentPlay = nullptr;
    Action<> m_skillPlayEndAct;
    std::string_view m_skillPlayEndName;

    // ---- what surrounds each effect of a play
    void PlaySkillShow(SkillEffPlay* play);
    Routine SpeedLinePlayEnd(SkillEffPlay* play);
    void PlaySkillShowGoon(SkillEffPlay* play);
    void PlaySkillShowEnd(SkillEffPlay* play);
    Routine PlaySkillShowEnd2(SkillEffPlay* play);
    Ref<SceneObject> speedLine;

    // ---- after each play: broken parts, deaths, their triggers, the end of the battle
    void CheckLive(Action<> nextAct);
    void CheckLive();
    void CheckBreak();
    void CheckLive2();
    void PartNewBreak(int newsId);
    void RoleGoToDead(int newsId, bool isTrigger);
    void KillTriggerCheck(int newsId, int triggerSkillSource);
    void StartPlayDead(RoleNews* roleNews, Action<> act = {});
    void RoleDeadEnd(const Value::List& param);
    bool IsDeadDic(int newsId) const;
    void QuickRoleDead(int group); // does nothing
    std::vector<int> m_newBreakIds, list_playDead, list_deadTrigger;
    std::vector<std::string> list_killTrigger; // "killer|skill source"
    int m_deading = 0;                         // deaths that are being shown

    // Throws the unit onto a random cell, if possible not one of `v2s`.
    void HitFly(RoleNews* role, const OrderedSet<Vector2>* v2s);
    float PlayRoleEff(float waitTime);
    void ClearSkillEffFightInfo();

    // ================ the player's commands on the board
    RoleNews* currentRole() const;
    void SetcurrentRole(RoleNews* role);
    void OnClickTerrain(const Value::List& param); // a cell, as one Vector2
    void OnClickSKill(const Value::List& param);   // a unit, and whether aiming begins
    void ChooseRole(bool isNews, bool isPlayAudio);
    void MoveToComplete();
    void ShowAtkTips(RoleNews* role, float x, float y);
    void SkillRoleShow();
    void ShowCurrentChoose();
    void HideCurrentChoose();
    void ActionNet(int newsId, float x, float y, int skill); // moves the unit; if `skill` is 1, also casts its rune
    void ActionExecute(int newsId, Vector2 place, int skill);

    // ---- what the board shows
    void HideAllTip();
    void HideAllAtkTip();
    void HideAllSign();
    void SetDarker(const std::vector<int>* lights); // darkens everybody else; null soon ends that
    void SetRoleDarker(const Roles* darkers);       // darkens these enemies
    void ShowTime(const std::vector<SkillTarget>* targetList, RoleNews* skiller, bool showDead, bool onlyNew);
    void NormalLayer();
    void ShowPathPoint(const std::vector<Vector2>& points, bool isShow);
    void PlayMoveEff(SceneObject& role);
    void StopMoveEff();
    void TempBattleItem(SceneObject& parent); // clears the board for the next wave; the views go below `parent`
    Ref<SceneObject> eff_moveLight;

    // ---- look-ups; null or empty if nothing matches. Cells come column by column.
    RoleNews* GetRoleNews(int newsId) const; // alive, dead or the monitor
    RoleMono* GetRoleMono(int newsID) const;
    RoleNews* GetRoleNewsByShowPlace(Vector2 showPlace) const;
    bool IsActRole(RoleNews* news);
    Roles AllRoles() const; // a copy, as roleDic may change during a loop over it
    Roles FightHeroes() const;
    Roles RoleNewsList() const; // the heroes on the board
    Roles GetEnemyRoleNews(RoleNews* roleNews) const;
    Roles GetGroupRoleNews(int groupId) const;
    std::vector<RoleMono*> GetGroupRoleMonos(int groupId) const;
    std::vector<TerrainNews*> AllCells() const;
    const OrderedMap<Vector2, TerrainNews*>& m_battleItemDic() const;
    TerrainNews* GetTerrain(Vector2 place) const;
    std::vector<TerrainNews*> GetAllTerrainNewsWithEff() const;
    std::vector<PropNews*> GetAllPropNews() const;
    std::vector<Vector2> GetCanGoto(RoleNews* roleNews) const;
    bool GetCurrentPositionTerrain(Vector3 point, Vector2& place) const; // the cell at a point in the world

    // ---- the battle's own random numbers
    float RandomValue();
    int RandomRange(int min, int max); // below max
    float RandomRange(float min, float max);
    bool GetRandomPlace(RoleNews* role, const OrderedSet<Vector2>* v2s, Vector2& outV2);
    static int SortLefttoRight(Vector2 data1, Vector2 data2);

    // ================ the end
    void BattleEndCheck(bool& end, int& winGroup);
    void CheckResult(int group, const std::string& condition, bool& end, int& winGroup);
    void BattleEnd(int winGroup);
    void GiveUp();
    Routine BattleEnd2(int winGroup);
    void SendResult(); // called again if the server didn't accept it
    void OnRequestRefused(const Value::List& args);
    void NetCloseBatlle(Ptr<Request> request);
    void PlayAniEnd(); // after a dialogue or show: the battle begins, or its result is shown
    void TestEnd();
    void SlowPlay();
    Routine WaitSlowEnd();
    bool IsFinalEnemyDead() const;
    std::vector<int> challengeSucc;                      // medals earned for the first time
    Ptr<Tolvan::W5::Common::ProtoBattleResult> m_result; // null until the battle is over
    Ptr<Request> m_endReq;
    RoutineHandle act_battleEnd2;

    // ================ the record of the battle, and the report
    Tolvan::W5::Common::ProtoCampaign& m_protoCampaign();
    void Setm_protoCampaign(Ptr<Tolvan::W5::Common::ProtoCampaign> record);
    void SetFightUnit(const Ptr<Tolvan::W5::Common::FightUnit>& unit);
    void SetPropInfo(const Ptr<Tolvan::W5::Common::PropInfo>& prop);
    void SetLandInfo(const Ptr<Tolvan::W5::Common::LandInfo>& land);
    void ProtoCampaignNext();
    void GetBattleData();
    void SendNewsToServer();

private:
    void Brighten();

    Ptr<Tolvan::W5::Common::ProtoCampaign> protoCampaign;
    Ptr<MissionData> mission;
    RoleNews* p_currentRole = nullptr;
    Ref<::AIManager> l_aiManager;
    float m_halfDir = Tol::Dir * 0.5f;

public:
    using Private = MEMBERS(BattleManager, protoCampaign, mission, p_currentRole, l_aiManager);
};
