// What the two workshops share: a tab for each group of recipes, a titled block for each sub-group, three cells to a
// row, and one selected cell. `Row` is the recipes' table, `Cell` the widget map of their cells.
#pragma once
#include "game/framework/base/RecordOf.h"
#include "game/screens/equip/Gear.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/widgets/UIData.h"

WIDGET_MAP(EquipdevgroupNode, "EquipDevGroup", lbl_subTitle, equipDevItemGrid);

template <class Self, class Node, class Row, class Cell> class ForgeFrame : public Screen<Self, Node> {
public:
    // ---- what each workshop defines
    virtual void InitData() = 0;        // lists its recipes with Offer, and sorts them
    virtual void BtnGroupSetting() = 0; // adds the tabs with AddTab, and chooses one
    virtual void OnClickDev() = 0;
    virtual void OnClickCollect() = 0;

    std::vector<std::string> PreloadAssets() const override {
        HOOK_RETURN(this);
        return {LeftbtngroupNode::Asset, "ItemShow_Normal", EquipdevgroupNode::Asset, Cell::Asset};
    }

    void RegisterCallBack() override {
        HOOK(this);
        n.btn_dev.click([this] { OnClickDev(); });
        n.btn_collect.click([this] { OnClickCollect(); });
        this->reply(Self::Operation, [this](auto request) { EquipForgeBack(request); });
        InitData();
    }

    void PreloadAssetComplete() override {
        HOOK(this);
        m_leftBtnGroup = gear::AddTabColumn(n.leftBtnGroup_Parent);
        if (m_leftBtnGroup) BtnGroupSetting();
    }

    void OnClickMenu(Ref<SceneObject> tab) {
        HOOK(this, tab);
        ClickTypeTag(BaseMono::GetUIData(*tab).m_int_1);
    }

    void ClickTypeTag(int group) {
        HOOK(this, group);
        if (std::exchange(ShownGroup(), group) == group) return;
        m_currentClick = nullptr;
        gear::ScrollToTop(n.ScrollView);
        RefreshShowList();
    }

    void RefreshShowList() {
        HOOK(this);
        const auto& blocks = m_groupDic[ShownGroup()];
        gear::FillChildren(n.EquipDevGrid, EquipdevgroupNode::Asset, blocks.size(),
                           [&](SceneObject& block, size_t place) { AddEquipSubItem(block, blocks[place]); });
    }

    void AddEquipSubItem(SceneObject& block, int subGroup) {
        HOOK(this, block, subGroup);
        constexpr size_t inRow = 3, rowHeight = 148, titleHeight = 40;
        auto& widgets = BaseNode::Of<EquipdevgroupNode>(block);
        const auto& recipes = m_subgroupDic[subGroup];
        widgets.lbl_subTitle.text(subGroup);
        gear::FillChildren(widgets.equipDevItemGrid, Cell::Asset, recipes.size(),
                           [&](SceneObject& cell, size_t place) { RefreshEquipDevItem(cell, recipes[place]); });
        const float height = float((recipes.size() + inRow - 1) / inRow * rowHeight);
        if (auto grid = widgets.equipDevItemGrid.UIRect()) grid->SetSizeDelta({0, height});
        block.Rect()->SetSizeDelta({0, height + titleHeight});
    }

    // Without a recipe it redraws the one that the cell already has.
    void RefreshEquipDevItem(SceneObject& cell, Ptr<Row> recipe) {
        HOOK(this, cell, recipe);
        Value& own = BaseMono::GetUIData(cell).data;
        if (recipe) own = recipe;
        cell.SetActive(true);
        ShowChosen(cell, m_currentClick == &cell);
        if (const auto shown = RecordOf<Row>(own)) ShowRecipe(BaseNode::Of<Cell>(cell), *shown);
        UIEventListener::Get(cell, false).onClick = {this, [this](SceneObject& hit) { OnClickDevItem(hit); }};
    }

    void OnClickDevItem(SceneObject& cell) {
        HOOK(this, cell);
        if (m_currentClick) ShowChosen(*m_currentClick, false);
        m_currentClick = &cell;
        ShowChosen(cell, true);
    }

    void EquipForgeBack(Ptr<Tolvan::W5::Net::Request> request) {
        HOOK(this, request);
        RefreshShowList();
        Tol::inst().ShowReward(request, true);
    }

    Ref<SceneObject> m_currentClick; // the selected cell
    Ref<LeftBtnGroupMono> m_leftBtnGroup;
    // Groups and sub-groups are identified by the word ids of their names. Groups that use the same sub-group share it.
    std::vector<int> m_groupList;
    OrderedMap<int, std::vector<int>> m_groupDic;
    OrderedMap<int, std::vector<Ptr<Row>>> m_subgroupDic;

protected:
    using Screen<Self, Node>::n;

    virtual int& ShownGroup() = 0;
    virtual void ShowRecipe(Cell& cell, const Row& recipe) = 0;

    void Offer(const Ptr<Row>& recipe) {
        m_subgroupDic[recipe->subNameId].push_back(recipe);
        if (!m_groupDic.contains(recipe->groupNameId))
            m_groupList.insert(std::ranges::upper_bound(m_groupList, recipe->groupNameId), recipe->groupNameId);
        auto& blocks = m_groupDic[recipe->groupNameId];
        if (!std::ranges::count(blocks, recipe->subNameId)) blocks.push_back(recipe->subNameId);
    }

    SceneObject* AddTab(int group, bool isActivity) {
        return gear::AddTab(*m_leftBtnGroup, {this, [this](Ref<SceneObject> tab) { OnClickMenu(tab); }}, group,
                            isActivity);
    }

    Ptr<Row> Chosen() const {
        return m_currentClick ? RecordOf<Row>(BaseMono::GetUIData(*m_currentClick).data) : nullptr;
    }

private:
    static void ShowChosen(SceneObject& cell, bool chosen) {
        auto& widgets = BaseNode::Of<Cell>(cell);
        widgets.spr_dibg_choose.show(chosen);
        widgets.spr_dibgChoosed.show(chosen);
    }
};
