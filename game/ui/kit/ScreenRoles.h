// What screens offer to those that open them by name. Each is taken by one of them.
#pragma once
#include "game/Common.h"

class TutorialPages { // "TutorialPanel"
public:
    virtual ~TutorialPages() = default;
    virtual void TransGuideId(int guideId, bool save) = 0;
    virtual void SetCloseAct(Action<> action) = 0; // runs when the pages are closed
};

class LevelUpPopup { // "RoleLvUpPanel" and "WeaponLvUpPanel"
public:
    virtual ~LevelUpPopup() = default;
    virtual void Init(int heroId, Action<> closeBack) = 0; // `closeBack` runs once, when the player closes it
};
