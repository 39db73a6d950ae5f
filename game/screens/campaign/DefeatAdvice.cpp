#include "game/screens/campaign/DefeatAdvice.h"

#include "game/data/DataCache.h"
#include "game/data/Growth.h"
#include "game/data/HeroInfo.h"

static std::optional<int> FirstWho(bool (*fits)(const HeroInfo&)) {
    for (auto& hero : Session().m_myTeam)
        if (hero && fits(*hero)) return hero->Id;
    return {};
}

std::optional<int> defeat_advice::For(int adviceId) {
    switch (adviceId) {
    case Level: return FirstWho(growth::CanLevelUp);
    case Equipment: return FirstWho(growth::HasBetterEquipment);
    case Marks: return FirstWho(growth::CanTakeMark);
    case WeaponSkill: return FirstWho(growth::CanRaiseWeaponSkill);
    case Forge:
    case Draw:
    case Warehouse: return 0;
    default: return {};
    }
}
