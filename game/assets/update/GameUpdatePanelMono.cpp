// The first screen of every start. It runs the update, asks before a download, shows its progress, and offers another
// try after a failure. There is no way past it.
#include "engine/base/Random.h"
#include "engine/base/Strings.h"
#include "engine/io/Files.h"
#include "engine/object/Game.h"
#include "game/assets/bundles/AssetCount.h"
#include "game/assets/bundles/AssetVersionManager.h"
#include "game/assets/update/GameUpdateService.h"
#include "game/config/Settings.h"
#include "game/config/rows/TextRows.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/utils/Utils.h"
#include "game/net/web/Addresses.h"
#include "game/net/web/ServerConst.h"
#include "game/platform/start/EntryPoint.h"
#include "game/ui/kit/Screen.h"
#include "game/ui/kit/TipsTextPanelMono.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/stack/GUIScreenManager.h"

WIDGET_MAP(GameupdatepanelNode, "GameUpdatePanel", Progress_Text, Progress_Bar, spr_logo, lbl_nativeVersion,
           lbl_assetVersion, lbl_name, lbl_nameRed, lbl_nameBlue, Version, Progress, Background, Tips);

namespace {
enum {
    AskDownload = 80310000,
    Downloading = 80310001,
    Waking = 80310002,
    ComparingVersions = 80310003,
    Failed = 80310005,
    DiskIsFull = 80150087,
    Checking = 80310012,
    ReadingLists = 80310013,
    CountingBundles = 80310014,
    Complete = 80310015,
    ChoosingServer = 80310025,
};
} // namespace

class GameUpdatePanelMono : public Screen<GameUpdatePanelMono, GameupdatepanelNode> {
public:
    using Me = GameUpdatePanelMono;
    static constexpr ScreenInfo Info{.asset = "GameUpdatePanel"};
    static constexpr const char* FizeSizeFormat = "{0:0.#}{1}";

    bool isAutoStartUpdate = true;
    mutable int m_nameId = 0;
    mutable std::string bgName;

    std::string BackgroundName() const override {
        HOOK_RETURN(this);
        if (!bgName.empty()) return bgName;
        auto& setting = Tol::inst().GetExcelData<SysconfData>(settings::UpdatePictures);
        if (!setting) return Screen::BackgroundName(); // the update that brings the missing table back must not fail
        const auto entries = engine::Split(setting->value, "|", true);
        const auto chosen = engine::Split(entries.at(size_t(engine::effectRandom.Int(0, int(entries.size())))), "*");
        m_nameId = engine::ToInt(chosen.at(1));
        for (auto* label : {&n.lbl_name, &n.lbl_nameRed, &n.lbl_nameBlue}) label->text(m_nameId);
        bgName = chosen[0];
        return bgName;
    }

    void OnCreate() override {
        HOOK(this);
        engine::Game::SetScreenSleep(false);
        Screen::OnCreate();
        n.Progress_Text.text(Waking);
        n.Progress_Bar.fill(0).hide();
        auto service = GameUpdateService::Instance();
        service->OnUpdateSucess.Add(Action<>::Of<&Me::OnUpdateSucess>(this));
        service->OnUpdateFailed.Add(Action<std::string>::Of<&Me::OnUpdateFailed>(this));
        service->OnPackUpdate.Add(Action<>::Of<&Me::OnPackUpdate>(this));
        service->OnAssetUpdate.Add(Action<>::Of<&Me::OnAssetUpdate>(this));
        service->OnStepChanged.Add(Action<UpdateStep>::Of<&Me::OnUpdateStep>(this));
        UIEventListener::isPlaySound() = false;
    }

    void Start() override {
        HOOK(this);
        n.spr_logo.sprite("logo_game__cn");
        n.lbl_nativeVersion.text(words::VersionIs, AssetVersionManager::BuildAssetVerion());
        n.lbl_assetVersion.hide();
        if (isAutoStartUpdate) StartRoutine(Begin());
    }

    void OnUpdate() override {
        HOOK(this);
        Screen::OnUpdate();
        if (!GameUpdateService::isDownloading()) return;
        n.Progress_Bar.show().fill(GameUpdateService::Instance()->Download_Percentage());
        n.Progress_Text.text(DownLoadingDescription());
    }

    void OnDestroy() override {
        HOOK(this);
        StopRoutines();
        if (GameUpdateService::hasInstance()) {
            auto service = GameUpdateService::Instance();
            for (auto* event : {&service->OnUpdateSucess, &service->OnPackUpdate, &service->OnAssetUpdate})
                event->RemoveOwner(this);
            service->OnUpdateFailed.RemoveOwner(this);
            service->OnStepChanged.RemoveOwner(this);
        }
        Screen::OnDestroy();
        UIEventListener::isPlaySound() = true;
        engine::Game::SetScreenSleep(true);
    }

    // ---- a run

    Routine StartGameUpdate() {
        HOOK_ROUTINE(this);
        engine::TakeLackOfRoom(); // forgets that the disk was full in an earlier run
        n.Progress_Text.text(Checking);
        n.Progress_Bar.fill(0).hide();
        if (IsReachable(ServerConst::BootstrapHost()))
            co_await GameUpdateService::Instance()->StartVersionCheck();
        else
            Ask<&Me::OnClickRetryBTN>(words::NoNetwork);
    }

    void OnUpdateStep(UpdateStep newStep) {
        HOOK(this, newStep);
        switch (newStep) {
        case UpdateStep::VersionCheck: n.Progress_Text.text(ComparingVersions); break;
        case UpdateStep::GetBestCDN: n.Progress_Text.text(ChoosingServer); break;
        case UpdateStep::DownloadAssetBundleMainfest: n.Progress_Text.text(ReadingLists); break;
        case UpdateStep::GetAssetBundleNeeds: n.Progress_Text.text(CountingBundles); break;
        case UpdateStep::Finish:
            n.Progress_Text.text(Complete);
            n.Progress_Bar.fill(1);
            break;
        default: break;
        }
    }

    void OnPackUpdate() {
        HOOK(this);
        Notify(NotifyConst::TIPS_PACK_UPDATE);
    }

    void OnAssetUpdate() {
        HOOK(this);
        const std::string size = Size(GameUpdateService::Instance()->AllNeedDownloadSize);
        Ask<&Me::OnClickStartAssetUpdate>(AskDownload,
                                          {GameUpdateService::ServerVersionManifest()->BestCDN.Version, size});
    }

    void OnClickStartAssetUpdate() {
        HOOK(this);
        StartRoutine(GameUpdateService::Instance()->StartDownLoadAsset());
    }

    std::string DownLoadingDescription() const {
        HOOK_RETURN(this);
        auto service = GameUpdateService::Instance();
        return Tol::inst().Word(Downloading, Format("{0}/{1}", service->downloadedCount, service->AllNeedDownloadCount),
                                Format("{0}/{1}", Size(service->downloadedSize), Size(service->AllNeedDownloadSize)));
    }

    // ---- its ends

    void OnUpdateFailed(std::string errorMessage) {
        HOOK(this, errorMessage);
        Ask<&Me::OnClickRetryBTN>(engine::TakeLackOfRoom() ? DiskIsFull : Failed);
    }

    void OnClickRetryBTN() {
        HOOK(this);
        StartRoutine(Retry());
    }

    Routine Retry() {
        HOOK_ROUTINE(this);
        co_await StartGameUpdate();
    }

    void OnUpdateSucess() {
        HOOK(this);
        StartRoutine(GameStart());
    }

    Routine GameStart() {
        HOOK_ROUTINE(this);
        n.Progress_Text.text(Complete);
        Tol::ClearAllAsset();
        Tol::inst().ReLoadExcel([] { EntryPoint::GotoGameStart(); });
    }

private:
    // Only the message's button leads into the game: no other message may take its place meanwhile.
    template <auto Method> void Ask(int word, const Value::List& arguments = {}) {
        TextTips(word, words::UpdateOk, Action<>::Of<Method>(this), -1, 0, arguments);
        TipsTextPanelMono::Insist();
    }

    static std::string Size(int64_t bytes) { return TolvanEngine::Utils::SizeUtils::GetMemSize(bytes, FizeSizeFormat); }

    // Opens the message box first: that is where the run shows its messages.
    Routine Begin() {
        co_await Until([] { return GameUpdateService::Instance()->isReady(); });
        const auto box = std::make_shared<Ref<GUIScreen>>();
        GUIScreenManager::ShowScreen("TipsTextPanel", [box](Ref<GUIScreen> screen) { *box = screen; });
        co_await Until([box] { return *box && (*box)->IsReady(); });
        Tol::AssetCount((*box)->Owner()).UnLoad();
        co_await StartGameUpdate();
    }
};
SCREEN(GameUpdatePanelMono, KEEPS(GameUpdatePanelMono, isAutoStartUpdate, m_nameId, bgName));
