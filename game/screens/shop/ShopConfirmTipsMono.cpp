#include "game/screens/shop/ShopConfirmTipsMono.h"

#include "engine/ui/widgets/Slider.h"
#include "game/config/Settings.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ShopRows.h"
#include "game/config/rows/TextRows.h"
#include "game/data/DataCenter.h"
#include "game/facade/CommonWords.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/screens/rewards/Reveal.h"

SCREEN(ShopConfirmTipsMono,
       KEEPS(ShopConfirmTipsMono, m_max, m_currentCount, m_shopId, m_shopcommodityData, m_stigmata, m_getItemID,
             m_getPrice, m_silder),
       Call<&ShopConfirmTipsMono::SetMrkSplitDetails>);

namespace {
enum {
    HowManyToBuy = 80320041,
    HowManyTimes = 80969051,
    ItCosts = 80320042,
    HowManyToSplit = 80001146,
    Split = 80004090
};
} // namespace

void ShopConfirmTipsMono::Start() {
    HOOK(this);
    n.btn_close.click([this] { CloseThis(); });
    reveal::Tap(n.mask, [this] { CloseThis(); });
}

void ShopConfirmTipsMono::SetShopDetails(int shopId, Ptr<ShopcommodityData> article, int remaining) {
    HOOK(this, shopId, article, remaining);
    m_shopId = shopId;
    m_shopcommodityData = article;
    m_getItemID = article->costId;
    m_getPrice = article->costNum;
    n.lbl_upTips.text(article->itemNum > 1 ? HowManyTimes : HowManyToBuy, article->itemNum);
    n.lbl_downTips.text(ItCosts);
    n.lbl_ok.text(words::Ok);

    m_max = m_getPrice == 0 ? 0 : DataCenter::Instance()->GetXCount(m_getItemID, false) / m_getPrice;
    auto& cap = Tol::inst().GetExcelData<SysconfData>(settings::MostAtOnce);
    if (int most = 0; cap && engine::TryParse(cap->value, most)) m_max = std::min(m_max, most);
    if (remaining > 0) m_max = std::min(m_max, remaining);
    Offer(article->itemId, 1, [this] {
        const int number = m_shopcommodityData->seqencing;
        Tol::inst().Log(Format("Shopping >>> {0}==={1}=={2}", m_shopId, number, m_currentCount));
        send::Shopping(m_shopId, number, m_currentCount);
        CloseThis();
    });
}

void ShopConfirmTipsMono::SetMrkSplitDetails(int stigmataId) {
    HOOK(this, stigmataId);
    m_stigmata = Tol::inst().GetExcelData<StigmataData>(stigmataId);
    const auto gives = BaseData::SplitToInt32Dict(m_stigmata ? m_stigmata->breakDown : "", '|', '*');
    if (gives.empty()) {
        engine::LogError("The mark {0} can't be taken apart", stigmataId);
        return CloseThis();
    }
    m_getItemID = gives.begin()->first;
    m_getPrice = gives.begin()->second;
    n.lbl_upTips.text(HowManyToSplit);
    n.lbl_downTips.text(Split);
    n.lbl_ok.text(Split);

    m_max = DataCenter::Instance()->GetXCount(stigmataId, false);
    Offer(stigmataId, 0, [this] {
        send::StigmataSplit(m_stigmata->id, m_currentCount);
        CloseThis();
    });
}

void ShopConfirmTipsMono::Offer(int item, int shownCount, Action<> ok) {
    HOOK(this, item, shownCount, ok);
    EquipItemShow(n.equipItemParent.SceneObject().get(), item, shownCount, true);
    if (auto row = Tol::inst().GetBaseData(item)) n.lbl_shopName.text(row->NameByQualityWord());
    if (auto row = Tol::inst().GetBaseData(m_getItemID)) n.spr_coinIcon.freshSprite(row->icon);
    n.lbl_max.text(std::to_string(m_max));

    m_silder = &n.Slider.SceneObject()->GetOrAdd<engine::Slider>();
    m_silder->onChanged.Clear();
    m_silder->SetMaximum(float(std::max(m_max, 1)));
    m_silder->SetMinimum(1);
    m_silder->SetValue(1);
    SetCount(1);
    m_silder->onChanged.Add({this, [this](float value) { SetCount(int(std::lround(value))); }});
    n.btn_down.click([this] { m_silder->SetValue(float(m_currentCount - 1)); });
    n.btn_up.click([this] { m_silder->SetValue(float(m_currentCount + 1)); });
    n.btn_ok.click(ok);
}

void ShopConfirmTipsMono::SetCount(int count) {
    HOOK(this, count);
    m_currentCount = count;
    n.lbl_goodsNum.text(std::to_string(count));
    n.lbl_cost.text(std::to_string(int64_t(m_getPrice) * count));
}
