// Which class serves which type of effect. The classes are in DisplacementEffects.h, UnitEffects.h and BoardEffects.h.
#pragma once
#include "game/battle/effects/BaseSkillEff.h"

// A new effect of the battle, of the class for its row's type. None, and logged, if its row is missing or
// unreadable.
BaseSkillEff* MakeSkillEff(int skillEffID, engine::Object* raider);
