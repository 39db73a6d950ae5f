// Which advice fits a team that has lost.
#pragma once
#include "game/Common.h"

#include <optional>

namespace defeat_advice {

// The rows of Defeattips that the game knows.
enum Id {
    Level = 92100000,
    Equipment = 92100020,
    Marks = 92100050,
    WeaponSkill = 92100060,
    Forge = 92100080,
    Draw = 92100090,
    Warehouse = 92100100
};

// The first hero of DataCache::m_myTeam whom the advice would help, or 0 for advice that suits everybody. Empty if it
// doesn't apply.
std::optional<int> For(int adviceId);

} // namespace defeat_advice
