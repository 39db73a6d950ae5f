// The workshop for marks. They are made from dust, which the storeroom gets by taking apart marks that nobody needs.
#include "engine/base/Sort.h"
#include "game/config/rows/EquipRows.h"
#include "game/data/DataCenter.h"
#include "game/data/DataTool.h"
#include "game/facade/CommonWords.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/Request.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/equip/ForgeFrame.h"
#include "game/ui/kit/MenuPanelMono.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/stack/GUIScreenManager.h"

WIDGET_MAP(StimarkdevpanelNode, "StiMarkDevPanel", leftBtnGroup_Parent, ScrollView, EquipDevGrid, btn_dev, btn_collect,
           ScrollbarVertical, SlidingArea, spr_Handle, playMask, spr_lineBg, spr_upLine, spr_downLine, goon,
           spr_midLine, chooseTips);
WIDGET_MAP(StimarkdevitemNode, "StiMarkDevItem", spr_dibg, spr_dibg_choose, spr_dibgChoosed, equipItemParent, lbl_name,
           lbl_property, lbl_goldCost);

namespace {
enum { Title = 80001050, SpendToMake = 80001142 };
constexpr const char *Storeroom = "WarehousePanel", *ItsTabOfMarks = "3";

// The material and how much of it; only the first that a row names counts.
std::pair<int, int> Demand(const StigmataData& mark) {
    for (auto& [item, count] : BaseData::SplitToInt32Dict(mark.demand, '|', '*')) return {item, count};
    return {};
}
} // namespace

class StiMarkDevPanelMono
    : public ForgeFrame<StiMarkDevPanelMono, StimarkdevpanelNode, StigmataData, StimarkdevitemNode> {
public:
    static constexpr ScreenInfo Info{.asset = "StiMarkDevPanel", .title = Title, .background = "uibg_task"};
    static constexpr auto Operation = Tolvan::W5::Common::OperationCode::StigmataCompound;

    // A workshop that is already open changes to the tab that was saved for it.
    void DemandOpen(const std::string& param) override {
        HOOK(this, param);
        if (m_leftBtnGroup && m_defaultTag() != 0) gear::ChooseSavedTab(*this, *m_leftBtnGroup);
    }

    void InitData() override {
        HOOK(this);
        if (auto marks = Tol::inst().GetExcelDic<StigmataData>())
            for (auto& [id, mark] : *marks)
                if (mark->groupNameId != 0 && mark->subNameId != 0 && Tol::VersionOpen(mark->versionOpen)) Offer(mark);
        for (auto& [subGroup, marks] : m_subgroupDic) engine::SortBy(marks, [](auto& mark) { return mark->seqencing; });
        for (auto& [group, blocks] : m_groupDic) std::ranges::sort(blocks);
    }

    void BtnGroupSetting() override {
        HOOK(this);
        for (int group : m_groupList) AddTab(group, false);
        gear::ChooseSavedTab(*this, *m_leftBtnGroup);
    }

    void OnOpened() override {
        HOOK(this);
        ForgeFrame::OnOpened();
        if (auto* menu = MenuPanel()) menu->SetMenuShow(Tol::EnergyId, Tol::GoldId, Tol::MarkSplitID);
    }

    void OnClickDev() override {
        HOOK(this, UIEventListener::Clicked());
        const auto mark = Chosen();
        if (!mark) return tips(words::ChooseFirst);
        const auto [material, count] = Demand(*mark);
        if (Owned(material) < count) return tips(words::NotEnoughOf, gear::NameOf(material));
        ask(
            SpendToMake, [id = mark->id] { send::StigmataCompound(id, 1); }, gear::NameOf(material), count,
            mark->NameByQualityWord());
    }

    void OnClickCollect() override {
        HOOK(this, UIEventListener::Clicked());
        SaveBackResName(Storeroom, true);
        GUIScreenManager::ShowScreen(Storeroom, [](Ref<GUIScreen> screen) { screen->DemandOpen(ItsTabOfMarks); }, this);
    }

    void OnClickClose() override {
        HOOK(this);
        BackLastResName();
        ForgeFrame::OnClickClose();
    }

private:
    int& ShownGroup() override { return m_currentTag; }

    void ShowRecipe(StimarkdevitemNode& cell, const StigmataData& mark) override {
        cell.lbl_name.text(mark.NameByQualityWord());
        cell.lbl_property.text("{0}+{1}", Tol::inst().Word(words::FirstProperty + mark.attribute),
                               DataTool::GetPropPCT(PROPERTY(mark.attribute), mark.value));
        EquipItemShow(cell.equipItemParent.SceneObject().get(), mark.id, 0, true);
        const auto [material, count] = Demand(mark);
        const std::string price = std::to_string(count);
        cell.lbl_goldCost.text(Owned(material) < count ? TolvanExtensions::Gray(price) : price);
    }
};
SCREEN(StiMarkDevPanelMono, KEEPS(StiMarkDevPanelMono, m_currentTag, m_currentClick, m_leftBtnGroup, m_groupList,
                                  m_groupDic, m_subgroupDic));
