// What screens that are always open offer to all others. Each is taken by one of them.
#pragma once
#include "game/Common.h"

class HeroInfo;
class RoleNews;

class MenuBar { // "MenuPanel": currencies, the title, the way back
public:
    virtual ~MenuBar() = default;
    virtual bool MenuBackActive() const = 0;
    virtual void SetDefaultCoinShow() = 0;
};

class ItemTips { // "TipsNormalPanel": what an item is
public:
    virtual ~ItemTips() = default;
    virtual void Hide() = 0;
};

class ChapterForeword { // "ChapterDescPanel"
public:
    virtual ~ChapterForeword() = default;
    virtual void DemandByChapterID(int chapterId) = 0;
};

class TutorialPages { // "TutorialPanel"
public:
    virtual ~TutorialPages() = default;
    virtual void TransGuideId(int guideId, bool save) = 0;
    virtual void SetCloseAct(Action<> action) = 0; // runs when the pages are closed
};

class UnitCard { // "HeroInfoPanel": all about a unit of a battle
public:
    virtual ~UnitCard() = default;
    virtual void DemandOpen(RoleNews* unit, Ptr<HeroInfo> hero, int actorId) = 0; // a monster has no hero
};

class HeroPlans { // "AISettingPanel": how the computer plays a hero
public:
    virtual ~HeroPlans() = default;
    virtual void DemandOpen(int actorId, int newsId, int team) = 0;
};
