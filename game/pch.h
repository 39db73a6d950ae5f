// What most sources of the game and of its tests include anyway, compiled once. They still name what they use.
#pragma once
#include "engine/pch.h"

#include "game/Common.h"

#include "engine/tween/Tween.h"
#include "game/ui/kit/Screen.h"
