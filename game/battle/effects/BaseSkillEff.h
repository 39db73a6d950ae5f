// One row of Skilleff bound to its source, the raider: a unit, a cell, a prop or nothing. Skills, passives, terrain and
// props are all made of these. An effect knows which cells it reaches, whom it would hit there and whether it may be
// used; once a SkillEffPlay has started its show, it acts at the show's events.
//
// One use: a range check, IsCanUse, UpdataEvent until the show's end, CheckUseNum. What an effect does beyond its hits
// is up to the class for its type (SkillEffects.h). BattleCache::NewBaseSkillEff makes them.
#pragma once
#include "game/battle/effects/SkillRanges.h"
#include "game/battle/effects/SkillShowEvent.h"
#include "game/battle/effects/SkillTarget.h"

class BaseAttack;
class BattleHitNum;
class EffInfo;
class PropNews;
class RoleNews;
class TerrainNews;
enum class PROPERTY : int;
enum class TRIGGER : int;
struct SkillattackData;
struct SkillshowData;

class BaseSkillEff : public engine::Object, public SkillRanges {
public:
    // The first number of a row's `source`: what kind of skill the effect belongs to. 1 and 3 to 6 are passives.
    enum Source : int { UniqueSkill = 0, NormalAttack = 2, FromGround = 7, FromProp = 8 };

    BaseSkillEff(int skillEffID, engine::Object* raider); // a row that can't be read is logged, see `isBroken`

    const Ptr<SkilleffData>& m_skillEff() const;
    const Ptr<SkillshowData>& m_skillShow() const; // logs an error and returns null if the row names no show

    // ---- ranges and targets. Each check replaces the previous one's targets.
    void InitRange();
    void CheckWholeRange(Vector2 place, bool toRight); // as if its user stood there and faced that way
    void CheckRangeCurrentAll();                       // from its user's present cell and facing
    // The front half of the range while the user faces as it did at first, else the back half.
    void CheckRangeCurrentHalf(bool currentToRight, bool firstCurrentToRight);
    bool CheckTarget(RoleNews* unit, bool isHPCheck) const;
    OrderedSet<Vector2> GetAtkRangeCurrent(Vector2 place) const; // what it reaches from there, turning if that helps
    OrderedSet<Vector2> GetAtkRangeAllMove() const; // what it reaches from all cells that its user can go to
    OrderedSet<Vector2> GetSkillEffRange(Vector2 raiderPlace, bool currentToRight) const; // even cells off the board

    // ---- conditions
    bool IsCanUse();        // after a range check; rolls the effect's chance
    bool IsCanUseByOther(); // without chance and targets, for the computer player
    bool IsCanUseByTarget(Vector2 place, bool currentToRight);
    bool TriggerCheck(TRIGGER trigger, int _skillSource) const;
    bool IsInvalidTrigger() const; // its rounds are over
    bool IsValidRaider() const;
    bool CheckRaiderRoleOther() const;
    bool IsPartValid() const;
    bool RoundCompare() const;
    bool HPCompareControl(RoleNews* role, RoleNews* target) const; // skips the conditions on a unit that is null
    bool HPPerCompare(RoleNews* role, int compareType, float comparePer) const;
    float RandomValue();

    // ---- one use
    void Reset();
    void InitSkillShowEvent();
    // Runs the events that are due, from `startIndex` on; `index` is the first one left. True once the end has run.
    bool UpdataEvent(int startIndex, float currentTime, int& index);
    void ExecuteAll(int eventType, const SkillShowEvent* showEvent); // `showEvent` is null for terrain and battle buffs
    void ExecuteResult(SkillTarget target, const SkillShowEvent* showEvent);
    bool SpecialCheck(SkillTarget target);
    void RaiderHpUp(int hurtValue); // gives the user its share of the damage, as health and as shield
    void KillAbout(RoleNews* target);
    void CheckUseNum();
    OrderedSet<Vector2> GetTargetBody(RoleNews* unit) const; // where a boss is struck, as offsets from its place
    BaseAttack* GetBaseAttack(RoleNews* target) const;
    float Property(RoleNews* role, PROPERTY property) const;
    bool IsFinalExecuteType1() const; // the last hit has run

    virtual void ExecuteEnd();                           // at the show's end
    virtual void Execute(SkillTarget target);            // just before the first hit
    virtual void ExecuteSpecial(SkillTarget target);     // at a special event, for the targets that don't resist
    virtual void SelfExecuteSpecial(SkillTarget target); // right after that

    // ---- what is seen
    void PlayEffToTarget(SkillTarget target, const SkillShowEvent* showEvent);
    void HitEffPlay(RoleNews* target, const std::string& parts, bool isHurt, const SkillShowEvent* showEvent);
    void PassiveShowEff(RoleNews* role);
    void PassiveEffActive(bool active);
    void DestoryPassiveEff();
    void DesSkin();
    void ShowSkillEffRange(bool showSign); // the last range check, on the board

    // ---- the source, as it was when the effect was made
    int m_skillEffID, m_skillShowID = 0;
    engine::Object* m_raider;               // who uses it: a unit, a prop or a terrain
    RoleNews* m_raiderRole = nullptr;       // the raider if it is a unit
    PropNews* m_raiderProp = nullptr;       // the raider if it is a prop
    TerrainNews* m_raiderTerrain = nullptr; // the raider if it is a terrain
    Vector2 m_raiderPlace;
    int m_validActorID = 0, m_raiderNewsID = 0, m_raiderExcelId = 0, m_raiderGroup = 0;
    int m_startRound = 0;
    bool isBroken = false; // its row couldn't be read to the end, so it is never used

    // ---- the row's texts as numbers; docs/tables.md has their meanings
    struct HpCondition {
        int subject, compareType;
        float share;
        using Members = MEMBERS(HpCondition, subject, compareType, share);
    };
    int skillSource = 0, skillPlus = 0;
    int target = 0, postionType = 0, extractType = 0;
    int targetType = 0, targetGroup = 0, targetRace = 0;
    std::vector<HpCondition> m_compareGroups;
    int compareRound = 0, compareRoundType = 0, compareRoundValue = 0;
    std::vector<int> partExist, partLost, skilleffPreArray, skilleffNegArray;
    std::vector<std::vector<int>> buffLevelList, targetBuffLevelList;
    std::vector<int> userIdsExcel, targetIdsExcel, userGroupExcel, targetGroupExcel;

    // ---- the last range check
    std::vector<SkillTarget> m_targetList;
    OrderedMap<Vector2, bool> rangeState;  // the range's cells on the board, and whether a shot gets there
    OrderedSet<Vector2> m_targetPlaceList; // where units were found
    OrderedSet<RoleNews*> m_targetRoleList;
    OrderedSet<Vector2> m_limitPlaceList; // the cells found by an effect that aims at cells

    // ---- the present use
    std::vector<SkillShowEvent> eventList;
    int eventType1Num = 0, ExecuteNum = 0; // hits in the show, and how many of them have run
    int m_executeNum = 0;                  // its index in its play
    OrderedSet<SkillTarget> m_lastAllTargetList;
    bool IsAllTargetCleared = false, CritAttack = false;
    int HurtTotalValue = 0; // of the present hit, before shields; below 0
    Ptr<SkillattackData> m_skillAttak;
    OrderedMap<RoleNews*, BaseAttack*> m_resultDic;
    OrderedMap<RoleNews*, Ref<BattleHitNum>> BattleHitNumDic;
    Ref<BattleHitNum> m_raiderHitNum;
    float m_effUseNum = 0;
    int m_useNum = 0;
    EffInfo* m_longEffInfo = nullptr; // what a passive shows while it lasts

protected:
    // Runs `read`, which parses the row. If that fails, it is logged under the class's name, and false is returned.
    bool ReadGuarded(const char* className, const std::function<void()>& read);
    // Reads parameterA. If it has no duration, sets the id and then throws.
    void ReadIdAndDuration(int& id, float& duration) const;
    void AddAttack(int attackID, RoleNews* unit);  // for the hits of this use
    bool IsResistedBy(const RoleNews& unit) const; // the unit's level is above the effect's
    bool IsDodgedBy(const RoleNews& unit) const;
    std::string EnterAni() const; // the entrance of a body that the effect brings

private:
    void ReadRaider();
    void ReadRow();
    void MarkMainEvents();
    void RunEvent(const SkillShowEvent& showEvent);
    void CheckRange(Vector2 place, bool currentToRight, bool firstCurrentToRight, bool all); // one half unless `all`
    void CollectInRange(const OrderedSet<Vector2>& range, Vector2 place, bool isHPCheck);
    void SelectTargets();
    bool HasUsesLeft() const;
    static bool Admits(const std::vector<int>& allowed, int value); // an empty list admits all
    static bool MeetsBuffConditions(const RoleNews& unit, const std::vector<std::vector<int>>& conditions);
    void NoteLastBlow(RoleNews& unit);
    void PlayEffOnRaider(int effID);
    void StealLife(float damage);
};
