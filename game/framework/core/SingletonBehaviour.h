// The base of the game's scene singletons: the one component of its class, found in the open scenes or made on first
// use. Its object survives a change of scene; a second one destroys its own object.
//
//   class DataCenter : public SingletonBehaviour<DataCenter> { ... };
//   DataCenter::Instance()->Refresh();
//
// A class that overrides OnCreate, OnDestroy or OnQuit calls the base's first: `SingletonBehaviour::OnCreate();`.
#pragma once
#include "game/Common.h"

namespace singleton {

struct Registration { // the state of one such class in the running game
    Ref<Component> instance;
    bool isQuiting = false;
};
Component* Find(Registration& known, const engine::ClassInfo& info); // or creates it
void Enter(Registration& known, Component& created, bool persistent);
bool OnSameObject(const Ref<Component>& instance, const Component& other);

} // namespace singleton

template <class T> class SingletonBehaviour : public Component {
public:
    // Null only while the game is quitting.
    static Ref<T> Instance() { return static_cast<T*>(singleton::Find(*Known(), engine::ClassOf<T>())); }
    static Ref<T> GetInstance() { return Instance(); }
    static bool hasInstance() { return bool(Known()->instance); } // never looks for one, never creates one
    static bool isQuiting() { return Known()->isQuiting; }
    bool IsCurrentSingleton() const { return singleton::OnSameObject(Known()->instance, *this); }

    bool isPersistent = true; // survives a change of scene; a constructor may clear it

    void OnCreate() override { singleton::Enter(*Known(), *this, isPersistent); }
    void OnDestroy() override {
        if (IsCurrentSingleton()) Known()->instance = nullptr;
    }
    void OnQuit() override { Known()->isQuiting = true; }

private:
    static PerGame<singleton::Registration>& Known() {
        static PerGame<singleton::Registration> known;
        return known;
    }
};
