// What would make a hero stronger at once, out of what the player has. A lost battle and the settings lead there.
#pragma once

class HeroInfo;

namespace growth {

bool CanLevelUp(const HeroInfo& hero);          // below the cap of its stars
bool HasBetterEquipment(const HeroInfo& hero);  // in some place, the best piece it could wear beats the one it wears
bool CanTakeMark(const HeroInfo& hero);         // a hole is free, and a mark lies in the bag
bool CanRaiseWeaponSkill(const HeroInfo& hero); // the weapon has the level at which its skill may rise

} // namespace growth
