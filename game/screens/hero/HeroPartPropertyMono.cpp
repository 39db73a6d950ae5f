// The tab of the hero screen that lists the values which a hero takes into battle.
#include "game/battle/units/RoleProperty.h"
#include "game/config/rows/ActorRows.h"
#include "game/data/DataTool.h"
#include "game/screens/hero/BaseHeroPart.h"
#include "game/screens/hero/HeroRules.h"
#include "game/ui/kit/Numbered.h"

// Each value has a label named after its id: lbl_3012.
WIDGET_MAP(Hero_PropertypartNode, "Hero_PropertyPart", ScrollView, left, right);

static constexpr int Shown[] = {4,    3,    5,    6,    3012, 3013, 3014, 3017, 3018, 3019, 3020, 3021, 3022, 3023,
                                3027, 3028, 3029, 3033, 3034, 3035, 3036, 3037, 3038, 3039, 3040, 3042, 3043, 3045};

class HeroPartPropertyMono : public HeroPart<Hero_PropertypartNode> {
public:
    void RefreshShow(int heroID) override {
        HOOK(this, heroID);
        HeroPart::RefreshShow(heroID);
        const auto hero = m_heroInfo();
        RoleProperty values;
        values.Init(*hero->Prototype, hero->Level, hero.get());
        for (int id : Shown)
            Numbered(Widgets(), "lbl_{0}", id).text(DataTool::GetPropPCT(PROPERTY(id), values.Item(PROPERTY(id))));
    }
};
CLASS(HeroPartPropertyMono, Base<BaseHeroPart>);
