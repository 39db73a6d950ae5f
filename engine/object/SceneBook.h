// The engine's own records of the scenes: which components are called each frame, which wait for Start, what is to be
// destroyed. Only engine/object changes it.
#pragma once
#include "engine/object/Scene.h"
#include "engine/object/SceneObject.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace engine {

class SceneBook {
public:
    static SceneBook& Inst();
    SceneBook();
    ~SceneBook();

    Scene scene, kept; // the open one, and the home of what survives it
    std::string wantedScene;
    bool sceneWanted = false;

    void Activate(const std::vector<Component*>& components); // enables or disables each to match its object
    void Disable(Component& component);
    void AskStart(Component& component);
    void LeaveFrames(Component& component);

    void RunStarts();
    void RunUpdates();
    void RunLateUpdates();
    void FlushDestroyed();
    void ChangeScene();
    void FreeMemory(); // between frames
    void Quit();
    bool EveryFrame() const {
        return calls_.size() > left_ || !joining_.empty() || !starts_.empty() || !doomed_.empty();
    }

    void Doom(Object* object) { doomed_.emplace_back(object); }
    void DestroyTree(SceneObject& object);
    void DestroyComponent(Component& component);
    void ForAll(const std::function<void(Component&)>& call); // every component of the scenes, guarded

    template <class F> static void Guard(const Component& component, F call) { // logs what a callback throws
        try {
            call();
        } catch (...) { LogFailed(component); }
    }

private:
    void DestroyAll();
    static void LogFailed(const Component& component);
    void End(Component& component);
    void Join(); // moves joining_ into calls_, and closes the gaps there

    struct Call {             // a component called every frame
        Component* component; // null where one has left
        uint8_t callbacks;
    };
    std::vector<Call> calls_;                // in order of creation
    size_t left_ = 0;                        // how many gaps it has
    std::vector<Component*> joining_;        // will be in calls_ soon; null where one has left
    std::vector<Ref<Component>> starts_;     // wait for `Start`
    std::vector<Ref<Object>> doomed_;        // destroyed at the next flush
    std::vector<Component*> deadComponents_; // have ended; their memory is freed between frames
    std::vector<SceneObject*> deadObjects_;
};

} // namespace engine
