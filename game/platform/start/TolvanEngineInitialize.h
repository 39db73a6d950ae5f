// Builds the root of all services that live as long as the program. Code that needs them waits until it is ready.
#pragma once
#include "game/framework/core/SingletonBehaviour.h"

class TolvanEngineInitialize : public SingletonBehaviour<TolvanEngineInitialize> {
public:
    static void Make();                                 // unless it exists
    static bool isReady();                              // true even if something failed: see ErrorMessage
    static void Initialize(Action<bool> isSucess = {}); // called when it has finished, or at once if it already has

    void InitSingleton();

    void OnCreate() override;

    std::string ErrorMessage;
    Ref<SceneObject> TolvanRoot;

private:
    Routine InitializeBundles();
    template <class T> void Join();

    bool _isInitializing = false, _isReady = false, _isInitializeSucessed = false;
    Signal<bool> waiting_;
};

class TolvanSDKManager : public SingletonBehaviour<TolvanSDKManager> { // a placeholder for a service
public:
    virtual void SDKInit() {}
    static void HelloWord(int /*PlatType*/) {}
    void OnCreate() override {
        SDKInit();
        SingletonBehaviour::OnCreate();
    }
};
