// What most sources of the game and of its tests include anyway, compiled once. They still name what they use. An edit
// of anything in here rebuilds them all, so only what seldom changes belongs here.
#pragma once
#include "engine/pch.h"

#include "game/Common.h"
