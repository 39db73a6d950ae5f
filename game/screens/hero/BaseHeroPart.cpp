#include "game/screens/hero/BaseHeroPart.h"

#include "game/data/HeroInfo.h"
#include "game/screens/hero/HeroPanelMono.h"

CLASS(BaseHeroPart, Base<BaseMono>, KEEPS(BaseHeroPart, m_currentHeroID, heroPanelMono),
      Call<&BaseHeroPart::RefreshShow>);

void BaseHeroPart::RefreshShow(int heroID) {
    HOOK(this, heroID);
    m_currentHeroID = heroID;
}

Ptr<HeroInfo> BaseHeroPart::m_heroInfo() const {
    HOOK_RETURN(this);
    return GetHeroInfo(m_currentHeroID);
}
