// The class for each type of effect. The classes are in DisplacementEffects.h, UnitEffects.h and BoardEffects.h.
#pragma once
#include "game/battle/effects/BaseSkillEff.h"

// Makes an effect for the battle, of the class for its row's type. Null, and logged, if the row is missing or
// unreadable.
BaseSkillEff* MakeSkillEff(int skillEffID, engine::Object* raider);
