// Brings the content up to date before the login. A run asks the web API what is available, chooses a content server,
// reads its lists, and downloads the missing bundles once the player agrees. It shows nothing itself: the update screen
// starts a run and listens to its events.
//
//   StartVersionCheck    ends with OnUpdateSucess, OnPackUpdate, OnAssetUpdate or OnUpdateFailed
//   StartDownLoadAsset   after OnAssetUpdate; ends with OnUpdateSucess or OnUpdateFailed
//
// The first failure ends a run, and a new run ends the one before it.
#pragma once
#include "game/assets/update/Version.h"
#include "game/framework/core/SingletonBehaviour.h"
#include "game/net/web/Response_Allin1.h"

class AssetDownloadingContext;

ENUMERATION(UpdateStep, int, WaitEngineInit, GetNativeVersion, VersionCheck, GetBestCDN, DownloadAssetBundleMainfest,
            GetAssetBundleNeeds, StartAssetBundleUpdate, Finish);
ENUMERATION(UpdateType, int, Unknown = -1, NoNeed, PackUpdate, AssetUpdate); // a pack is the client itself

class GameUpdateService : public SingletonBehaviour<GameUpdateService> {
public:
    using Failure = Action<const std::exception&>;
    using Names = std::vector<std::string>;

    static bool GameUpdateEnable(); // the client starts with the update screen
    bool isUseRemoteAsset() const;
    bool isReady() const;

    // ---- a run
    Routine StartVersionCheck();
    Routine StartDownLoadAsset();
    Signal<> OnUpdateSucess, OnPackUpdate, OnAssetUpdate;
    Signal<std::string> OnUpdateFailed;
    Signal<UpdateStep> OnStepChanged;

    UpdateStep UpdateSteping() const { return m_UpdateSteping; }
    std::string UpdateStepDescription;
    UpdateType UpdateTypeResult = UpdateType::Unknown;
    Names AssetBundlesNeedUpdateList;
    static Ptr<Response_Allin1> ServerVersionManifest();

    static bool isDownloading();
    float Download_Percentage() const; // from 0 to 1
    int downloadedCount = 0, AllNeedDownloadCount = 1;
    int64_t downloadedSize = 0, AllNeedDownloadSize = 1; // bytes
    std::vector<Ptr<AssetDownloadingContext>> downloaders;

    // ---- versions
    static bool isPackNeedUpdate();
    static bool isAssetNeedUpdate_OnlyCheckVerion(); // the content server has a higher version
    bool isAssetNeedUpdate_CheckCacheAndBuild() const;
    static Version GetBuildVersion();
    static void CleaupCache(); // deletes the lists and their version; the bundles stay
    Version BuildVersion;
    std::optional<Version> remoteAssetVersion;
    std::string remoteBaseAssetURL;

    // Called while playing, when the game server's number has changed: tells the player if there is something new.
    static void StartCheckAssets(int number);

    // ---- the steps, in order
    void Start() override;
    Routine SetupAsync();
    Routine StartVersionCheckUpdate();
    Routine VersionCheckUpdate(Action<UpdateType> result, Failure fail); // calls one of the two
    Routine GetBestPingServer(std::vector<Response_Allin1::AssetCDN> CDNs, Failure fail);
    Routine StartPackUpdate();
    Routine StartAssetCheck();
    Routine StartDownLoadAssetBundleMainfest();
    Routine StartGetAssetNeedUpdate();
    Routine GetAssetNeedUpdate(Action<Names> result);
    Routine StartUpdateAssetBundle();
    static std::vector<Ptr<AssetDownloadingContext>> DownloadUpdateAssetBundles(const Names& bundles,
                                                                                Action<bool> done);
    void CalDownloadInfo();
    void _OnUpdateSuccess();
    Routine _OnUpdateSuccessIE();
    void SaveLatestVersion();
    void _OnUpdateFail(const std::string& message);
    Routine CheckAssets(int number);

private:
    Routine Prepare();
    Routine Check();
    Routine Download();
    Routine TakeOver(Routine part);
    Failure FailureOfThisRun(const char* logLine, bool cleanCache);
    std::string UseContentServer(const Response_Allin1::AssetCDN& server, const std::string& host);
    void SetUpdateSteping(UpdateStep step);
    void Decided(UpdateType decision);

    bool m_isReady = false;
    float m_Download_Percentage = 0;
    UpdateStep m_UpdateSteping = UpdateStep::WaitEngineInit;
    RoutineHandle running_, ending_, recheck_;
    int run_ = 0; // counts the runs, so that leftovers of an earlier one can't fail this one
    bool failed_ = false;
};
