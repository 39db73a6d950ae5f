// What a hit number shows. The large values are ids of words, shown while there is no number.
#pragma once
#include "engine/base/Enumeration.h"

ENUMERATION(VALUETYPE, int, NOPLAY = -1, NONE = 0, NORMAL = 1, HELP = 2, CRIT = 3, HELP2 = 4, BUFF = 5,
            DODGE = 80200000, IMMUNE = 80200001, GOD = 80200002, COUNTERATTACK = 80200003, BEHEADED = 80200004,
            ABSORPTION = 80200005, SKILLINVALID = 80200006, BREAKPART = 80200012, NOHELP = 80006009);
