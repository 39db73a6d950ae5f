// A scene singleton that isn't created again after being destroyed on purpose, until ClearDestroy. A class that must
// not be created automatically says so: CLASS(Guide, Base<Component>, Marked<AutoSingletonAttribute{false}>).
#pragma once
#include "game/Common.h"

struct AutoSingletonAttribute {
    bool bAutoCreate;
};

namespace singleton {

struct MonoRegistration {
    Ref<Component> instance;
    bool _destroyed = false, isQuiting = false;
};
Component* Find(MonoRegistration& known, const engine::ClassInfo& info); // or creates it
void Enter(MonoRegistration& known, Component& created, const engine::ClassInfo& info, bool persistent);
void Leave(MonoRegistration& known);

} // namespace singleton

template <class T> class MonoSingleton : public Component {
public:
    static Ref<T> Instance() { return static_cast<T*>(singleton::Find(*Known(), engine::ClassOf<T>())); }
    static Ref<T> GetInstance() { return Instance(); }
    static bool HasInstance() { return bool(Known()->instance); }
    static void DestroyInstance() { singleton::Leave(*Known()); } // Instance is null from now on
    static void ClearDestroy() {                                  // the next Instance may find or create one again
        DestroyInstance();
        Known()->_destroyed = false;
    }
    bool IsCurrentSingleton() const {
        Ref<T> instance = Instance();
        return instance && &instance->Owner() == &Owner();
    }

    bool isPersistent = true; // survives a change of scene; a constructor may clear it

    virtual void Init() {} // also called on a second one, which is then destroyed

    void OnCreate() override {
        singleton::Enter(*Known(), *this, engine::ClassOf<T>(), isPersistent);
        Init();
    }
    void OnDestroy() override {
        if (HasInstance() && &Known()->instance->Owner() == &Owner()) Known()->instance = nullptr;
    }
    void OnQuit() override { Known()->isQuiting = true; }

private:
    static PerGame<singleton::MonoRegistration>& Known() {
        static PerGame<singleton::MonoRegistration> known;
        return known;
    }
};
