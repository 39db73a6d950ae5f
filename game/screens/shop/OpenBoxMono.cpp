// The boxes that the player owns, in a carousel. The one in the middle is opened, one or five at a time. The screen may
// be opened with the id of the box to begin at.
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "game/config/rows/ItemRows.h"
#include "game/data/DataCenter.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/RecordOf.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/Request.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/screens/shop/OpenBoxShowPanelMono.h"
#include "game/ui/kit/ShowScreen.h"
#include "game/ui/widgets/MorloScrollSnap.h"
#include "game/ui/widgets/UIData.h"

WIDGET_MAP(OpenboxpanelNode, "OpenBoxPanel", Box_ScrollView, Content_Boxs, lbl_name, lbl_count, spr_empty, btn_openOne2,
           btn_openOne, btn_openFive, lbl_openOne2, lbl_openOne, lbl_openFive, btn_Arrow_left, btn_Arrow_right,
           obj_boxmain, obj_namePlate, ui_eff_flowingLight_Down, ui_eff_flowingLight2, center);
WIDGET_MAP(OpenboxitemNode, "OpenBoxItem", spr_bigbox);

using Tolvan::W5::Common::ProtoItem;
using Tolvan::W5::Net::Request;

namespace {
enum { SoManyOwned = 80003040 };
constexpr int Five = 5;

Ptr<ProtoItem> BoxOf(const Ref<SceneObject>& element) {
    return element ? RecordOf<ProtoItem>(BaseMono::GetUIData(*element).data) : nullptr;
}
} // namespace

class OpenBoxMono : public Screen<OpenBoxMono, OpenboxpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "OpenBoxPanel", .title = 80260002};

    Ref<MorloScrollSnap> m_BoxScrollView;
    UINode m_BoxItemList;    // holds an element for each box
    Ptr<ProtoItem> clickbox; // the one in the middle
    int StartShowBoxID = -1;
    Ref<SceneObject> m_centerBoxItem;

    engine::Color BackgroundColorMask() const override {
        HOOK_RETURN(this);
        return {0, 0, 0, 1};
    }

    std::string BGEffName() const override {
        HOOK_RETURN(this);
        return "ui_eff_cardshow_two";
    }

    std::vector<std::string> PreloadAssets() const override {
        HOOK_RETURN(this);
        return {OpenboxitemNode::Asset};
    }

    void RegisterCallBack() override {
        HOOK(this);
        Screen::RegisterCallBack();
        n.lbl_openFive.text(words::OpenSoMany, Five);
        for (auto* label : {&n.lbl_openOne, &n.lbl_openOne2}) label->text(words::OpenSoMany, 1);
        for (auto* button : {&n.btn_openOne, &n.btn_openOne2}) button->click([this] { OpendOne(); });
        n.btn_openFive.click([this] { OpendFive(); });
        n.btn_Arrow_left.click([this] { ClickPreviousShopItem(); });
        n.btn_Arrow_right.click([this] { ClickNextShopItem(); });

        m_BoxItemList = n.Content_Boxs;
        m_BoxScrollView = &n.Box_ScrollView.SceneObject()->GetOrAdd<MorloScrollSnap>();
        m_BoxScrollView->OnSnapCenter = {this, [this](Ref<SceneObject> element) { OnCenterBoxItem(element); }};
        m_BoxScrollView->PrevButton = n.btn_Arrow_left.SceneObject();
        m_BoxScrollView->NextButton = n.btn_Arrow_right.SceneObject();

        reply(OperationCode::OpenBox, [this](auto request) { OnOpenBox(request); });
        reply(OperationCode::GetShop4Box, [this](auto) { OnGetShop4Box(); });
        on(NotifyConst::UI_PLAY_OPEN_BOX_END, [this](const Value::List&) { PlayOpenBoxEnd(); });
    }

    void DemandOpen(const std::string& param) override {
        HOOK(this, param);
        if (int box = 0; engine::TryParse(param, box)) StartShowBoxID = box;
    }

    void OnOpening() override {
        HOOK(this);
        Screen::OnOpening();
        RefreshUI();
        auto& boxes = DataCenter::Instance()->boxlist;
        if (boxes.empty()) return;
        const auto box = std::ranges::find(boxes, StartShowBoxID, [](auto& one) { return one->Id; });
        if (box == boxes.end() && StartShowBoxID >= 0) engine::LogError("StartShowBoxID 不存在 : {0}", StartShowBoxID);
        m_BoxScrollView->ForceSnapToElement(box == boxes.end() ? 0 : int(box - boxes.begin()), false);
        ConfigCurrentBoxWiget();
    }

    void OnClickClose() override {
        HOOK(this);
        BackLastResName();
        Screen::OnClickClose();
    }

    // ---- the carousel

    void RefreshUI() {
        HOOK(this);
        DataCenter::Instance()->RefreshBoxList();
        ConfigBoxWidget();
        ConfigCurrentBoxWiget();
    }

    void ConfigBoxWidget() {
        HOOK(this);
        each<OpenboxitemNode>(m_BoxItemList, DataCenter::Instance()->boxlist,
                              [this](auto& node, const Ptr<ProtoItem>& box) {
                                  const Ref<SceneObject> element = &node.Owner();
                                  const std::string& model = Tol::inst().GetExcelData<ItemData>(box->Id)->model;
                                  if (model.empty()) engine::LogError("ItemData model is null : {0}", box->Id);
                                  node.spr_bigbox.show(!model.empty());
                                  if (!model.empty()) node.spr_bigbox.sprite(model);
                                  GetUIData(*element).data = box;
                                  UINode(*element).click([this, element] { ClickOpenBox(element); });
                              });
        engine::Layout::Now(*m_BoxItemList.UIRect());
        m_BoxScrollView->RefreshAll();
    }

    void ConfigCurrentBoxWiget() {
        HOOK(this);
        const int boxes = int(DataCenter::Instance()->boxlist.size());
        clickbox = boxes > 0 ? BoxOf(m_BoxScrollView->CurrentElement()) : nullptr;
        n.obj_namePlate.show(boxes > 0);
        n.lbl_count.show(boxes > 0);
        n.btn_Arrow_left.show(boxes > 0 && m_BoxScrollView->CurrentElementIndex() > 0);
        n.btn_Arrow_right.show(boxes > 0 && m_BoxScrollView->CurrentElementIndex() < boxes - 1);
        n.spr_empty.show(!clickbox);
        if (clickbox) {
            const auto& row = Tol::inst().GetExcelData<ItemData>(clickbox->Id);
            n.lbl_name.text(GetQualityColorText(row->NameByWord(), row->quality));
            n.lbl_count.text(SoManyOwned, clickbox->Count);
        }
        RefreshOpenBtn();
    }

    void RefreshOpenBtn() {
        HOOK(this);
        const int owned = clickbox ? clickbox->Count : 0;
        n.btn_openOne2.show(owned > 0 && owned < Five);
        n.btn_openOne.show(owned >= Five);
        n.btn_openFive.show(owned >= Five);
    }

    void OnCenterBoxItem(Ref<SceneObject> element) {
        HOOK(this, element);
        m_centerBoxItem = element;
        ConfigCurrentBoxWiget();
    }

    void ClickOpenBox(Ref<SceneObject> element) {
        HOOK(this, element);
        if (element == m_BoxScrollView->CurrentElement()) {
            clickbox = BoxOf(element);
            OpendOne();
        } else if (const int index = m_BoxScrollView->GetElementIndex(element.get()); index >= 0) {
            m_BoxScrollView->ForceSnapToElement(index, true);
        }
    }

    void ClickPreviousShopItem() {
        HOOK(this);
        m_BoxScrollView->PreviousElement(true);
    }

    void ClickNextShopItem() {
        HOOK(this);
        m_BoxScrollView->NextElement(true);
    }

    // ---- opening

    void OpendOne() {
        HOOK(this);
        Open(1);
    }

    void OpendFive() {
        HOOK(this);
        Open(Five);
    }

    // A box's tips can open it, too, and show its rewards themselves.
    void OnOpenBox(Ptr<Request> request) {
        HOOK(this, request);
        RefreshUI();
        if (!std::erase(asked_, request) || request->Res->ViewItems.empty()) return;
        n.obj_boxmain.hide();
        ::ShowScreen<OpenBoxShowPanelMono>([request](auto& screen) { screen.DemandOpen(request); });
    }

    void PlayOpenBoxEnd() {
        HOOK(this);
        n.obj_boxmain.show();
    }

    void OnGetShop4Box() {
        HOOK(this);
        GUIScreenManager::ShowScreen("BoxShopPanel", {}, this);
    }

private:
    void Open(int count) {
        if (clickbox && clickbox->Count >= count) asked_.push_back(send::OpenMisBox(clickbox->Id, count));
    }

    std::vector<Ptr<Request>> asked_;
};
SCREEN(OpenBoxMono, KEEPS(OpenBoxMono, StartShowBoxID, m_BoxScrollView, m_BoxItemList, clickbox, m_centerBoxItem));
