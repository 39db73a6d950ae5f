// What a unit does in an animation. Every hero and monster has its own names for these, see
// TolvanExtensions::GetAniName.
#pragma once
#include "engine/base/Enumeration.h"

ENUMERATION(AniType, int, NONE, IDLE1, IDLE2, IDLE1LOSE, IDLE1WIN, RUN1, WIN1, WEAK1, BLOCK1, HURT1, DEAD1, LOSE1,
            READY, DOWN1);
