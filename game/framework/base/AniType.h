// What a unit does in an animation. Each hero and monster has names of its own for them, see
// TolvanExtensions::GetAniName.
#pragma once
#include "engine/base/Enumeration.h"

ENUMERATION(AniType, int, NONE, IDLE1, IDLE2, IDLE1LOSE, IDLE1WIN, RUN1, WIN1, WEAK1, BLOCK1, HURT1, DEAD1, LOSE1,
            READY, DOWN1);
