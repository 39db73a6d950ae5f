#include "game/platform/start/TolvanEngineInitialize.h"

#include "game/assets/bundles/AssetDownloader.h"
#include "game/assets/bundles/AssetVersionManager.h"
#include "game/assets/files/MemoryCallback.h"
#include "game/assets/loading/AssetInfoManager.h"
#include "game/assets/update/GameUpdateService.h"
#include "game/assets/update/HttpPingManager.h"
#include "game/devtools/console/DebugManager.h"
#include "game/devtools/console/RuntimeConsole.h"
#include "game/framework/core/MadeSingleton.h"
#include "game/framework/core/StaticRoutine.h"
#include "game/net/web/HttpRequestManager.h"
#include "game/platform/channels/SDKManager.h"
#include "game/platform/login/LoginManager.h"
#include "game/platform/login/LoginSavedUsersInfo.h"
#include "game/platform/notifications/NotificationManager.h"
#include "game/platform/stores/StoreManager.h"

CLASS(TolvanEngineInitialize, Base<Component>, KEEPS(TolvanEngineInitialize, ErrorMessage, TolvanRoot));
CLASS(TolvanSDKManager, Base<Component>);

void TolvanEngineInitialize::Make() { MadeSingleton<TolvanEngineInitialize>(); }

bool TolvanEngineInitialize::isReady() { return hasInstance() && Instance()->_isReady && AssetInfoManager::isReady(); }

void TolvanEngineInitialize::OnCreate() {
    SingletonBehaviour::OnCreate();
    if (IsCurrentSingleton()) Initialize();
}

void TolvanEngineInitialize::Initialize(Action<bool> isSucess) {
    auto self = Instance();
    if (self->_isReady) return isSucess(self->_isInitializeSucessed);
    if (isSucess) self->waiting_.Add(std::move(isSucess));
    if (std::exchange(self->_isInitializing, true)) return;
    engine::LogInfo("TolvanEngineInitialize InitializeOnLoad");
    self->InitSingleton();
    AssetInfoManager::Instance()->InitializeResources();
    self->StartRoutine(self->InitializeBundles());
}

Routine TolvanEngineInitialize::InitializeBundles() {
    auto failed = [this](const std::exception& error) {
        engine::LogError("AssetBundleInitialize fail! {0}", error.what());
        ErrorMessage = error.what();
    };
    co_await AssetInfoManager::Instance()->InitAssetBundle({this, failed});
    _isInitializeSucessed = ErrorMessage.empty();
    engine::LogInfo("TolvanEngineInitialize InitializeOnLoad Finish is isSucess : {0}", _isInitializeSucessed);
    _isReady = true;
    std::exchange(waiting_, {}).Guarded("the end of the initialisation", _isInitializeSucessed);
}

// ---- the root

template <class T> void TolvanEngineInitialize::Join() {
    if constexpr (!std::is_abstract_v<T>) MadeSingleton<T>();
    Transform& place = T::Instance()->GetTransform();
    place.SetParent(&TolvanRoot->GetTransform(), false);
    place.SetLocalPosition({});
    place.SetLocalEuler({});
    place.SetLocalScale({1, 1, 1});
}

// The order matters: add a new service in the right place.
void TolvanEngineInitialize::InitSingleton() {
    TolvanRoot = &SceneObject::Make("TolvanEngine");
    TolvanRoot->KeepOverScenes();
    Join<StaticRoutine>();
    Join<AssetLoader>();
    Join<TolvanEngineInitialize>();
    Join<DebugManager>();
    Join<RuntimeConsole>();
    Join<TolvanSDKManager>();
    Join<MemoryCallback>();
    Join<GameUpdateService>();
    Join<AssetInfoManager>();
    Join<AssetDownloader>();
    Join<HttpRequestManager>();
    Join<HttpPingManager>();
    NotificationManager::InitInstance();
    Join<NotificationManager>();
    Join<StoreManager>();
    AssetVersionManager::CreateInstance();
    Join<SDKManager>();
    Join<LoginSavedUsersInfo>();
    Join<LoginManager>();
}
