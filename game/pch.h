// The precompiled header: what most sources of the game and of its tests include anyway. They still include what they
// use. Editing anything in here rebuilds them all, so only what seldom changes belongs here.
#pragma once
#include "engine/pch.h"

#include "game/Common.h"
