// The shop's tabs, and the goods that are paid for with the game's own currencies.
#include "game/screens/shop/ShopNewPanelMono.h"

#include "engine/base/Sort.h"
#include "engine/text/TextMesh.h"
#include "game/config/rows/ActivityRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/ShopRows.h"
#include "game/data/DataCenter.h"
#include "game/facade/CommonWords.h"
#include "game/facade/Crystals.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/RecordOf.h"
#include "game/framework/extensions/DateTimeExtensions.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/wire/Enumerations.h"
#include "game/net/wire/ErrorCode.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/equip/Gear.h"
#include "game/screens/items/EquipItemMono.h"
#include "game/screens/shop/ShopConfirmTipsMono.h"
#include "game/screens/shop/ShopPeriod.h"
#include "game/ui/kit/LeftBtnGroupMono.h"
#include "game/ui/kit/MenuPanelMono.h"
#include "game/ui/kit/ShowScreen.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/widgets/UIData.h"

RECORDS(ShopNewPanelMono::ShopItemDetail);
SCREEN(ShopNewPanelMono, KEEPS(ShopNewPanelMono, m_firstType, m_shopData, l_shops, m_leftBtnGroup, m_ShopItemList),
       Call<&ShopNewPanelMono::OnClickShopType>, Call<&ShopNewPanelMono::ConfigShopContents>);

using Tolvan::W5::Common::ErrorCode, Tolvan::W5::Common::ShopType;

namespace {
using enum ShopData::ShowType;
enum { ClosesIn = 80320031, Days = 80320032, SoManyLeft = 80320025, NoLimit = 80320026 };
enum { CappedMark = 80003092, IsSoldOut = 80320027 };
enum { Lacks = 80320030 };
enum { AskNewGoods = 80321005, AskNewEquipment = 80321006 };
constexpr int ActivityOfShops = 2;
constexpr engine::Color Red{1, 0, 0, 1}, White{1, 1, 1, 1}, Green{0.5882353f, 1, 0, 1}, Grey{0.5f, 0.5f, 0.5f, 1};

bool CanPay(const ShopcommodityData& article) {
    return DataCenter::Instance()->GetXCount(article.costId, false) >= article.costNum;
}
bool IsRefreshed(const ShopData& shop) {
    return ShopType(shop.shopType) == ShopType::Honor || ShopType(shop.shopType) == ShopType::EquipExchange;
}
} // namespace

int ShopNewPanelMono::ShopItemDetail::LimitNum() const {
    HOOK_RETURN(this);
    return ShopcommodityData->upperLimit - RecordNum;
}

bool ShopNewPanelMono::ShopItemDetail::IsSellOut() const {
    HOOK_RETURN(this);
    return ShopcommodityData->upperLimit >= 1 && LimitNum() <= 0;
}

bool ShopNewPanelMono::ShopItemDetail::IsHaveMax() const {
    HOOK_RETURN(this);
    const int id = ShopcommodityData->itemId, most = ShopcommodityData->limitNum;
    if (most < 1) return false;
    const auto player = DataCenter::Instance();
    if (!Tol::inst().dataManager.IsTypeOf(id, DataEnum::Stigmata)) return player->GetXCount(id, true) >= most;
    // GetXCount only counts worn marks while there is one in the bag.
    int64_t marks = player->GetXCount(id, false);
    for (auto& [heroId, hero] : player->Heros) marks += std::ranges::count(hero->StigmataInfo.dic_stigmata, id);
    return marks >= most;
}

// ---- life cycle

void ShopNewPanelMono::RegisterCallBack() {
    HOOK(this);
    Screen::RegisterCallBack();
    m_ShopItemList = n.Grid_Shop;
    reply(OperationCode::Shopping, [this](auto request) { OnShoppingCallback(request); });
    reply(OperationCode::ShopRefresh, [this](auto) { OnRefreshShopBack(); });
    reply(OperationCode::GetShops, [this](auto) {
        if (!asksForNextPeriod_) return;
        m_firstType = m_shopData->shopType;
        OnRefreshShopBack();
    });
    on(NotifyConst::TIPS_CHARGE_SUCCESS, [this](const Value::List&) { RefreshUI_Recharge(); });
    n.btn_refreshShop.click([this] { OnClickRefreshShop(); });
    n.btn_krTips.click([this] { OnClickKRTips(); });
}

void ShopNewPanelMono::DemandOpen(const std::string& param) {
    HOOK(this, param);
    Screen::DemandOpen(param);
    int type = 0;
    if (!engine::TryParse(param, type)) return;
    m_firstType = type;
    if (IsOpen()) OnClickShopType(type);
}

std::vector<std::string> ShopNewPanelMono::PreloadAssets() const {
    HOOK_RETURN(this);
    return {LeftbtngroupNode::Asset, "TaskNewItem", ShopitemNode::Asset, ShoprechargeitemNode::Asset,
            Shoprechargeitem_SpecialNode::Asset};
}

void ShopNewPanelMono::PreloadAssetComplete() {
    HOOK(this);
    Screen::PreloadAssetComplete();
    // Set here, not in the template: an older client, which gets that by an update, would log an error.
    if (const auto label = n.lbl_openTime.TextMesh()) label->evenDigits = true;
    m_leftBtnGroup =
        &LeftBtnGroupMono::Of(*AddChildSync(LeftbtngroupNode::Asset, n.leftBtnGroup_Parent.SceneObject().get()));
    BtnGroupSetting();
}

void ShopNewPanelMono::OnClickClose() {
    HOOK(this);
    BackLastResName();
    Screen::OnClickClose();
}

// ---- tabs

Ptr<ShopNewPanelMono::ProtoShop> ShopNewPanelMono::CurrentShop() const {
    HOOK_RETURN(this);
    auto& shops = DataCenter::Instance()->Shops;
    return m_shopData && shops.contains(m_shopData->id) ? shops[m_shopData->id] : nullptr;
}

void ShopNewPanelMono::BtnGroupSetting() {
    HOOK(this);
    l_shops.clear();
    for (auto& [id, row] : *Tol::inst().GetExcelDic<ShopData>())
        if (row->bookmark == 0 && DataCenter::Instance()->Shops.contains(id)) l_shops.push_back(row);
    engine::SortBy(l_shops, [](auto& row) { return row->seqencing; });

    const auto choose = LeftBtnGroupMono::Handler::Of<&ShopNewPanelMono::OnClickBtn>(this);
    LeftBtnGroupMono::Item chosen;
    for (auto& row : l_shops) {
        auto tab = m_leftBtnGroup->GetBtnByData(row);
        if (tab)
            m_leftBtnGroup->RefreshBtnEvent(tab, choose, row->nameId, false, IsActivityShop(*row));
        else
            tab = m_leftBtnGroup->AddEvent(choose, row->nameId, false, IsActivityShop(*row));
        GetUIData(tab->Owner()).data = row;
        if (!chosen || row->shopType == m_firstType) chosen = tab;
    }
    for (auto& [tab, handler] : m_leftBtnGroup->m_btnDic)
        tab->Owner().SetActive(std::ranges::count(l_shops, RecordOf<ShopData>(GetUIData(tab->Owner()).data)) > 0);
    if (chosen) m_leftBtnGroup->OnClickBtn(chosen->Owner());
}

bool ShopNewPanelMono::IsActivityShop(const ShopData& row) const {
    HOOK_RETURN(this, row);
    auto& tables = Tol::inst().dataManager;
    const auto entries = tables.TryGetAll<ActivitydetailsData>();
    return entries && std::ranges::any_of(*entries, [&](auto& one) {
               const ActivitydetailsData& entry = *one.second;
               auto& activity = tables.TryGet<ActivitymainData>(entry.parentId);
               return activity && activity->type == ActivityOfShops &&
                      entry.activityData.find(std::to_string(row.id)) != std::string::npos &&
                      DataCenter::Instance()->IsActivityOpening(entry.parentId);
           });
}

void ShopNewPanelMono::OnClickShopType(int shopType) {
    HOOK(this, shopType);
    const auto row = std::ranges::find(l_shops, shopType, [](auto& one) { return one->shopType; });
    if (auto tab = row == l_shops.end() ? nullptr : m_leftBtnGroup->GetBtnByData(*row))
        m_leftBtnGroup->OnClickBtn(tab->Owner());
}

void ShopNewPanelMono::OnClickBtn(Ref<SceneObject> tab) {
    HOOK(this, tab);
    m_shopData = RecordOf<ShopData>(GetUIData(*tab).data);
    if (auto* menu = MenuPanel()) menu->SetMenuShow(m_shopData->currency);
    for (auto* widget : {&n.ScrollView_Recharge, &n.ScrollView_RechargeSpeical, &n.ScrollView_Shop, &n.kr_tips,
                         &n.btn_refreshShop, &n.spr_midLine})
        widget->hide();
    for (auto* list : {&n.Grid_Shop, &n.Grid_Recharge, &n.Group_RechargeSpecial})
        list->UIRect()->SetAnchoredPosition({0, 0});
    countdown_.Stop();

    const auto shop = CurrentShop();
    const bool closes = shop && shop->ClosingDate != engine::DateTime();
    n.obj_openTime.show(closes);
    if (closes && m_shopData->week < 1) n.lbl_openTime.text(PeriodOf(*shop));
    if (closes) countdown_ = StartRoutineSafeExt(ShowRefreshTime());

    if (m_shopData->showType == Recharges || m_shopData->showType == Packs) {
        n.spr_shopBg.hide();
        OnGetCharge();
    } else if (m_shopData->showType != Nothing) {
        n.spr_shopBg.show();
        n.ScrollView_Shop.show();
        ConfigShopContents();
    }
}

Routine ShopNewPanelMono::ShowRefreshTime() {
    HOOK_ROUTINE(this);
    while (const auto shop = CurrentShop()) {
        const double span = shop->ClosingDate.SecondsSince(DataCenter::Instance()->LocalServerTime);
        if (span < 0) { // asks only once, in case the answer brings no next period
            if (!std::exchange(asksForNextPeriod_, true)) send::GetShops();
            co_return;
        }
        asksForNextPeriod_ = false;
        const int days = int(span / 86400);
        const auto left = days > 0 ? Tol::inst().Word(Days, days) : TolvanEngine::Extensions::ToStringFormat(span);
        if (m_shopData->week >= 1) n.lbl_openTime.text(Tol::inst().Word(ClosesIn) + left);
        co_await Seconds(1);
    }
}

// ---- goods

void ShopNewPanelMono::ConfigShopContents() {
    HOOK(this);
    const auto shop = CurrentShop();
    if (!shop) return;
    const bool refreshed = IsRefreshed(*m_shopData);
    n.btn_refreshShop.show(refreshed);
    n.spr_midLine.show(refreshed);
    n.ScrollView_Shop.UIRect()->SetSize({920, refreshed ? 525.f : 595.f});

    std::vector<ShopItemDetail> articles;
    for (auto& [id, bought] : shop->Records)
        if (auto& row = Tol::inst().dataManager.TryGet<ShopcommodityData>(id))
            articles.push_back({.ShopcommodityData = row, .RecordNum = bought});
    engine::SortBy(articles, [](auto& one) { return one.ShopcommodityData->seqencing1; });
    each<ShopitemNode>(m_ShopItemList, articles, [this](ShopitemNode& card, ShopItemDetail detail) {
        detail.ItemIndex = card.GetTransform().SiblingIndex();
        detail.shopItemNode = &card;
        UINode(card.Owner()).click([this, detail] { ClickShopItem(detail); });
        SetItemInfo(detail);
    });
}

void ShopNewPanelMono::SetItemInfo(ShopItemDetail detail) {
    HOOK(this, detail);
    auto& tables = Tol::inst().dataManager;
    const auto& article = *detail.ShopcommodityData;
    auto& card = *detail.shopItemNode;
    card.valueOff.show(article.describeId > 0);
    if (article.describeId > 0) card.lbl_valueOff.text(article.DescribeByWord());
    if (auto item = tables.TryGetBaseData(article.itemId))
        card.lbl_namelab.text(item->NameByWord()).color(GetQualityColor(item->quality));
    if (auto cost = tables.TryGetBaseData(article.costId)) {
        card.spr_good_type.freshSprite(cost->icon);
        card.lbl_goldCost.text(std::to_string(article.costNum)).color(CanPay(article) ? White : Red);
    }
    card.lbl_progress.text(article.upperLimit < 1 ? NoLimit : SoManyLeft, detail.LimitNum()).color(Green);

    const auto icon = EquipItemShow(card.equipItemParent.SceneObject().get(), article.itemId, article.itemNum, true);
    const bool gone = detail.IsSellOut() || detail.IsHaveMax();
    if (icon && !gone) gear::ShowTooHigh(*icon);
    ImageGray(card.Owner(), gone);
    if (!gone) return;
    for (auto* label : {&card.lbl_namelab, &card.lbl_goldCost, &card.lbl_progress}) label->color(Grey);
    if (!icon) return;
    auto& marks = BaseNode::Of<EquipitemNode>(icon->Owner());
    marks.spr_otherInfo.show().freshSprite("Honour_spr_item_sellout").grey(false);
    marks.lbl_showTips.text(detail.IsSellOut() ? words::SoldOut : CappedMark);
}

void ShopNewPanelMono::ClickShopItem(ShopItemDetail detail) {
    HOOK(this, UIEventListener::Clicked(), detail);
    if (detail.IsSellOut()) return FeedBackTips(IsSoldOut);
    if (detail.IsHaveMax()) return FeedBackTips(ErrorCode::HoldCap);
    const auto article = detail.ShopcommodityData;
    const auto cost = Tol::inst().dataManager.TryGetBaseData(article->costId);
    if (!cost) return;
    if (CanPay(*article))
        ::ShowScreen<ShopConfirmTipsMono>([shop = m_shopData->id, article, left = detail.LimitNum()](auto& dialog) {
            dialog.SetShopDetails(shop, article, left);
        });
    else if (cost->id == Tol::CrystalID)
        AskForCrystals({this, [this] { OnClickShopType(int(ShopType::Recharge)); }});
    else
        tips(Lacks, cost->NameByWord());
}

void ShopNewPanelMono::OnShoppingCallback(Ptr<Tolvan::W5::Net::Request> request) {
    HOOK(this, request);
    Tol::inst().ShowReward(request, false);
    if (!m_shopData) return;
    if (m_shopData->showType == Recharges || m_shopData->showType == Packs)
        RefreshUI_Recharge();
    else if (m_shopData->showType != Nothing)
        ConfigShopContents();
}

void ShopNewPanelMono::OnClickRefreshShop() {
    HOOK(this);
    const auto shop = CurrentShop();
    if (!shop || !IsRefreshed(*m_shopData)) return;
    const bool honour = ShopType(m_shopData->shopType) == ShopType::Honor;
    const std::string* price = nullptr;
    int allowed = 0;
    for (auto& [id, step] : *Tol::inst().GetExcelDic<CostData>()) {
        const std::string& cost = honour ? step->honorCost : step->exchangeCost;
        allowed += !cost.empty();
        if (!price && step->times == shop->Times) price = &cost;
    }
    if (!price) return;
    const auto parts = BaseData::SplitToInt32Dict(*price, '|', '*');
    const auto currency = parts.empty() ? nullptr : Tol::inst().GetBaseData(parts.begin()->first);
    if (!currency) return tips(words::NoMoreRefreshes);
    ask(honour ? AskNewGoods : AskNewEquipment, {this, [this] { ConfirmOKRefresh(); }}, parts.begin()->second,
        currency->NameByWord(), m_shopData->NameByWord(), shop->Times, allowed);
}

void ShopNewPanelMono::ConfirmOKRefresh() {
    HOOK(this);
    const auto shop = CurrentShop();
    if (!shop) return;
    m_firstType = m_shopData->shopType;
    send::ShopRefresh(shop->Id);
}

void ShopNewPanelMono::OnRefreshShopBack() {
    HOOK(this);
    if (m_leftBtnGroup) BtnGroupSetting();
}
