// What screens offer to those that open them by name. Each is taken by one of them.
#pragma once
#include "game/Common.h"

class LevelUpPopup { // "RoleLvUpPanel" and "WeaponLvUpPanel"
public:
    virtual ~LevelUpPopup() = default;
    virtual void Init(int heroId, Action<> closeBack) = 0; // `closeBack` runs once, when the player closes it
};
