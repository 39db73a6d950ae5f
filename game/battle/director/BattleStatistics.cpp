#include "game/battle/director/BattleStatistics.h"

#include "game/battle/Battle.h"
#include "game/battle/board/PropNews.h"
#include "game/battle/director/BattleManager_steps.h"
#include "game/battle/director/ChallengeType.h"
#include "game/battle/director/HeroStatistics.h"
#include "game/battle/effects/BaseBuff.h"
#include "game/data/HeroInfo.h"

using namespace director;

CLASS(BattleStatistics,
      KEEPS(BattleStatistics, m_heroStatistics, m_HeroInfoList, bossBreakPartIdList, propKillEnemyDic,
            enemyDeadDicByRace, enemyDeadDicByID, m_skillEffTriggerCount),
      Call<&BattleStatistics::IsPartBreakSucc>, Call<&BattleStatistics::BossBreak>,
      Call<&BattleStatistics::SkillEffTrigger>, Call<&BattleStatistics::WaveEndRound>,
      Member<&BattleStatistics::m_endRoundList>, Member<&BattleStatistics::heroDeadNum>,
      Member<&BattleStatistics::m_minHp>);

namespace {
RoleNews* Unit(int newsID) {
    auto director = Tol::inst().battleManager;
    return director ? director->GetRoleNews(newsID) : nullptr;
}

int CountOf(const OrderedMap<int, int>& counts, int key) { return counts.contains(key) ? counts.at(key) : 0; }

template <class F> int CountInTeam(F test) {
    return int(std::ranges::count_if(Session().m_myTeam, [&](auto& hero) { return hero && test(*hero); }));
}
} // namespace

HeroStatistics* BattleStatistics::Of(int newsID) const {
    auto found = m_heroStatistics.find(newsID);
    return found == m_heroStatistics.end() ? nullptr : found->second;
}

// ---- recording

void BattleStatistics::AddRoleNews(RoleNews* unit) {
    HOOK(this, unit);
    if (!Of(unit->newsID()))
        m_heroStatistics[unit->newsID()] = battle.New<HeroStatistics>(unit->actor->id, unit->group());
}

void BattleStatistics::BossBreak(int partId) {
    HOOK(this, partId);
    if (!IsPartBreakSucc(partId)) bossBreakPartIdList.push_back(partId);
}

void BattleStatistics::SkillEffTrigger(int skillEffId) {
    HOOK(this, skillEffId);
    ++m_skillEffTriggerCount[skillEffId];
}

void BattleStatistics::SkillEffAccept(int newsID, BaseBuff* buff) {
    HOOK(this, newsID, buff);
    if (auto* unit = Of(newsID)) unit->SkillEffAccept(buff);
}

void BattleStatistics::Kill(int newsID, engine::Object* raider, int raiderExcelId) {
    HOOK(this, newsID, raider, raiderExcelId);
    RoleNews* dead = Unit(newsID);
    if (!dead) return;
    if (dead->group() == EnemySide) {
        ++enemyDeadDicByRace[dead->actor->race];
        ++enemyDeadDicByID[dead->actor->id];
    } else if (IsHero(*dead))
        ++heroDeadNum;

    if (auto* killer = dynamic_cast<RoleNews*>(raider)) {
        if (auto* deeds = Of(killer->newsID())) deeds->Kill(newsID);
        raiderExcelId = killer->actor->id;
    } else if (auto* prop = dynamic_cast<PropNews*>(raider)) {
        if (prop->m_propData()) raiderExcelId = prop->m_propData()->id;
        if (dead->group() != PlayerSide) ++propKillEnemyDic[raiderExcelId];
    }
    if (auto* fate = Of(newsID)) {
        fate->m_killer = raider;
        fate->m_killerExcelId = raiderExcelId;
    }
}

void BattleStatistics::TerrainTrigger(int newsID, int terrainId) {
    HOOK(this, newsID, terrainId);
    if (auto* unit = Of(newsID)) unit->TerrainTrigger(terrainId);
}

void BattleStatistics::PropTrigger(int newsID, int propId) {
    HOOK(this, newsID, propId);
    if (auto* unit = Of(newsID)) unit->PropTrigger(propId);
}

void BattleStatistics::MinHp(int newsID, int hp) {
    HOOK(this, newsID, hp);
    if (RoleNews* unit = Unit(newsID); unit && IsHero(*unit) && unit->HpMax() > 0)
        m_minHp = std::min(m_minHp, float(hp) / float(unit->HpMax()));
}

void BattleStatistics::WaveEndRound(int round) {
    HOOK(this, round);
    m_endRoundList.push_back(round);
}

// ---- judging

bool BattleStatistics::IsPartBreakSucc(int partId) const {
    HOOK_RETURN(this, partId);
    return std::ranges::count(bossBreakPartIdList, partId);
}

int BattleStatistics::GetChallengeDetail(const ChallengeData& challenge, float& value) const {
    HOOK_RETURN(this, challenge, engine::hook::Out(value));
    auto parameters = engine::Split(challenge.condition, "|");
    parameters.resize(2);
    const int first = engine::ToInt(parameters[0]), second = engine::ToInt(parameters[1]);
    value = 0;

    // A goal is open until it is reached; a limit holds until it is passed.
    auto goal = [&](int count, int wanted) {
        value = float(count);
        return count >= wanted ? Met : NotYet;
    };
    auto limit = [&](int count, int most) {
        value = float(count);
        return count > most ? Failed : Met;
    };
    auto demand = [&](int count, int wanted) {
        value = float(count);
        return count < wanted ? Failed : Met;
    };
    auto health = [&](float share) {
        value = share;
        return share < engine::ToFloat(parameters[0]) ? Failed : Met;
    };
    auto ofSide = [&](int (HeroStatistics::*count)(int) const, bool heroesOnly = false) {
        int sum = 0;
        for (auto& [id, unit] : m_heroStatistics)
            if (unit->Group() == PlayerSide && (!heroesOnly || (Unit(id) && IsHero(*Unit(id)))))
                sum += (unit->*count)(first);
        return sum;
    };
    auto isThatHero = [&](const HeroInfo& hero) { return hero.Id == first; };

    using enum ChallengeType;
    switch (ChallengeType(challenge.type)) {
    case NeverBelowHealth: return health(m_minHp);
    case EndAboveHealth: {
        RoleNews* last = nullptr;
        for (auto& [id, _] : m_heroStatistics)
            if (RoleNews* unit = Unit(id); unit && IsHero(*unit)) last = unit;
        return last && State().m_checkBattleEndResult ? health(last->HPPercent()) : Met;
    }
    case WithinRounds: {
        auto late = std::ranges::find_if(m_endRoundList, [&](int round) { return round > first; });
        return late == m_endRoundList.end() ? Met : limit(*late, first);
    }
    case HeroesOfStars: return demand(CountInTeam([&](const HeroInfo& hero) { return hero.Star >= second; }), first);
    case WithHero: return demand(CountInTeam(isThatHero) > 0, 1);
    case WithoutHero: return CountInTeam(isThatHero) > 0 ? Failed : Met;
    case WithWeapon: {
        auto bearsIt = [&](const HeroInfo& hero) {
            return hero.WeaponInfomation && hero.WeaponInfomation->Id == first;
        };
        return demand(CountInTeam(bearsIt) > 0, 1);
    }
    case KillsByProp: return propKillEnemyDic.contains(first) ? goal(propKillEnemyDic.at(first), second) : NotYet;
    case PropAtMost: return limit(ofSide(&HeroStatistics::PropCount), second);
    case PropAtLeast: return goal(ofSide(&HeroStatistics::PropCount), second);
    case TerrainAtMost: return limit(ofSide(&HeroStatistics::TerrainCount), second);
    case TerrainAtLeast: return goal(ofSide(&HeroStatistics::TerrainCount), second);
    case BuffAtMost: return limit(ofSide(&HeroStatistics::SkillEffCount, true), second);
    case KillsOfRace: {
        int kills = 0;
        for (int race : first ? std::vector{first} : std::vector{1, 2, 3}) kills += CountOf(enemyDeadDicByRace, race);
        return goal(kills, second);
    }
    case BreakPart: return goal(IsPartBreakSucc(first), 1);
    case FallenAtMost: return limit(heroDeadNum, first);
    case KillsByActor:
        for (auto& [_, unit] : m_heroStatistics)
            if (unit->Group() == PlayerSide && unit->ActorId() == first) return goal(unit->KillCount(), second);
        return goal(0, second);
    case EffectAtLeast: return goal(CountOf(m_skillEffTriggerCount, first), second);
    case EffectAtMost: return limit(CountOf(m_skillEffTriggerCount, first), second);
    case KillsOfActors: {
        int kills = 0;
        for (int actor : BaseData::SplitToInt32HashSet(parameters[0], '*')) kills += CountOf(enemyDeadDicByID, actor);
        return goal(kills, second);
    }
    }
    engine::LogError("challenge type not contains :{0}", challenge.type);
    return NotYet;
}

void BattleStatistics::BattleSettlement(OrderedMap<int, int>& record) const {
    HOOK(this, record);
    for (auto& [_, unit] : m_heroStatistics) {
        if (unit->Group() != PlayerSide)
            unit->TerrainKiller(record);
        else {
            unit->DefeatEnemy(record);
            unit->PropStatistics(record);
        }
    }
}
