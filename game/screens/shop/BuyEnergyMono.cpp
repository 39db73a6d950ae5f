// More energy, for crystals or for an item that holds some, and the time until the next point comes by itself.
#include "engine/object/Time.h"
#include "engine/text/TextMesh.h"
#include "game/config/Settings.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/TextRows.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/facade/CommonWords.h"
#include "game/net/CSBehaviour.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/items/EquipItemMono.h"
#include "game/screens/rewards/Reveal.h"
#include "game/ui/kit/LevelEffects.h"

WIDGET_MAP(BuyenergypanelNode, "BuyEnergyPanel", btn_crystalbuy, equipItemParent, lbl_itemname, lbl_itemnumber,
           lbl_itemdesc, spr_line, spr_choose, btn_batterybuy, equipItemParent_1, lbl_itemname_1, lbl_itemnumber_1,
           lbl_itemdesc_1, spr_line_1, spr_choose_1, btn_chargeenergy, btn_closebuyenergy, lbl_energyTime);

namespace {
enum { ForCrystals = 80290003, Gives = 80290004, Fresh = 80290005, NextIn = 80290006 };

std::string Setting(int id) {
    auto& row = Tol::inst().GetExcelData<SysconfData>(id);
    return row ? row->value : "";
}
} // namespace

class BuyEnergyMono : public Screen<BuyEnergyMono, BuyenergypanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "BuyEnergyPanel", .layer = GUILayerType::Popup};

    int m_needID1 = Tol::CrystalID, m_needCount1 = 0, m_create1 = 0;
    int m_needID2 = 0, m_needCount2 = 1;
    int maxEnergy = 0;
    Ref<SceneObject> selectbtn;

    void Start() override {
        HOOK(this);
        // Set here, not in the template: an older client, which gets that by an update, would log an error.
        if (const auto label = n.lbl_energyTime.TextMesh()) label->evenDigits = true;
        if (const auto offers = BaseData::SplitToInt32Dict(Setting(settings::EnergyOffer), '|', '*'); !offers.empty()) {
            m_needCount1 = offers.begin()->first;
            m_create1 = offers.begin()->second;
        }
        engine::TryParse(Setting(settings::EnergyItem), m_needID2);
        LevelEffects levels;
        levels.Read();
        maxEnergy = levels.At(DataCenter::Instance()->User->Level)->maxSpirit;
        RefreshChargeItems();
        CheckTypeStatus();
        reply(OperationCode::ChargeEnergy, [this](auto) { CEBack(); });
        n.btn_closebuyenergy.click([this] { CloseBuyEnergy(); });
    }

    void OnUpdate() override {
        HOOK(this);
        Screen::OnUpdate();
        const auto player = DataCenter::Instance();
        if (!player->User) return;
        const int energy = player->User->Energy();
        if (energy >= maxEnergy) {
            n.lbl_energyTime.text("{0}/{1}", energy, maxEnergy);
            return;
        }
        const double left = player->EnergyNextTime.SecondsSince(player->LocalServerTime);
        if (left <= 0) AskForEnergy();
        const int seconds = int(std::max(0.0, left));
        n.lbl_energyTime.text(NextIn, Format("{0:00}", seconds / 60 % 60), Format("{0:00}", seconds % 60));
    }

    void RefreshChargeItems() {
        HOOK(this);
        ShowOffer(m_needID1, m_needCount1, n.btn_crystalbuy, n.equipItemParent, n.lbl_itemname, n.lbl_itemnumber);
        n.lbl_itemdesc.text(ForCrystals, m_needCount1, m_create1);
        ShowOffer(m_needID2, m_needCount2, n.btn_batterybuy, n.equipItemParent_1, n.lbl_itemname_1, n.lbl_itemnumber_1);
        if (auto& battery = Tol::inst().GetExcelData<ItemData>(m_needID2))
            n.lbl_itemdesc_1.text(Gives, battery->parameter);
    }

    void ClickEnergyType(Ref<SceneObject> button) {
        HOOK(this, button);
        selectbtn = button;
        const bool battery = button == n.btn_batterybuy.SceneObject();
        n.btn_batterybuy.sprite(Format("tips_item_bg_{0}", int(battery)));
        n.spr_line_1.sprite(Format("tips_08_{0}", int(battery)));
        n.spr_choose_1.show(battery);
        n.btn_crystalbuy.sprite(Format("tips_item_bg_{0}", int(!battery)));
        n.spr_line.sprite(Format("tips_08_{0}", int(!battery)));
        n.spr_choose.show(!battery);
        CheckTypeStatus();
    }

    void CheckTypeStatus() {
        HOOK(this);
        n.btn_chargeenergy.grey(!selectbtn).click(selectbtn ? Action<>([this] { ClickChargeEnergy(); }) : nullptr);
    }

    void ClickChargeEnergy() {
        HOOK(this);
        const bool battery = selectbtn == n.btn_batterybuy.SceneObject();
        const int item = battery ? m_needID2 : m_needID1;
        if (Owned(item) < (battery ? m_needCount2 : m_needCount1))
            return tips(words::NotEnoughOf, Tol::inst().GetBaseData(item)->NameByQualityWord());
        send::ChargeEnergy(battery ? m_needID2 : 0);
    }

    void CEBack() {
        HOOK(this);
        FeedBackTips(Fresh);
        RefreshChargeItems();
    }

    void CloseBuyEnergy() {
        HOOK(this);
        CloseThis();
    }

private:
    double asksAgainAt_ = 0; // in real seconds

    // The server grants what is due whenever it gets a ping, which otherwise comes only after a quiet minute. Any other
    // request displaces a ping that waits for its answer, so this one is repeated until the next point's time is known.
    void AskForEnergy() {
        const auto session = CSBehaviour::Instance()->m_NetworkCenter;
        if (!session || session->IsCached() || engine::Time::RealNow() < asksAgainAt_) return;
        asksAgainAt_ = engine::Time::RealNow() + 2;
        send::Ping(*session);
    }

    void ShowOffer(int id, int needed, const UINode& button, const UINode& place, const UINode& name,
                   const UINode& number) {
        const auto row = Tol::inst().dataManager.TryGetBaseData(id);
        button.show(row && needed > 0); // the settings may lack an offer
        if (!row) return;
        const int owned = Owned(id);
        if (auto icon = EquipItemShow(place.SceneObject().get(), id, 0)) BtnState(icon->Owner(), owned >= needed, true);
        name.text(row->NameByQualityWord());
        number.text(words::YouHave, owned);
        if (owned >= needed)
            reveal::Tap(button, [this, offer = button.SceneObject()] { ClickEnergyType(offer); });
        else
            button.click(nullptr);
    }
};
SCREEN(BuyEnergyMono,
       KEEPS(BuyEnergyMono, m_needID1, m_needCount1, m_create1, m_needID2, m_needCount2, maxEnergy, selectbtn));
