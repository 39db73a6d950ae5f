// The steps of an update run.
#include "game/assets/update/GameUpdateService.h"

#include "game/assets/bundles/AssetBundleManager.h"
#include "game/assets/bundles/AssetDownloader.h"
#include "game/assets/loading/AssetInfoManager.h"
#include "game/platform/start/TolvanEngineInitialize.h"

using engine::LogInfo;

CLASS(GameUpdateService, Base<Component>,
      KEEPS(GameUpdateService, OnUpdateSucess, OnPackUpdate, OnAssetUpdate, OnUpdateFailed, OnStepChanged,
            AssetBundlesNeedUpdateList, downloadedCount, AllNeedDownloadCount, downloadedSize, AllNeedDownloadSize,
            BuildVersion, remoteAssetVersion, remoteBaseAssetURL),
      Call<&GameUpdateService::GameUpdateEnable>, Call<&GameUpdateService::isReady>,
      Call<&GameUpdateService::isDownloading>, Call<&GameUpdateService::Download_Percentage>,
      Call<&GameUpdateService::CleaupCache>, Call<&GameUpdateService::StartCheckAssets>,
      Member<&GameUpdateService::UpdateStepDescription>, Member<&GameUpdateService::UpdateTypeResult>);

bool GameUpdateService::GameUpdateEnable() {
    HOOK_RETURN();
    return true;
}

bool GameUpdateService::isUseRemoteAsset() const {
    HOOK_RETURN(this);
    return true;
}

bool GameUpdateService::isReady() const {
    HOOK_RETURN(this);
    return m_isReady;
}

void GameUpdateService::SetUpdateSteping(UpdateStep step) {
    HOOK(this, step);
    m_UpdateSteping = step;
    LogInfo("当前更新step进度为 : {0}", engine::NameOfValue(step));
    OnStepChanged(step);
}

void GameUpdateService::Start() {
    HOOK(this);
    StartRoutine(Prepare());
}

Routine GameUpdateService::Prepare() {
    UpdateStepDescription = "引擎初始化";
    co_await Until([] { return TolvanEngineInitialize::isReady(); });
    UpdateStepDescription = "获取版本信息";
    co_await SetupAsync();
    UpdateStepDescription = "准备更新";
    m_isReady = true;
}

// ---- one run at a time

// Stops the part that is running, starts `part` instead, and waits until it ends.
Routine GameUpdateService::TakeOver(Routine part) {
    for (auto* earlier : {&running_, &ending_, &recheck_}) earlier->Stop();
    ++run_;
    failed_ = false;
    downloaders.clear();
    running_ = StartRoutine(std::move(part));
    const RoutineHandle mine = running_; // another part may take its place meanwhile
    co_await Until([mine] { return mine.Done(); });
}

GameUpdateService::Failure GameUpdateService::FailureOfThisRun(const char* logLine, bool cleanCache) {
    return {this, [this, logLine, cleanCache, run = run_](const std::exception& error) {
                if (run != run_ || failed_) return;
                if (cleanCache) CleaupCache();
                engine::LogError("{0} {1}", logLine, error.what());
                _OnUpdateFail(error.what());
            }};
}

void GameUpdateService::_OnUpdateFail(const std::string& message) {
    HOOK(this, message);
    if (std::exchange(failed_, true)) return;
    UpdateStepDescription = "更新失败: " + message;
    LogInfo("更新失败 提示 重新更新");
    OnUpdateFailed(message);
}

// ---- until the player has decided

Routine GameUpdateService::StartVersionCheck() {
    HOOK_ROUTINE(this);
    co_await TakeOver(Check());
}

Routine GameUpdateService::Check() {
    UpdateTypeResult = UpdateType::Unknown;
    AssetBundlesNeedUpdateList.clear();
    co_await Until([this] { return isReady(); });
    UpdateStepDescription = "//获得版本";
    SetUpdateSteping(UpdateStep::VersionCheck);
    co_await StartVersionCheckUpdate();
    if (UpdateTypeResult == UpdateType::Unknown) co_return;
    if (UpdateTypeResult == UpdateType::PackUpdate) {
        UpdateStepDescription = "包体更新";
        co_await StartPackUpdate();
        co_return;
    }
    if (UpdateTypeResult == UpdateType::NoNeed) { // the bundles are checked all the same
        UpdateStepDescription = "无需更新";
        LogInfo("无需更新!");
        UpdateTypeResult = UpdateType::AssetUpdate;
    }
    UpdateStepDescription = "资源更新检查";
    co_await StartAssetCheck();
    if (failed_) co_return;
    if (AssetBundlesNeedUpdateList.empty())
        co_await Download();
    else
        OnAssetUpdate();
}

Routine GameUpdateService::StartVersionCheckUpdate() {
    HOOK_ROUTINE(this);
    co_await VersionCheckUpdate(Action<UpdateType>::Of<&GameUpdateService::Decided>(this),
                                FailureOfThisRun("VersionCheckUpdate fail!", false));
}

Routine GameUpdateService::StartPackUpdate() {
    HOOK_ROUTINE(this);
    OnPackUpdate();
}

Routine GameUpdateService::StartAssetCheck() {
    HOOK_ROUTINE(this);
    co_await Until([this] { return isReady(); });
    UpdateStepDescription = "更新Assetbundle资源列表";
    SetUpdateSteping(UpdateStep::DownloadAssetBundleMainfest);
    co_await EndOfFrame();
    co_await StartDownLoadAssetBundleMainfest();
    if (failed_) co_return;
    UpdateStepDescription = "检测需要更新文件列表";
    SetUpdateSteping(UpdateStep::GetAssetBundleNeeds);
    co_await EndOfFrame();
    co_await StartGetAssetNeedUpdate();
}

Routine GameUpdateService::StartDownLoadAssetBundleMainfest() {
    HOOK_ROUTINE(this);
    co_await AssetInfoManager::Instance()->LoadAssetHostInfo(
        FailureOfThisRun("LoadAssetBundleManifest fail!", true),
        {this, [this](float part) { m_Download_Percentage = part; }});
}

static int64_t SizeOf(const std::string& bundle) {
    auto list = AssetInfoManager::Instance()->AssetBundleInfos;
    const AssetBundleInfo* info = list ? list->TryGetByAssetBundleName(bundle) : nullptr;
    return info ? info->fileSize : 0;
}

Routine GameUpdateService::StartGetAssetNeedUpdate() {
    HOOK_ROUTINE(this);
    co_await GetAssetNeedUpdate({this, [this](Names bundles) {
                                     AssetBundlesNeedUpdateList = std::move(bundles);
                                     AllNeedDownloadSize = 0;
                                     for (auto& bundle : AssetBundlesNeedUpdateList)
                                         AllNeedDownloadSize += SizeOf(bundle);
                                 }});
}

Routine GameUpdateService::GetAssetNeedUpdate(Action<Names> result) {
    HOOK_ROUTINE(this, result);
    AssetBundleManager::SetSourceAssetBundleURL(AssetBundleManager::AssetBundleHostDomain());
    co_await Until([] { return AssetBundleManager::isInitialized(); });
    result(AssetBundleManager::GetAssetbundlesNeedsUpdate());
}

// ---- the download

Routine GameUpdateService::StartDownLoadAsset() {
    HOOK_ROUTINE(this);
    if (!failed_ && UpdateTypeResult == UpdateType::AssetUpdate) co_await TakeOver(Download());
}

Routine GameUpdateService::Download() {
    UpdateStepDescription = "更新assetbundle";
    if (AssetBundlesNeedUpdateList.empty()) {
        LogInfo("AssetBundle 无需更新!");
        _OnUpdateSuccess();
        co_return;
    }
    co_await EndOfFrame();
    SetUpdateSteping(UpdateStep::StartAssetBundleUpdate);
    co_await EndOfFrame();
    co_await StartUpdateAssetBundle();
}

Routine GameUpdateService::StartUpdateAssetBundle() {
    HOOK_ROUTINE(this);
    const auto succeeded = std::make_shared<std::optional<bool>>();
    m_Download_Percentage = 0;
    downloaders = DownloadUpdateAssetBundles(AssetBundlesNeedUpdateList, [succeeded](bool all) { *succeeded = all; });
    for (; !succeeded->has_value(); co_await NextFrame()) CalDownloadInfo();
    m_Download_Percentage = 1;
    downloaders.clear();
    if (**succeeded)
        _OnUpdateSuccess();
    else
        _OnUpdateFail("DownloadUpdateAssetBundles error");
}

std::vector<Ptr<AssetDownloadingContext>> GameUpdateService::DownloadUpdateAssetBundles(const Names& bundles,
                                                                                        Action<bool> done) {
    HOOK_RETURN(bundles, done);
    std::vector<AssetLocation> locations;
    for (auto& bundle : bundles)
        locations.push_back(AssetLocation::AssetBundle(bundle, "", typeid(engine::Asset), LoadingPriority::MIDDLE));
    auto contexts = AssetDownloader::Instance()->RequestDownload(locations, std::move(done));
    std::erase(contexts, AssetDownloadingContext::nullContext());
    return contexts;
}

void GameUpdateService::CalDownloadInfo() {
    HOOK(this);
    if (downloaders.empty()) return;
    downloadedCount = 0;
    AllNeedDownloadSize = 0;
    float sum = 0;
    for (auto& download : downloaders) {
        downloadedCount += download->progress == 1;
        AllNeedDownloadSize += SizeOf(download->location.fileName);
        sum += download->progress;
    }
    AllNeedDownloadCount = int(downloaders.size());
    m_Download_Percentage = sum / float(AllNeedDownloadCount);
    downloadedSize = int64_t(double(m_Download_Percentage) * double(AllNeedDownloadSize));
}

bool GameUpdateService::isDownloading() {
    HOOK_RETURN();
    return hasInstance() && !Instance()->downloaders.empty();
}

float GameUpdateService::Download_Percentage() const {
    HOOK_RETURN(this);
    return std::clamp(m_Download_Percentage, 0.0f, 1.0f);
}

// ---- the end

void GameUpdateService::_OnUpdateSuccess() {
    HOOK(this);
    ending_ = StartRoutine(_OnUpdateSuccessIE());
}

Routine GameUpdateService::_OnUpdateSuccessIE() {
    HOOK_ROUTINE(this);
    m_Download_Percentage = 1;
    if (UpdateTypeResult == UpdateType::AssetUpdate) {
        UpdateStepDescription = "更新完成";
        SetUpdateSteping(UpdateStep::Finish);
        co_await EndOfFrame();
        LogInfo("更新完成 可以玩游戏了");
        SaveLatestVersion();
    } else if (UpdateTypeResult != UpdateType::NoNeed) {
        co_return;
    } else if (isUseRemoteAsset()) {
        co_await AssetInfoManager::Instance()->LoadAssetHostInfo(
            FailureOfThisRun("LoadAssetBundleManifest fail!", false), {});
    }
    if (failed_) co_return;
    AssetInfoManager::Instance()->isUpdating = false;
    OnUpdateSucess();
}
