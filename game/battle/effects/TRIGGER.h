// The moments at which a unit's passive effects go off: what the `trigger` of an effect's row says.
#pragma once
#include "engine/base/Enumeration.h"

// LOADSHOW is the opening of a wave, INIT the arrival of the unit. ALLNORMALBEFORE is between the end of a side's turn
// and its normal attacks. ATKBEFORE and ATKAFTER enclose the unit's own cast, HURTAFTER follows one that struck it.
ENUMERATION(TRIGGER, int, NONE = 0, LOADSHOW = 1, ROUNDSTART = 2, ALLNORMALBEFORE = 3, ATKBEFORE = 4, ATKAFTER = 5,
            HURTAFTER = 6, ROUNDEND = 7, DEAD = 8, KILL = 9, INIT = 10);
