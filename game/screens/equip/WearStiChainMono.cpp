// All chains of marks, each at the best level that the hero could put together.
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/data/DataCache.h"
#include "game/data/HeroInfo.h"
#include "game/screens/equip/ChainScreen.h"
#include "game/ui/kit/Numbered.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "game/ui/widgets/UIData.h"

WIDGET_MAP(WearstichainpanelNode, "WearStiChainPanel", leftBtnGroup_Parent, RightScrollView, obj_stigrid,
           ScrollbarVertical, SlidingArea, spr_Handle, spr_lineBg, spr_upLine, spr_downLine, goon);
// The stars of a slot are found by their numbers.
WIDGET_MAP(StimarkitemNode, "StiMarkItem", lbl_chainname, spr_mark_0, spr_mark_1, spr_mark_2, spr_mark_3, spr_mark_4,
           spr_mark_5, starGrid, starGrid_1, starGrid_2, starGrid_3, starGrid_4, starGrid_5, spr_star_1_0, spr_star_2_0,
           spr_star_3_0, spr_star_4_0, spr_star_5_0, spr_star_6_0, spr_star_1_1, spr_star_2_1, spr_star_3_1,
           spr_star_4_1, spr_star_5_1, spr_star_6_1, spr_star_1_2, spr_star_2_2, spr_star_3_2, spr_star_4_2,
           spr_star_5_2, spr_star_6_2, spr_star_1_3, spr_star_2_3, spr_star_3_3, spr_star_4_3, spr_star_5_3,
           spr_star_6_3, spr_star_1_4, spr_star_2_4, spr_star_3_4, spr_star_4_4, spr_star_5_4, spr_star_6_4,
           spr_star_1_5, spr_star_2_5, spr_star_3_5, spr_star_4_5, spr_star_5_5, spr_star_6_5);

namespace {
constexpr int Title = 80001040, StarsInRow = 6;
constexpr const char* Details = "StiMarkDetailsPanel";

void ShowSlot(StimarkitemNode& item, const ChainFit& fit, int slot) {
    const UINode& image = Numbered(item, "spr_mark_{0}", slot);
    if (!image || !image.show(slot < fit.holes)) return;
    gear::ShowAvailable(*image.SceneObject(), fit.pick[size_t(slot)] != 0);
    auto& mark = Tol::inst().GetExcelData<StigmataData>(fit.Shown(slot));
    if (!mark) return;
    image.freshSprite(mark->icon);
    for (int place = 1; place <= StarsInRow; ++place)
        if (auto& star = Numbered(item, "spr_star_{0}_{1}", place, slot))
            star.show(mark->star >= place).sprite(place <= mark->star - StarsInRow ? "common_star_2" : "common_star_1");
}
} // namespace

class WearStiChainMono : public ChainScreen<WearStiChainMono, WearstichainpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "WearStiChainPanel", .title = Title};

    std::vector<std::string> PreloadAssets() const override {
        HOOK_RETURN(this);
        return {LeftbtngroupNode::Asset, StimarkitemNode::Asset};
    }

    void RegisterCallBack() override {
        HOOK(this);
        InitData();
    }

    void InitData() override {
        HOOK(this);
        ReadHero();
        for (auto& level : ChainFit::Levels()) {
            if (!m_stiGroupDic.contains(level->groupNameId)) m_groups.push_back(level->groupNameId);
            m_stiDetails[level->stigmataId].push_back(level);
            auto& chains = m_stiGroupDic[level->groupNameId];
            if (!std::ranges::count(chains, level->stigmataId)) chains.push_back(level->stigmataId);
        }
        std::ranges::sort(m_groups);
        for (auto& [group, chains] : m_stiGroupDic)
            for (int chain : chains) std::ranges::reverse(m_stiDetails[chain]);
    }

    void BtnGroupSetting() override {
        HOOK(this);
        for (int group : m_groups)
            gear::AddTab(*m_leftBtnGroup, LeftBtnGroupMono::Handler::Of<&WearStiChainMono::ClickTag>(this), group);
        gear::ChooseSavedTab(*this, *m_leftBtnGroup);
    }

    void ClickTag(Ref<SceneObject> tab) {
        HOOK(this, tab);
        const int group = GetUIData(*tab).m_int_1;
        if (std::exchange(m_currentTag, group) == group) return;
        gear::ScrollToTop(n.RightScrollView);
        ConfigStigmaWidget();
    }

    void ConfigStigmaWidget() {
        HOOK(this);
        const auto& chains = m_stiGroupDic[m_currentTag];
        if (!gear::FillChildren(n.obj_stigrid, StimarkitemNode::Asset, chains.size(),
                                [&](SceneObject& item, size_t place) { SetWearStiChainItem(item, chains[place]); }))
            engine::LogError("AddChildSync STIMARKITEM Failed");
    }

    // Shows the first level that is complete, or else the last.
    void SetWearStiChainItem(SceneObject& item, int chain) {
        HOOK(this, item, chain);
        GetUIData(item).m_int_1 = chain;
        UIEventListener::Get(item).onClick = Action<SceneObject&>::Of<&WearStiChainMono::ClickStiChainItem>(this);
        Ptr<StigmatacombiData> shown;
        ChainFit fit;
        for (auto& level : m_stiDetails[chain]) {
            shown = level;
            fit = ChainFit::Of(level->combinationContent, dic_stigmaHave, ChainFit::Prefer::Last);
            if (fit.Complete()) break;
        }
        if (!shown) return;
        GetUIData(item).m_int_2 = shown->id;
        auto& widgets = BaseNode::Of<StimarkitemNode>(item);
        widgets.lbl_chainname.text(shown->describe1Id);
        for (int slot = 0; slot < ChainFit::Holes; ++slot) ShowSlot(widgets, fit, slot);
    }

    void ClickStiChainItem(SceneObject& item) {
        HOOK(this, item);
        Session().m_stiMarks = {GetUIData(item).m_int_1, GetUIData(item).m_int_2};
        SaveBackResName(Details, true);
        GUIScreenManager::ShowScreen(Details, {}, this);
    }

    void UnselectAllItem() {
        HOOK(this);
        for (Transform* item : n.obj_stigrid.Transform()->Children())
            if (auto line = GetChildByName(item->Owner(), "spr_selectline")) line->SetActive(false);
    }

    void OnClickClose() override {
        HOOK(this);
        BackLastResName();
        Screen::OnClickClose();
    }

    OrderedMap<int, std::vector<int>> m_stiGroupDic;                   // the chains under each tab's word
    OrderedMap<int, std::vector<Ptr<StigmatacombiData>>> m_stiDetails; // each chain's levels, in the order of trying
    std::vector<int> m_groups;
};
SCREEN(WearStiChainMono,
       KEEPS(WearStiChainMono, m_stiGroupDic, m_stiDetails, m_groups, m_leftBtnGroup, abdata, dic_stigmaHave));
