// The daily check-in: a page of seven days, and four milestones that the player claims by hand. It checks in
// automatically when it opens, unless the lobby has found that this has been done today.
#include "engine/base/Sort.h"
#include "engine/io/Preferences.h"
#include "game/config/rows/ActivityRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/data/UserInfo.h"
#include "game/framework/base/Constants.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/items/EquipItemMono.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/stack/GUIScreenManager.h"

using Tolvan::W5::Net::Request;

WIDGET_MAP(CheckinpanelNode, "CheckInPanel", CheckInGrid1, CheckInGrid2, CheckInGrid3, spine_parent, spr_text,
           btn_closecheckin, lbl_totalDays, spr_totalDaysBg, spinePlayer, RawImage, Camera, lbl_daylabel);
WIDGET_MAP(CheckinitemNode, "CheckInItem", equipItemParent, ui_eff_signin_parent, lbl_daylabel, obj_click);

namespace {
enum { Collected = 80350003, ForYou = 80350004, AfterDays = 80350005, Day = 80350008, DaysSoFar = 80350012 };
constexpr int PageDays = 7, FirstRowDays = 4;
constexpr size_t Milestones = 4;
constexpr float StampSeconds = 1.7f;
constexpr const char *Figure = "ui_eff_skuldsign_tachie", *SignEffect = "ui_eff_signin";
constexpr const char *Orange = "ff8400", *Green = "00ff66";

int DaysSigned() { return DataCenter::Instance()->User ? DataCenter::Instance()->User->SignInDays : 0; }
int DayClaimed() { return DataCenter::Instance()->User ? DataCenter::Instance()->User->SignInRewardDay : 0; }

std::vector<Ptr<CheckinData>> From(const OrderedMap<int, Ptr<CheckinData>>& rows, int firstDay) {
    std::vector<Ptr<CheckinData>> later;
    for (auto& [days, row] : rows)
        if (days >= firstDay) later.push_back(row);
    engine::SortBy(later, [](auto& row) { return row->days; });
    return later;
}

Ref<EquipItemMono> ShowFirstOf(CheckinitemNode& item, const std::string& goods, bool tips, bool received) {
    const auto pairs = BaseData::SplitToInt32Dict(goods, '|', '*');
    const auto [id, count] = pairs.empty() ? std::pair(0, 0) : std::pair<int, int>(*pairs.begin());
    return BaseMono::EquipItemShow(item.equipItemParent.SceneObject().get(), id, count, tips, false, {}, received);
}

void PlaySignEffect(CheckinitemNode& item, const char* animation, bool loop) {
    SceneObject& place = *item.ui_eff_signin_parent.show().SceneObject();
    SceneObject* effect = place.ChildCount() ? &place.Child(0) : BaseMono::AddChildSync(SignEffect, &place).get();
    BaseMono::PlayUISkeletonAni(effect, 0, animation, loop);
}
} // namespace

class CheckInMono : public Screen<CheckInMono, CheckinpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "CheckInPanel", .layer = GUILayerType::Popup};

    std::vector<std::string> PreloadAssets() const override {
        HOOK_RETURN(this);
        return {"CheckInItem", Figure, SignEffect};
    }

    void PreloadAssetComplete() override {
        HOOK(this);
        auto item = [](const UINode& grid) {
            return &BaseNode::Of<CheckinitemNode>(*AddChildSync("CheckInItem", grid.SceneObject().get()));
        };
        for (int i = 0; i < PageDays; ++i)
            m_checkIns.push_back(item(i < FirstRowDays ? n.CheckInGrid1 : n.CheckInGrid2));
        for (size_t i = 0; i < Milestones; ++i) m_totalCheckIns.push_back(item(n.CheckInGrid3));
        m_skuldSpine = AddChildSync(Figure, n.spine_parent.SceneObject().get());
        if (m_skuldSpine) TolvanExtensions::SetChildLayer(*m_skuldSpine, LayerConst::GuideMeshRender);
        PlaySkeletonAni(m_skuldSpine.get(), 0, "idle", true);
        n.spr_text.sprite("checkIn_text__cn");
        n.btn_closecheckin.sprite("checkIn_close__cn");
        RefreshData();

        totaldaylist = From(totalcidict, DayClaimed() + 1);
        if (totaldaylist.size() > Milestones) {
            totaldaylist.resize(Milestones);
        } else {
            totaldaylist = From(totalcidict, 0);
            totaldaylist.erase(totaldaylist.begin(),
                               totaldaylist.end() - long(std::min(Milestones, totaldaylist.size())));
        }
        Refresh();
    }

    void RefreshData() {
        HOOK(this);
        if (auto rows = Tol::inst().GetExcelDic<CheckinData>())
            for (auto& [id, row] : *rows) {
                normalcidict[row->days] = row;
                if (!row->grandTotal.empty()) totalcidict[row->days] = row;
            }
        reply(OperationCode::SignIn, [this](auto request) { SignInBack(request); });
        reply(OperationCode::GetSignInReward, [this](auto request) { GetTotalBack(request); });
        n.btn_closecheckin.click([this] { CloseCheckIn(); });
    }

    void OnOpening() override {
        HOOK(this);
        Screen::OnOpening();
        if (!Tol::inst().dataCache->dailyCheckin) send::AutoSignIn();
    }

    void Refresh() {
        HOOK(this);
        sevendaylist = From(normalcidict, DaysSigned() - (DaysSigned() - 1) % PageDays);
        sevendaylist.resize(std::min(sevendaylist.size(), m_checkIns.size()));
        for (size_t i = 0; i < m_checkIns.size(); ++i) {
            m_checkIns[i]->Owner().SetActive(i < sevendaylist.size());
            if (i < sevendaylist.size()) LayCheckItem(*m_checkIns[i], *sevendaylist[i]);
        }
        CheckTopTotal();
    }

    void LayCheckItem(CheckinitemNode& item, const CheckinData& row) {
        HOOK(this, item, row);
        const bool justSigned = row.days == DaysSigned() && std::exchange(m_signBack, false);
        const bool signedBefore = row.days <= DaysSigned() && !justSigned;
        item.obj_click.hide();
        item.ui_eff_signin_parent.hide();
        const auto icon = ShowFirstOf(item, row.signedAwards, true, signedBefore);
        if (signedBefore)
            item.lbl_daylabel.text(Tol::inst().ColorWord(Orange, Day, {row.days}));
        else
            item.lbl_daylabel.text(Day, row.days);
        if (!justSigned) return;
        PlaySignEffect(item, "in", false);
        PlaySkeletonAni(m_skuldSpine.get(), 0, "show", false, "idle");
        StartRoutineSafeExt(Stamp(icon), true);
    }

    void CheckTopTotal() {
        HOOK(this);
        n.lbl_totalDays.text(DaysSoFar, DaysSigned());
        StartRoutineSafeExt(FitTotalDays(), true);
        bool offered = false; // only the first milestone that can be claimed is offered
        for (size_t i = 0; i < m_totalCheckIns.size(); ++i) {
            CheckinitemNode& item = *m_totalCheckIns[i];
            item.Owner().SetActive(i < totaldaylist.size());
            if (i >= totaldaylist.size()) continue;
            const CheckinData& row = *totaldaylist[i];
            const bool claimed = row.days <= DayClaimed();
            const bool claimable = !claimed && row.days <= DaysSigned() && !std::exchange(offered, true);
            ShowFirstOf(item, row.grandTotal, !claimable, claimed);
            item.obj_click.show(claimable);
            item.ui_eff_signin_parent.hide();
            item.lbl_daylabel.text(claimed     ? Tol::inst().ColorWord(Orange, Collected)
                                   : claimable ? Tol::inst().ColorWord(Green, ForYou)
                                               : Tol::inst().Word(AfterDays, row.days));
            if (!claimable) continue;
            PlaySignEffect(item, "loop", true);
            UIEventListener::Get(*item.obj_click.SceneObject(), false).onClick = [this, id = row.id](SceneObject&) {
                GetTotalReward(id);
            };
        }
    }

    void SignInBack(Ptr<Request> request) {
        HOOK(this, request);
        engine::Preferences::SetText(GamePlayerInfomation::kDAYS_CHECKIN + std::to_string(DataCenter::UserId()),
                                     DataCenter::Instance()->LocalServerTime.Text());
        m_signBack = true;
        Refresh();
    }

    void GetTotalReward(int row) {
        HOOK(this, row);
        send::GetTotalReward(row);
    }

    void GetTotalBack(Ptr<Request> request) {
        HOOK(this, request);
        Tol::inst().ShowReward(request);
        Refresh();
    }

    void CloseCheckIn() {
        HOOK(this);
        GUIScreenManager::CloseScreen(this);
    }

    void OnClosing() override {
        HOOK(this);
        Tol::inst().dataCache->dailyCheckin = true;
        Screen::OnClosing();
    }

    OrderedMap<int, Ptr<CheckinData>> normalcidict, totalcidict; // all days, and the milestones; by their day
    std::vector<Ptr<CheckinData>> sevendaylist, totaldaylist;    // those of them on show
    std::vector<Ref<CheckinitemNode>> m_checkIns, m_totalCheckIns;
    bool m_signBack = false; // today's stamp hasn't been played yet
    Ref<SceneObject> m_skuldSpine;

private:
    Routine Stamp(Ref<EquipItemMono> icon) {
        co_await Seconds(StampSeconds);
        if (icon) icon->ShowReceived(true);
    }

    Routine FitTotalDays() {
        co_await EndOfFrame();
        n.spr_totalDaysBg.UIRect()->SetSize({n.lbl_totalDays.UIRect()->Size().x + 50, 60});
    }
};
SCREEN(CheckInMono, KEEPS(CheckInMono, normalcidict, totalcidict, sevendaylist, totaldaylist, m_checkIns,
                          m_totalCheckIns, m_signBack, m_skuldSpine));
