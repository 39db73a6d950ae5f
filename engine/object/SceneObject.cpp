#include "engine/object/SceneObject.h"

#include "engine/base/Log.h"
#include "engine/base/Value.h"
#include "engine/object/Class.h"
#include "engine/object/SceneBook.h"
#include "engine/object/Transform.h"

namespace engine {

SceneObject::SceneObject(std::string name, bool ui) : name_(std::move(name)) {
    transform_ = static_cast<Transform*>(&Attach(ui ? ClassOf<UIRect>() : ClassOf<Transform>()));
}
SceneObject::~SceneObject() = default;

static void MustBeAlive(SceneObject* object) {
    if (object) Checked(Ref<SceneObject>(object).get());
}

static SceneObject& MakeBelow(std::string name, bool ui, SceneObject* parent) {
    MustBeAlive(parent);
    SceneObject& object = SceneObject::MakeDetached(std::move(name), ui);
    object.GetTransform().SetParent(parent ? &parent->GetTransform() : nullptr, false);
    return object;
}
SceneObject& SceneObject::Make(std::string name, SceneObject* parent) {
    return MakeBelow(std::move(name), false, parent);
}
SceneObject& SceneObject::MakeUI(std::string name, SceneObject* parent) {
    return MakeBelow(std::move(name), true, parent);
}
SceneObject& SceneObject::MakeDetached(std::string name, bool ui) { return *new SceneObject(std::move(name), ui); }

void SceneObject::Discard(SceneObject& detached) {
    for (SceneObject* object : detached.Tree()) {
        for (Component* component : object->components_) delete component;
        delete object;
    }
}

// ---- tree
Scene* SceneObject::GetScene() const {
    const Transform* root = transform_;
    while (root->Parent()) root = root->Parent();
    return root->Owner().scene_;
}
void SceneObject::SetLayer(int layer) {
    if (layer == layer_) return;
    layer_ = layer;
    if (Rect()) ++UIRect::changes.tree;
}
UIRect* SceneObject::Rect() const { return As<UIRect>(transform_); }
SceneObject* SceneObject::Parent() const { return transform_->Parent() ? &transform_->Parent()->Owner() : nullptr; }
int SceneObject::ChildCount() const { return transform_->ChildCount(); }
SceneObject& SceneObject::Child(int index) const { return transform_->Child(index).Owner(); }

std::vector<SceneObject*> SceneObject::Tree(bool inactiveToo) const {
    std::vector<SceneObject*> tree, open{const_cast<SceneObject*>(this)};
    while (!open.empty()) {
        SceneObject* object = open.back();
        open.pop_back();
        if (!inactiveToo && !object->activeInTree_) continue;
        tree.push_back(object);
        auto& children = object->transform_->children_;
        for (size_t i = children.size(); i-- > 0;) open.push_back(&children[i]->Owner());
    }
    return tree;
}

SceneObject* SceneObject::Find(std::string_view path) const {
    const SceneObject* at = this;
    while (at && !path.empty()) {
        std::string_view name = path.substr(0, path.find('/'));
        path.remove_prefix(std::min(path.size(), name.size() + 1));
        const SceneObject* next = nullptr;
        for (Transform* child : at->transform_->children_)
            if (child->Name() == name) {
                next = &child->Owner();
                break;
            }
        at = next;
    }
    return const_cast<SceneObject*>(at);
}

SceneObject* SceneObject::FindInTree(std::string_view name) {
    if (name_ == name) return this;
    for (Transform* child : transform_->children_)
        if (SceneObject* found = child->Owner().FindInTree(name)) return found;
    return nullptr;
}

void SceneObject::KeepOverScenes() {
    if (Parent() || !scene_)
        return LogWarning("Only the root of a tree can survive a change of scene, and \"{0}\" isn't one", name_);
    Scene& kept = SceneBook::Inst().kept;
    if (scene_ == &kept) return;
    std::erase(scene_->roots_, this);
    scene_ = &kept;
    kept.roots_.push_back(this);
}

// ---- activity
void SceneObject::SetActive(bool active) {
    if (active_ == active) return;
    active_ = active;
    UpdateActivity();
}

// First sets the flags of the whole branch, then runs its callbacks, parents before children.
void SceneObject::UpdateActivity() {
    std::vector<Component*> changed;
    UpdateFlags(changed);
    if (!changed.empty()) SceneBook::Inst().Activate(changed);
}
void SceneObject::UpdateFlags(std::vector<Component*>& changed) {
    if (dying_) return;
    std::vector<SceneObject*> open{this};
    while (!open.empty()) {
        SceneObject* object = open.back();
        open.pop_back();
        const Transform* parent = object->transform_->parent_;
        const bool active =
            object->active_ && (parent ? parent->Owner().activeInTree_ : object->scene_ && object->scene_->built_);
        if (active == object->activeInTree_) continue;
        object->activeInTree_ = active;
        object->activations_ += active;
        changed.insert(changed.end(), object->components_.begin(), object->components_.end());
        auto& children = object->transform_->children_;
        for (size_t i = children.size(); i-- > 0;) open.push_back(&children[i]->Owner());
    }
}

// ---- components
Component& SceneObject::Attach(const ClassInfo& info) {
    if (!info.make) throw std::invalid_argument(info.name + " is abstract");
    auto* component = static_cast<Component*>(info.make());
    component->owner_ = this;
    component->class_ = &info;
    components_.push_back(component);
    return *component;
}

Component& SceneObject::Add(const ClassInfo& info) {
    MustBeAlive(this);
    Component& component = Attach(info);
    if (activeInTree_) SceneBook::Inst().Activate({&component});
    return component;
}

Component* SceneObject::Add(std::string_view className) {
    const ClassInfo* info = FindClass(className);
    if (info && info->make && info->Is(ClassOf<Component>())) return &Add(*info);
    LogError("There is no component class \"{0}\" for \"{1}\"", className, name_);
    return nullptr;
}

Component* SceneObject::Get(std::string_view className) const {
    const ClassInfo* info = FindClass(className);
    for (Component* component : components_)
        if (info && component->Class().Is(*info)) return component;
    return nullptr;
}

std::vector<Component*> SceneObject::TreeComponents(bool inactiveToo) const {
    std::vector<Component*> all;
    for (SceneObject* object : Tree(inactiveToo))
        all.insert(all.end(), object->components_.begin(), object->components_.end());
    return all;
}
std::vector<Component*> SceneObject::UpwardComponents(bool inactiveToo) const {
    std::vector<Component*> all;
    for (const SceneObject* object = this; object; object = object->Parent())
        if (inactiveToo || object->activeInTree_)
            all.insert(all.end(), object->components_.begin(), object->components_.end());
    return all;
}

// ---- messages
static int Deliver(SceneObject& object, std::string_view message, std::span<const Value> arguments) {
    std::vector<Ref<Component>> all(object.Components().begin(), object.Components().end());
    int heard = 0;
    for (auto& component : all) {
        const Method* method = component ? component->Class().FindMethod(message) : nullptr;
        if (!method) continue;
        ++heard;
        try {
            method->call(*component, arguments);
        } catch (...) { LogException(Format("message {0} to {1}", message, component ? component->Class().name : "")); }
    }
    return heard;
}
int SceneObject::Send(std::string_view message) { return Deliver(*this, message, {}); }
int SceneObject::Send(std::string_view message, const Value& argument) {
    return Deliver(*this, message, {&argument, 1});
}

// ---- destruction
void Destroy(SceneObject* object) {
    if (!object || object->destroyPending_ || !object->Alive()) return;
    object->destroyPending_ = true;
    SceneBook::Inst().Doom(object);
}
void Destroy(Component* component) {
    if (!component || component->destroyPending_ || !component->Alive()) return;
    component->destroyPending_ = true;
    SceneBook::Inst().Doom(component);
}
void DestroyNow(SceneObject* object) {
    if (object) SceneBook::Inst().DestroyTree(*object);
}
void DestroyNow(Component* component) {
    if (component) SceneBook::Inst().DestroyComponent(*component);
}

SceneObject* FindActive(std::string_view name) {
    SceneBook& book = SceneBook::Inst();
    for (Scene* scene : {&book.kept, &book.scene})
        for (SceneObject* root : scene->Roots())
            for (SceneObject* object : root->Tree(false))
                if (object->Name() == name) return object;
    return nullptr;
}

std::vector<Component*> ActiveComponents() {
    std::vector<Component*> all;
    SceneBook& book = SceneBook::Inst();
    for (Scene* scene : {&book.kept, &book.scene})
        for (SceneObject* root : scene->Roots())
            for (SceneObject* object : root->Tree(false))
                all.insert(all.end(), object->Components().begin(), object->Components().end());
    return all;
}

CLASS(Component);
CLASS(Transform, Base<Component>);
CLASS(UIRect, Base<Transform>);

} // namespace engine
