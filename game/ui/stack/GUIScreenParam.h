// The screen manager's records: a request to show a screen, an operation in its queue, a load in progress.
#pragma once
#include "game/ui/stack/GUIScreen.h"

namespace TolvanEngine {

struct GUIScreenParam { // one request
    ScreenType type = nullptr;
    std::string assetName; // if empty, it only closes
    ScreenAction Complete; // gets the screen as soon as it exists, before it loads anything and opens
    Ref<GUIScreen> Close;  // closed first
    bool isAll = false;    // every screen on the stack is closed first
    bool isForce = false;  // even those with ManualClose
};

ENUMERATION(ScreenOperation, int, SO_Push, SO_Swap, SO_Pop, SO_Pop_Force);

struct GUIScreenDetailInfo { // one entry of the queue
    ScreenOperation operation = ScreenOperation::SO_Push;
    ScreenType type = nullptr;
    std::string AssetName; // of a screen that has to be loaded
    ScreenAction LoadComplete;
    Ref<GUIScreen> screen;
    bool failed = false; // there is nothing to open

    void SetScreen(Ref<GUIScreen> value) { screen = value; }
    using Members = MEMBERS(GUIScreenDetailInfo, AssetName, LoadComplete, screen, failed);
};

struct GUIScreenLoaderParams { // one template being loaded
    std::string AssetName;
    ScreenType MonoType = nullptr;
    Ref<GUIScreen> Outscreen; // once it exists
    Signal<Ref<GUIScreen>> LoadCompleteCallback;

    void LoadComplete() const { LoadCompleteCallback.Guarded("a screen's completion", Outscreen); }
    using Members = MEMBERS(GUIScreenLoaderParams, AssetName, Outscreen, LoadCompleteCallback);
};

} // namespace TolvanEngine
