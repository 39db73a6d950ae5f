#include "game/screens/shop/BoxShopMonoNew.h"

#include "engine/base/Sort.h"
#include "engine/cutscene/Cutscene.h"
#include "engine/picture/Camera.h"
#include "engine/text/TextMesh.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/RawImage.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/ShopRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/RecordOf.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/Request.h"
#include "game/net/wire/ErrorCode.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/shop/ShopPeriod.h"
#include "game/ui/kit/ActiveleftbtngroupitemNode.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "game/ui/widgets/TextEffects.h"
#include "game/ui/widgets/UIData.h"

using Tolvan::W5::Common::ErrorCode;

SCREEN(BoxShopMonoNew,
       KEEPS(BoxShopMonoNew, m_showShopID, m_showShopID_old, m_cutscene_Obj, clickshop, m_ShopItemList, boxshoplist,
             shopDic, isLoadingAsset),
       Call<&BoxShopMonoNew::RefreshUI>, Call<&BoxShopMonoNew::DestoryCutscene>);

using engine::Cutscene;

namespace {
enum { KeysOwned = 80260041, AskToBuy = 80320045 };
constexpr const char* StillPicture = "boxshop_spr_loading_pic";

const Ptr<ShopData>& RowOf(int shop) { return Tol::inst().dataManager.TryGet<ShopData>(shop); }
Ptr<BoxShopMonoNew::ProtoShop> ShopOf(SceneObject& tab) {
    return RecordOf<BoxShopMonoNew::ProtoShop>(BaseMono::GetUIData(tab).data);
}
std::string NameOf(int id) {
    const auto row = Tol::inst().dataManager.TryGetBaseData(id);
    return row ? row->NameByQualityWord() : "";
}
} // namespace

// ---- life cycle

std::vector<std::string> BoxShopMonoNew::PreloadAssets() const {
    HOOK_RETURN(this);
    return {StillPicture, ActiveleftbtngroupitemNode::Asset, BoxshopbuybtnNode::Asset};
}

void BoxShopMonoNew::RegisterCallBack() {
    HOOK(this);
    Screen::RegisterCallBack();
    m_ShopItemList = n.leftBtnGrid;
    for (auto code : {OperationCode::Shopping, OperationCode::CostAKey})
        reply(code, [this](auto request) { OnShoppingCallback(request); });
    reply(OperationCode::DestroyKey, [this](auto request) { DestroyKeyCallback(request); });
    on(NotifyConst::OPERATION_REQUEST_ERROR, [](const Value::List& args) {
        const auto& answer = *args.at(0).To<Ptr<Request>>()->Res;
        if (answer.OpCode == OperationCode::DestroyKey)
            Session().keepRefused = answer.ReturnCode != ErrorCode::NothingHappened;
    });
    on(NotifyConst::SCROLL_CELL_CONTENT, [this](const Value::List& args) { Scroll_cell_content(args); });
    n.btn_detail.click([this] { OnClickItemDetail(); });
    n.btn_openBox.click([this] { OnClickOpenBoxPanel(); });
}

void BoxShopMonoNew::DemandOpen(const std::string& param) {
    HOOK(this, param);
    Screen::DemandOpen(param);
    if (int shop = 0; engine::TryParse(param, shop)) m_showShopID = shop;
}

void BoxShopMonoNew::OnOpening() {
    HOOK(this);
    Screen::OnOpening();
    RefreshUI();
}

void BoxShopMonoNew::OnUpdate() {
    HOOK(this);
    Screen::OnUpdate();
    if (m_showShopID != m_showShopID_old) RefreshBoxIndex();
}

void BoxShopMonoNew::OnRegainedTop() {
    HOOK(this);
    Screen::OnRegainedTop();
    RefreshUI();
}

void BoxShopMonoNew::OnClosing() {
    HOOK(this);
    closing_ = true;
    DestoryCutscene();
    Screen::OnClosing();
}

void BoxShopMonoNew::OnDestroy() {
    HOOK(this);
    DestoryCutscene();
    Screen::OnDestroy();
}

// ---- tabs

void BoxShopMonoNew::RefreshUI() {
    HOOK(this);
    RefreshShopContents();
    RefreshBoxIndex();
}

std::vector<Ptr<BoxShopMonoNew::ProtoShop>> BoxShopMonoNew::GetShopList(bool isReGet) {
    HOOK_RETURN(this, isReGet);
    if (!isReGet && !boxshoplist.empty()) return boxshoplist;
    boxshoplist.clear();
    for (auto& [id, shop] : DataCenter::Instance()->Shops)
        if (auto& row = RowOf(id); row && row->bookmark == 1) boxshoplist.push_back(shop);
    engine::SortBy(boxshoplist, [](auto& shop) { return RowOf(shop->Id)->seqencing; });
    return boxshoplist;
}

void BoxShopMonoNew::RefreshShopContents() {
    HOOK(this);
    shopDic.clear();
    each<ActiveleftbtngroupitemNode>(m_ShopItemList, GetShopList(true), [this](auto& tab, const Ptr<ProtoShop>& shop) {
        const Ref<SceneObject> object = &tab.Owner();
        const auto& row = RowOf(shop->Id);
        UINode(*object).click([this, object] { OnClickShopItem(*object); });
        GetUIData(*object).data = shop;
        tab.btn_active.spriteNow(row->icon).show(row->id == m_showShopID);
        tab.btn_wait.spriteNow(row->icon).show(row->id != m_showShopID);
        tab.lbl_active.text(row->backgroundName);
        tab.lbl_wait.text(row->backgroundName);
        tab.lbl_active_sub.hide();
        tab.lbl_wait_sub.hide();
        shopDic.try_emplace(row->id, object);
    });
}

void BoxShopMonoNew::RefreshBoxIndex() {
    HOOK(this);
    if (isLoadingAsset) return;
    if (!shopDic.empty()) {
        if (!shopDic.contains(m_showShopID)) m_showShopID = shopDic.begin()->first;
        ShowShopItemWidget(*shopDic[m_showShopID]);
    }
    m_showShopID_old = m_showShopID;
}

void BoxShopMonoNew::OnClickShopItem(SceneObject& tab) {
    HOOK(this, tab);
    if (auto shop = ShopOf(tab)) m_showShopID = shop->Id;
}

void BoxShopMonoNew::ShowShopItemWidget(SceneObject& tab) {
    HOOK(this, tab);
    for (auto& [id, one] : shopDic) {
        auto& looks = BaseNode::Of<ActiveleftbtngroupitemNode>(*one);
        looks.btn_active.show(one.get() == &tab);
        looks.btn_wait.show(one.get() != &tab);
    }
    const auto shop = ShopOf(tab);
    const auto& row = RowOf(shop->Id);
    n.spr_poster.Image()->SetEnabled(!row->context.empty());
    if (!row->context.empty()) n.spr_poster.freshSprite(row->context, 1);
    n.spr_promotionalPic.sprite(StillPicture);
    if (!row->promotionalPic.empty()) n.spr_promotionalPic.spriteNow(row->promotionalPic);
    if (row->promotionalVideo.empty())
        DestoryCutscene();
    else
        ShowCutScene(row->promotionalVideo);

    n.lbl_titile.text(row->NameByWord());
    n.lbl_video_describe.text(row->DescribeByWord());
    n.lbl_time.show(shop->IsTimeLimited);
    if (shop->IsTimeLimited) n.lbl_time.text(PeriodOf(*shop));
    n.lbl_message.SceneObject()->GetOrAdd<AutoSrollText>().SetTextContent(Tol::inst().Word(row->suitDescription));
    ConfigBuyItemContents(tab);
}

// ---- the moving poster

void BoxShopMonoNew::ShowCutScene(const std::string& name) {
    HOOK(this, name);
    isLoadingAsset = true;
    DestoryCutscene();
    auto arrived = [self = Ref<BoxShopMonoNew>(this)](Ref<SceneObject> cutscene, const Value::List&) {
        if (self && !self->closing_)
            self->PlayCutscene(*cutscene);
        else
            engine::DestroyNow(cutscene.get());
    };
    AddChild(name, nullptr, arrived, {}, {this, [this] { isLoadingAsset = false; }});
}

void BoxShopMonoNew::PlayCutscene(SceneObject& cutscene) {
    isLoadingAsset = false;
    DestoryCutscene();
    m_cutscene_Obj = &cutscene;
    auto* player = cutscene.GetInChildren<Cutscene>(true);
    auto* window = n.raw_cutscene ? n.raw_cutscene.SceneObject()->Get<engine::RawImage>() : nullptr;
    if (!player || !window) return;
    player->Play(0, player->Length(), true, true);
    Cutscene::Director().target = window->texture;
    StartRoutineSafeExt(HideLoading());
}

Routine BoxShopMonoNew::HideLoading() {
    HOOK_ROUTINE(this);
    co_await NextFrame();
    if (m_cutscene_Obj) n.spr_promotionalPic.Image()->SetEnabled(false);
}

void BoxShopMonoNew::DestoryCutscene() {
    HOOK(this);
    if (auto still = n.spr_promotionalPic ? n.spr_promotionalPic.Image() : nullptr) still->SetEnabled(true);
    const auto cutscene = std::exchange(m_cutscene_Obj, nullptr);
    if (!cutscene) return;
    if (auto* player = cutscene->GetInChildren<Cutscene>(true)) player->Stop();
    engine::DestroyNow(cutscene.get());
}

// ---- buying

void BoxShopMonoNew::ConfigBuyItemContents(SceneObject& tab) {
    HOOK(this, tab);
    const auto shop = ShopOf(tab);
    std::vector<BuyDetail> offers;
    for (auto& [id, article] : *Tol::inst().GetExcelDic<ShopcommodityData>())
        if (article->group == RowOf(shop->Id)->group) offers.push_back({shop, int(offers.size()), article});
    auto* line = n.obj_BuyItemContent.SceneObject()->Get<engine::HorizontalLayout>();
    if (line && offers.size() == 2) line->SetSpacing(buybtnspaceing_2);
    if (line && offers.size() == 3) line->SetSpacing(buybtnspaceing_3);

    each<BoxshopbuybtnNode>(n.obj_BuyItemContent, offers, [this](auto& button, const BuyDetail& offer) {
        auto& tables = Tol::inst().dataManager;
        const auto& article = *offer.ShopcommodityData;
        if (tables.TryGet<ItemData>(article.itemId)) button.spr_btn_bg.spriteNow(article.mallIcon);
        const auto cost = tables.TryGetBaseData(article.costId);
        if (!cost) { // the button must no longer sell what it sold on another tab
            button.spr_btn_bg.click(nullptr);
            return;
        }
        const bool byKey = article.costId == l_zyID;
        button.obj_price.show(!byKey);
        button.lbl_priceDesc.show(byKey);
        button.lbl_buy_describe.text(article.productDescription);
        if (byKey) {
            button.lbl_priceDesc.text(KeysOwned, DataCenter::Instance()->GetXCount(l_zyID, false));
            button.spr_btn_bg.click([this] { OnClickFree(); });
        } else {
            button.spr_good_buy_icon.freshSprite(cost->icon);
            button.lbl_good_buy.text(std::to_string(article.costNum));
            button.spr_btn_bg.click([this, offer] { OnClickBuyBox(offer); });
        }
    });
}

void BoxShopMonoNew::OnClickBuyBox(BuyDetail detail) {
    HOOK(this, UIEventListener::Clicked(), detail);
    const auto& article = *detail.ShopcommodityData;
    if (!Tol::inst().dataManager.TryGetBaseData(article.costId)) return;
    auto& records = detail.ShopData->Records;
    const int bought = records.contains(article.id) ? records[article.id] : 0;
    if (article.upperLimit != 0 && article.upperLimit <= bought) return tips(ErrorCode::PurchaseTimes);

    const auto extras = BaseData::SplitToInt32Dict(article.item1Id, '|', '*');
    const auto [extra, extraCount] = extras.empty() ? std::pair(0, 0) : std::pair<int, int>(*extras.begin());
    clickshop = detail;
    ask(AskToBuy, {this, [this] { SendBuyBox(); }}, article.costNum, NameOf(article.costId), extraCount, NameOf(extra),
        NameOf(article.itemId), article.itemNum);
}

void BoxShopMonoNew::SendBuyBox() {
    HOOK(this);
    send::Shopping(clickshop.ShopData->Id, clickshop.ShopcommodityData->seqencing, 1);
}

void BoxShopMonoNew::OnClickFree() {
    HOOK(this);
    // A draw that the server refused to let the player keep is still undecided. The next key would replace it.
    if (Session().keepRefused)
        send::DestroyKey(l_zyID);
    else if (DataCenter::Instance()->GetXCount(l_zyID, false) > 0)
        send::CostAKey(l_zyID);
}

void BoxShopMonoNew::OnShoppingCallback(Ptr<Request> request) {
    HOOK(this, request);
    Tol::inst().ShowReward(request, false);
}

void BoxShopMonoNew::DestroyKeyCallback(Ptr<Request> request) {
    HOOK(this, request);
    Session().keepRefused = false;
    RefreshUI();
    Tol::inst().ShowReward(request, false);
}

// ---- links

void BoxShopMonoNew::OnClickItemDetail() {
    HOOK(this);
    DestoryCutscene();
    if (shopDic.contains(m_showShopID)) open("BoxPrePanel", RowOf(m_showShopID)->drawPreviewGroup);
}

void BoxShopMonoNew::OnClickOpenBoxPanel() {
    HOOK(this, UIEventListener::Clicked());
    SaveBackResName("OpenBoxPanel", false);
    GUIScreenManager::ShowScreen("OpenBoxPanel", {}, this);
}

void BoxShopMonoNew::OnClickClose() {
    HOOK(this);
    GUIScreenManager::ShowScreen("HomePanel", {}, this);
    Screen::OnClickClose();
}

void BoxShopMonoNew::Scroll_cell_content(const Value::List& args) {
    HOOK(this, args);
    auto* cell = !args.empty() && args[0].GetKind() == Value::Object
                     ? dynamic_cast<SceneObject*>(args[0].To<engine::Object*>())
                     : nullptr;
    if (auto* label = cell ? cell->Get<engine::TextMesh>() : nullptr)
        label->SetText(args.size() > 1 && args[1].GetKind() == Value::Text ? args[1].To<std::string>() : "");
}
