// The queue, in which screens are loaded, opened and closed one after the other.
#include "engine/content/Template.h"
#include "game/assets/loading/LoadingYieldInstruction.h"
#include "game/facade/NotifyConst.h"
#include "game/facade/Tol.h"
#include "game/framework/core/LogManager.h"
#include "game/ui/stack/GUIScreenManager.h"

#include <algorithm>

namespace TolvanEngine {

using enum ScreenOperation;

static constexpr LogLines Log{GUIScreenManager::logger, GUIScreenManager::logtag};
static std::string NameOf(const GUIScreen* screen) { return screen ? screen->Name() : ""; }

// An error in a callback must not stop what others wait for. Returns false if there was one.
template <class F> static bool Guarded(const std::string& place, F call) {
    try {
        call();
        return true;
    } catch (...) {
        engine::LogException(place);
        return false;
    }
}
static void Tell(const char* key) {
    Guarded(key, [key] { Tol::inst().Notify(key); });
}

// ---- entries

void GUIScreenManager::Queue(GUIScreenDetailInfo entry) {
    m_PrepList.push_back(std::make_shared<GUIScreenDetailInfo>(std::move(entry)));
}

void GUIScreenManager::ShowScreenInQuene(ScreenType type, const std::string& assetName, ScreenAction Complete) {
    HOOK(this, type, assetName, Complete);
    Log("ShowScreenInQuene :{0}", assetName);
    Queue({.operation = SO_Push, .type = type, .AssetName = assetName, .LoadComplete = std::move(Complete)});
}

void GUIScreenManager::PushScreenInQuene(GUIScreen* screen) {
    HOOK(this, screen);
    Log("PushScreenInQuene :{0}", NameOf(screen));
    Queue({.operation = SO_Push, .screen = screen});
}

void GUIScreenManager::PopScreenInQuene(bool isForce) {
    HOOK(this, isForce);
    Log("PopScreenInQuene : {0}", isForce);
    Queue({.operation = isForce ? SO_Pop_Force : SO_Pop, .screen = CurrentScreen()});
}

void GUIScreenManager::PopScreenInQuene(GUIScreen* popScreen, bool isForce) {
    HOOK(this, popScreen, isForce);
    Log("PopScreenInQuene: {0} isForce : {1}", NameOf(popScreen), isForce);
    Queue({.operation = isForce ? SO_Pop_Force : SO_Pop, .screen = popScreen});
}

void GUIScreenManager::ReplaceInQuene(GUIScreen* screen) {
    HOOK(this, screen);
    Log("ReplaceInQuene: {0}", NameOf(screen));
    Queue({.operation = SO_Swap, .screen = screen});
}

void GUIScreenManager::PopAllScreenInQuene(bool isForce) {
    HOOK(this, isForce);
    for (auto& screen : std::vector(m_screenStack))
        if (screen) PopScreenInQuene(screen.get(), isForce);
}

void GUIScreenManager::SetScreensInQuene(std::vector<Ref<GUIScreen>> screens) {
    HOOK(this, screens);
    for (auto& screen : screens) engine::LogInfo("SetScreens: {0}", NameOf(screen.get()));
    for (auto& screen : std::vector(m_screenStack))
        if (screen && !std::ranges::count(screens, screen)) PopScreenInQuene(screen.get(), false);
    for (auto& screen : screens) PushScreenInQuene(screen.get());
}

void GUIScreenManager::SetScreens(std::vector<Ref<GUIScreen>> screens) {
    HOOK(screens);
    engine::LogInfo("SetScreens:");
    Instance()->SetScreensInQuene(std::move(screens));
}

bool GUIScreenManager::isScreenInQueue(const std::string& name) const {
    HOOK_RETURN(this, name);
    return std::ranges::any_of(m_PrepList, [&](auto& entry) { return entry->screen && entry->screen->Name() == name; });
}

// ---- processing them

Routine GUIScreenManager::RunQueue() {
    HOOK_ROUTINE(this);
    for (;;) {
        while (m_PrepList.empty()) co_await NextFrame();
        const auto entry = m_PrepList.front(); // stays in the list until it is done
        try {
            co_await WorkOff(entry);
        } catch (...) {
            engine::LogException("the queue of screens");
            if (entry->operation == SO_Push && !IsScreenInStack(entry->screen.get()))
                DestroyScreen(entry->screen.get()); // nobody else would ever close it
        }
        std::erase(m_PrepList, entry);
        co_await While([entry] { return entry->screen && entry->screen->IsTransitioning(); });
    }
}

Routine GUIScreenManager::WorkOff(Ptr<GUIScreenDetailInfo> entry) {
    HOOK_ROUTINE(this, entry);
    switch (entry->operation) {
    case SO_Pop: _PopScreen(entry->screen.get(), false); co_return;
    case SO_Pop_Force: _PopScreen(entry->screen.get(), true); co_return;
    case SO_Swap: _Replace(entry->screen.get()); co_return;
    case SO_Push: break;
    }
    if (entry->failed) co_return;
    if (!entry->AssetName.empty()) {
        _LoadScreenCheckExist(entry->type, entry->AssetName, [this, entry](Ref<GUIScreen> screen) {
            if (entry->failed) return DestroyScreen(screen.get()); // ForgetRequests ran meanwhile
            entry->SetScreen(screen);
            entry->failed = !screen;
            if (!screen) return;
            Log("LoadComplete {0}", screen->Name());
            entry->LoadComplete(screen);
        });
        co_await WaitLoading();
        co_await Until([entry] { return entry->failed || entry->screen.WasSet(); });
    }
    co_await entry->screen;
    if (entry->failed) co_return DestroyScreen(entry->screen.get());
    if (entry->screen) _PushScreen(entry->screen.get());
}

Routine GUIScreenManager::WaitLoading() {
    HOOK_ROUTINE(this);
    Tell(NotifyConst::RES_LOADING_SHOW);
    co_await LoadingYieldInstruction();
    co_await Until([this] { return isScreenAllReady(); });
    Tell(NotifyConst::RES_LOADING_HIDE);
}

void GUIScreenManager::OnEnable() {
    HOOK(this);
    queue = StartRoutine(RunQueue());
}

void GUIScreenManager::OnDisable() {
    HOOK(this);
    queue.Stop();
}

// ---- loading

void GUIScreenManager::LoadScreen(ScreenType type, const std::string& assetName, ScreenAction Complete) {
    HOOK(type, assetName, Complete);
    Instance()->_LoadScreen(type, assetName, std::move(Complete));
}

void GUIScreenManager::_LoadScreenCheckExist(ScreenType type, const std::string& assetName, ScreenAction LoadComplete) {
    HOOK(this, type, assetName, LoadComplete);
    auto open = GetScreenFromName(assetName);
    if (!open || !open->SingleInstance() || open->isReadyToDestroy)
        return _LoadScreen(type, assetName, std::move(LoadComplete));
    _PushScreen(open.get());
    LoadComplete(open);
}

void GUIScreenManager::_LoadScreen(ScreenType type, const std::string& assetName, ScreenAction LoadComplete) {
    HOOK(this, type, assetName, LoadComplete);
    auto& load = m_screensLoading[assetName];
    const bool under_way = bool(load);
    if (!under_way)
        load = std::make_shared<GUIScreenLoaderParams>(assetName, type ? type : &engine::ClassOf<GUIScreen>());
    if (LoadComplete) load->LoadCompleteCallback.Add(std::move(LoadComplete));
    if (under_way) return;

    _ShowEmptyOverlay();
    Tell(NotifyConst::RES_LOADING_SHOW);
    AsyncLoad_Delegate()(assetName,
                         {this, [this, assetName](Ref<SceneObject> copy) { TemplateLoaded(assetName, copy); }});
}

void GUIScreenManager::TemplateLoaded(const std::string& assetName, Ref<SceneObject> instance) {
    HOOK(this, assetName, instance);
    const auto load = m_screensLoading[assetName];
    if (instance) {
        instance->SetActive(true);
        auto& screen = static_cast<GUIScreen&>(instance->Add(*load->MonoType));
        instance->SetName(assetName);
        load->Outscreen = &screen;
        const GUILayerType layer = screen.LayerType();
        instance->GetTransform().SetParent(m_LayerTransforms[layer].get(), false);
        Guarded("the layer of " + assetName, [&] { screen.onGUILayerTypeChanged(layer); });
        screen.m_state = GUIScreenState::Preload;
    }
    _HideEmptyOverlay();
    Tell(NotifyConst::RES_LOADING_HIDE);
    m_screensLoading.erase(assetName); // whoever asks from now on gets another screen
    if (!instance) logger().LogError(logtag, Format("there is no screen {0}", assetName));
    load->LoadComplete();
    if (load->Outscreen && !Guarded("Preload of " + assetName, [&] { load->Outscreen->Preload(); }))
        DestroyScreen(load->Outscreen.get()); // it would never get ready
}

GUIScreenManager::Loader& GUIScreenManager::AsyncLoad_Delegate() {
    static PerGame<Loader> loader;
    return *loader;
}

// ---- copies of built-in templates

static Ref<SceneObject> CopyOf(const Held<engine::Asset>& asset) {
    auto* found = dynamic_cast<engine::Template*>(asset.get());
    return found ? &found->Copy() : nullptr;
}

void GUIScreenManager::ResourceLoad(const std::string& path, Action<Ref<SceneObject>> callback) {
    HOOK(this, path, callback);
    callback(CopyOf(engine::Assets::Load<engine::Asset>(path)));
}

Routine GUIScreenManager::ResourceLoadSync(std::string path, Action<Ref<SceneObject>> callback) {
    HOOK_ROUTINE(this, path, callback);
    const auto loading = engine::Assets::LoadAsync<engine::Asset>(path);
    co_await loading;
    callback(CopyOf(loading.Get()));
}

void GUIScreenManager::ResourceLoadSyncIE(const std::string& path, Action<Ref<SceneObject>> callback) {
    HOOK(this, path, callback);
    StartRoutine(ResourceLoadSync(path, std::move(callback)));
}

} // namespace TolvanEngine
