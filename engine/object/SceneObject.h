// A named thing in a scene, or in a template: a place in the tree and the components that make it what it is.
#pragma once
#include "engine/object/ClassInfo.h"
#include "engine/object/Component.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Scene;
struct Quaternion;
struct Vector3;
class Transform;
class UIRect;
class Value;

class SceneObject final : public Object {
public:
    // Makes an empty object below `parent`, or at the root of the active scene.
    static SceneObject& Make(std::string name = "", SceneObject* parent = nullptr);
    static SceneObject& MakeUI(std::string name = "", SceneObject* parent = nullptr); // with a UI rectangle
    // Makes an object outside any scene: the root of a template, which gets no callbacks.
    static SceneObject& MakeDetached(std::string name, bool ui);
    static void Discard(SceneObject& detached); // frees a detached tree at once, without callbacks

    const std::string& Name() const { return name_; }
    void SetName(std::string name) { name_ = std::move(name); }
    int Layer() const { return layer_; } // 0 to 31, see Layers.h
    void SetLayer(int layer);
    Scene* GetScene() const; // null for a template
    Transform& GetTransform() const { return *transform_; }
    UIRect* Rect() const; // null for an object without a UI rectangle
    SceneObject* Parent() const;
    int ChildCount() const;
    SceneObject& Child(int index) const;

    bool Active() const { return active_; }                  // its own flag
    bool ActiveInHierarchy() const { return activeInTree_; } // its own flag and those of all above it
    void SetActive(bool active);                             // runs the callbacks of the whole branch before it returns
    uint32_t Activations() const { return activations_; }    // how often it became active; shows whether it was off

    // ---- components
    template <class T> T& Add() { return static_cast<T&>(Add(ClassOf<T>())); }
    Component& Add(const ClassInfo& info);
    Component* Add(std::string_view className);                           // null for an unknown class, which is logged
    template <class T> T* Get() const { return FirstOf<T>(components_); } // T may be a base class or an interface
    template <class T> T& GetOrAdd() {
        T* found = Get<T>();
        return found ? *found : Add<T>();
    }
    Component* Get(std::string_view className) const; // also by the name of a base class
    template <class T> std::vector<T*> GetAll() const { return AllOf<T>(Components()); }
    std::span<Component* const> Components() const { return components_; }

    // Searches the object itself, then everything below it, depth first, parents before children.
    template <class T> T* GetInChildren(bool inactiveToo = false) const {
        return FirstOf<T>(TreeComponents(inactiveToo));
    }
    template <class T> std::vector<T*> GetAllInChildren(bool inactiveToo = false) const {
        return AllOf<T>(TreeComponents(inactiveToo));
    }
    template <class T> T* GetInParents(bool inactiveToo = false) const { // itself first, then upwards
        return FirstOf<T>(UpwardComponents(inactiveToo));
    }

    // ---- finding objects by exact name; inactive ones count
    SceneObject* Find(std::string_view path) const;                // a direct child, or a path with "/"
    SceneObject* FindInTree(std::string_view name);                // depth first, itself included
    std::vector<SceneObject*> Tree(bool inactiveToo = true) const; // itself first, depth first

    // Copies the whole tree with its components' settings. References inside the tree point into the copy. Its name
    // ends in "(Clone)".
    SceneObject& Copy(SceneObject* parent = nullptr) const;
    SceneObject& CopyAt(Vector3 position, Quaternion rotation, SceneObject* parent = nullptr) const; // in the world

    // Calls the registered method `message` of every component that has one. Returns how many.
    int Send(std::string_view message);
    int Send(std::string_view message, const Value& argument);

    void KeepOverScenes(); // this root, and all below it, survives a change of scene

private:
    friend class Component;
    friend class Transform;
    friend class Game;
    friend class Scene;
    friend class Copier;
    friend class SceneBook;
    friend void Destroy(SceneObject*);

    explicit SceneObject(std::string name, bool ui);
    ~SceneObject() override;

    template <class T, class List> static T* FirstOf(const List& list) {
        for (Component* component : list)
            if (T* found = As<T>(component)) return found;
        return nullptr;
    }
    template <class T, class List> static std::vector<T*> AllOf(const List& list) {
        std::vector<T*> found;
        for (Component* component : list)
            if (T* one = As<T>(component)) found.push_back(one);
        return found;
    }
    std::vector<Component*> TreeComponents(bool inactiveToo) const;
    std::vector<Component*> UpwardComponents(bool inactiveToo) const;
    Component& Attach(const ClassInfo& info);
    void UpdateActivity();
    void UpdateFlags(std::vector<Component*>& changed);

    std::string name_;
    std::vector<Component*> components_; // the transform is the first
    Transform* transform_;
    Scene* scene_ = nullptr; // of a root object
    int layer_ = 0;
    uint32_t activations_ = 0;
    bool active_ = true, activeInTree_ = false;
    bool destroyPending_ = false, dying_ = false;
};

void Destroy(SceneObject* object); // at the next flush point of the frame; until then it is fully alive
void DestroyNow(SceneObject* object);

SceneObject* FindActive(std::string_view name); // the first active one of that exact name in all loaded scenes
// The first active component of T in all loaded scenes, even if its OnCreate hasn't run yet.
std::vector<Component*> ActiveComponents();
template <class T> T* FindActive() {
    for (Component* component : ActiveComponents())
        if (T* found = As<T>(component)) return found;
    return nullptr;
}

} // namespace engine
