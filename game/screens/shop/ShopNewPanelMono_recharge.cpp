// What the shop sells for real money, and the limits that stop a purchase before it reaches the store.
#include "game/config/Settings.h"
#include "game/facade/CommonWords.h"
#include "game/screens/shop/ShopNewPanelMono.h"

#include "engine/text/Outline.h"
#include "game/config/rows/ShopRows.h"
#include "game/config/rows/TextRows.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/platform/GameSetting.h"
#include "game/screens/shop/PurchseLimitPanelMono.h"
#include "game/ui/kit/ShowScreen.h"
#include "game/ui/kit/UIEventListener.h"

using engine::DateTime;

namespace {
using enum RechargeData::Type;
using enum ShopData::ShowType;
enum { CrystalsAndPresent = 80320021, CardDaysLeft = 80320046, CardStillRuns = 80320047, PacksLeft = 80320064 };
constexpr double Minute = 60, Hour = 3600, Day = 86400;

const Ptr<RechargeData>& RowOf(const ShopNewPanelMono::ProtoCharge& charge) {
    return Tol::inst().dataManager.TryGet<RechargeData>(charge.Id);
}

// Seconds by the server's clock; below 0 if it is over or has no end.
double TimeLeft(const ShopNewPanelMono::ProtoCharge& charge) {
    return charge.Timeout == DateTime() ? -1 : charge.Timeout.SecondsSince(DataCenter::Instance()->LocalServerTime);
}

void ShowBadge(ShoprechargeitemNode& node, const char* sprite, const RechargeData& row, engine::Color outline) {
    node.spr_bonus_bg.show().sprite(sprite);
    if (auto line = node.lbl_rechargetab.text(row.DescribeByWord()).Outline()) line->SetColor(outline);
}
} // namespace

void ShopNewPanelMono::OnGetCharge() {
    HOOK(this);
    n.ScrollView_Recharge.show(m_shopData->showType == Recharges);
    n.ScrollView_RechargeSpeical.show(m_shopData->showType == Packs);
    RefreshUI_Recharge();
}

void ShopNewPanelMono::RefreshUI_Recharge() {
    HOOK(this);
    DataCenter::Instance()->RefreshRechargeList();
    n.kr_tips.show(Tol::BuildRetailConfirm(BuildRetail::Korea));
    if (!m_shopData) return;
    if (m_shopData->showType == Recharges)
        each<ShoprechargeitemNode>(n.Grid_Recharge, rechargelist(),
                                   [this](auto& node, auto& charge) { SetRechargeItem(node, charge); });
    if (m_shopData->showType == Packs)
        each<Shoprechargeitem_SpecialNode>(n.Group_RechargeSpecial, rechargelist(),
                                           [this](auto& node, auto& charge) { SetRechargeSpeicalItem(node, charge); });
}

std::vector<Ptr<ShopNewPanelMono::ProtoCharge>> ShopNewPanelMono::rechargelist() const {
    HOOK_RETURN(this);
    auto offers = DataCenter::Instance()->rechargelist;
    std::erase_if(offers, [this](auto& charge) { return RowOf(*charge)->group != m_shopData->group; });
    if (m_shopData->showType == Packs)
        std::ranges::stable_partition(offers, [](auto& charge) { return TolvanExtensions::isCanBuy(*charge); });
    return offers;
}

void ShopNewPanelMono::SetRechargeItem(ShoprechargeitemNode& node, Ptr<ProtoCharge> charge) {
    HOOK(this, node, charge);
    const auto& row = RowOf(*charge);
    if (!row) return;
    node.lbl_rechargeprice.text(Tol::GetRechargeLocalizedPrice(row->id));
    node.spr_rechargeicon.sprite(row->icon);
    UINode(node.Owner()).click([this, charge] { ClickCharge(charge); });
    node.lbl_earncount.show(row->type == Crystals);
    node.spr_earn_icontype.show(row->type == Crystals);
    node.lbl_content.show(row->type == Pack || row->type == MonthCard).text(row->NameByWord());
    node.lbl_earn_description.text("");
    node.spr_bonus_bg.hide();
    node.cardTime.hide();

    if (row->type == Crystals) {
        if (charge->IsFirst()) ShowBadge(node, "shop_item_sticky_red", *row, {0.6666667f, 0, 0, 1});
        const int present = charge->IsFirst() ? row->firstCharge : row->extraDiamonds;
        node.lbl_earn_description.text(CrystalsAndPresent, row->quantity, present);
        node.lbl_earncount.text("x {0}", row->quantity + present);
    } else if (row->type == MonthCard) {
        ShowBadge(node, "shop_item_sticky_yellow", *row, {0.8352941f, 0.5058824f, 0.03137255f, 1});
        node.lbl_earn_description.text(row->describe2Id);
        if (const double left = TimeLeft(*charge); left >= 0) {
            node.cardTime.show();
            node.lbl_cardTime.text(CardDaysLeft, int(left / Day));
        }
    }
}

void ShopNewPanelMono::SetRechargeSpeicalItem(Shoprechargeitem_SpecialNode& node, Ptr<ProtoCharge> charge) {
    HOOK(this, node, charge);
    const auto& row = RowOf(*charge);
    if (!row) return;
    node.spr_rechargeicon.sprite(row->icon);
    node.lbl_earn_name.text(row->NameByWord());
    node.lbl_earn_description.text(row->DescribeByWord());
    SceneObject* contents = node.earn_Items_bg.SceneObject().get();
    int place = 0;
    for (auto& [id, count] : BaseData::SplitToInt32Dict(row->item, '|', '*'))
        EquipItemShow(contents, id, count, true, false, {}, false, place++);
    for (; contents && place < contents->ChildCount(); ++place) contents->Child(place).SetActive(false);
    node.lbl_timesShow.text(PacksLeft, row->frequency - charge->Times, row->frequency);

    const double left = TimeLeft(*charge);
    node.cardTime.show(left >= 0);
    if (left > Day)
        node.lbl_cardTime.text(words::DaysLeft, int(left / Day));
    else if (left > Hour)
        node.lbl_cardTime.text(words::HoursLeft, int(left / Hour));
    else
        node.lbl_cardTime.text(words::MinutesLeft, int(left / Minute));

    const bool onSale = TolvanExtensions::isCanBuy(*charge);
    ImageGray(node.Owner(), !onSale);
    node.lbl_rechargeprice.text(onSale ? Tol::GetRechargeLocalizedPrice(row->id) : Tol::inst().Word(words::SoldOut));
    UINode(node.Owner()).click(onSale ? Action<>([this, charge] { ClickCharge(charge); }) : nullptr);
}

void ShopNewPanelMono::ClickCharge(Ptr<ProtoCharge> charge) {
    HOOK(this, UIEventListener::Clicked(), charge);
    if (RowOf(*charge)->type == MonthCard) {
        const double left = TimeLeft(*charge);
        auto& setting = Tol::inst().GetExcelData<SysconfData>(settings::RenewalDays);
        if (int days = 0; left >= 0 && setting && engine::TryParse(setting->value, days) && int(left / Day) >= days)
            return tips(CardStillRuns);
    }
    ShowCharge(charge);
}

void ShopNewPanelMono::ShowCharge(Ptr<ProtoCharge> charge) {
    HOOK(this, charge);
    auto& tol = Tol::inst();
    const auto& rcdata = RowOf(*charge);
    if (isMonthShopLimit(*rcdata)) return tips(tol.RechargeLimit->word2);
    if (isSingleShopLimit(*rcdata)) return tips(tol.RechargeLimit->word1);
    if (!Tol::BuildRetailConfirm(BuildRetail::Japan) || DataCenter::Instance()->User->Age != 0)
        return tol.Charge(rcdata);
    const Action<> goOn{this, [this, charge] { ShowCharge(charge); }};
    ::ShowScreen<PurchseLimitPanelMono>([goOn](auto& question) { question.OnSaveLimitSelection = goOn; });
}

bool ShopNewPanelMono::isMonthShopLimit(const RechargeData& offer) const {
    HOOK_RETURN(this, offer);
    auto& limit = Tol::inst().RechargeLimit;
    return limit &&
           float(DataCenter::Instance()->User->ChargeTotalPerMonth) + offer.rice >= float(limit->monthlyRecharge);
}

bool ShopNewPanelMono::isSingleShopLimit(const RechargeData& offer) const {
    HOOK_RETURN(this, offer);
    auto& limit = Tol::inst().RechargeLimit;
    return limit && offer.rice >= float(limit->singleRecharge);
}

void ShopNewPanelMono::OnClickKRTips() {
    HOOK(this);
    open("RefundTreatyPanel");
}
