// The rules that the content is meant to bring into play, each under the name by which a battle's journal notes it.
#pragma once
#include "game/Common.h"

#include <set>

namespace happening {

inline std::string Effect(int type) { return Format("an effect of type {0}", type); }
inline std::string Attack(int type) { return Format("an attack of kind {0}", type); }
inline std::string Buff(int type) { return Format("a buff of kind {0}", type); }
inline std::string Trigger(int trigger) { return Format("the trigger {0}", trigger); }
inline std::string Location(int location) { return Format("a unit of location {0}", location); }
inline std::string Boss(int mission) { return Format("a boss in the mission {0}", mission); }
// `condition` is a WaveCondition::Type.
inline std::string WonBy(int condition) { return Format("a wave won by the condition {0}", condition); }
inline std::string Challenge(int type) { return Format("a star of type {0}", type); }
inline std::string Star(int mission, int challenge) { return Format("the star {0} of {1}", challenge, mission); }

constexpr const char *BackRange = "a hit behind the user", *RandomTarget = "a random target",
                     *HealthCondition = "an effect with a health condition", *Chance = "an effect with a chance",
                     *CloseUp = "a show with speed line and close-up", *PropertyBuff = "a buff on a property",
                     *StacksWearOff = "stacks that wear off with blows", *Monitor = "an effect of a scene monitor",
                     *Neutral = "a neutral unit", *BrokenPart = "a broken part", *BattleBuff = "a battle buff",
                     *TerrainOnEntry = "terrain that acts on entry", *TerrainUnder = "terrain that acts under a unit",
                     *TerrainEmpty = "terrain that acts while empty", *TerrainAlways = "terrain that always acts",
                     *TerrainEndsWalk = "terrain that ends a walk",
                     *TerrainForFliers = "terrain that only fliers enter",
                     *TerrainStopsShot = "terrain that stops a shot", *TerrainStays = "terrain that can't be changed",
                     *PropByStanding = "a prop set off by standing", *PropByTime = "a prop set off by time",
                     *PropAnywhere = "a prop at a random place", *HeldOut = "a wave won by holding out",
                     *LostByActors = "a wave lost by a condition of type 3", *Intrusion = "an intrusion";

std::set<std::string> All(); // with the bosses and stars of the loaded tables

} // namespace happening
