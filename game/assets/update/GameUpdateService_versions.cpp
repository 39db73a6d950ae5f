// What the servers offer, what this device has, and what follows from the two.
#include "game/assets/update/GameUpdateService.h"

#include "engine/io/Preferences.h"
#include "game/assets/bundles/AssetBundleManager.h"
#include "game/assets/bundles/AssetVersionManager.h"
#include "game/assets/loading/AssetInfoManager.h"
#include "game/assets/update/BuildVersionBindings.h"
#include "game/assets/update/HttpPingManager.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/facade/Tol.h"
#include "game/framework/core/LogManager.h"
#include "game/net/web/Addresses.h"
#include "game/net/web/ProtocolGame_HttpRequest.h"
#include "game/net/wire/ErrorCode.h"
#include "game/platform/AppConst.h"

using engine::LogInfo;
using std::runtime_error;
using Tolvan::W5::Common::ErrorCode;

static Version SavedBuild() { return Version::OrZero(BuildVersionBindings::BuildVersionSaved()); }
static Version SavedContent() { return Version::OrZero(AssetVersionManager::AssetVersionSaved()); }

// ---- this device

Version GameUpdateService::GetBuildVersion() {
    HOOK_RETURN();
    return Version::OrZero(ProtocolGame_HttpRequest::buildVerion());
}

Routine GameUpdateService::SetupAsync() {
    HOOK_ROUTINE(this);
    LogInfo("~~~ setup GameUpdate Service");
    BuildVersion = GetBuildVersion();
    LogInfo("Build version:{0}", BuildVersion.ToString());
    LogInfo("Asset Saved version:{0}", AssetVersionManager::AssetVersionSaved());
    LogInfo("saveBuildVersion version:{0}", SavedBuild().ToString());
    if (BuildVersion != SavedBuild()) CleaupCache();
}

void GameUpdateService::CleaupCache() {
    HOOK();
    LogInfo("CleaupCache");
    AssetVersionManager::DeleteCache(AssetInfoManager::CacheAssetBundleInfoLocation());
    AssetVersionManager::DeleteCache(AssetInfoManager::CacheManifestLocation());
    if (!engine::Preferences::Has(AssetVersionManager::SavedKey)) return;
    engine::Preferences::Delete(AssetVersionManager::SavedKey);
    engine::Preferences::Save();
}

void GameUpdateService::SaveLatestVersion() {
    HOOK(this);
    const auto before = std::pair(SavedBuild(), SavedContent());
    BuildVersionBindings::SetBuildVersionSaved(BuildVersion.ToString());
    if (auto list = AssetInfoManager::Instance()->AssetBundleInfos)
        AssetVersionManager::SetAssetVersionSaved(list->Verion);
    else
        engine::LogError("SaveLatestVersion : AssetInfoManager.Instance.AssetBundleInfos is null");
    // The lists can lag behind the announced version. The gate must not send back players who have everything listed.
    remoteAssetVersion = SavedContent();
    if (before != std::pair(SavedBuild(), SavedContent()) && !engine::Preferences::Save())
        engine::LogWarning("The versions could not be saved: the next start reads the lists again.");
}

// ---- the servers

Ptr<Response_Allin1> GameUpdateService::ServerVersionManifest() {
    HOOK_RETURN();
    return GamePlayerInfomation::Instance().ResAllin1;
}

Routine GameUpdateService::VersionCheckUpdate(Action<UpdateType> result, Failure fail) {
    HOOK_ROUTINE(this, result, fail);
    const auto request = ProtocolGame_HttpRequest::V3_POST_AllInOne(AppConst::Mark());
    co_await Until([request] { return request->IsDone(); });
    if (request->isError()) co_return fail(runtime_error("download GameMainfestURL error:" + request->error()));
    const auto reply = Response_Allin1::GetByJson(request->text());
    if (!reply) co_return fail(runtime_error("download GameMainfestURL error:the reply cannot be read"));
    GamePlayerInfomation::Instance().ResAllin1 = reply;
    LogManager::UpdateLogger().Log(engine::ToJson(*reply, true));
    if (reply->Status != 0)
        co_return fail(runtime_error(Format("GameMainfestURL error StatusID : {0}", reply->Status)));

    std::string fault;
    if (isUseRemoteAsset()) {
        const auto told = std::make_shared<bool>(false);
        co_await GetBestPingServer(reply->Assets, [told, fail](const std::exception& error) {
            *told = true;
            fail(error);
        });
        if (*told) co_return;
        fault = reply->BestCDN.CDN.empty() ? "GetBestPingServer fail BestCDN is null"
                                           : UseContentServer(reply->BestCDN, reply->BestCDN.CDN);
    } else if (reply->Assets.size() == 1 && !reply->Assets[0].Version.empty()) {
        fault = UseContentServer(reply->Assets[0], AssetBundleManager::GetStreamingAssetsPath());
    } else {
        fault = "没有cdn资源，或cdn资源不只一个 总之就是配置不正确";
    }
    if (!fault.empty()) co_return fail(runtime_error(fault));

    if (isPackNeedUpdate()) co_return result(UpdateType::PackUpdate);
    const bool news =
        isAssetNeedUpdate_OnlyCheckVerion() || (isUseRemoteAsset() && isAssetNeedUpdate_CheckCacheAndBuild());
    if (news) CleaupCache();
    result(news ? UpdateType::AssetUpdate : UpdateType::NoNeed);
}

Routine GameUpdateService::GetBestPingServer(std::vector<Response_Allin1::AssetCDN> CDNs, Failure fail) {
    HOOK_ROUTINE(this, CDNs, fail);
    UpdateStepDescription = "寻找最快的CDN";
    SetUpdateSteping(UpdateStep::GetBestCDN);
    std::erase_if(CDNs, [](auto& server) { return !IsWebAddress(server.CDN) || !IsWebAddress(server.Ping); });
    if (CDNs.empty()) co_return fail(runtime_error("error CDNs Length is zero "));

    const auto reply = ServerVersionManifest();
    const auto pings = HttpPingManager::Instance();
    std::vector<Ptr<CDNPing>> probes;
    for (auto& server : CDNs) probes.push_back(engine::New<CDNPing>({.Url = server.Ping, .PingName = server.Ping}));
    pings->StartRequestPing(probes);
    co_await Until([pings] { return pings->isFinish(); });

    reply->BestCDN = {};
    if (!pings->isGetBestCDN()) co_return fail(runtime_error("没有找到 最合适的 CDN "));
    auto best = std::ranges::find(CDNs, pings->bestCDN->PingName, &Response_Allin1::AssetCDN::Ping);
    if (best == CDNs.end()) co_return; // another batch has replaced this one
    LogInfo("best cdn  : {0}", best->ToString());
    reply->BestCDN = *best;
}

// Returns "", or why the server can't be used.
std::string GameUpdateService::UseContentServer(const Response_Allin1::AssetCDN& server, const std::string& host) {
    const auto version = Version::Parse(server.Version);
    if (!version) return "the content server names no version: " + server.Version;
    remoteBaseAssetURL = server.CDN;
    remoteAssetVersion = version;
    AssetVersionManager::SetLatestVersion(*version);
    AssetVersionManager::SetAssetHostDomain(host);
    return "";
}

// ---- the decision

bool GameUpdateService::isPackNeedUpdate() {
    HOOK_RETURN();
    return ServerVersionManifest() && ServerVersionManifest()->IsUpgrade;
}

bool GameUpdateService::isAssetNeedUpdate_OnlyCheckVerion() {
    HOOK_RETURN();
    return hasInstance() && Instance()->remoteAssetVersion > SavedContent();
}

bool GameUpdateService::isAssetNeedUpdate_CheckCacheAndBuild() const {
    HOOK_RETURN(this);
    const bool manifest = AssetVersionManager::UpdateAvailable(AssetInfoManager::CacheManifestLocation());
    const bool info = AssetVersionManager::UpdateAvailable(AssetInfoManager::CacheAssetBundleInfoLocation());
    LogInfo("isManifestNeedUpdate : {0}", manifest);
    LogInfo("isAssetBundleUpdate : {0}", info);
    LogInfo("当前 BuildVersion: {0}", BuildVersion.ToString());
    LogInfo("缓存的 BuildVersionSaved: {0}", SavedBuild().ToString());
    LogInfo("Server Asset Version:{0}", remoteAssetVersion.value_or(Version()).ToString());
    LogInfo("缓存的 AssetVersionSaved: {0}", SavedContent().ToString());
    return BuildVersion > SavedBuild() || remoteAssetVersion != SavedContent() || manifest || info;
}

void GameUpdateService::Decided(UpdateType decision) {
    UpdateTypeResult = decision;
    LogInfo(decision == UpdateType::NoNeed       ? "不需要更新"
            : decision == UpdateType::PackUpdate ? "需要 包更新"
                                                 : "需要 资源更新");
}

// ---- in the running game

void GameUpdateService::StartCheckAssets(int number) {
    HOOK(number);
    auto self = Instance();
    self->recheck_.Stop();
    self->recheck_ = self->StartRoutine(self->CheckAssets(number));
}

Routine GameUpdateService::CheckAssets(int number) {
    HOOK_ROUTINE(this, number);
    co_await Until([this] { return isReady(); });
    auto decided = [this, number](UpdateType decision) {
        Decided(decision);
        GamePlayerInfomation::SetCheckAssetsRandomInt(number);
        if (decision != UpdateType::NoNeed)
            Tol::inst().TipsText(ErrorCode::UpdatePrompt, 0, [] { Tol::RunAssetUpdate(); });
    };
    co_await VersionCheckUpdate({this, decided}, {});
}
