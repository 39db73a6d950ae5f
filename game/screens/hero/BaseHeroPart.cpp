#include "game/screens/hero/BaseHeroPart.h"

#include "game/data/HeroInfo.h"

CLASS(BaseHeroPart, Base<BaseMono>, Call<&BaseHeroPart::RefreshShow>);

void BaseHeroPart::RefreshShow(int heroID) {
    HOOK(this, heroID);
    m_currentHeroID = heroID;
}

Ptr<HeroInfo> BaseHeroPart::m_heroInfo() const {
    HOOK_RETURN(this);
    return GetHeroInfo(m_currentHeroID);
}
