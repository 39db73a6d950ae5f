// The scenes of the game, known by index and name. One is open at a time; loading another replaces it at the end of the
// frame, so the caller can finish first. Objects kept with KeepOverScenes stay.
#pragma once
#include "engine/base/Action.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

class SceneObject;

class Scene {
public:
    const std::string& Name() const { return name_; }
    const std::vector<SceneObject*>& Roots() const { return roots_; }

    // ---- all scenes
    // Defines a scene that can be loaded. `build` creates its objects, whose callbacks wait until all of them exist.
    // The first scene defined has index 0.
    static void Define(std::string name, Action<> build);
    static void Load(std::string_view name); // a second request in the frame replaces the first
    static void Load(int index);
    static Scene& Active();
    static int Count();                                       // open scenes: 1 at all times
    static Signal<std::string, std::string>& ActiveChanged(); // previous and current name

private:
    friend class SceneObject;
    friend class Transform;
    friend class SceneBook;
    friend class Game;
    std::string name_;
    std::vector<SceneObject*> roots_;
    bool built_ = true; // false while its objects are created; none of them is active then
};

} // namespace engine
