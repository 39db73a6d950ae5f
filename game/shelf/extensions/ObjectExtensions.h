// Helpers for scene objects and their components. Wherever an object is expected, one of its components will do:
//
//   Image& icon = GetOrAddComponent<Image>(button);
//   Reparent(effect, unit);                             it sits exactly on the unit
//   Clone(row, {.name = "row2", .parent = &list});
#pragma once
#include "engine/object/ObjectFlags.h"
#include "game/framework/base/MissingComponent.h"
#include "game/shelf/extensions/VectorExtensions.h"

#include <optional>

namespace engine {
class Renderer;
}

namespace TolvanEngine::Extensions {

using engine::Quaternion;

// An object, given as itself or as one of its components. Using a null one throws.
class ObjectOf {
public:
    ObjectOf(std::nullptr_t) {}
    ObjectOf(SceneObject& object) : object_(&object) {}
    ObjectOf(SceneObject* object) : object_(object) {}
    ObjectOf(const Component& component) : object_(&component.Owner()) {}
    ObjectOf(const Component* component) : object_(component ? &component->Owner() : nullptr) {}
    template <class T> ObjectOf(const Ref<T>& ref) : ObjectOf(ref.get()) {}

    explicit operator bool() const { return object_; }
    SceneObject& operator*() const { return *engine::Checked(object_); }
    SceneObject* operator->() const { return engine::Checked(object_); }
    Transform* Place() const { return object_ ? &object_->GetTransform() : nullptr; }

private:
    SceneObject* object_ = nullptr;
};

// ---- components
template <class T> T& AddComponent(ObjectOf object) { return object->Add<T>(); }
template <class T> T& GetOrAddComponent(ObjectOf object) { return object->GetOrAdd<T>(); }
template <class T> void EnsureComponentExists(ObjectOf object) { object->GetOrAdd<T>(); }
template <class T> T& GetUniqueComponent(ObjectOf object) { // the first active one anywhere, or a new one here
    T* found = engine::FindActive<T>();
    return found ? *found : object->Add<T>();
}
template <class T> Ref<T> GetRequiredComponent(ObjectOf object) { // logs an error if there is none
    T* found = object->Get<T>();
    if (!found) LogMissingComponent(*object, typeid(T));
    return found;
}
template <class T, class F, class... A> void ForEachComponent(ObjectOf object, F function, const A&... argument) {
    for (T* one : object->GetAll<T>()) function(*one, argument...);
}

// I may be any interface that components implement.
template <class I> I* GetInterfaceComponent(ObjectOf object) { return object->Get<I>(); }
template <class I> I* GetInterfaceComponentInChildren(ObjectOf object) { return object->GetInChildren<I>(); }
template <class I> std::vector<I*> GetInterfaceComponents(ObjectOf object) { return object->GetAll<I>(); }
template <class I> std::vector<I*> FindObjectsOfInterface() { // listed once for each active component on its object
    std::vector<I*> found;
    for (Component* component : engine::ActiveComponents())
        if (component->Enabled() && !engine::As<Transform>(component))
            if (I* one = component->Owner().Get<I>()) found.push_back(one);
    return found;
}

// Up and down the tree, the object itself first.
template <class T> Ref<T> GetComponentInParents(ObjectOf object) { return object->GetInParents<T>(true); }
template <class T> Ref<T> GetComponentInParent(ObjectOf object, bool includeInactive) {
    return object->GetInParents<T>(includeInactive);
}
template <class T> std::vector<T*> GetComponentsInParents(ObjectOf object) { // the first on each object
    std::vector<T*> found;
    for (SceneObject* at = &*object; at; at = at->Parent())
        if (T* one = at->Get<T>()) found.push_back(one);
    return found;
}
template <class T> Ref<T> GetComponentInChildrenAlways(ObjectOf object) { // level by level, inactive ones too
    for (Transform& place : SelfAndAllChildren(object->GetTransform()))
        if (T* found = place.Owner().Get<T>()) return found;
    return nullptr;
}

// Copies the source's settings to the target. Does nothing if either is null. Private members are the settings whose
// names begin with an underscore or "p_".
void SyncComponent(Component* target, Component* source, const engine::ClassInfo& type, bool syncPrivateMembers = true);
template <class T> void SyncComponent(const Ref<T>& target, const Ref<T>& source, bool syncPrivateMembers = true) {
    SyncComponent(target.get(), source.get(), engine::ClassOf<T>(), syncPrivateMembers);
}

// ---- by tag, including inactive objects. An object with the tag yields its first T, which may be null.
template <class T> Ref<T> GetComponentInChildrenWithTag(SceneObject& object, std::string_view tag) {
    if (engine::HasTag(object, tag)) return object.Get<T>();
    for (int i = 0; i < object.ChildCount(); ++i)
        if (auto found = GetComponentInChildrenWithTag<T>(object.Child(i), tag)) return found;
    return nullptr;
}
template <class T> std::vector<Ref<T>> GetComponentsInChildrenWithTag(SceneObject& object, std::string_view tag) {
    std::vector<Ref<T>> found;
    for (SceneObject* one : object.Tree())
        if (engine::HasTag(*one, tag)) found.push_back(one->Get<T>());
    return found;
}
// Despite its name, it searches the object and everything below it.
template <class T> std::vector<Ref<T>> GetComponentsInParentsWithTag(SceneObject& object, std::string_view tag) {
    return GetComponentsInChildrenWithTag<T>(object, tag);
}

inline void ToggleEnabled(Component& cmp) { cmp.SetEnabled(!cmp.Enabled()); }
inline void Enable(Component& cmp) { cmp.SetEnabled(true); }
inline void Disable(Component& cmp) { cmp.SetEnabled(false); }

// ---- delayed calls of a component's own methods: Invoke<&Shop::Refresh>(*this, 2);
template <auto Method, class T> void Invoke(T& component, float time) {
    component.CallAfter(time, Action<>::Of<Method>(&component), std::string(engine::NameOf<Method>()));
}
template <auto Method, class T> void InvokeRepeating(T& component, float time, float repeatTime) {
    component.CallEvery(time, repeatTime, Action<>::Of<Method>(&component), std::string(engine::NameOf<Method>()));
}
float RandomBetween(float minimum, float maximum);
template <auto Method, class T> void InvokeRandom(T& component, float minTime, float maxTime) {
    Invoke<Method>(component, RandomBetween(minTime, maxTime));
}
template <auto Method> void CancelInvoke(Component& component) { component.CancelTimer(engine::NameOf<Method>()); }
template <auto Method> bool IsInvoking(const Component& component) {
    return component.HasTimer(engine::NameOf<Method>());
}

// ---- the tree
inline TreeWalk GetChildren(ObjectOf object) { return TreeWalk(object->GetTransform(), false); }
void DestroyChildren(ObjectOf object); // at once
void DestroyChildren(ObjectOf object, const std::function<bool(Transform&)>& condition);
Ref<SceneObject> FindChild(ObjectOf object, std::string_view childName, bool recursive = false); // or a "/" path
Ref<SceneObject> FindChildRecursively(Transform& target, std::string_view childName);            // itself included
std::string GetFullName(ObjectOf object);                                                        // "/Root/Panel/Button"
inline void FastSetActive(ObjectOf object, bool active) { object->SetActive(active); }

void SetCollisionRecursively(ObjectOf object, bool tf); // colliders on it and on what is active below
void SetVisualRecursively(ObjectOf object, bool tf);    // renderers
void SetLayerRecursively(ObjectOf object, int layer);
void SetHideFlagsRecursively(ObjectOf object, engine::HideFlags flags);
void SetStaticRecursively(ObjectOf object, bool isStatic);
int GetCollisionMask(ObjectOf object, int layer = -1); // layers that collide with `layer`, by default the object's

ENUMERATION(ReparentingMode, int, KeepWorld, KeepLocal, ResetLocal);
void Reparent(ObjectOf object, ObjectOf newParent,
              ReparentingMode mode = ReparentingMode::ResetLocal); // null: the root
inline void Reparent(ObjectOf object, ReparentingMode mode = ReparentingMode::ResetLocal) {
    Reparent(object, nullptr, mode);
}
void ReparentChilds(ObjectOf source, ObjectOf newParent, ReparentingMode mode = ReparentingMode::ResetLocal);

// ---- world positions
inline void SetPosition(ObjectOf object, Vector3 position) { object.Place()->SetPosition(position); }
inline void SetPosition(ObjectOf object, float x, float y, float z) { SetPosition(object, {x, y, z}); }
void SetX(ObjectOf object, float value);
void SetY(ObjectOf object, float value);
void SetZ(ObjectOf object, float value);
void AddX(ObjectOf object, float value);
void AddY(ObjectOf object, float value);
void AddZ(ObjectOf object, float value);

// The box around everything drawn, or around all colliders, on the object and on the active ones below it. Objects with
// the tag are skipped, with everything below them.
std::optional<engine::Box> CalcBounds(ObjectOf object, bool byColliders, std::string_view ignoreTag = "");
std::optional<engine::Box> BoundsOf(engine::Renderer& renderer); // particles have none

// ---- copies
struct CloneSettings { // whatever isn't given is taken from the source
    std::optional<Vector3> position;
    std::optional<Quaternion> rotation;
    std::optional<std::string> name;
    std::optional<SceneObject*> parent;
    bool worldPositionStays = false; // else position and rotation are relative to the parent
};
SceneObject& Clone(SceneObject& source, const CloneSettings& settings = {});

SceneObject& Instantiate(const SceneObject& obj);
SceneObject& Instantiate(const SceneObject& obj, Vector3 position, Quaternion rotation); // in world space
SceneObject& Instantiate(const SceneObject& obj, ObjectOf root);                         // exactly on it
SceneObject& Instantiate(const SceneObject& obj, ObjectOf root, Vector3 localPosition, Quaternion localRotation);

// Copies a component's whole object and returns the copied component.
Component& TwinIn(SceneObject& copy, const Component& original);
template <std::derived_from<Component> T, class... A> T& Instantiate(const T& obj, A&&... place) {
    return static_cast<T&>(TwinIn(Instantiate(obj.Owner(), std::forward<A>(place)...), obj));
}
template <std::derived_from<Component> T> T& Clone(const T& obj) { return Instantiate(obj); }
template <std::derived_from<Component> T> std::vector<Ref<T>> Clone(const T& obj, int count) {
    std::vector<Ref<T>> copies;
    for (int i = 0; i < count; ++i) copies.push_back(&Instantiate(obj));
    return copies;
}

} // namespace TolvanEngine::Extensions
