// The lobby's life cycle, its entries and their red dots.
#include "game/screens/home/HomePanelMono.h"

#include "engine/io/Preferences.h"
#include "engine/service/Community.h"
#include "engine/ui/widgets/Toggle.h"
#include "game/config/Settings.h"
#include "game/config/rows/ActivityRows.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/data/UserInfo.h"
#include "game/facade/BaseExtensions.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/Request.h"
#include "game/net/web/ServerConst.h"
#include "game/net/wire/Enumerations.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/platform/login/WebViewUIShow.h"
#include "game/screens/home/GlobalUIManager.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "game/ui/widgets/GUIElementList.h"
#include "game/ui/widgets/MorloScrollSnap.h"
#include "game/ui/widgets/UIData.h"

SCREEN(HomePanelMono,
       KEEPS(HomePanelMono, BannerSnap, BannerToggleGroup, BannerToggleList, AutoSnapinterval, Snaptimedelta,
             actorIdList, actorIndex, l_actorShow, pos_girl_show, m_isLoading, lastShowBtnTime),
       Call<&HomePanelMono::ChangePicture>, Call<&HomePanelMono::RefreshUIBanner>, Call<&HomePanelMono::OnClickNotice>);

using Tolvan::W5::Common::ChapterType, Tolvan::W5::Common::QuestState;

namespace {
enum { ExamIs = 80420108, Cleared = 80985001 };

void ShowCount(const UINode& dot, const UINode& label, int count) {
    dot.show(count > 0);
    if (count > 0) label.text(std::to_string(count));
}
} // namespace

std::string HomePanelMono::BGEffName() const {
    HOOK_RETURN(this);
    return "ui_eff_clouds";
}

// ---- life cycle

void HomePanelMono::Start() {
    HOOK(this);
    using Heard = Tol::NotifyDelegate;
    Tol::inst().dataCache->HomeClearAllBack();
    ShowProgress();
    n.spr_activityBanner.hide();
    n.ui_eff_activeflash.hide();
    n.btn_fight.sprite("btn_fight__cn");
    n.btn_pvp.sprite("btn_pvp__cn");
    n.btn_support.sprite("btn_assist__cn");
    n.btn_explore.sprite("btn_explore__cn");
    BindEntries();

    reply(OperationCode::GetShop4Box, [this](auto) { Leave("BoxShopPanel"); });
    reply(OperationCode::GetActivities, [this](auto) {
        Session().eventsRefused = false;
        Banner();
    });
    // If the server refuses to report the activities, the banners show those that it has reported before.
    on(NotifyConst::OPERATION_REQUEST_ERROR, [this](const Value::List& args) {
        if (args.at(0).To<Ptr<Tolvan::W5::Net::Request>>()->Res->OpCode == OperationCode::GetActivities) Banner();
    });
    RegisterHttpRequestCallBack(ServerConst::WorldCup_Mine,
                                Tol::OnHttpRequestFinish::Of<&HomePanelMono::WorldCupMineBack>(this));
    on(NotifyConst::REFRESH_POINT_MAIL, Heard::Of<&HomePanelMono::RefreshPoint_Mail>(this));
    on(NotifyConst::REFRESH_TASK, Heard::Of<&HomePanelMono::RefreshPoint_Task>(this));
    on(NotifyConst::TIPS_ACTIVITY_HOME, [this](auto&) { Banner(); }); // may come before there are any banners
    on(NotifyConst::UI_REFRESH_CAMP, Heard::Of<&HomePanelMono::UIRefreshCamp>(this));

    RefreshPoint_Mail();
    RefreshPoint_Task();
    RefreshWareHouse_Supply();
    StartHero();
    const auto player = DataCenter::Instance();
    if (player->Activities.empty() || player->IsActivityOver()) { // not every login reports them, and some end
        if (const auto request = send::GetActivities()) request->IsQuiet = std::exchange(Session().eventsRefused, true);
    } else
        Banner();
    UIRefreshCamp();
}

void HomePanelMono::OnOpening() {
    HOOK(this);
    Session().m_battleBackGUI.clear(); // left over if the player went another way
    Session().m_examPanelBackGUI.clear();
    Notify(NotifyConst::HOMEPANELSTATE, {true});
    Notify(NotifyConst::LOADING_HIDE);
    GlobalUIManager::CheckAssets(GamePlayerInfomation::CheckAssetsRandomInt_New());
    Screen::OnOpening();
}

void HomePanelMono::OnOpened() {
    HOOK(this);
    Screen::OnOpened();
    auto& cache = *Tol::inst().dataCache;
    if (cache.GuideProgressId() > 0) return;
    auto& community = engine::Community::Inst();
    community.setWidgetStartPosition(false, 60);
    if (!std::exchange(cache.ShowedGLinkHome, true)) community.executeHome();
    AutoOpenCheckIn();
    if (!cache.dailyCheckin) open("CheckInPanel");
    if (cache.dailyCheckin) Tol::CheckShowReview();
}

static bool HasCheckedInToday() {
    const std::string key = GamePlayerInfomation::kDAYS_CHECKIN + std::to_string(DataCenter::UserId());
    engine::DateTime last;
    return engine::DateTime::Parse(engine::Preferences::GetText(key), last) &&
           last.Date() == DataCenter::Instance()->LocalServerTime.Date();
}

void HomePanelMono::AutoOpenCheckIn() {
    HOOK(this);
    if (Session().GuideProgressId() <= 0) Session().dailyCheckin = HasCheckedInToday();
}

void HomePanelMono::OnDestroy() {
    HOOK(this);
    Screen::OnDestroy();
    // A lobby that is being replaced by a new one must leave the bar alone.
    if (isQuiting() || !GUIScreenManager::hasInstance()) return;
    const auto next = GUIScreenManager::GetScreenFromName(Info.asset);
    if (!next || next == this) Notify(NotifyConst::HOMEPANELSTATE, {false});
}

// A link may open a page over the lobby. Pages have no background of their own, so the lobby is hidden meanwhile.
void HomePanelMono::MakeWayForPages() {
    const auto& stack = GUIScreenManager::Instance()->m_screenStack;
    const auto own = std::ranges::find(stack, Ref<GUIScreen>(this));
    if (own == stack.end()) return;
    const bool covered = std::any_of(own + 1, stack.end(), [](auto& screen) {
        return screen && screen->IsShow() && screen->LayerType() == GUILayerType::Normal;
    });
    if (std::exchange(covered_, covered) == covered) return;
    for (int i = 0; i < Owner().ChildCount(); ++i) Owner().Child(i).SetActive(!covered);
    if (covered)
        pageTurner_.Stop();
    else if (BannerSnap)
        RefreshUIBanner();
}

// ---- entries

// The player's belt, and the latest open mission of the latest open chapter of the story.
void HomePanelMono::ShowProgress() {
    auto& tol = Tol::inst();
    const auto player = DataCenter::Instance();
    n.lbl_pvpRank.show().text(ExamIs, tol.Word(words::FirstBelt + (player->User ? player->User->Belt : 0)));
    const auto chapters = tol.GetExcelDic<ChapterData>();
    const auto missions = tol.GetExcelDic<MissionData>();
    if (!chapters || !missions) return;
    int chapter = 0;
    for (auto& [id, row] : *chapters)
        if (row->Is(ChapterType::Normal) && id > chapter && BaseExtensions::IsOpenChapter(id)) chapter = id;
    if (chapter == 0) return;
    Ptr<MissionData> latest;
    for (auto& [id, row] : *missions)
        if (row->chapter == chapter && player->IsSectionOpening(id) && (!latest || id > latest->id)) latest = row;
    const bool nothingAhead = latest && player->IsSectionClear(latest->id);
    n.lbl_fightProgress.show().text(nothingAhead ? Cleared : words::OnTo, latest ? latest->subtitleId : "");
}

void HomePanelMono::BindEntries() {
    auto to = [this](const char* screen) { return [this, screen] { Leave(screen); }; };
    auto fromHomeTo = [this](const char* screen) {
        return [this, screen] {
            Tol::inst().dataCache->IsFromHome = true;
            Leave(screen);
        };
    };
    n.btn_hero.click(to("HeroPanel"));
    n.btn_activity.click(to("ActiveShowPanel"));
    n.btn_develop.click(settings::WorkshopSwitch, to("EquipDevPanel"));
    n.btn_markdev.click(settings::MarkForgeSwitch, to("StiMarkDevPanel"));
    n.btn_friend.click(settings::FriendsSwitch, to("friendPanel"));
    n.btn_mail.click(settings::MailSwitch, to("MailPanel"));
    n.btn_pvp.click(settings::ExamSwitch, to("ExamPanel"));
    n.btn_supply.click(settings::ParcelsSwitch, to("BoxShopPanel"));
    n.btn_task.click(settings::QuestsSwitch, to("TaskNewPanel"));
    n.btn_wareHouse.click(settings::StoreroomSwitch, to("WarehousePanel"));
    n.btn_explore.click(settings::ExploreSwitch, fromHomeTo("ExploreMainPanel"));
    n.btn_support.click(settings::SupportSwitch, fromHomeTo("SupportPanel"));
    n.btn_checkIn.click(settings::CheckInSwitch, [] {
        Session().dailyCheckin = HasCheckedInToday(); // a new day may have begun, or the last try was refused
        open("CheckInPanel");
    });
    n.btn_shop.click([] {
        GUIScreenManager::ShowScreen(
            "ShopNewPanel", [](Ref<GUIScreen> shop) { shop->DemandOpen("10"); }, nullptr, true);
    });
    n.btn_fight.click(settings::StorySwitch, [] {
        Tol::inst().dataCache->LastChapter = 0;
        Tol::inst().m_extensions().OpenChapter(0, 0);
    });
}

void HomePanelMono::Leave(const char* screen) { GUIScreenManager::ShowScreen(screen, {}, this); }

void HomePanelMono::Jump(const std::string& link) {
    Tol::inst().m_extensions().TurnToOption(link, {this, [this] { CloseThis(); }}, this);
}

void HomePanelMono::OnClickNotice(SceneObject& button) {
    HOOK(this, button);
    WebViewUIShow::ShowNoticeWeb(true);
}

// ---- red dots

void HomePanelMono::RefreshPoint_Mail(const Value::List& args) {
    HOOK(this, args);
    auto& values = DataCenter::Instance()->VaryDic;
    const auto waiting = values.find(Tolvan::W5::Common::VaryType::Mails);
    ShowCount(n.point_mail, n.lbl_mailNum, waiting == values.end() ? 0 : waiting->second);
}

void HomePanelMono::RefreshPoint_Task(const Value::List& args) {
    HOOK(this, args);
    n.point_task.show(DataCenter::Instance()->QuestHaveFinished("1|2|3|7"));
}

void HomePanelMono::RefreshWareHouse_Supply() {
    HOOK(this);
    ShowCount(n.point_wareHouse, n.lbl_wareHouseBoxNum, DataCenter::Instance()->BoxSupplyTotalCount());
}

// The camp's entry shows the lowest stage whose last reward hasn't been taken yet.
void HomePanelMono::UIRefreshCamp(const Value::List& args) {
    HOOK(this, args);
    auto is = [](int task, QuestState state) {
        return DataCenter::Instance()->CheckTaskStateByID(task, int(state), true);
    };
    Ptr<TrainingcampData> pick;
    bool waits = false;
    if (auto stages = Tol::inst().GetExcelDic<TrainingcampData>())
        for (auto& [id, row] : *stages) {
            if (is(row->taskID2, QuestState::Received) || (pick && row->stage >= pick->stage)) continue;
            pick = row;
            waits |= is(row->taskID2, QuestState::Finished);
            for (int task : BaseData::SplitToInt32HashSet(row->taskID1, '|')) waits |= is(task, QuestState::Finished);
        }
    n.point_camp.show(waits);
    n.btn_camp.show(bool(pick)).click(pick ? Action<>([] { open("TrainingCampPanel"); }) : nullptr);
    if (!pick || !n.btn_camp) return;
    n.spr_camp.sprite(pick->icon);
    GetUIData(*n.btn_camp.SceneObject()).data = pick->id;
}
