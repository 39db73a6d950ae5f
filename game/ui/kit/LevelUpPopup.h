// What the popups for a hero's and for a weapon's new level have in common, so that a victory can show either in turn.
#pragma once
#include "game/Common.h"

class LevelUpPopup {
public:
    virtual ~LevelUpPopup() = default;
    virtual void Init(int heroId, Action<> closeBack) = 0; // `closeBack` runs once, when the player closes it
};
