#include "game/assets/files/MemoryCallback.h"

#include "engine/content/Memory.h"
#include "game/assets/loading/ResManager.h"
#include "game/facade/Tol.h"
#include "game/framework/utils/Utils.h"
#include "game/platform/AndroidUtils.h"

CLASS(MemoryCallback, Base<Component>, Call<&MemoryCallback::OnReceiveMemoryWarning>,
      Call<&MemoryCallback::CleanupMemory>, Call<&MemoryCallback::MemorySafeCheck>);

void MemoryCallback::OnCreate() {
    HOOK(this);
    SingletonBehaviour::OnCreate();
    Owner().SetName("MemoryCallback");
}

void MemoryCallback::Start() {
    HOOK(this);
    Subscribe();
}

void MemoryCallback::OnDestroy() {
    HOOK(this);
    SingletonBehaviour::OnDestroy();
    UnSubscribe();
}

void MemoryCallback::Subscribe() {
    HOOK(this);
    subscribed_ = true;
    if (auto* activity = AndroidUtils::GetGameActivity()) activity->WatchMemory(true);
}

void MemoryCallback::UnSubscribe() {
    HOOK(this);
    subscribed_ = false;
    if (auto* activity = AndroidUtils::GetGameActivity()) activity->WatchMemory(false);
}

void MemoryCallback::CheckAndroidMemory() {
    HOOK(this);
    if (auto* activity = AndroidUtils::GetGameActivity()) activity->CheckMemory();
}

bool MemoryCallback::isLowMemory() {
    HOOK_RETURN(this);
    return AndroidUtils::GetGameActivity() && AndroidUtils::GetGameActivity()->IsLowOnMemory();
}

// Also returns memory to the system. Don't call it before a battle, which would have to ask for that memory again.
static void GiveBackMemory(MemoryCallback& memory) {
    memory.CleanupMemory();
    engine::GiveBackFreeMemory();
}

void MemoryCallback::OnPause(bool paused) {
    HOOK(this, paused);
    if (paused) GiveBackMemory(*this);
}

void MemoryCallback::OnLowMemory() {
    HOOK(this);
    if (!subscribed_) return;
    engine::LogWarning("Application : OnLowMemory");
    GiveBackMemory(*this);
}

void MemoryCallback::OnReceiveMemoryWarning(const std::string& text) {
    HOOK(this, text);
    engine::LogWarning("Caught OnReceiveMemoryWarning event: {0}", text);
    GiveBackMemory(*this);
}

bool MemoryCallback::MemorySafeCheck() {
    HOOK_RETURN(this);
    if (auto resources = Tol::inst().resManager) resources->CheckAssetInvalidRef();
    if (!isLowMemory()) return false;
    GiveBackMemory(*this);
    return true;
}

void MemoryCallback::CleanupMemory() {
    HOOK(this);
    TolvanEngine::Utils::MemoryUtils::AssetCleanupMemory();
}
