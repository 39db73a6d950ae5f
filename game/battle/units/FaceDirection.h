// The way a unit should face. `All` means that either will do, `Undecided` that nobody has chosen.
#pragma once
#include "engine/base/Enumeration.h"

ENUMERATION(FaceDirection, int, Undecided, Left, Right, All);
