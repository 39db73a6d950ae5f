// The editions of the game: by the names that builds use, and by the ids that servers and tables use.
#pragma once
#include "engine/base/Enumeration.h"

ENUMERATION(BuildRetail, int, TapTap, Appstore, GooglePlay, China_QUICKSDK, Korea, Japan, English, Steam);
ENUMERATION(TargetRetail, int, TapTap_7 = 7, Appstore_1001 = 1001, GooglePlay_1002 = 1002, China_QUICKSDK_1004 = 1004,
            Korea_2001 = 2001, Japan_2002 = 2002, English_2003 = 2003, Steam_3001 = 3001);
