// What would make a hero stronger at once, using what the player has. Used after a lost battle and by the settings.
#pragma once

class HeroInfo;

namespace growth {

bool CanLevelUp(const HeroInfo& hero);          // below the cap of its stars
bool HasBetterEquipment(const HeroInfo& hero);  // in some place, the best piece it could wear beats the current one
bool CanTakeMark(const HeroInfo& hero);         // a hole is free, and there is a mark in the bag
bool CanRaiseWeaponSkill(const HeroInfo& hero); // the weapon's level allows a higher skill

} // namespace growth
