// Which skills a unit has and may use, the phases of a cast, and what a cast would do.
#include "game/battle/units/RoleNews.h"

#include "engine/base/Random.h"
#include "engine/base/Strings.h"
#include "game/battle/Battle.h"
#include "game/battle/ai/AIManager.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/effects/BaseBuff.h"
#include "game/battle/effects/BaseSkillEff.h"
#include "game/battle/effects/EFFECT.h"
#include "game/battle/effects/SkillEffPlay.h"
#include "game/battle/effects/SkillTargetInfo.h"
#include "game/battle/effects/SkillTools.h"
#include "game/battle/view/RoleMono.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/data/HeroInfo.h"
#include "game/net/wire/SocialRecords.h"

namespace {
enum { UniqueType = 0, NormalType = 2 }; // of a skill's row

BattleManager& Director() { return *Tol::inst().battleManager; }
const Ptr<SkillData>& SkillRow(int id) { return Tol::inst().GetExcelData<SkillData>(id); }

using Steps = std::vector<std::array<int, 2>>; // each a skill, and 1 if it is announced

// The steps of a chain; none if one of them can't be read.
Steps StepsOf(const SkillreleaseData& chain) {
    Steps steps;
    for (auto& text : engine::Split(chain.skillChain, "|", true)) {
        const auto numbers = engine::Split(text, "*");
        auto& [skill, announced] = steps.emplace_back();
        if (numbers.size() < 2 || !engine::TryParse(numbers[0], skill) || !engine::TryParse(numbers[1], announced))
            return {};
    }
    return steps;
}

// The steps of one of these chains, drawn by weight. If that isn't possible: none, and an error in the log.
Steps DrawChain(const std::vector<Ptr<SkillreleaseData>>& chains) {
    int sum = 0;
    for (auto& chain : chains) sum += chain->releaseWeight;
    int left = engine::ruleRandom.Int(0, sum);
    const auto drawn = std::ranges::find_if(chains, [&left](auto& chain) {
        left -= chain->releaseWeight;
        return left < 0;
    });
    const bool found = drawn != chains.end();
    Steps steps = found ? StepsOf(**drawn) : Steps();
    if (steps.empty()) engine::LogError("No skill can be drawn from the chain {0}", (found ? *drawn : chains[0])->id);
    return steps;
}
} // namespace

// ---- its skills

int RoleNews::NormalATK_ID() const {
    HOOK_RETURN(this);
    return normalSkill ? normalSkill->id : 0;
}

int RoleNews::SkillForUse_ID() const {
    HOOK_RETURN(this);
    return uniqueSkill ? uniqueSkill->id : NormalATK_ID();
}

void RoleNews::CheckUniqueSkill() {
    HOOK(this);
    if (actor->skillRelease.empty()) {
        const int explored = m_HeroInfo && m_HeroInfo->exploreFloor ? m_HeroInfo->exploreFloor->ActiveSkillID : 0;
        if (ID_4000 == 0 && (m_recordUniqueID > 0 || explored > 0)) {
            uniqueSkill = SkillRow(m_recordUniqueID > 0 ? m_recordUniqueID : explored);
        } else if (int id = 0; engine::TryParse(actor->skillId1, id)) {
            uniqueSkill = SkillRow(id);
            isForeshow = true;
        } else {
            uniqueSkill = nullptr;
        }
        return;
    }
    if (m_skillRelease.empty() && m_actorReleaseList.empty()) return;
    if (m_skillRelease.empty()) m_skillRelease = DrawChain(m_actorReleaseList);
    if (m_skillRelease.empty()) {
        uniqueSkill = nullptr;
        return;
    }
    const auto [skill, announced] = m_skillRelease.front();
    m_skillRelease.erase(m_skillRelease.begin());
    uniqueSkill = SkillRow(skill);
    isForeshow = announced == 1;
}

bool RoleNews::IsUnseen() const { return !m_roleMono && actor->location != ActorData::Monitor; }

bool RoleNews::MayFireUniqueSkill() const {
    return group() != PlayerSide || !Tol::inst().isAIEnable(PlayerSide) || AutoUniqueSkill();
}

bool RoleNews::IsCanAttack() const {
    HOOK_RETURN(this);
    if (IsUnseen() && isLive()) return false;
    return normalSkill && !IsHaveEffect(EFFECT::DISARM) && !IsHaveEffect(EFFECT::PALSY);
}

bool RoleNews::IsCanSkill() const {
    HOOK_RETURN(this);
    if (IsUnseen() || !uniqueSkill || IsHaveEffect(EFFECT::SEAL) || IsHaveEffect(EFFECT::PALSY)) return false;
    return cdTime() >= uniqueSkill->CD && (uniqueSkill->type != UniqueType || MayFireUniqueSkill());
}

bool RoleNews::NextUniqueState() const {
    HOOK_RETURN(this);
    if (!isLive() || !uniqueSkill || !isForeshow || cdTime() + 1 < uniqueSkill->CD) return false;
    for (auto& [id, buff] : dic_buffEffect)
        if ((buff->m_effect() == EFFECT::SEAL || buff->m_effect() == EFFECT::PALSY) && buff->m_duration() > 1)
            return false;
    return true;
}

bool RoleNews::IsShowNextSkill() const {
    HOOK_RETURN(this);
    return isBoss() && group() == BattleCache::Inst().actGroup() && m_roleMono && NextUniqueState();
}

bool RoleNews::IsCanUseSkill(int _skillID) {
    HOOK_RETURN(this, _skillID);
    if (IsHaveEffect(EFFECT::PALSY)) return false;
    const Ptr<SkillData> skill = _skillID == NormalSkillId ? normalSkill
                                 : _skillID < 0            ? uniqueSkill
                                                           : SkillRow(_skillID);
    if (!skill || (skill->type == NormalType && IsHaveEffect(EFFECT::DISARM))) return false;
    if (skill->type == UniqueType && (cdTime() < skill->CD || IsHaveEffect(EFFECT::SEAL) || !MayFireUniqueSkill()))
        return false;
    BaseSkillEff* main = GetBaseSkillEff(skill->mainSkillEff);
    if (!main) return false;
    main->CheckRangeCurrentAll();
    if (main->m_skillEff()->isTarget == 1 && main->m_targetList.empty()) return false;

    currentSkill = skill;
    m_lastTarget = main->m_targetList;
    m_lastTargetPlace = main->m_targetPlaceList;
    m_lastTargetBodys.clear();
    for (const SkillTarget& target : m_lastTarget)
        if (target.role && target.role->isHavePart())
            m_lastTargetBodys[target.role] =
                SkillTools::inst().GetTargetHurtPlace(target.role, m_lastTargetPlace, main);
    return true;
}

bool RoleNews::IsCanExecuteSkill(const BaseSkillEff* _baseSkillEff) const {
    HOOK_RETURN(this, _baseSkillEff);
    if (!isLive() && _baseSkillEff->m_skillEff()->trigger != int(TRIGGER::DEAD)) return false;
    if (IsHaveEffect(EFFECT::PALSY)) return false;
    if (_baseSkillEff->skillSource == BaseSkillEff::NormalAttack) return !IsHaveEffect(EFFECT::DISARM);
    return _baseSkillEff->skillSource != BaseSkillEff::UniqueSkill || !IsHaveEffect(EFFECT::SEAL);
}

// ---- a cast

float RoleNews::UseSkillAndPlayAni(int _skillID, Action<> _callBackAct) {
    HOOK_RETURN(this, _skillID, _callBackAct);
    BattleCache::Inst().IsSkillTime = true;
    m_killBackAct = std::move(_callBackAct);
    m_currentSkillId = _skillID;
    if (!IsCanUseSkill(_skillID)) {
        Tol::inst().Log(Format("{0} 使用技能失败:{1}", actor->NameByWord(), _skillID));
        castSkill_ = nullptr;
        SkillEndBack();
        return 0;
    }
    castSkill_ = currentSkill;
    ClearAllSkillEffFightInfo();
    if (castSkill_->type == UniqueType) {
        SetactionTimes(actionTimes() - 1);
        SetcdTime(0);
    }
    RemoveEffect(EFFECT::HIDE);
    PushTrigger(TRIGGER::ATKBEFORE, SourceOf(*castSkill_));
    Director().PlayStackThen<&RoleNews::CurrentSkillMain>(this);
    return 1;
}

void RoleNews::CurrentSkillMain() {
    HOOK(this);
    Director().m_skillStack.push_back(battle.New<SkillEffPlay>(EffectsOf(*castSkill_)));
    Director().PlayStackThen<&RoleNews::CurrentSkillAfter>(this);
}

void RoleNews::CurrentSkillAfter() {
    HOOK(this);
    PushTrigger(TRIGGER::ATKAFTER, SourceOf(*castSkill_));
    Director().PlayStackThen<&RoleNews::TargetHurtAfter>(this);
}

void RoleNews::TargetHurtAfter() {
    HOOK(this);
    OrderedSet<RoleNews*> struck;
    for (BaseSkillEff* effect : EffectsOf(*castSkill_)) {
        if (!Tol::inst().IsAtkSkillEff(*effect->m_skillEff())) continue;
        for (const SkillTarget& target : effect->m_lastAllTargetList)
            if (target.role && target.role->isLive() && struck.insert(target.role).second)
                target.role->PushTrigger(TRIGGER::HURTAFTER, effect->skillSource);
    }
    if (struck.empty()) return SkillEndBack();
    Director().PlayStackThen<&RoleNews::SkillEndBack>(this);
}

void RoleNews::SkillEndBack() {
    HOOK(this);
    ClearAllSkillEffFightInfo();
    const auto cast = std::exchange(castSkill_, nullptr);
    if (cast && cast->type == UniqueType && !actor->skillRelease.empty()) CheckUniqueSkill();
    BattleCache::Inst().IsSkillTime = false;
    std::exchange(m_killBackAct, nullptr)();
    if (auto director = Tol::inst().battleManager; director && group() == PlayerSide)
        director->AIManager().ResumeAutoPlay();
}

void RoleNews::ClearAllSkillEffFightInfo() {
    HOOK(this);
    Director().ClearSkillEffFightInfo();
}

void RoleNews::ClearSkillEffFightInfo() {
    HOOK(this);
    criticalLevel = dodgeLevel = 0;
    m_usedSkillEff.clear();
}

void RoleNews::PushTrigger(TRIGGER trigger, int skillSource) {
    if (SkillEffPlay* play = nullptr; TriggerSkill(trigger, play, skillSource)) Director().m_skillStack.push_back(play);
}

void RoleNews::ForgetTargets() {
    m_lastTarget.clear();
    m_lastTargetPlace.clear();
    m_lastTargetBodys.clear();
}

int RoleNews::SourceOf(const SkillData& skill) {
    const BaseSkillEff* main = GetBaseSkillEff(skill.mainSkillEff);
    return main ? main->skillSource : 0;
}

// ---- what would happen

std::vector<Vector2> RoleNews::CheckSkillTargets(Vector2 _index, const SkillData& _skill, bool _toRight) {
    HOOK_RETURN(this, _index, _skill, _toRight);
    return CheckSkillEffTargets(_index, _skill.mainSkillEff, _toRight);
}

std::vector<Vector2> RoleNews::CheckSkillEffTargets(Vector2 _index, int effdata_id, bool _toRight) {
    HOOK_RETURN(this, _index, effdata_id, _toRight);
    std::vector<Vector2> cells;
    BaseSkillEff* effect = GetBaseSkillEff(effdata_id);
    if (!effect) return cells;
    effect->CheckWholeRange(_index, _toRight);
    for (const SkillTarget& target : effect->m_targetList)
        cells.push_back(target.role ? target.role->m_place : target.place);
    return cells;
}

std::vector<BaseSkillEff*> RoleNews::GetTriggerSkillEffs_NormalAttack() {
    HOOK_RETURN(this);
    return IsCanAttack() ? EffectsOf(*normalSkill) : std::vector<BaseSkillEff*>();
}

std::vector<BaseSkillEff*> RoleNews::GetTriggerSkillEffs_SkillAttack() {
    HOOK_RETURN(this);
    return IsCanSkill() ? EffectsOf(*uniqueSkill) : std::vector<BaseSkillEff*>();
}

std::vector<BaseSkillEff*> RoleNews::GetTriggerSkillEffs() {
    HOOK_RETURN(this);
    std::vector<BaseSkillEff*> all;
    auto addEffects = [&](const SkillData& skill) { std::ranges::copy(EffectsOf(skill), std::back_inserter(all)); };
    auto addCast = [&](const SkillData& skill) {
        GetTriggerSkill(TRIGGER::ATKBEFORE, all, SourceOf(skill));
        addEffects(skill);
        GetTriggerSkill(TRIGGER::ATKAFTER, all, SourceOf(skill));
    };
    if (IsCanSkill() || IsShowNextSkill()) addCast(*uniqueSkill);
    if (IsCanAttack()) addCast(*normalSkill);
    if (weapon->wayFinding > 0)
        if (auto& skill = SkillRow(weapon->wayFinding)) addEffects(*skill);
    GetTriggerSkill(TRIGGER::ALLNORMALBEFORE, all);
    GetTriggerSkill(TRIGGER::ROUNDEND, all);
    return all;
}

void RoleNews::CalTargetInfoNormalATK() {
    HOOK(this);
    NormalATKinfo = std::make_shared<SkillTargetInfo>(this, NormalATK_ID());
    NormalATKinfo->Cal();
}

void RoleNews::CalTargetInfoSkillATK() {
    HOOK(this);
    SkillATKinfo = std::make_shared<SkillTargetInfo>(this, SkillForUse_ID());
    SkillATKinfo->Cal();
}

Ptr<SkillTargetInfo> RoleNews::CurrentUseATKinfo() const {
    HOOK_RETURN(this);
    return isReadyForUseSkill ? SkillATKinfo : NormalATKinfo;
}
