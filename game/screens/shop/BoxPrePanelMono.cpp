// The chances of a draw box: a row for each, with what it can yield. It is opened with groups of chances, "1|2".
#include "engine/base/Sort.h"
#include "game/config/rows/ShopRows.h"
#include "game/screens/items/EquipItemMono.h"

WIDGET_MAP(BoxprepanelNode, "BoxPrePanel", btn_close, BoxPreGrid, mask, panel, ScrollView, ScrollbarVertical,
           SlidingArea, Handle);
WIDGET_MAP(BoxpreitemNode, "BoxPreItem", lbl_subTitle, lbl_chance, equipItemGrid);

static constexpr int Percent = 80260031;

class BoxPrePanelMono : public Screen<BoxPrePanelMono, BoxprepanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "BoxPrePanel", .layer = GUILayerType::Popup};

    bool m_preLoadEnd = false;
    std::vector<int> m_drawPreviewGroup;

    void RegisterCallBack() override {
        HOOK(this);
        Screen::RegisterCallBack();
        n.btn_close.click([this] { CloseThis(); });
    }

    void DemandOpen(const std::string& param) override {
        HOOK(this, param);
        m_drawPreviewGroup = param.empty() ? std::vector<int>() : BaseData::SplitToInt32ListError(param, '|', 0);
        ShowPreDetails();
    }

    std::vector<std::string> PreloadAssets() const override {
        HOOK_RETURN(this);
        return {BoxpreitemNode::Asset};
    }

    void PreloadAssetComplete() override {
        HOOK(this);
        Screen::PreloadAssetComplete();
        m_preLoadEnd = true;
        ShowPreDetails();
    }

    void ShowPreDetails() {
        HOOK(this);
        if (m_drawPreviewGroup.empty() || !m_preLoadEnd) return;
        std::vector<Ptr<DrawpreviewData>> chances;
        for (auto& [id, chance] : *Tol::inst().GetExcelDic<DrawpreviewData>())
            if (std::ranges::count(m_drawPreviewGroup, chance->group)) chances.push_back(chance);
        engine::SortBy(chances, [](auto& chance) { return chance->id; });
        each<BoxpreitemNode>(n.BoxPreGrid, chances, [](auto& row, auto& chance) {
            row.lbl_subTitle.text(chance->NameByWord());
            row.lbl_chance.text(Percent, Format("{0:0.00}", chance->probability * 100));
            int place = 0;
            for (auto& [part, id] : BaseData::SplitToInt32List(chance->articleID, '|'))
                EquipItemShow(row.equipItemGrid.SceneObject().get(), id, 0, true, false, {}, false, place++);
        });
    }
};
SCREEN(BoxPrePanelMono, KEEPS(BoxPrePanelMono, m_preLoadEnd, m_drawPreviewGroup));
