// The place for a debug menu. This build has none, so its switch is always off.
#pragma once
#include "game/framework/core/SingletonBehaviour.h"

class DebugManager : public SingletonBehaviour<DebugManager> {
public:
    static constexpr int HoldFrameCount = 20;
    static constexpr const char* DEBUG_MENU_DEFINE = "DEBUG_MENU"; // the build flag of the menu
    static bool DebugEnabled();
};

class DebugMenu { // one page of it
public:
    virtual ~DebugMenu() = default;
    virtual std::string Name() const = 0;
    virtual bool IsAvailable() const;
    virtual void Draw() = 0;
    virtual void Update();
    virtual void Dispose();

    bool Active = false;
};
