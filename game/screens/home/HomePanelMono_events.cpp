// What the lobby shows of current events: their entry, their marks on other entries, the banners and the flag.
#include "game/facade/CommonWords.h"
#include "game/screens/home/HomePanelMono.h"

#include "engine/base/Sort.h"
#include "engine/io/Json.h"
#include "engine/object/Time.h"
#include "engine/ui/widgets/Toggle.h"
#include "game/config/rows/ActivityRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/framework/base/RecordOf.h"
#include "game/net/web/HttpRequest.h"
#include "game/net/web/ProtocolGame_HttpRequest.h"
#include "game/net/web/Responses.h"
#include "game/net/web/ServerConst.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/widgets/GUIElementList.h"
#include "game/ui/widgets/MorloScrollSnap.h"
#include "game/ui/widgets/UIData.h"

using engine::Toggle;
using Tolvan::W5::Common::ProtoActivity;

namespace {
using enum ActivitymainData::Page;

// Whether the player can collect a reward. In a world cup only the entry on offer counts.
bool HasReward(const ActivitymainData& row, const ProtoActivity& activity) {
    for (auto& [id, entry] : activity.Data)
        if (entry->State == Tolvan::W5::Common::SignInHolidayType::Ready &&
            (row.showType == SignInPage || row.showType == ProgressPage ||
             (row.showType == WorldCupPage && id == activity.I320)))
            return true;
    return false;
}

void ShowTimeLeft(const UINode& label, double seconds) {
    constexpr double minute = 60, hour = 60 * minute, day = 24 * hour;
    if (seconds > day)
        label.text(words::DaysLeft, int(seconds / day));
    else if (seconds > hour)
        label.text(words::HoursLeft, int(seconds / hour));
    else
        label.text(words::MinutesLeft, int(seconds / minute));
}
} // namespace

void HomePanelMono::Banner() {
    HOOK(this);
    InitBanner();
    RefreshUIBanner();
}

void HomePanelMono::InitBanner() {
    HOOK(this);
    if (!n.Banner_ScrollView || !n.BannerToggle) return;
    BannerSnap = &n.Banner_ScrollView.SceneObject()->GetOrAdd<MorloScrollSnap>();
    BannerSnap->OnSnapCenter = Action<Ref<SceneObject>>::Of<&HomePanelMono::PageSettled>(this);
    BannerSnap->OnDragBegin = {this, [this] { Snaptimedelta = 0; }};
    BannerToggleGroup = &n.BannerToggle.SceneObject()->GetOrAdd<engine::ToggleGroup>();
    BannerToggleList = n.BannerToggle.SceneObject()->Get<GUIElementList>();
    if (std::string cycle; Tol::inst().GetSysconfValue("BannerCycle", cycle)) engine::TryParse(cycle, AutoSnapinterval);
}

void HomePanelMono::RefreshUIBanner() {
    HOOK(this);
    n.point_activity.hide();
    std::vector<Ptr<ActivitymainData>> running;
    if (auto rows = Tol::inst().GetExcelDic<ActivitymainData>())
        for (auto& [id, row] : *rows)
            if (DataCenter::Instance()->IsActivityOpening(id)) running.push_back(row);
    for (auto& row : running) ShowActivity(*row);
    n.btn_activity.show(std::ranges::any_of(running, [](auto& row) { return row->bookmark == 1; }));

    std::erase_if(running, [](auto& row) { return row->icon.empty(); });
    engine::SortBy(running, [](auto& row) { return row->order; });
    ShowPages(running);
}

void HomePanelMono::ShowActivity(const ActivitymainData& row) {
    const auto player = DataCenter::Instance();
    const ProtoActivity& activity = *player->Activities.find(row.id)->second;
    if (!row.presentation.empty()) {
        if (const UINode* marker = GetNode<HomepanelNode>()->GetUINode(row.presentation + "_actTips"))
            marker->show();
        else
            engine::LogWarning("activity {0}: the lobby has no entry {1} to mark", row.id, row.presentation);
    }
    if (HasReward(row, activity)) n.point_activity.show();
    if (row.showType == WorldCupPage) {
        if (Tol::inst().dataCache->IntDic.contains(row.id))
            RefreshWorldCup(row.id);
        else if (!ServerConst::GetURL(ServerConst::WorldCup_Mine).empty())
            ProtocolGame_HttpRequest::WorldCup_Mine(row.id);
    }
    if (row.activityicon.empty() || !n.spr_activityBanner) return;
    const auto look = engine::Split(row.activityicon, "|");
    n.spr_activityBanner.show().sprite(look[0]);
    UIEventListener::Get(*n.spr_activityBanner.SceneObject(), false).onClick =
        [this, link = row.activityJump](SceneObject&) { Jump(link); };
    if (look.size() > 1) PlayUISkeletonAni(n.ui_eff_activeflash.SceneObject().get(), 0, look[1], true);
    ShowTimeLeft(n.lbl_activityTime, activity.CloseTime.SecondsSince(player->LocalServerTime));
}

// ---- banners

// The template has one page; more are copies of it. Those left over are hidden.
void HomePanelMono::ShowPages(const std::vector<Ptr<ActivitymainData>>& rows) {
    if (!BannerSnap || !BannerToggleList || !n.BannerGrid) return;
    const int count = int(rows.size());
    const auto chosen = Action<bool>::Of<&HomePanelMono::BannerToggleClick>(this);
    BannerToggleList->Resize(count);
    BannerToggleList->ForEachElement<Toggle>([&](Toggle& dot) {
        dot.onChanged.Remove(chosen);
        dot.SetGroup(BannerToggleGroup.get());
        dot.SetOn(false);
        dot.onChanged.Add(chosen);
    });
    BannerSnap->SetDirty();

    SceneObject& grid = *n.BannerGrid.SceneObject();
    while (grid.ChildCount() < count) grid.Child(0).Copy(&grid);
    for (int i = 0; i < grid.ChildCount(); ++i) {
        SceneObject& page = grid.Child(i);
        page.SetActive(i < count);
        if (i >= count) continue;
        auto& row = rows[size_t(i)];
        GetUIData(page).data = row;
        UINode(page).freshSprite(row->icon);
        if (SceneObject* label = page.FindInTree("lbl_bannerDesc")) UINode(*label).text(row->describeId);
        UIEventListener::Get(page, false).onClick = Action<SceneObject&>::Of<&HomePanelMono::OnClickBanner>(this);
    }
    std::exchange(pageTurner_, {}).Stop();
    BannerSnap->SetEnabled(count > 0);
    if (count > 0 && !covered_) pageTurner_ = StartRoutineSafeExt(AutoSnapBanner());
}

Routine HomePanelMono::AutoSnapBanner() {
    HOOK_ROUTINE(this);
    co_await NextFrame(); // the pages have their places by then
    BannerSnap->RefreshElements();
    PageSettled(BannerSnap->CurrentElement());
    while (BannerSnap->ElementCount() > 0) {
        Snaptimedelta += engine::Time::Delta();
        if (Snaptimedelta >= float(AutoSnapinterval)) {
            Snaptimedelta = 0;
            if (BannerSnap->CurrentElementIndex() + 1 < BannerSnap->ElementCount())
                BannerSnap->NextElement(true);
            else
                BannerSnap->ForceSnapToElement(0, true);
        }
        co_await NextFrame();
    }
}

void HomePanelMono::PageSettled(Ref<SceneObject> page) {
    if (auto dot = BannerToggleList->GetElementAt<Toggle>(BannerSnap->GetElementIndex(page.get()))) dot->SetOn(true);
}

void HomePanelMono::BannerToggleClick(bool on) {
    HOOK(this, on);
    const int page = BannerToggleList->FindElementIndex<Toggle>([](Toggle& dot) { return dot.on; });
    if (on && page >= 0 && page != BannerSnap->CurrentElementIndex()) BannerSnap->ForceSnapToElement(page, true);
}

void HomePanelMono::OnClickBanner(SceneObject& page) {
    HOOK(this, page);
    const auto row = RecordOf<ActivitymainData>(GetUIData(page).data);
    if (row->sysconfID != 0 && !Tol::inst().isSysconfOn(row->sysconfID))
        Tol::inst().TipsSysconfOffDescribe(row->sysconfID);
    else
        Jump(row->bannerJump);
}

// ---- the world cup

void HomePanelMono::WorldCupMineBack(Ptr<TolvanEngine::Net::HttpRequest> request) {
    HOOK(this, request);
    Response_WorldCupMine mine;
    if (request->isError() || !engine::FromJson(request->text(), mine) || mine.Status != 0) return;
    Tol::inst().dataCache->IntDic[mine.ActivityId] = mine.Team;
    RefreshWorldCup(mine.ActivityId);
}

void HomePanelMono::RefreshWorldCup(int activityMainId) {
    HOOK(this, activityMainId);
    auto& teams = Tol::inst().dataCache->IntDic;
    const auto team = teams.find(activityMainId);
    Ptr<ResultData> flag;
    if (auto results = Tol::inst().GetExcelDic<ResultData>(); results && team != teams.end() && team->second > 0)
        for (auto& [id, row] : *results)
            if (row->sign == team->second && (!flag || id < flag->id)) flag = row;
    n.obj_worldFlag.show(bool(flag));
    if (flag) n.spr_worldFlag.freshSprite(flag->icon);
}
