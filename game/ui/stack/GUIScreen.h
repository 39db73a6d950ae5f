// The base of all screens. The manager adds one to a fresh copy of its template, puts it on the stack, opens it, closes
// it and finally destroys its object. The first methods let a screen say how it wants to be treated.
//
//   class HomePanelMono : public GUIScreenBaseMono {
//   public:
//       static constexpr ScreenInfo Info{.asset = "HomePanel"};
//       void OnOpened() override { ... }
//   };
//   SCREEN(HomePanelMono);
#pragma once
#include "game/framework/base/BaseMono.h"

#include "engine/base/DateTime.h"

class Logger;

namespace TolvanEngine {

ENUMERATION(GUIScreenState, int, Init, Preload, Ready, Opening, Opened, Closing, Closed, Hidding, Hidden, Destroyed);
// Each layer has a canvas of its own, 100 sorting steps above the previous one.
ENUMERATION(GUILayerType, int, Background, Normal, Menu, Popup, Notification, Guide, Second, Top, Overlay);

class GUIScreen;
using ScreenType = const engine::ClassInfo*; // the class of a screen
using ScreenAction = Action<Ref<GUIScreen>>;

struct HideOthersAttribute {}; // Marked<HideOthersAttribute{}>: hides the other screens while it is on the stack

class GUIScreen : public BaseMono {
public:
    static constexpr const char* logtag = "GUIScreen";
    using ScreenBase = GUIScreen; // what SCREEN registers as the base class

    // ---- what a screen says about itself
    virtual GUILayerType LayerType() const;       // Normal by default
    virtual float OpenTransitionDuration() const; // seconds
    virtual float CloseTransitionDuration() const;
    virtual bool SingleInstance() const;               // true by default: one already on the stack is used again
    virtual bool ManualClose() const;                  // only a forced pop closes it
    virtual bool ManualReady() const;                  // it sets m_ReadyComplete itself
    virtual bool isCheckTopShow() const;               // true by default: GUIScreenManager::TopShowedScreen counts it
    virtual void DemandOpen(const std::string& param); // a tab or an id, from whoever asked for the screen

    // ---- its life, in this order
    virtual void Preload(); // loads what it needs; it opens after PreloadComplete
    virtual void PreloadComplete();
    virtual void OnOpening();
    virtual void OnShowing(); // also when it appears again
    virtual void OnOpened();
    virtual void OnUpdate();       // every frame while it is open
    virtual void OnBeingStacked(); // another one comes on top
    virtual void OnRegainedTop();
    virtual void OnClosing();
    virtual void OnClosingUpdate();
    virtual void OnClosed();
    virtual void OnHiding();
    virtual void OnHidden();
    virtual void OnKeyBack();
    virtual void onGUILayerTypeChanged(GUILayerType newLayer);

    virtual void ShowScreen();
    virtual void HideScreen();

    // ---- how it is now
    virtual bool IsReady() const;
    virtual bool IsShow() const;
    bool IsOpen() const;
    bool IsTransitioning() const;
    bool isLoading() const;
    float TimeSinceOpen() const; // seconds by the wall clock
    int LayerSortingOrder() const;
    bool KeepWaiting() const { return !IsReady(); } // a routine can wait for a screen

    ScreenAction BeforeAwake, Opening, Opened, Closing, Closed, Showing, Hiding;
    GUIScreenState m_state = GUIScreenState::Init;
    bool m_isShow = false;
    bool isReadyToDestroy = false; // popped: it is destroyed once it has closed

    // ---- for the manager
    // An error in a screen's own step is logged, and the step counts as done, so as not to hold up all other screens.
    void Take(void (GUIScreen::*step)(), const char* name);
    void OpenScreen();
    void CloseScreen();

    void OnCreate() override;
    void OnEnable() override {}
    void OnDisable() override {}
    void Update() override;
    void OnDestroy() override;

protected:
    static Logger& logger();

    bool m_LoadComplete = false, m_ReadyComplete = false;

private:
    Routine OpenTransition();
    Routine CloseTransition();

    bool m_isOpen = false, m_isTransitioning = false;
    engine::DateTime m_openTime;

public:
    using Private = MEMBERS(GUIScreen, m_LoadComplete, m_ReadyComplete, m_isOpen, m_isTransitioning, m_openTime);
};

struct ScreenInfo {    // what is given here needs no method of its own
    const char* asset; // the name of its template, by which it is opened
    GUILayerType layer = GUILayerType::Normal;
    int title = 0;               // a word for the bar at the top; 0 leaves the bar alone
    const char* background = ""; // a sprite; "" keeps the one that is there
    int music = 0;               // a row of the system settings
};
bool KnowScreen(const char* asset, const engine::ClassInfo& type);

} // namespace TolvanEngine

// Registers a screen under the asset name of its Info, and its class like CLASS does: settings and markers may follow.
#define SCREEN(Class, ...)                                                                                             \
    CLASS(Class, Base<Class::ScreenBase> __VA_OPT__(, ) __VA_ARGS__);                                                  \
    [[maybe_unused]] static const bool CLASS_NAME_(__COUNTER__) =                                                      \
        TolvanEngine::KnowScreen(Class::Info.asset, engine::ClassOf<Class>())

using TolvanEngine::GUILayerType;
using TolvanEngine::GUIScreen;
using TolvanEngine::ScreenInfo;
