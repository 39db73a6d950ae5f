// One tab of the hero screen. The screen creates it when it is first selected, and redraws it whenever the tab or the
// hero changes.
#pragma once
#include "game/ui/kit/Screen.h"

class HeroPanelMono;

class BaseHeroPart : public WithWords<BaseMono> {
public:
    virtual void RefreshShow(int heroID); // each tab calls this one first
    Ptr<HeroInfo> m_heroInfo() const;     // null if there is none

    int m_currentHeroID = 0;
    Ref<HeroPanelMono> heroPanelMono;
};

template <class Node> class HeroPart : public BaseHeroPart { // with its widgets
public:
    void OnCreate() override { n = Widgets(); }

protected:
    Node& Widgets() { return BaseNode::Of<Node>(Owner()); }
    typename Node::Widgets n;
};
