// An effect's row, and the conditions under which it may be used.
#include "game/battle/effects/BaseSkillEff.h"
#include "engine/script/HookKept.h"

#include "engine/base/Strings.h"
#include "game/battle/board/PropNews.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/effects/BaseAttack.h"
#include "game/battle/effects/BaseBuff.h"
#include "game/battle/effects/Factors.h"
#include "game/battle/effects/SkillTexts.h"
#include "game/battle/effects/TRIGGER.h"
#include "game/battle/hud/BattleHitNum.h"
#include "game/battle/units/PartNews.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/EffInfo.h"
#include "game/config/TextList.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/facade/Tol.h"

using namespace SkillExtension;
using std::ranges::any_of;

CLASS(BaseSkillEff,
      KEEPS(BaseSkillEff, m_skillShowID, m_raider, m_raiderRole, m_raiderProp, m_raiderTerrain, m_raiderPlace,
            m_validActorID, m_raiderNewsID, m_raiderExcelId, m_startRound, skillPlus, target, postionType, extractType,
            targetType, targetGroup, targetRace, m_compareGroups, compareRound, compareRoundType, compareRoundValue,
            partExist, partLost, skilleffPreArray, skilleffNegArray, buffLevelList, targetBuffLevelList, userIdsExcel,
            targetIdsExcel, userGroupExcel, targetGroupExcel, m_targetList, rangeState, m_targetPlaceList,
            m_targetRoleList, m_limitPlaceList, eventList, eventType1Num, ExecuteNum, m_executeNum, IsAllTargetCleared,
            CritAttack, HurtTotalValue, m_skillAttak, m_resultDic, BattleHitNumDic, m_raiderHitNum, m_effUseNum,
            m_longEffInfo),
      Member<&BaseSkillEff::m_skillEffID>, Member<&BaseSkillEff::m_raiderGroup>, Member<&BaseSkillEff::skillSource>,
      Member<&BaseSkillEff::m_useNum>, Call<&BaseSkillEff::IsCanUse>, Call<&BaseSkillEff::CheckTarget>,
      Call<&BaseSkillEff::CheckRangeCurrentAll>, Call<&BaseSkillEff::RoundCompare>, Call<&BaseSkillEff::RaiderHpUp>,
      Call<&BaseSkillEff::KillAbout>, Call<&BaseSkillEff::CheckUseNum>);

enum { ModeAt = 0, BuffAt = 1, StacksAt = 2 };                                      // the indexes in a buff condition
enum { BuffAtMost = 0, BuffAtLeast = 1, BuffAbsent = 2 };                           // its mode
enum { OwnHalfRound = 0, OtherHalfRound = 1 };                                      // compareRound
enum { FromRound = 1, InRoundOfLife = 2, UntilRound = 3, EveryNthRoundOfLife = 4 }; // compareRoundType

BaseSkillEff::BaseSkillEff(int skillEffID, engine::Object* raider) : m_skillEffID(skillEffID), m_raider(raider) {
    isBroken = !ReadGuarded("BaseSkillEff", [this] {
        ReadRaider();
        ReadRow();
        m_startRound = std::max(1, BattleCache::Inst().Round());
        InitRange();
    });
}

bool BaseSkillEff::ReadGuarded(const char* className, const std::function<void()>& read) {
    try {
        read();
        return true;
    } catch (...) {
        const std::string text = Format("[{0}] Error : {1} Init Failed !", className, m_skillEffID);
        Tol::inst().Log(text);
        engine::LogException(text);
        return false;
    }
}

void BaseSkillEff::ReadRaider() {
    m_raiderRole = dynamic_cast<RoleNews*>(m_raider);
    m_raiderTerrain = dynamic_cast<TerrainNews*>(m_raider);
    m_raiderProp = dynamic_cast<PropNews*>(m_raider);
    if (m_raiderRole) {
        m_validActorID = m_raiderRole->actor->id;
        m_raiderNewsID = m_raiderRole->newsID();
        m_raiderPlace = m_raiderRole->m_place;
        m_raiderGroup = m_raiderRole->group();
        m_raiderExcelId = m_raiderRole->FirstActorID();
        return;
    }
    const auto takeFrom = [this](const auto& thing) {
        m_raiderPlace = thing.m_place();
        m_raiderGroup = thing.m_group();
        m_raiderExcelId = thing.CurrentID();
    };
    if (m_raiderTerrain) takeFrom(*m_raiderTerrain);
    if (m_raiderProp) takeFrom(*m_raiderProp);
}

static void ReadCodes(const std::string& text, std::initializer_list<int*> codes) {
    if (text.empty()) return;
    for (int place = 0; int* code : codes) *code = Extension::IntParse(Strict::Part(text, place++));
}

static std::vector<BaseSkillEff::HpCondition> ReadHpConditions(const std::string& text) {
    std::vector<BaseSkillEff::HpCondition> conditions;
    if (text.empty()) return conditions;
    for (auto& group : engine::Split(text, "|"))
        conditions.push_back(
            {Strict::Part<int>(group, 0, '*'), Strict::Part<int>(group, 1, '*'), Strict::Part<float>(group, 2, '*')});
    return conditions;
}

// Throws if a condition lacks a part.
static std::vector<std::vector<int>> ReadBuffConditions(const std::string& text) {
    std::vector<std::vector<int>> conditions;
    if (text.empty()) return conditions;
    for (auto& group : engine::Split(text, "|")) {
        const int mode = Strict::Part<int>(group, ModeAt, '*');
        Strict::Part(group, mode == BuffAtMost || mode == BuffAtLeast ? StacksAt : BuffAt, '*');
        conditions.push_back(Strict::Numbers(group, '*'));
    }
    return conditions;
}

void BaseSkillEff::ReadRow() {
    const SkilleffData& row = *m_skillEff();
    m_skillShowID = row.skillShowId;
    ReadCodes(row.target, {&target, &postionType, &extractType});
    ReadCodes(row.targetType, {&targetType, &targetGroup, &targetRace});
    m_compareGroups = ReadHpConditions(row.hpPer);
    ReadCodes(row.source, {&skillSource, &skillPlus});
    ReadCodes(row.triggerRound, {&compareRound, &compareRoundType, &compareRoundValue});
    partExist = Strict::Numbers(row.partExist);
    partLost = Strict::Numbers(row.partLost);
    skilleffPreArray = Strict::Numbers(row.skilleffPre);
    skilleffNegArray = Strict::Numbers(row.skilleffNeg);
    buffLevelList = ReadBuffConditions(row.buffLevel);
    targetBuffLevelList = ReadBuffConditions(row.targetBuffLevel);
    userIdsExcel = Strict::Numbers(row.userIds);
    targetIdsExcel = Strict::Numbers(row.targetIds);
    userGroupExcel = Strict::Numbers(row.userGroup);
    targetGroupExcel = Strict::Numbers(row.targetGroup);
}

void BaseSkillEff::ReadIdAndDuration(int& id, float& duration) const {
    const std::string& text = m_skillEff()->parameterA;
    id = Extension::IntParse(Strict::Part(text, 0));
    duration = Extension::FloatParse(Strict::Part(text, 1));
}

const Ptr<SkilleffData>& BaseSkillEff::m_skillEff() const {
    HOOK_RETURN_KEPT(Ptr<SkilleffData>, this);
    return Tol::inst().GetExcelData<SkilleffData>(m_skillEffID);
}

const Ptr<SkillshowData>& BaseSkillEff::m_skillShow() const {
    HOOK_RETURN_KEPT(Ptr<SkillshowData>, this);
    if (m_skillShowID > 0) return Tol::inst().GetExcelData<SkillshowData>(m_skillShowID);
    engine::LogError("{0} skillShowId is null ", m_skillEffID);
    return DataManager::None<SkillshowData>();
}

bool BaseSkillEff::Admits(const std::vector<int>& allowed, int value) {
    return allowed.empty() || std::ranges::find(allowed, value) != allowed.end();
}

bool BaseSkillEff::MeetsBuffConditions(const RoleNews& unit, const std::vector<std::vector<int>>& conditions) {
    return std::ranges::all_of(conditions, [&](const std::vector<int>& condition) {
        const BaseBuff* buff = unit.GetBaseBuff(condition.at(BuffAt));
        switch (condition.at(ModeAt)) {
        case BuffAbsent: return !buff;
        case BuffAtMost: return buff && buff->m_overlying() <= condition.at(StacksAt);
        case BuffAtLeast: return buff && buff->m_overlying() >= condition.at(StacksAt);
        default: return buff != nullptr;
        }
    });
}

bool BaseSkillEff::HasUsesLeft() const {
    const int uses = m_skillEff()->effTime;
    return uses <= 0 || m_useNum < uses;
}

bool BaseSkillEff::IsCanUse() {
    HOOK_RETURN(this);
    Reset();
    if (isBroken || !IsValidRaider() || !CheckRaiderRoleOther() || !HasUsesLeft()) return false;
    if (m_skillEff()->probability < RandomValue()) return false;
    return IsPartValid() && RoundCompare() && HPCompareControl(m_raiderRole, nullptr) &&
           (m_skillEff()->isTarget != 1 || !m_targetList.empty());
}

bool BaseSkillEff::IsCanUseByOther() {
    HOOK_RETURN(this);
    Reset();
    return !isBroken && IsValidRaider() && HasUsesLeft() && RoundCompare() && HPCompareControl(m_raiderRole, nullptr) &&
           IsPartValid();
}

bool BaseSkillEff::IsCanUseByTarget(Vector2 place, bool currentToRight) {
    HOOK_RETURN(this, place, currentToRight);
    CheckWholeRange(place, currentToRight);
    return m_skillEff()->isTarget != 1 || !m_targetList.empty();
}

static bool AcceptsSource(int triggerSkillType, int source) {
    switch (triggerSkillType) {
    case 1: return source == BaseSkillEff::UniqueSkill;
    case 2: return source == BaseSkillEff::NormalAttack;
    case 3: return source == 1 || source == 3 || source == 5 || source == 6;
    default: return true;
    }
}

bool BaseSkillEff::TriggerCheck(TRIGGER trigger, int _skillSource) const {
    HOOK_RETURN(this, trigger, _skillSource);
    const SkilleffData& row = *m_skillEff();
    return int(trigger) == row.trigger && row.type != 0 && AcceptsSource(row.triggerSkillType, _skillSource) &&
           IsPartValid() && RoundCompare() && HasUsesLeft();
}

bool BaseSkillEff::IsInvalidTrigger() const {
    HOOK_RETURN(this);
    if (m_skillEff()->trigger <= 0) return false;
    const int round = BattleCache::Inst().Round();
    if (compareRoundType == InRoundOfLife) return round >= m_startRound && compareRoundValue < round - m_startRound + 1;
    return compareRoundType == UntilRound && compareRoundValue < round;
}

bool BaseSkillEff::IsValidRaider() const {
    HOOK_RETURN(this);
    if (!m_raiderRole) return true;
    const ActorData& actor = *m_raiderRole->actor;
    if (!Admits(userGroupExcel, actor.group)) return false;
    return m_skillEff()->userIds == "1" ? actor.id == m_validActorID : Admits(userIdsExcel, actor.id);
}

bool BaseSkillEff::CheckRaiderRoleOther() const {
    HOOK_RETURN(this);
    if (!m_raiderRole) return true;
    const SkilleffData& row = *m_skillEff();
    const RoleNews& user = *m_raiderRole;
    const auto wasUsed = [&](int id) { return user.m_usedSkillEff.contains(id); };
    return (row.criticalLevel <= 0 || user.criticalLevel >= row.criticalLevel) &&
           (row.dodgeLevel <= 0 || user.dodgeLevel >= row.dodgeLevel) && MeetsBuffConditions(user, buffLevelList) &&
           (skilleffPreArray.empty() || any_of(skilleffPreArray, wasUsed)) && !any_of(skilleffNegArray, wasUsed);
}

bool BaseSkillEff::IsPartValid() const {
    HOOK_RETURN(this);
    if (!m_raiderRole) return true;
    const auto stands = [this](int id) {
        PartNews* part = nullptr;
        return m_raiderRole->GetPartNewsCurrent(id, part) && !part->m_isBreaked();
    };
    return !any_of(partLost, stands) && (partExist.empty() || any_of(partExist, stands));
}

bool BaseSkillEff::RoundCompare() const {
    HOOK_RETURN(this);
    if (m_skillEff()->trigger == int(TRIGGER::LOADSHOW)) return true;
    const BattleCache& cache = BattleCache::Inst();
    if (compareRound == (cache.actGroup() == m_raiderGroup ? OtherHalfRound : OwnHalfRound)) return false;

    const int round = cache.Round(), roundOfLife = round - m_startRound + 1;
    switch (compareRoundType) {
    case FromRound: return round >= compareRoundValue;
    case InRoundOfLife: return round >= m_startRound && roundOfLife == compareRoundValue;
    case UntilRound: return round <= compareRoundValue;
    case EveryNthRoundOfLife:
        return round > m_startRound && compareRoundValue != 0 && roundOfLife % compareRoundValue == 0;
    default: return true;
    }
}

bool BaseSkillEff::HPCompareControl(RoleNews* role, RoleNews* target) const {
    HOOK_RETURN(this, role, target);
    return std::ranges::all_of(m_compareGroups, [&](const HpCondition& condition) {
        RoleNews* subject = condition.subject == 0 ? role : condition.subject == 1 ? target : nullptr;
        return !subject || HPPerCompare(subject, condition.compareType, condition.share);
    });
}

bool BaseSkillEff::HPPerCompare(RoleNews* role, int compareType, float comparePer) const {
    HOOK_RETURN(this, role, compareType, comparePer);
    const float share = role->HPPercent();
    switch (compareType) {
    case 1: return share >= comparePer;
    case 2: return share <= comparePer;
    case 3: return share > comparePer;
    case 4: return share < comparePer;
    default: return false;
    }
}

float BaseSkillEff::RandomValue() {
    HOOK_RETURN(this);
    return Factors::Draw(m_raiderRole);
}
