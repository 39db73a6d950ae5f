// The storeroom: what the player owns, on four tabs. Clicking something shows its tips. Here the player also takes
// pieces apart, splits marks and buys more room. It opens on the tab with the given number, or on the last one used.
#pragma once
#include "game/ui/kit/CellList.h"
#include "game/ui/kit/Screen.h"

class EquipInfo;
class LeftBtnGroupMono;

namespace Tolvan::W5::Common {
struct ProtoItem;
}

WIDGET_MAP(WarehousepanelNode, "WarehousePanel", leftBtnGroup_Parent, btn_filter, btn_openBox, btn_equipUp, btn_detail,
           btn_markSplit, btn_splitModel, btn_increaseBag, lbl_currentNum, spr_empty, rankScroll, ContentGrid,
           point_supplyBox, lbl_supplyBoxNum, normalModel, spr_lineBg, ScrollbarVertical_1, SlidingArea_1, spr_Handle_1,
           spr_upLine, spr_downLine, spr_midLine, goon);

ENUMERATION(menuType, int, none, prop, material, mark, equip);

class WareHousePanelMono : public Screen<WareHousePanelMono, WarehousepanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "WarehousePanel", .title = 80000017, .background = "uibg_task"};
    using ProtoItem = Tolvan::W5::Common::ProtoItem;
    using menuType = ::menuType;

    std::vector<std::string> PreloadAssets() const override;
    void RegisterCallBack() override;
    void DemandOpen(const std::string& param) override;
    void PreloadAssetComplete() override;
    void OnClickClose() override;

    // ---- tabs and their lists
    void ChangeTab(int type); // a menuType
    void BuildLists();
    void ShowTab();
    void RefreshSupply(); // how many boxes wait to be opened

    // ---- cells
    void FillCell(SceneObject& cell, const Value& entry); // without an entry it redraws the one that the cell has
    void RefreshCells();
    void OnClickCell(SceneObject& cell);
    void ShowTips(const Value& entry);

    // ---- buttons. No widget calls the last two.
    void OnClickIncreaseBag();
    void OnClickMarkSplit();
    void OnClickSplitModel();
    void OnClickEquipUp();
    void OnClickDetail();
    void OnClickOpenBox();
    void OnClickBatchChoose();

    menuType m_demandOpenType = menuType::none, m_menuType = menuType::none;
    std::vector<Ptr<EquipInfo>> m_equips;
    std::vector<Ptr<ProtoItem>> m_props, m_material, m_stigmatas;
    std::vector<Ptr<ProtoItem>> m_items; // those of the current tab
    Ptr<EquipInfo> m_currentClickEquip;
    Ptr<ProtoItem> m_currentClickItem;
    Ref<LeftBtnGroupMono> m_leftBtnGroup;

private:
    void BuyRoom(int item, int price);

    CellList list_;
};
