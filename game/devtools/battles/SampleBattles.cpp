#include "game/devtools/battles/SampleBattles.h"

#include "engine/base/Random.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/data/DataCenter.h"
#include "game/facade/Tol.h"

namespace {
template <class T, class F> std::vector<int> RowsWhere(F test) {
    std::vector<int> ids;
    for (auto& [id, row] : *Tol::inst().GetExcelDic<T>())
        if (test(*row)) ids.push_back(id);
    return ids;
}

int TakeOne(std::vector<int>& ids, engine::Random& dice) {
    if (ids.empty()) return 0;
    const auto chosen = ids.begin() + dice.Int(0, int(ids.size()));
    const int id = *chosen;
    ids.erase(chosen);
    return id;
}

std::vector<Skirmish::Hero> MixedTeam(engine::Random& dice, int level, int star) {
    std::vector<int> heroes;
    for (auto& [id, _] : DataCenter::Instance()->Heros) heroes.push_back(id);
    std::vector<Skirmish::Hero> team(4);
    for (auto& hero : team) {
        const int id = TakeOne(heroes, dice);
        auto weapons = RowsWhere<WeaponData>([&](auto& weapon) { return weapon.user == id; });
        hero = {.id = id, .level = level, .star = star, .weapon = TakeOne(weapons, dice), .weaponLevel = level};
    }
    return team;
}
} // namespace

std::vector<int> SampleBattles::Missions() {
    return RowsWhere<MissionData>([](auto&) { return true; });
}

Skirmish::Plan SampleBattles::Plan(int missionId, uint64_t seed) {
    const MissionData& mission = *Tol::inst().GetExcelData<MissionData>(missionId);
    engine::Random dice(seed << 32 | uint64_t(missionId));
    const Kind kind = KindOf(seed);
    const int level = std::max(mission.monsterLevel, 1);

    Skirmish::Plan plan{.mission = missionId, .seed = seed};
    plan.team = kind == Veterans ? MixedTeam(dice, level + dice.Int(3, 12), 3) : MixedTeam(dice, level, 0);
    plan.enemies = kind == RandomAgainstComputer ? plan.team : MixedTeam(dice, level, 0);
    if (kind == RandomAgainstComputer || kind == AllRandom) plan.players[0] = Skirmish::Random;
    if (kind == AllRandom) {
        plan.players[1] = Skirmish::Random;
        if (dice.Int(0, 3) == 0) plan.team[size_t(dice.Int(0, 4))] = {};
    }
    if (kind > AlsoAtLevel && mission.chaos > 0 && dice.Int(0, 3) == 0) {
        auto intrusions = RowsWhere<TollgateData>([](auto& wave) { return wave.terrianType == 2; });
        plan.chaosId = TakeOne(intrusions, dice);
    }
    return plan;
}
