#include "game/screens/home/GlobalUIManager.h"
#include "game/battle/director/BattleManager.h"
#include "game/facade/CommonWords.h"
#include "game/story/movie/VideoPlayerPanelMono.h"

#include "engine/input/Input.h"
#include "engine/object/Scene.h"
#include "engine/service/ServiceSheet.h"
#include "game/assets/update/GameUpdateService.h"
#include "game/config/rows/MissionRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/RecordOf.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/framework/utils/Utils.h"
#include "game/net/Request.h"
#include "game/net/web/ServerConst.h"
#include "game/net/wire/OpInfo.h"
#include "game/platform/AndroidEscape.h"
#include "game/platform/AndroidUtils.h"
#include "game/platform/GameSetting.h"
#include "game/platform/channels/SDKManager.h"
#include "game/platform/login/WebViewUIShow.h"
#include "game/platform/stores/PayFailure.h"
#include "game/platform/stores/StoreManager.h"
#include "game/screens/items/TipsNormalPanelMono.h"
#include "game/ui/kit/MenuPanelMono.h"
#include "game/ui/kit/TipsTextPanelMono.h"
#include "game/ui/kit/WaitPanelMono.h"
#include "game/ui/stack/GUIScreenManager.h"

#include <algorithm>

CLASS(GlobalUIManager, Base<BaseMono>, Call<&GlobalUIManager::ExitGame>, Call<&GlobalUIManager::CheckAssets>);

static constexpr int ExitQuestion = 80300004, NewGame = 80310004, NewPages = 80310023;
static constexpr int PurchaseArrived = 80320061, ThankYou = 80320024, PurchaseFailed = 80320036,
                     PurchaseCancelled = 80320037;

// While one of these is open there is no way back.
static constexpr const char* m_filterPanelNames[] = {
    "ItemAppearPanel",   "BoxResultPanel",     "UnPackPanel",         "WeaponDevAniPanel",   "ExamLoadingPanel",
    "BattleEndWinPanel", "BattleEndFailPanel", "DialogPanel",         "DialogStoryPanel",    "GameUpdatePanel",
    "LoginGatePanel",    "ThirtyLoginPanel",   "ThirtyLoginPanel_kr", "ThirtyLoginPanel_jp", "CallPanel",
};

static Ref<IStoreManager> Store() { return StoreManager::hasInstance() ? StoreManager::Instance()->Store() : nullptr; }
static bool ChannelAsksAtExit() { return SDKManager::hasInstance() && SDKManager::Instance()->isHasSDKExitUI(); }

// ---- life cycle

template <auto Method, class... A> static Action<A...> Calls(GlobalUIManager* manager) {
    return Action<A...>::template Of<Method>(manager);
}

void GlobalUIManager::OnCreate() {
    HOOK(this);
    using Me = GlobalUIManager;
    AddNotifyListener(NotifyConst::TIPS_PACK_UPDATE, Tol::NotifyDelegate::Of<&Me::NotifyPackUpdate>(this));
    AddNotifyListener(NotifyConst::TIPS_ASSET_UPDATE, Tol::NotifyDelegate::Of<&Me::NotifyAssetUpdate>(this));
    AddNotifyListener(NotifyConst::KickPush, Tol::NotifyDelegate::Of<&Me::OnKickPush>(this));
    AddNotifyListener(NotifyConst::TIPS_CHARGE_SUCCESS, Tol::NotifyDelegate::Of<&Me::NotifyChargeSuccess>(this));
    AddNotifyListener(NotifyConst::TIPS_CHARGE_FAILED, Tol::NotifyDelegate::Of<&Me::NotifyChargeFailed>(this));
    AddNotifyListener(NotifyConst::CHECK_ASSETS, Tol::NotifyDelegate::Of<&Me::OnCheckAssets>(this));
    if (auto store = Store()) {
        store->OnPurchaseProductSucceeded.Add(Calls<&Me::OnPurchaseProductSucceeded, Ptr<ValidatingProduct>>(this));
        store->OnPurchaseProductFailed.Add(Calls<&Me::OnPurchaseProductFailed, int, std::string>(this));
        store->OnValidatingComplete.Add(Calls<&Me::OnValidatingComplete, Ptr<ValidatingProduct>>(this));
    }
    engine::Scene::ActiveChanged().Add(Calls<&Me::ActiveSceneChanged, std::string, std::string>(this));
}

void GlobalUIManager::OnDestroy() {
    HOOK(this);
    BaseMono::OnDestroy();
    if (auto store = Store()) {
        store->OnPurchaseProductSucceeded.RemoveOwner(this);
        store->OnPurchaseProductFailed.RemoveOwner(this);
        store->OnValidatingComplete.RemoveOwner(this);
    }
    engine::Scene::ActiveChanged().RemoveOwner(this);
}

void GlobalUIManager::OnPause(bool paused) {
    HOOK(this, paused);
    if (paused) Tol::CheckAllLocalNotification();
}

void GlobalUIManager::ActiveSceneChanged(std::string previous, std::string current) {
    HOOK(this, previous, current);
    if (!GUIScreenManager::hasInstance()) return;
    const bool hasItsOwn = current == Tol::BattleSence || current == "OpeningCutScene";
    GUIScreenManager::SetBGSpriteVisible(!hasItsOwn);
    if (hasItsOwn) GUIScreenManager::SetBGEffBGVisible(false);
}

// ---- the back key

void GlobalUIManager::Update() {
    HOOK(this);
    if (engine::Input::ReleasedNow(engine::Key::Escape) && !engine::LeaveServiceSheet()) BackKey();
}

static Ref<GUIScreen> Open(const char* name) { return GUIScreenManager::GetScreenFromName(name); }
static Ref<GUIScreen> Shown(const char* name) {
    auto screen = Open(name);
    return screen && screen->IsShow() ? screen : nullptr;
}

static bool HasNoWayBack() {
    return std::ranges::any_of(m_filterPanelNames, [](auto* name) { return bool(Open(name)); });
}

void GlobalUIManager::BackKey() {
    HOOK(this);
    auto top = GUIScreenManager::hasInstance() ? GUIScreenManager::TopShowedScreen() : nullptr;
    if (!top || HasNoWayBack() || Shown("NoviceGuidePanel")) return;
    if (auto* tips = dynamic_cast<TipsNormalPanelMono*>(Shown("TipsNormalPanel").get())) return tips->Hide();
    if (auto* box = dynamic_cast<TipsTextPanelMono*>(Shown("TipsTextPanel").get())) {
        if (!box->Insists()) box->OnClickCancel();
        return;
    }
    // The loading picture may still be there behind the opening film. Only the film's own exit leads on.
    if (auto* movie = dynamic_cast<VideoPlayerPanelMono*>(top.get())) return movie->Exit();
    if (auto* wait = dynamic_cast<WaitPanelMono*>(Open("waitPanel").get()); wait && wait->IsWaitActive()) return;

    // A foreword covers the page that was opened after it.
    if (auto foreword = Open("ChapterDescPanel")) top = foreword;

    const bool onMainLayer = top->LayerType() == GUILayerType::Normal;
    if (engine::Scene::Active().Name() == Tol::BattleSence) {
        constexpr int withoutMenu = 3;
        Tol& tol = Tol::inst();
        // Until the battle is set up, this is the mission that is about to start.
        const Ptr<MissionData> mission = tol.battleManager
                                             ? tol.battleManager->m_mission()
                                             : tol.dataManager.TryGet<MissionData>(tol.dataCache->missionID);
        if (mission && mission->type == withoutMenu) return;
        if (onMainLayer) return GUIScreenManager::ShowScreen("BattleMenuPanel");
    } else if (onMainLayer) {
        MenuPanelMono* menu = GUIScreenBaseMono::MenuPanel();
        return menu && menu->MenuBackActive() ? Notify(NotifyConst::ANDROID_ESC_BACK) : ExitGame();
    }
    if (auto* screen = dynamic_cast<GUIScreenBaseMono*>(top.get())) screen->CloseThis();
}

void GlobalUIManager::InitExitUI() {
    HOOK(this);
    if (ChannelAsksAtExit() || !AndroidUtils::IsRunningOnAndroid()) return;
    engine::LogInfo("Use AndroidEscape");
    auto& tol = Tol::inst();
    AndroidEscape::Instance()->SetAlert(tol.Word(words::UsualTitle), tol.Word(ExitQuestion), tol.Word(words::Ok),
                                        tol.Word(words::Cancel));
}

void GlobalUIManager::ExitGame() {
    HOOK(this);
    if (ChannelAsksAtExit()) return SDKManager::Instance()->ShowExitDialog();
    if (AndroidUtils::IsRunningOnAndroid()) return AndroidEscape::ShowExitAlert();
    auto* box = dynamic_cast<TipsTextPanelMono*>(Open("TipsTextPanel").get());
    if (!box) return;
    if (!box->IsShow())
        TextTips(
            ExitQuestion, words::Ok, [] { TolvanEngine::Utils::ApplicationUtils::ApplicationQuit(); }, words::Cancel);
    else if (box->TipsID() == ExitQuestion)
        box->TipsHide();
}

// ---- updates

void GlobalUIManager::NotifyPackUpdate(const Value::List& args) {
    HOOK(this, args);
    TextTips(NewGame, words::UpdateOk, Action<>::Of<&GlobalUIManager::OnClickPackUpdate>(this));
    TipsTextPanelMono::Insist();
}

void GlobalUIManager::NotifyAssetUpdate(const Value::List& args) {
    HOOK(this, args);
    TextTips(NewPages, words::UpdateOk, Action<>::Of<&GlobalUIManager::OnClickAssetUpdate>(this));
}

void GlobalUIManager::OnClickPackUpdate() {
    HOOK(this);
    const std::string market = ServerConst::GetURL(ServerConst::MarketPackage);
    const std::string page = ServerConst::GetURL(ServerConst::HTML_Upgrade);
    if (market.empty() || !AndroidUtils::openApplicationMarket(AndroidUtils::GetCurrentPackageName(), market))
        if (!page.empty()) WebViewUIShow::OpenInBrowser(page);
    NotifyPackUpdate(); // the game can't go on without it
}

void GlobalUIManager::OnClickAssetUpdate() {
    HOOK(this);
    Tol::RunAssetUpdate();
}

void GlobalUIManager::CheckAssets(int newAssetInt) {
    HOOK(newAssetInt);
    if (newAssetInt != GamePlayerInfomation::CheckAssetsRandomInt()) Notify(NotifyConst::CHECK_ASSETS, {newAssetInt});
}

void GlobalUIManager::OnCheckAssets(const Value::List& args) {
    HOOK(this, args);
    if (!args.empty()) GameUpdateService::StartCheckAssets(args[0].To<int>());
}

void GlobalUIManager::OnKickPush(const Value::List& args) {
    HOOK(this, args);
    if (args.empty()) return;
    TextTips(args[0].To<int>(), 0, [] { Tol::GameLogout(false); });
    TipsTextPanelMono::Insist();
}

// ---- purchases. Only the product is logged: the rest could be used to claim it again.

void GlobalUIManager::OnPurchaseProductSucceeded(Ptr<ValidatingProduct> product) {
    HOOK(this, product);
    engine::LogInfo("OnPurchaseProductSucceeded : {0}", product->productId);
    if (auto* wait = dynamic_cast<WaitPanelMono*>(Open("waitPanel").get())) wait->OnChargePaid();
}

void GlobalUIManager::OnValidatingComplete(Ptr<ValidatingProduct> product) {
    HOOK(this, product);
    engine::LogInfo("OnValidatingComplete : {0}", product->productId);
    SDKManager::Instance()->OnPurchaseComplete(product);
}

void GlobalUIManager::OnPurchaseProductFailed(int code, std::string reason) {
    HOOK(this, code, reason);
    engine::LogError("OnPurchaseProductFailed Code: {0} message: {1} :", code, reason);
    Notify(NotifyConst::SHOW_CHARGE_END);
    if (SDKManager::Instance()->isShowTips()) Notify(NotifyConst::TIPS_CHARGE_FAILED, {code, reason});
}

void GlobalUIManager::NotifyChargeSuccess(const Value::List& args) {
    HOOK(this, args);
    if (Tol::BuildRetailConfirm(BuildRetail::Korea)) return TextTips(PurchaseArrived);
    auto* box = dynamic_cast<TipsTextPanelMono*>(Shown("TipsTextPanel").get());
    if (box && box->TipsID() == words::PurchaseOnItsWay) box->TipsHide(); // it has arrived
    FeedBackTips(ThankYou);
    if (args.empty()) return;
    auto answer = RecordOf<Tolvan::W5::Common::OpInfo>(args[0]);
    if (auto request = RecordOf<Tolvan::W5::Net::Request>(args[0])) answer = request->Res;
    if (answer) StartRoutineSafeExt(ShowGoods(answer));
}

// Goods can arrive long after they were paid for, even before the login is answered. Their list would replace a draw
// that is being revealed, and with it the question whether to keep what a key has drawn. At the gate, or in a battle,
// whose screen opens before its scene, the list itself would be lost. So it waits until the buyer is in the menus and
// has seen all that.
Routine GlobalUIManager::ShowGoods(Ptr<Tolvan::W5::Common::OpInfo> answer) {
    HOOK_ROUTINE(this, answer);
    const auto buyer = DataCenter::UserId(); // 0 before the login
    while ((buyer != 0 && DataCenter::UserId() != buyer) || !TolvanExtensions::CurrentUISence() || HasNoWayBack() ||
           Open("battlePanel") || GUIScreenManager::isLoadingScreen())
        co_await NextFrame();
    Tol::inst().ShowReward(answer);
}

// Stores and plug-ins give their reasons in technical terms, which stay in the log.
static std::string ReasonInWords(int code, std::string_view reason) {
    if (PayFailure::IsOfWallet(reason)) return "";
    if (code == PayFailure::NotStarted) return Tol::inst().Word(words::NoPayment);
    if (code == PayFailure::Unreadable) return Tol::inst().Word(words::UnreadableReply);
    return Tol::inst().HasWord(code) ? Tol::inst().Word(code) : ""; // the server refuses with the id of a word
}

void GlobalUIManager::NotifyChargeFailed(const Value::List& args) {
    HOOK(this, args);
    if (args.size() < 2) return;
    const std::string reason = args[1].GetKind() == Value::Text ? args[1].To<std::string>() : "";
    if (reason.empty()) engine::LogError("ChargeFailed : ");
    if (PayFailure::IsCancel(reason)) return TextTips(PurchaseCancelled);
    TextTips(PurchaseFailed, 0, {}, -1, 0, {ReasonInWords(args[0].To<int>(), reason)});
}
