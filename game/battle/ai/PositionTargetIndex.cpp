#include "game/battle/ai/PositionTargetIndex.h"

#include "engine/base/Strings.h"
#include "game/battle/BattleConfigExtra.h"
#include "game/battle/effects/BaseSkillEff.h"
#include "game/battle/units/RoleNews.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/facade/Tol.h"
#include "game/framework/extensions/RichTextExtension.h"

namespace Rich = TolvanEngine::Extensions::RichTextExtension;
using engine::NameOfValue;

namespace {
enum { Helps = 1, Harms = 2 }; // an effect's actionType

int Power(const BaseSkillEff* effect) { return effect->m_skillEff()->power; }
float Product(const BaseSkillEff* effect, const RoleNews* unit) { return float(Power(effect) * unit->actor->threat); }
float Initiative(RoleNews* unit) { return Tol::inst().m_battleConfigExtra().GetInitiativeFactor(unit); }
float Safety(RoleNews* unit) { return Tol::inst().m_battleConfigExtra().GetSafeFactor(unit); }
std::string IdOf(const BaseSkillEff* effect) { return std::to_string(effect->m_skillEffID); }

std::string CellAndWeight(const PositionTargetIndex& one) {
    return Format("坐标:{0} 权重:{1}", Rich::Lightblue(ToText(one.Pos)), Rich::Cyan(engine::ToText(one.Weight)));
}
} // namespace

std::string PositionTargetIndex::ToString() const {
    HOOK_RETURN(this);
    return Rich::Silver(Format("坐标:{0},方向:{1},权重:{2}", ToText(Pos), NameOfValue(Dir), Weight));
}

void PositionTargetIndex::CalWeightLog() { HOOK(this); }

void PositionTargetIndex::MultiplyWeigth(float factor) {
    HOOK(this, factor);
    Weight *= factor;
    if (!DetailLog.empty()) DetailLog += Format("*{0}(范围外)", factor);
}

// ---- the unit's own effects

PositionTargetWithRole::PositionTargetWithRole(RoleNews* owner, Vector2 pos, FaceDirection dir, BaseSkillEff* effect)
    : PositionTargetIndex(owner, pos, dir, 0), eff(effect),
      m_targetRoleList(effect->m_targetRoleList.begin(), effect->m_targetRoleList.end()) {
    for (RoleNews* target : m_targetRoleList) Weight += Product(eff, target);
    Weight *= Initiative(Owner);
    CalWeightLog();
}

void PositionTargetWithRole::CalWeightLog() {
    HOOK(this);
    std::vector<std::string> threats;
    for (RoleNews* target : m_targetRoleList) threats.push_back(std::to_string(target->actor->threat));
    DetailLog = Format("{0}(p)*({1})(t)*{2}(f)", Power(eff), engine::Join(threats, "+"), Initiative(Owner));
}

std::string PositionTargetWithRole::ToString() const {
    HOOK_RETURN(this);
    return Format("我方eff:{0} {1} 方向:{2} 目标数:{3}  详细:{4}", Rich::Green(IdOf(eff)), CellAndWeight(*this),
                  NameOfValue(Dir), Rich::White(std::to_string(m_targetRoleList.size())), Rich::Yellow(DetailLog));
}

// ---- an enemy's reach

PositionTargetWithEnemy::PositionTargetWithEnemy(RoleNews* owner, Vector2 pos, RoleNews* enemy, BaseSkillEff* effect)
    : PositionTargetIndex(owner, pos, FaceDirection::All, -(Product(effect, owner) * Safety(owner))),
      m_Enemyeff(effect), m_enemy(enemy) {
    CalWeightLog();
}

void PositionTargetWithEnemy::CalWeightLog() {
    HOOK(this);
    DetailLog = Format("{0}(p)*{1}(t)*{2}(f)", Power(m_Enemyeff), Owner->actor->threat, -Safety(Owner));
}

std::string PositionTargetWithEnemy::ToString() const {
    HOOK_RETURN(this);
    return Format("敌方eff:{0} {1} 方向:{2} 敌方目标:{3} 详细:{4}", Rich::Red(IdOf(m_Enemyeff)), CellAndWeight(*this),
                  NameOfValue(Dir), Rich::White(ToText(m_enemy->m_place)), Rich::Yellow(DetailLog));
}

// ---- terrain and props

PositionTargetWithTerrain::PositionTargetWithTerrain(RoleNews* owner, Vector2 pos, BaseSkillEff* effect)
    : PositionTargetIndex(owner, pos, FaceDirection::Undecided, 0), eff(effect) {
    Weight = effTypeFactor() * Product(eff, Owner);
    PositionTargetWithTerrain::CalWeightLog();
}

float PositionTargetWithTerrain::effTypeFactor() const {
    HOOK_RETURN(this);
    const int type = eff->m_skillEff()->actionType;
    return type == Helps ? 1 : type == Harms ? -1 : 0;
}

void PositionTargetWithTerrain::CalWeightLog() {
    HOOK(this);
    DetailLog = Format("{0}(p)*{1}(t)*{2}(type)", Power(eff), Owner->actor->threat, effTypeFactor());
}

std::string PositionTargetWithTerrain::ToString() const {
    HOOK_RETURN(this);
    return Format("地形eff:{0} {1} 详细:{2}", Rich::Orange(IdOf(eff)), CellAndWeight(*this), Rich::Yellow(DetailLog));
}

std::string PositionTargetWithProp::ToString() const {
    HOOK_RETURN(this);
    return Format("道具eff:{0} {1} 详细:{2}", Rich::Magenta(IdOf(eff)), CellAndWeight(*this), Rich::Yellow(DetailLog));
}
