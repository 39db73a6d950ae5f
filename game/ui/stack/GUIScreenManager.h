// Owns the screens: a stack of open ones, and a queue in which they are loaded, opened and closed one after the other.
//
//   GUIScreenManager::ShowScreen("HeroPanel");
//   GUIScreenManager::ShowScreen("HeroPanel", {this, [](Ref<GUIScreen> screen) { screen->DemandOpen("2"); }}, this);
//   GUIScreenManager::CloseScreen(this);
//
// A screen that is destroyed while the queue waits for it counts as done, and an error in one affects only that one.
#pragma once
#include "game/framework/core/MaxStack.h"
#include "game/framework/core/SingletonBehaviour.h"
#include "game/ui/stack/GUIScreenParam.h"

namespace engine {
class Camera;
class Canvas;
class EventSystem;
class Image;
} // namespace engine

namespace Tolvan::W5::Common {
enum class OperationCode : int16_t;
}

namespace TolvanEngine {

class GUIScreen_Overlay;

class GUIScreenManager : public SingletonBehaviour<GUIScreenManager> {
public:
    using OperationCode = Tolvan::W5::Common::OperationCode;
    static constexpr const char* logtag = "GUIScreenManager";
    static constexpr int MaxHistoryCount = 10;

    // ---- what the game uses. What is to be closed is closed first. If the new screen needs fresh data from the
    // server, closing and opening wait for the answer.
    static void ShowScreen(const std::string& assetName, ScreenAction Complete = {}, GUIScreen* Close = nullptr,
                           bool CloseAll = false, bool isForce = false);
    static void _ShowScreen(ScreenType type, const std::string& assetName, ScreenAction Complete = {},
                            GUIScreen* Close = nullptr, bool CloseAll = false, bool isForce = false);
    static void ShowScreen2(Ptr<GUIScreenParam> param);
    static void CloseScreen(GUIScreen* Close, bool isForce = false);
    static void CloseAllScreen(bool isForce = false);
    static void AddCodeParamDic(OperationCode code, Ptr<GUIScreenParam> param); // opened when that answer arrives
    static bool IsAwaited(OperationCode code);                                  // a screen waits for that answer
    static bool RequsetBack(OperationCode code);    // an answer has come; true if a screen was waiting for it
    static void RequestRefused(OperationCode code); // the screen that waited for it isn't opened
    static void ForgetRequests();                   // no waiting screen is opened: the session is over

    // ---- queries
    static int ScreenCount();
    static Ref<GUIScreen> CurrentScreen();   // the top one
    static Ref<GUIScreen> TopShowedScreen(); // the first from the top that is shown and counts
    static bool IsScreenInStack(GUIScreen* screen);
    static Ref<GUIScreen> GetScreenFromName(const std::string& assetName);
    static bool isLoadingScreen(); // the queue or the game server is busy
    bool isScreenAllReady();
    bool HasPrep() const;
    bool isScreenInQueue(const std::string& name) const;
    const std::string& PeekLastPushScreen();
    std::string PopLastPushScreen();
    void DumpStacks();

    // ---- the queue
    void ShowScreenInQuene(ScreenType type, const std::string& assetName, ScreenAction Complete = {});
    void PushScreenInQuene(GUIScreen* screen);
    void PopScreenInQuene(bool isForce = false); // the one that is on top now
    void PopScreenInQuene(GUIScreen* popScreen, bool isForce = false);
    void ReplaceInQuene(GUIScreen* screen);
    void PopAllScreenInQuene(bool isForce = false);
    void SetScreensInQuene(std::vector<Ref<GUIScreen>> screens);
    static void SetScreens(std::vector<Ref<GUIScreen>> screens);

    // ---- at once, past the queue. A popped screen closes and is destroyed in its own time.
    static void PushScreen(GUIScreen* screen);
    static void PopScreen(bool isForce = false);
    static void PopScreen(GUIScreen* popScreen, bool isForce = false);
    static void Replace(GUIScreen* screen);
    void _PushScreen(GUIScreen* pushScreen);
    void _PopScreen(bool isForce = false);
    void _PopScreen(GUIScreen* popScreen, bool isForce = false);
    void _Replace(GUIScreen* pushScreen);
    void _PopAllScreen(bool isForce = false);
    void _SetScreens(std::vector<Ref<GUIScreen>> screens);
    void DestroyScreen(GUIScreen* screen);
    void HideOthers(GUIScreen& screen);
    void ShowOthers(GUIScreen& screen);

    // ---- loading. `Complete` gets null if there is no such template.
    static void LoadScreen(ScreenType type, const std::string& assetName, ScreenAction Complete = {});
    void _LoadScreen(ScreenType type, const std::string& assetName, ScreenAction LoadComplete);
    void _LoadScreenCheckExist(ScreenType type, const std::string& assetName, ScreenAction LoadComplete);
    Routine WaitLoading();
    // Makes a copy of a template by name and hands it over, or null if there is no such template.
    using Loader = Action<std::string, Action<Ref<SceneObject>>>;
    static Loader& AsyncLoad_Delegate();

    // ---- canvases: a root, and below it one for each layer
    static constexpr const char* RootCanvasName = "UIRootCanvas";
    static constexpr int SubCanvasSortOffset = 100;
    static constexpr Vector2 UIScreenSize{1334, 750};
    static Ref<engine::Canvas>& RootCanvas();
    Ref<engine::Camera> GUI_Camera() const;
    static int GetLayerSortingOrder(GUILayerType layer);
    void ChangeScreenParent(GUIScreen& screen); // under the canvas of its layer, in front of the others there
    void ChangeScreenParent(GUIScreen& screen, GUILayerType layer);
    static engine::Canvas& CreateRootCanvas();
    static engine::Canvas& CreateSubCanvasForRoot(engine::Canvas& root, int sort);
    static engine::EventSystem& CreateUIEventSystem(); // the present one, if there is one

    // ---- the background of all screens: a picture with a tint over it, an effect in the scene, and a black sheet.
    // Pictures and effects are loaded first and shown later; `Complete` isn't called for what is there already.
    static constexpr const char* BACKGROUND_NONE = "BACKGROUND_NONE"; // stands for no picture
    static Ref<engine::Image> BGSprite();
    static Ref<engine::Image> BGMask();
    static Ref<SceneObject> BlackMask();
    static void SetBGSprite(const std::string& resname, Action<> Complete = {});
    static void ShowBGSprite(const std::string& backgroundName);
    static void SetBGEff(const std::string& resname, Action<> Complete = {});
    static void SetEffBG(SceneObject& effObject);  // keeps it until SetBGEffBGVisible shows it
    static void SetBGEffBGVisible(bool isVisible); // hiding destroys the effect
    static void SetBGMask(engine::Color mask);     // a transparent colour removes it
    static void SetBGSpriteVisible(bool isVisible);
    static void SetGUIBlackMask(bool visible = true);

    // ---- what screens have asked of the background, noted for scripts
    void SetBGMask_(engine::Color newmask);
    void SetBGSprite_(const std::string& resname);
    void SetSetBGEff_(const std::string& resname);
    std::string BackgroundName, BGEffName;
    engine::Color BackgroundColorMask{0, 0, 0, 0};

    // ---- the overlay blocks all taps while screens are loading
    void _ShowEmptyOverlay();
    void _HideEmptyOverlay();
    void CheckOverlay();
    int OverlayCount = 0;
    Ref<GUIScreen_Overlay> m_OverlayEmpty;

    // ---- copies of built-in templates; the callback gets null if the asset is something else
    void ResourceLoad(const std::string& path, Action<Ref<SceneObject>> callback);
    Routine ResourceLoadSync(std::string path, Action<Ref<SceneObject>> callback);
    void ResourceLoadSyncIE(const std::string& path, Action<Ref<SceneObject>> callback);

    void Init();
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

    static Logger& logger();

    std::vector<Ref<GUIScreen>> m_screenStack; // the last one is the top
    std::vector<Ptr<GUIScreenDetailInfo>> m_PrepList;
    OrderedMap<std::string, Ptr<GUIScreenLoaderParams>> m_screensLoading;
    OrderedSet<Ref<GUIScreen>> m_temporaryHidden;
    OrderedMap<Ref<GUIScreen>, std::vector<Ref<GUIScreen>>> m_temporaryHiddenTable;
    OrderedMap<GUILayerType, Ref<Transform>> m_LayerTransforms;
    DataStructures::MaxStack<std::string> m_HistroyScreenNames{MaxHistoryCount};

private:
    void _InitRoot();
    void _InitSubCanvas();
    void _InitEmptyOverlay();
    Routine RunQueue();
    Routine WorkOff(Ptr<GUIScreenDetailInfo> entry);
    void Queue(GUIScreenDetailInfo entry);
    void TemplateLoaded(const std::string& assetName, Ref<SceneObject> instance);

    RoutineHandle queue;
};

} // namespace TolvanEngine

using TolvanEngine::GUIScreenManager;
