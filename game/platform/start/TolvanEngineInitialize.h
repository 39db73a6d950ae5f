// Builds the root of all services that live as long as the program. Whoever needs them waits until it is ready.
#pragma once
#include "game/framework/core/SingletonBehaviour.h"

class TolvanEngineInitialize : public SingletonBehaviour<TolvanEngineInitialize> {
public:
    static void Make();                                 // unless it is there
    static bool isReady();                              // also when something failed: see ErrorMessage
    static void Initialize(Action<bool> isSucess = {}); // told when it has ended, or at once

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

class TolvanSDKManager : public SingletonBehaviour<TolvanSDKManager> { // an empty place for a service
public:
    virtual void SDKInit() {}
    static void HelloWord(int /*PlatType*/) {}
    void OnCreate() override {
        SDKInit();
        SingletonBehaviour::OnCreate();
    }
};
