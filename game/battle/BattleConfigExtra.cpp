#include "game/battle/BattleConfigExtra.h"

#include "engine/base/Strings.h"
#include "engine/io/Preferences.h"
#include "engine/object/Time.h"
#include "game/battle/units/RoleNews.h"
#include "game/config/Settings.h"
#include "game/config/rows/TextRows.h"
#include "game/data/DataCenter.h"
#include "game/facade/Tol.h"
#include "game/framework/base/Constants.h"

namespace {
constexpr const char *SpeedKey = SystemConst::BATTLE_SPEED, *AutoKey = SystemConst::BATTLE_AUTO;
constexpr float SlowScale = 0.01f, SlowSeconds = 0.01f;

bool LoggedIn() { return DataCenter::hasInstance() && DataCenter::Instance()->User; }

int Saved(const char* key) { return LoggedIn() ? engine::Preferences::GetInt(Format(key, DataCenter::UserId())) : 0; }

void Save(const char* key, int value) {
    if (!LoggedIn()) return;
    engine::Preferences::SetInt(Format(key, DataCenter::UserId()), value);
    engine::Preferences::Save();
}

float Factor(const OrderedMap<int, float>& factors, int plan) {
    auto found = factors.find(plan - 1);
    return found == factors.end() ? 1 : found->second;
}
} // namespace

void BattleConfigExtra::Init() {
    HOOK(this);
    auto setting = [](int id) {
        auto& row = Tol::inst().GetExcelData<SysconfData>(id);
        return row ? row->value : "";
    };
    p_speeds.clear();
    for (auto& [_, speed] : BaseData::SplitListToDict<float>(setting(settings::BattleSpeeds), '|'))
        p_speeds.push_back(speed);
    if (p_speeds.empty()) p_speeds = {1, 1.5f};
    Initiative_config = BaseData::SplitListToDict<float>(setting(settings::AttackFactors), '|');
    Safe_configs = BaseData::SplitListToDict<float>(setting(settings::DefenceFactors), '|');
    engine::TryParse(setting(settings::OutOfRangeFactor), m_EnemyOutRangeFactor);
}

// ---- speed

int BattleConfigExtra::m_speedIndex() const {
    HOOK_RETURN(this);
    return Saved(SpeedKey);
}

void BattleConfigExtra::Setm_speedIndex(int index) {
    HOOK(this, index);
    Save(SpeedKey, index);
}

void BattleConfigExtra::ResetSpeedIndex() {
    HOOK(this);
    Setm_speedIndex(0);
}

float BattleConfigExtra::GetCurrentSpeed() const {
    HOOK_RETURN(this);
    if (!speedIsOpen) return 1;
    const int index = m_speedIndex(), count = int(p_speeds.size());
    if (count == 0 || index < 0 || index == count) return 1;
    return p_speeds[size_t(std::min(index, count - 1))];
}

bool BattleConfigExtra::ChangeSpeed() {
    HOOK_RETURN(this);
    const int present = std::max(m_speedIndex(), 0);
    const int next = present < int(p_speeds.size()) - 1 ? present + 1 : 0;
    Setm_speedIndex(next);
    return next > 0;
}

void BattleConfigExtra::Active() {
    HOOK(this);
    engine::Time::SetScale(GetCurrentSpeed());
}

void BattleConfigExtra::Stop() {
    HOOK(this);
    engine::Time::SetScale(1);
}

// ---- auto play

bool BattleConfigExtra::m_auto() const {
    HOOK_RETURN(this);
    return Saved(AutoKey) == 1;
}

void BattleConfigExtra::Setm_auto(bool on) {
    HOOK(this, on);
    Save(AutoKey, on);
}

// ---- slow motion

void BattleConfigExtra::SlowPlay() {
    HOOK(this);
    engine::LogError("SlowPlay");
    readySlow = false;
    m_slowPlayStartTime = engine::Time::Now();
    engine::Time::SetScale(SlowScale);
}

void BattleConfigExtra::StopSlowPlay() {
    HOOK(this);
    if (m_slowPlayStartTime <= 0 || engine::Time::Now() - m_slowPlayStartTime <= SlowSeconds) return;
    m_slowPlayStartTime = 0;
    Active();
}

void BattleConfigExtra::ResetReadySlow() {
    HOOK(this);
    readySlow = true;
}

// ---- for the computer player

float BattleConfigExtra::GetInitiativeFactor(RoleNews* unit) const {
    HOOK_RETURN(this, unit);
    return Factor(Initiative_config, unit->AI_Initiative_Factor_index);
}

float BattleConfigExtra::GetSafeFactor(RoleNews* unit) const {
    HOOK_RETURN(this, unit);
    return Factor(Safe_configs, unit->AI_Safe_Factor_index);
}

float BattleConfigExtra::EnemyOutRangeFactor() const {
    HOOK_RETURN(this);
    return m_EnemyOutRangeFactor;
}
