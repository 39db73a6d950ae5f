// What follows the login: the home screens, or the opening and the trial battles; the guide's steps; the prompts.
#include "engine/base/Strings.h"
#include "engine/io/Preferences.h"
#include "engine/object/Scene.h"
#include "game/battle/BattleConfigExtra.h"
#include "game/config/KnownIds.h"
#include "game/config/Settings.h"
#include "game/config/rows/StoryRows.h"
#include "game/config/rows/TextRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/data/UserInfo.h"
#include "game/facade/BaseExtensions.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/facade/StartTestData.h"
#include "game/facade/Tol.h"
#include "game/framework/base/Constants.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/Request.h"
#include "game/net/web/HttpRequest.h"
#include "game/net/wire/OpInfo.h"
#include "game/platform/AppConst.h"
#include "game/platform/GameSetting.h"
#include "game/platform/login/WebViewUIShow.h"
#include "game/screens/home/GlobalUIManager.h"
#include "game/story/cutscene/OpeningCutScene.h"
#include "game/ui/stack/GUIScreenManager.h"

using engine::Preferences;
using engine::Scene;

static constexpr int AskContact = 80250079, Contact = 80250080; // words
static constexpr const char *GuideScreen = "NoviceGuidePanel", *ReviewScreen = "ReviewPanel";

// ---- the trials

static int LastGuideOfTrials() {
    auto& setting = Tol::inst().GetExcelData<SysconfData>(settings::LastGuideOfTrials);
    return setting ? engine::ToInt(setting->value) : 0;
}

bool Tol::isSkipTest() {
    HOOK_RETURN(this);
    auto player = DataCenter::Instance();
    const int group = LastGuideOfTrials();
    if (player->GuideNoviceCache.contains(group) || player->IsSectionClear(mission_ids::First)) return true;
    if (m_StartTestData) return false;
    m_battleConfigExtra().ResetSpeedIndex();
    testIndex = 0;
    isPlayedOpeningCutScene = false;
    m_StartTestData = std::make_shared<StartTestData>();
    return false;
}

void Tol::LoginEnd() {
    HOOK(this);
    const bool wereOver = isSkipTest();
    if (wereOver || !m_StartTestData->isHaveNext()) {
        // Without a guide nothing else records that the trials are over, and the first mission would count as a trial.
        if (!wereOver)
            if (auto& last = GetExcelData<GuidenoviceData>(LastGuideOfTrials())) SaveGuide(last);
        m_StartTestData = nullptr;
        GUIScreenManager::ShowScreen("MenuPanel");
        GUIScreenManager::ShowScreen("HomePanel", [](Ref<GUIScreen>) { Scene::Load(UISence); });
        StoreLoadProductList();
    } else if (isPlayedOpeningCutScene) {
        GotoTutorial();
    } else {
        Scene::Load(OpeningCutScene::SceneName);
    }
}

void Tol::GotoTutorial() {
    HOOK(this);
    dataCache->missionID = m_StartTestData->GetTestMissionId();
    dataCache->m_isLeader = true;
    dataCache->m_isTeam = false;
    GUIScreenManager::ShowScreen("battlePanel", [](Ref<GUIScreen> screen) {
        screen->Opening = [](Ref<GUIScreen>) { Scene::Load(BattleSence); };
    });
}

// ---- the guide

void Tol::OpenGuide(const Ptr<GuidenoviceData>& step) {
    HOOK(this, step);
    if (step->uiName.empty() && step->clickName.empty()) {
        if (!step->turnTo.empty()) m_extensions().TurnToOption(step->turnTo);
        if (step->succ == 1) SaveGuide(step);
    } else if (GUIScreenManager::GetScreenFromName(GuideScreen)) {
        Notify(NotifyConst::NOVICE_GUIDE, {step});
    } else {
        dataCache->SetGuideProgressId(step->id);
        GUIScreenManager::ShowScreen(GuideScreen);
    }
}

// The last request that reported finished groups, and its player. Groups that are finished before it is answered wait,
// as only one such request can be under way.
struct GroupsSent {
    int64_t user = 0;
    Ptr<Tolvan::W5::Net::Request> request;
    std::vector<int> waiting;

    bool Missed(int64_t by, int group) const { // the server hasn't confirmed the group
        if (by != user) return false;
        return std::ranges::count(waiting, group) || (request && request->Req->DictI32.contains(group) &&
                                                      !(request->Res && request->Res->DictI32.contains(group)));
    }
};
static PerGame<GroupsSent> groupsSent;

static Routine SendThoseThatWait(Ptr<Tolvan::W5::Net::Request> before);

static void SendGroups(DataCenter& player, const std::vector<int>& groups) {
    GroupsSent& sent = *groupsSent;
    if (auto request = Tolvan::W5::Net::ProtocolGame_SendRequest::SaveGuideNovice(groups)) {
        request->IsQuiet = true; // an error must not replace a question that the player is being asked
        sent = {player.User->Id, request, {}};
        return;
    }
    if (sent.user != player.User->Id) sent = {player.User->Id};
    if (sent.request && !sent.request->IsClientProccessed && sent.waiting.empty())
        player.StartRoutine(SendThoseThatWait(sent.request));
    sent.waiting = groups;
}

static Routine SendThoseThatWait(Ptr<Tolvan::W5::Net::Request> before) {
    co_await Tolvan::W5::Net::RequestExtensions::WaitClientProcessFinished(before);
    if (auto player = DataCenter::Instance(); player->User && !groupsSent->waiting.empty())
        SendGroups(*player, std::exchange(groupsSent->waiting, {}));
}

// The device keeps its own list, so that a group that never reached the server goes with the next one.
void Tol::SaveGuide(const Ptr<GuidenoviceData>& step) {
    HOOK(this, step);
    auto player = DataCenter::Instance();
    if (player->GuideNoviceCache.contains(step->group)) return;
    if (player->User) {
        const std::string key = Format("{0}_guide", player->User->Id);
        auto done = engine::Split(Preferences::GetText(key), "|", true);
        done.push_back(std::to_string(step->group));
        Preferences::SetText(key, engine::Join(done, "|"));
        std::vector<int> news;
        for (auto& text : done)
            if (const int group = engine::ToInt(text);
                !player->GuideNoviceCache.contains(group) || groupsSent->Missed(player->User->Id, group))
                news.push_back(group);
        SendGroups(*player, news);
    } else {
        SeverAddUp(false, step->id, "");
    }
    player->GuideNoviceCache[step->group] = 1;
}

// ---- prompts

void Tol::CheckShowReview() {
    HOOK();
    auto* row = inst().dataManager.Find<SysconfData>(settings::ReviewSwitch);
    if ((row && !VersionOpen((*row)->versionOpen)) || GamePlayerInfomation::Store_Reviewed()) return;
    auto player = DataCenter::Instance();
    if (BuildRetailConfirm(BuildRetail::Korea)) {
        const int level = player->User->Level;
        const std::string key = Format(ConfigConst::Store_Reviewed_User_Lv, player->User->Id, level);
        if (level % 10 != 0 || level > 60 || Preferences::GetInt(key) == 1) return;
        GUIScreenManager::ShowScreen(ReviewScreen);
        return SetBoolConfig(key, true);
    }
    std::string value;
    int mission = 0;
    if (!inst().GetSysconfValue("ReviewUnlockLevel", value) || !engine::TryParse(value, mission)) return;
    if (!player->IsSectionClear(mission)) return;
    GUIScreenManager::ShowScreen(ReviewScreen);
    GamePlayerInfomation::SetStore_Reviewed(true);
}

void Tol::Show_QA_JP() {
    HOOK(this);
    auto open = [] {
        const std::string user = GamePlayerInfomation::Last_User_ID();
        if (!user.empty())
            WebViewUIShow::OpenInBrowser(HttpRequest::CreateURL({AppConst::ContactPage()}, "", {{"userid", user}}));
    };
    TipsText(AskContact, Contact, open, words::Cancel);
}

void Tol::InitExitUI() {
    HOOK(this);
    GlobalUIManager->InitExitUI();
}
