// A behaviour or a property of a scene object. The engine calls these functions; a class overrides those it needs.
//
// Order: OnCreate and OnEnable run inside the call that adds the component to an active object, so the caller may still
// set it up before Start, which comes in the next frame. On an inactive object all of this waits for its activation,
// while ordinary methods can be called before that.
#pragma once
#include "engine/base/Action.h"
#include "engine/object/Routine.h"

#include <string>
#include <string_view>

namespace engine {

struct ClassInfo;
class SceneObject;
class Transform;

class Component : public Object {
public:
    SceneObject& Owner() const { return *owner_; }
    Transform& GetTransform() const;
    const ClassInfo& Class() const { return *class_; }
    const std::string& Name() const; // the object's

    bool Enabled() const { return enabled_; } // its own flag, whatever the object's
    void SetEnabled(bool enabled);
    bool ActiveAndEnabled() const;
    bool Started() const { return started_; }

    // ---- what the engine calls
    virtual void OnCreate() {}
    virtual void OnEnable() {}
    virtual void Start() {} // once, before the first frame in which it is active and enabled
    virtual void Update() {}
    virtual void LateUpdate() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {} // even if OnCreate never ran
    virtual void OnQuit() {}    // called on every component before the first OnDestroy
    virtual void OnPause(bool /*paused*/) {}
    virtual void OnLowMemory() {}
    virtual void OnSettings() {}      // a setting was written by name: by a script or a tool
    virtual void OnParentChanged() {} // the object, or one above it, has a new parent

    // ---- routines; they end when the component is destroyed or its object is deactivated
    RoutineHandle StartRoutine(Routine routine); // on an inactive object: logs an error, returns an empty handle
    void StopRoutines();

    // ---- timers; they keep running while the object is inactive, and end with the component
    void CallAfter(float seconds, Action<> action, std::string name = "");
    void CallEvery(float seconds, float period, Action<> action, std::string name = "");
    bool HasTimer(std::string_view name) const;
    void CancelTimer(std::string_view name = ""); // all of them without a name

private:
    friend class SceneObject;
    friend class Game;
    friend class SceneBook;
    friend class Scheduler;
    friend class Copier;
    friend void Destroy(Component*);

    SceneObject* owner_ = nullptr;
    const ClassInfo* class_ = nullptr;
    RoutineState* routines_ = nullptr; // the first of this component's
    uint32_t frameIndex_ = 0;          // its place among those called every frame, from 1
    bool enabled_ = true;
    bool created_ = false, running_ = false, started_ = false; // OnCreate has run; is enabled now; Start has run
    bool startPending_ = false, ending_ = false, destroyed_ = false, destroyPending_ = false;
};

void Destroy(Component* component); // at the next flush point of the frame; until then it is fully alive
void DestroyNow(Component* component);

} // namespace engine
