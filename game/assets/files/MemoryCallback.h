// Frees memory when the device is short of it and when the game is paused.
#pragma once
#include "game/framework/core/SingletonBehaviour.h"

class MemoryCallback : public SingletonBehaviour<MemoryCallback> {
public:
    static constexpr const char* fullClassName = "com.Tolvan.MemoryCallback.MemoryLowCallback"; // its helper on Android

    bool MemorySafeCheck(); // called when a screen closes; true if it had to free memory
    void CleanupMemory();

    // ---- the helper on Android. A desktop has none, and is never known to be short of memory.
    void Subscribe();
    void UnSubscribe();
    void CheckAndroidMemory();
    bool isLowMemory();
    void OnReceiveMemoryWarning(const std::string& text); // its message to the object "MemoryCallback"

    void OnCreate() override;
    void Start() override;
    void OnPause(bool paused) override;
    void OnLowMemory() override;
    void OnDestroy() override;

private:
    bool subscribed_ = false;
};
