// The way a unit is asked to face. `All` says that either will do, `Undecided` that nobody has chosen.
#pragma once
#include "engine/base/Enumeration.h"

ENUMERATION(FaceDirection, int, Undecided, Left, Right, All);
