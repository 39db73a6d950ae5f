// The base of the game's plain singletons, made on first use.
//
//   class LogManager : public Singleton<LogManager> { ... };
//   LogManager::Instance().SetEnabled(GameLogType::AI, true);
#pragma once
#include "game/Common.h"

#include <memory>

template <class T> class Singleton {
public:
    virtual ~Singleton() = default;

    static T& Instance() {
        CreateInstance();
        return **Held();
    }
    static T& GetInstance() { return Instance(); }
    static bool HasInstance() { return bool(*Held()); }
    static void CreateInstance() {
        auto& instance = *Held();
        if (instance) return;
        instance = std::make_unique<T>();
        instance->Init(); // may already use Instance
    }
    static void DestroyInstance() { // the next use makes a new one
        auto& instance = *Held();
        if (!instance) return;
        instance->UnInit();
        instance.reset();
    }

    virtual void Init() {}
    virtual void UnInit() {}

private:
    static PerGame<std::unique_ptr<T>>& Held() {
        static PerGame<std::unique_ptr<T>> held;
        return held;
    }
};
