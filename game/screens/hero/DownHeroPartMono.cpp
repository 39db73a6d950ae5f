// The strip of all heads at the foot of the hero screen. A tap on one makes its hero the current one.
#include "engine/ui/Layout.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/data/DataCache.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/screens/hero/DownheroitemNode.h"
#include "game/screens/hero/HeroRules.h"
#include "game/ui/kit/Screen.h"
#include "game/ui/kit/SkillSigns.h"
#include "game/ui/widgets/UIData.h"

#include "engine/content/Template.h"

WIDGET_MAP(DownheropartNode, "DownHeroPart", DownHeroScrollView, DownHeroItemGrid);

// A smaller head, for a row of many. No screen shows it.
WIDGET_MAP(HeaditemNode, "HeadItem", spr_headIcon, spr_frame, spr_destroypart, headMask, spr_ready, star_dic_0,
           star_dic_1, star_dic_2, star_dic_3, star_dic_4, star_dic_5, starMask_dic_0, starMask_dic_1, starMask_dic_2,
           starMask_dic_3, starMask_dic_4, starMask_dic_5);

static constexpr float HeadStep = 136;

class DownHeroPartMono : public ScreenPart<DownHeroPartMono, DownheropartNode> {
public:
    Held<engine::Template> DownHeroPartItem;
    std::vector<Ptr<HeroInfo>> m_openHero; // all of them, those who have joined first
    std::vector<Ref<DownheroitemNode>> m_headNodeList;
    int m_currentHeroID = 0;

    void Start() override {
        HOOK(this);
        on(NotifyConst::UI_HEROINFO_REFRESH, [this](auto&) {
            Tol::inst().OrderHeroList();
            RefreshShowList(false);
        });
        RefreshShowList(true);
    }

    // The first time it also scrolls to the current hero and selects them.
    void RefreshShowList(bool first) {
        HOOK(this, first);
        DataCache& cache = *Tol::inst().dataCache;
        SceneObject& grid = *n.DownHeroItemGrid.SceneObject();
        m_openHero = cache.m_HeroList();
        m_headNodeList.clear();
        int current = -1;
        for (int i = 0; i < std::max(int(m_openHero.size()), grid.ChildCount()); ++i) {
            SceneObject& head = i < grid.ChildCount() ? grid.Child(i) : AddChild(*DownHeroPartItem, &grid);
            head.SetActive(i < int(m_openHero.size()));
            if (!head.Active()) continue;
            m_headNodeList.push_back(&BaseNode::Of<DownheroitemNode>(head));
            ShowHead(*m_headNodeList.back(), m_openHero[size_t(i)]);
            if (m_openHero[size_t(i)]->Id == cache.m_currentHeroId) current = i;
        }
        if (first) m_currentHeroID = cache.m_currentHeroId;
        if (first && current >= 0) {
            engine::Layout::Now(*grid.Rect());
            const float width = n.DownHeroScrollView.UIRect()->Size().x, offset = float(current + 1) * HeadStep;
            if (width < offset) grid.Rect()->SetAnchoredPosition({width - offset, 0});
            OnClickHero(grid.Child(current));
        }
        RefreshShow();
    }

    void OnClickHero(SceneObject& head) {
        HOOK(this, head);
        m_currentHeroID = Tol::inst().dataCache->m_currentHeroId = GetUIData(head).m_int_1;
        RefreshShow();
        Notify(NotifyConst::DOWN_CHOOSE_HERO, {m_currentHeroID});
    }

    void RefreshShow() {
        HOOK(this);
        for (auto& head : m_headNodeList) head->obj_choosed.show(GetUIData(head->Owner()).m_int_1 == m_currentHeroID);
    }

private:
    void ShowHead(DownheroitemNode& head, const Ptr<HeroInfo>& hero) {
        auto& tol = Tol::inst();
        UINode(head.Owner()).click([this, &head] { OnClickHero(head.Owner()); });
        GetUIData(head.Owner()).m_int_1 = hero->Id;
        const auto outfit = heroes::OutfitOf(*hero->Prototype);
        head.spr_headTx.freshSprite(outfit ? outfit->figure : "head_unknown");

        const bool joined = heroes::Joined(hero);
        auto& weapon = tol.GetExcelData<WeaponData>(hero->Weapon);
        const auto effect = joined && weapon ? TolvanExtensions::Skill(*weapon, hero.get()) : nullptr;
        head.spr_baseFrame.sprite(joined ? "mark_15" : "mark_15_gray");
        head.spr_headTx.grey(!joined);
        head.lbl_lv.show(joined).text(words::LevelInList, hero->Level);
        head.spr_race.show(joined).sprite(Format("race{0}", hero->Prototype->race));
        head.spr_destroypart.show(bool(effect));
        if (effect) head.spr_destroypart.freshSprite(skill_signs::Break(effect->breakType));
        head.starGrid.show(joined);
        TolvanExtensions::ShowStar(head, hero->Star);
    }
};
CLASS(DownHeroPartMono, Base<BaseMono>, KEEPS(DownHeroPartMono, m_openHero, m_headNodeList, m_currentHeroID),
      Member<&DownHeroPartMono::DownHeroPartItem>);
