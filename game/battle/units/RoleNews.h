// One unit on the board: a hero, a monster, something summoned, or the unseen monitor of a wave. Every rule of the
// battle reads and changes units through this class; what the player sees of one is its RoleMono.
//
// Much of its state lives in a FightUnit, which the battle's record shares. Sides are 0 the player's, 1 the enemy's
// and 3 neutral. Times are values of the half-round counter, on which a full round is 1.
#pragma once
#include "game/Common.h"
#include "game/battle/board/PathTools.h"
#include "game/battle/effects/SkillTarget.h"
#include "game/battle/units/RoleProperty.h"

#include <array>
#include <optional>

class BaseBuff;
class BaseSkillEff;
class BattleMainMono;
class PartNews;
class RoleMono;
class SkillEffPlay;
class SkillTargetInfo;
class TerrainNews;
enum class AniType : int;
enum class EFFECT : int;
enum class TRIGGER : int;
struct ActorshowData;
struct FashionData;
struct SkillData;
struct SkillbuffData;
struct SkillreleaseData;
struct WeaponData;

namespace Tolvan::W5::Common {
struct FightUnit;
}
namespace engine {
class Figure;
}

class RoleNews : public engine::Object {
public:
    static constexpr int PlayerSide = 0, EnemySide = 1, NeutralSide = 3;
    static constexpr int NormalSkillId = 0, UniqueSkillId = -1; // in place of the id of a skill's row

    // ---- a new unit of this battle, not on the board yet. A level below 1 means the hero's, or the mission's. If
    // one of its rows is missing or unreadable, that is logged and the result is null.
    static RoleNews* Create(int _actorID, int _group, Ptr<HeroInfo> _HeroInfo, int _lv);
    void Withdraw(); // removes a unit that won't enter the board from the battle's record
    RoleNews();
    ~RoleNews() override;
    void NormalRoleInit(int _actorID); // takes an actor's rows; values, health and charge are set only the first time
    void CheckRange();                 // takes moves, skills, passives and boss parts from these rows

    // ---- its record
    int newsID() const;
    int FirstActorID() const; // the actor of its own body, even while it has another
    int lv() const;
    int group() const;
    int Hp() const;
    int ShieldValue() const;
    int cdTime() const; // the charge of its unique skill; it keeps growing after the skill is ready
    void SetcdTime(int value);
    int actionTimes() const;
    void SetactionTimes(int value);
    float startRound() const; // when a summoned unit came
    void SetstartRound(float value);
    float duration() const; // how long a summoned unit stays; 0 is for ever
    void Setduration(float value);
    int extraMaxHp() const;
    void SetextraMaxHp(int value);
    int extraAtk() const;
    void SetextraAtk(int value);
    int extraPdef() const;
    void SetextraPdef(int value);
    int extraMdef() const;
    void SetextraMdef(int value);
    int killerNewsId() const; // 0 if nobody has killed it, -1 if the killer isn't a unit
    void SetkillerNewsId(int value);
    int lastRaider() const; // whose normal attack struck it last
    void SetlastRaider(int value);
    bool currentToRight() const;
    void SetcurrentToRight(bool value); // changes the record alone; TurnAround turns the unit
    int fashionId() const;
    void SetfashionId(int value);
    Vector2 m_realPlace() const; // the anchor cell that it holds, see m_place
    void Setm_realPlace(Vector2 value);

    // ---- values, with buffs and the mission's factors
    float Property(PROPERTY _proType) const;
    float GetExtraProperty(PROPERTY _property) const; // what buffs add
    int HpMax() const;
    int Atk() const;
    float HPPercent() const; // 0 to 1
    bool isBoss() const;
    bool isLive() const;

    // ---- its own stream of the table's random numbers
    float RandomValue();
    int RandomRange(int _min, int _max);
    float RandomRange(float _min, float _max);

    // ---- how the computer plays it
    void RefreshAIPlan();
    int GetInitiativeFactor() const;
    int GetSafeFactor() const;
    bool AutoUniqueSkill() const;
    int SkillTendency() const;
    int AttackTendency() const;

    // ---- health and death
    void HPChange(int _hpValue, bool l_effect);         // l_effect: adds the value; otherwise sets it
    void ShieldChange(int _shieldValue, float _maxPer); // a gain is capped at this share of its health, unless 0
    void GotoDead(bool _isTrigger);                     // true: its effects on death may fire
    void Killer(int _newsId, int _skillEffSource);
    void Win();
    void Lose();

    // ---- every half-round, in this order
    void RoundStart();
    void UniqueCD();
    void RoundEnd();
    void ResetInitCD();

    // ---- skills
    int NormalATK_ID() const;
    int SkillForUse_ID() const; // the unique skill, or the normal attack without one
    bool IsCanAttack() const;
    bool IsCanSkill() const;
    bool NextUniqueState() const; // it announces its unique skill, which will be ready in its next turn
    bool IsShowNextSkill() const;
    void CheckUniqueSkill();          // chooses the unique skill; in a chain, the next one
    bool IsCanUseSkill(int _skillID); // if true, also makes it the current skill and fixes its targets
    bool IsCanExecuteSkill(const BaseSkillEff* _baseSkillEff) const;

    // ---- a cast: each phase puts its plays on the director's stack and goes on when that is empty. Returns 1, or 0 if
    // it is refused; `_callBackAct` runs at the end in both cases.
    float UseSkillAndPlayAni(int _skillID, Action<> _callBackAct = {});
    void CurrentSkillMain();
    void CurrentSkillAfter();
    void TargetHurtAfter();
    void SkillEndBack();
    void ClearAllSkillEffFightInfo();
    void ClearSkillEffFightInfo();

    // ---- what would happen, without playing anything
    std::vector<Vector2> CheckSkillTargets(Vector2 _index, const SkillData& _skill, bool _toRight);
    std::vector<Vector2> CheckSkillEffTargets(Vector2 _index, int effdata_id, bool _toRight);
    std::vector<BaseSkillEff*> GetTriggerSkillEffs_NormalAttack();
    std::vector<BaseSkillEff*> GetTriggerSkillEffs_SkillAttack();
    std::vector<BaseSkillEff*> GetTriggerSkillEffs(); // all that its turn would set off
    void CalTargetInfoNormalATK();
    void CalTargetInfoSkillATK();
    Ptr<SkillTargetInfo> CurrentUseATKinfo() const;

    // ---- its effects, and those that fire at points of the battle
    BaseSkillEff* GetBaseSkillEff(int _skillEffID); // made on first use; null without such a row
    void RecordSkillEff(const std::string& _skillEffStrs);
    void TriggerSetting(const std::string& _skillEffIdStrs);
    void TriggerSetting(int _skillEffId);
    bool IsHaveTrigger(TRIGGER _trigger) const;
    bool TriggerSkill(TRIGGER _trigger, SkillEffPlay*& _skillEffPlay, int _skillSource = 0);
    void GetTriggerSkill(TRIGGER _trigger, std::vector<BaseSkillEff*>& _baseList, int _skillSource = 0);
    static int SortSEInfo(const BaseSkillEff* se1, const BaseSkillEff* se2);
    void TriggerSkillRemove(int _skillEffId);

    // ---- buffs
    bool IsHaveEffect(EFFECT _effect) const;
    BaseBuff* GetBaseBuff(int _buffID) const;
    void AcceptBuff(int _skillBuffID, int _num, BaseSkillEff* _baseSkillEff); // adds stacks; below 0 removes some
    void RemoveEffect(const SkillbuffData& _se);
    void RemoveEffect(EFFECT _effect);  // the first buff of this kind
    void SkillEffFight(bool _isRaider); // changes the stacks of buffs that count blows
    void SkillEffRoundEnd();
    std::vector<BaseBuff*> GetExecuteBuff() const; // those that hurt or heal over time, in their order
    std::vector<BaseBuff*> GetShowBuff() const;    // those with an icon
    void RefreshBuffShowUI();
    void DestroyBuffEffInfo();
    void ReadBuffToDic(OrderedMap<std::string, std::string>& _dic) const;

    // ---- its cells. Units that stand where it is placed are knocked away.
    void PlaceTo(Vector2 _place);
    void Leave();
    TerrainNews* terrain() const;
    OrderedSet<Vector2> GetBodyArea() const; // offsets from its anchor
    bool IsInPlace(Vector2 _place) const;
    bool IsCanEnter(Vector2 _place) const;
    bool IsPartEnter(Vector2 _place) const; // the rest of its body fits around this anchor
    bool IsGroundFor(Vector2 place) const;  // its whole body would fit if the units there were knocked away
    bool FindRoom(Vector2& place) const;    // sets `place` to where the body fits; false if it fits nowhere
    void TurnAround(bool _toRight);

    // ---- moving
    void CheckRoundMoveRange();
    void CalMovableIndexs();
    bool IsCanMove() const;
    bool m_isCanDrag() const;
    bool IsCanMoveTo(Vector2 _target) const;
    // With `_jump` its view walks there and the unit arrives when that ends; otherwise it is there at once.
    void MoveTo(Vector2 _target, bool _jump = false, bool _smoothMove = false, float _moveTime = 0);
    void MoveRun(Vector2 _target);
    PathTools& path() { return new_path; }

    // ---- what it shows on the board
    void ShowMoveRange();
    void ShowCanAttackMoveRange(Ptr<std::vector<Vector2>> _attackVectors);
    void HideMoveRange();
    void ShowAtkRange(bool _showArrow = false);
    void ShowSkillRange(bool _isForeShow = false);
    void HideForeShow();
    void ShowATKInfoRoleDarkerTip(); // the enemies that it can't reach go dark

    // ---- the parts of a boss
    bool isHavePart() const;
    bool HaveBreakPart() const;
    std::vector<PartNews*> GetPartNewsALL() const;
    PartNews* GetPartNewsByPlace(Vector2 _place) const;
    bool GetPartNewsCurrent(int _partID, PartNews*& _part) const;
    bool AttackPlace(Vector2 _place, Vector2& _hitPos) const;
    bool AttackPlaceOrder(const OrderedSet<Vector2>& _sets, Vector2& _hitPos) const;
    std::string AttackPart(int _breakType, int _breakValue, Vector2 _offset); // the bone that was hit, or ""
    void FinalBreakPart(OrderedMap<int, int>& _breakNumDic) const;

    // ---- another body. After ChangeBody, place the unit, then call ChangeReset and SetModel.
    void ChangeBody(int _actorID, float _duration, const std::string& _enterAni);
    void ChangeBodyEnd();
    void ChangeReset();
    void ChangeCheckTrigger();
    void RoleReset(); // for the next wave

    // ---- its looks
    void SetModel(int _actorID, RoleNews* _raider);
    void RefreshFashion();
    void ChangeFashion(Ptr<FashionData> _fashion);
    std::string GetAniName(AniType _aniType) const;
    float GetAniDuration(const std::string& _aniName) const; // seconds; 0 without a view
    float GetAniDuration(AniType _aniType) const;
    void AniDurationSave(const std::string& _aniName, float _duration);
    void CheckSkillAni(engine::Figure& _figure); // for scripts to replace
    void CheckSkillEffAni(engine::Figure& _figure, int _skillEffId);
    void ShowSkillShowEff(); // the lasting effects of buffs and passives, on a new body

    // ---- rows of its present body
    Ptr<HeroInfo> m_HeroInfo; // null for a monster
    Ptr<ActorData> actor;
    Ptr<ActorshowData> actorShow;
    Ptr<FashionData> fashion;
    Ptr<WeaponData> weapon;
    Ptr<SkillData> normalSkill, uniqueSkill, m_passiveSkill;
    std::vector<std::array<int, 2>> m_skillRelease; // what is left of its chain: skills, and 1 if announced
    std::vector<Ptr<SkillreleaseData>> m_actorReleaseList;
    std::vector<int> m_partIDs;
    OrderedMap<int, PartNews*> m_partDic; // including those of earlier bodies
    int m_tollgateID = 0;                 // the wave in which it was made

    // ---- where it is and may go. Three members name its anchor cell:
    //
    //   m_place         where it would act from: ranges, paths and the view follow it. While the player drags the unit
    //                   it is the cell under the finger; otherwise it equals m_realPlace().
    //   m_realPlace()   the cell that it holds on the board. Only PlaceTo changes it.
    //   data_place      the value behind m_realPlace(). No other code uses it.
    Vector2 m_place;
    Vector2 m_lastPlace;                 // before its latest move
    std::vector<Vector2> RoundMoveRange; // the cells of its pattern this turn, reachable or not
    std::vector<Vector2> m_Movables, m_MovablesAndSelf;
    bool m_normalBeforeDir = false; // how it faced before its last normal attack

    // ---- the current cast
    Ptr<SkillData> currentSkill;
    int m_currentSkillId = 0; // for scripts
    std::vector<SkillTarget> m_lastTarget;
    OrderedSet<Vector2> m_lastTargetPlace;
    OrderedMap<RoleNews*, OrderedSet<Vector2>> m_lastTargetBodys; // where targets with parts are hit
    int criticalLevel = 0, dodgeLevel = 0;
    OrderedSet<int> m_usedSkillEff;
    int m_lastSkillNameId = 0; // a passive's name is announced only if it differs from this one
    int CDUpNum = 1;

    // ---- effects and buffs, by the ids of their rows
    OrderedMap<int, OrderedMap<int, BaseSkillEff*>> dic_trigger; // by their TRIGGER first
    OrderedMap<int, BaseBuff*> dic_buffEffect;
    OrderedMap<int, BaseSkillEff*> dic_skillEffDic;
    std::vector<EFFECT> m_effectList; // the kind of each buff
    std::vector<int> m_InvalidTriggerList;
    OrderedMap<int, std::vector<int>> acceptEffectDic; // rows of Eff that the director is to play on it

    // ---- the body that it has taken; 0 in its own
    int ID_4000 = 0;
    float m_startRound_4000 = 0, m_duration_4000 = 0;

    // ---- its view
    Ref<RoleMono> m_roleMono;
    std::string modelName, m_initModelName;
    std::string m_enterAni; // the entrance of the next body
    OrderedMap<std::string, float> dic_aniDuration;
    bool isReadyForUseSkill = false; // the player aims its unique skill
    bool m_ShowALLMoveRange = false, m_ShowCanAttackMoveRange = false;
    Ptr<std::vector<Vector2>> m_attackVectors;
    std::vector<Vector2> list_foreshow;

    // ---- for the computer player
    Ptr<SkillTargetInfo> NormalATKinfo, SkillATKinfo;
    int AI_Initiative_Factor_index = 1, AI_Safe_Factor_index = 1, AI_uniqueSkill_index = 1;
    Signal<> ai_shapeshift_back, ai_move_back; // the view has built a body; it has ended a walk

private:
    void Init(int _actorID, int _group, Ptr<HeroInfo> _HeroInfo, int _lv);
    void RequireRows(int _actorID) const;      // throws if a row that this body needs is missing
    int WeaponIn(const ActorData& body) const; // the hero's own weapon only in its own body
    static Ref<BattleMainMono> Hud();          // null if there is none
    void LoadWeaponSkills();
    std::vector<BaseSkillEff*> EffectsOf(const SkillData& skill);
    int SourceOf(const SkillData& skill); // the source of its main effect, 0 without one
    void PushTrigger(TRIGGER trigger, int skillSource);
    void ForgetTargets();
    void ShowRangeOf(const SkillData& skill, bool foreshow);
    bool IsUnseen() const; // it should have a view and has none
    bool MayFireUniqueSkill() const;
    void ReshapeOnBoard();
    PartNews* PartAt(Vector2 offset) const;

    Ptr<Tolvan::W5::Common::FightUnit> m_fightUnit;
    RoleProperty m_normalRole;
    PathTools new_path{this};
    OrderedSet<Vector2> moveRange;
    Vector2 data_place; // the value behind m_realPlace()
    std::optional<bool> facingBeforeWalk_;
    Action<> m_killBackAct;
    int m_recordUniqueID = 0, m_stigmaSkillId = 0, normalSkillLv = 0;
    bool m_isTriggerInit = false, m_isDead = false, isForeshow = false, m_jumpRange = false, isBattleBuff = false;
    OrderedSet<int> leftOut_;  // effects that could not be made
    Ptr<SkillData> castSkill_; // the one being cast; currentSkill also changes on mere queries

public:
    using Private = MEMBERS(RoleNews, m_fightUnit, m_normalRole, moveRange, data_place, m_killBackAct, m_recordUniqueID,
                            m_stigmaSkillId, normalSkillLv, m_isTriggerInit, m_isDead, isForeshow, m_jumpRange,
                            isBattleBuff);
};
