// What the two screens of chains share: the hero's marks, and the tabs on the left. `Self` is the screen's class;
// scripts replace these methods under its name.
#pragma once
#include "game/data/HeroInfo.h"
#include "game/screens/equip/ChainFit.h"
#include "game/screens/equip/Gear.h"

template <class Self, class Node> class ChainScreen : public Screen<Self, Node> {
public:
    virtual void InitData() = 0;        // calls ReadHero, then lists the chains
    virtual void BtnGroupSetting() = 0; // adds the tabs, and chooses one

    void PreloadAssetComplete() override {
        HOOK(this);
        m_leftBtnGroup = gear::AddTabColumn(n.leftBtnGroup_Parent);
        if (m_leftBtnGroup) BtnGroupSetting();
    }

    Ref<LeftBtnGroupMono> m_leftBtnGroup;
    Ptr<ActorbreachData> abdata; // the row for the hero's star
    ChainFit::Counts dic_stigmaHave;

protected:
    using Screen<Self, Node>::n;

    void ReadHero() {
        const auto hero = gear::Hero();
        if (hero) this->GetActorBreachData(hero->Id, hero->Star, nullptr, abdata);
        dic_stigmaHave = ChainFit::Available(hero.get());
    }
};
