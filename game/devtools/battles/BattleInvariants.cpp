#include "game/devtools/battles/BattleInvariants.h"

#include "game/battle/board/PropNews.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/effects/BaseBuff.h"
#include "game/battle/units/RoleNews.h"
#include "game/config/rows/SkillRows.h"
#include "game/devtools/battles/BattleJournal.h"

#include <algorithm>

static bool Covers(const RoleNews& unit, Vector2 place) {
    return place == unit.m_realPlace() || unit.GetBodyArea().contains(place - unit.m_realPlace());
}

std::vector<std::string> BrokenInvariants(BattleManager& director) {
    std::vector<std::string> broken;
    if (director.m_currentPlay || !director.m_skillStack.empty()) broken.push_back("a play runs or waits");
    auto check = [&](bool holds, const RoleNews& unit, const char* what) {
        if (!holds) broken.push_back(BattleJournal::Name(unit) + " " + what);
    };

    OrderedMap<int, int> props;
    for (auto& [place, cell] : director.m_battleItemDic()) {
        if (cell->m_propNews) ++props[cell->m_propNews->CurrentID()];
        if (RoleNews* unit = cell->m_roleNews) {
            check(unit->isLive(), *unit, "holds a cell although it is dead");
            check(Covers(*unit, place), *unit, "holds a cell that it doesn't cover");
        }
    }
    for (auto& [id, count] : director.propNumDic) props[id] -= count;
    for (auto& [id, surplus] : props)
        if (surplus) broken.push_back(Format("the count of the prop {0} is off by {1}", id, surplus));

    for (auto& [id, unit] : director.roleDic) {
        TerrainNews* anchor = director.GetTerrain(unit->m_realPlace());
        check(anchor && anchor->m_roleNews == unit, *unit, "doesn't hold its anchor cell");
        check(!director.IsDeadDic(id), *unit, "is among the living and the dead");
        check(unit->Hp() > 0, *unit, "lives without hit points");
        check(unit->ShieldValue() >= 0, *unit, "has a shield below 0");
        std::vector<EFFECT> kinds;
        for (auto& [_, buff] : unit->dic_buffEffect) {
            const int stacks = buff->m_overlying(), most = buff->m_skillBuff->parameterH;
            check(stacks >= 1 && (most < 1 || stacks <= most), *unit, "has stacks beyond their limits");
            kinds.push_back(buff->m_effect());
        }
        check(std::ranges::is_permutation(kinds, unit->m_effectList), *unit, "has states that aren't its buffs'");
    }
    return broken;
}
