#include "engine/object/SceneBook.h"

#include "engine/base/Log.h"
#include "engine/object/PerGame.h"
#include "engine/object/Scheduler.h"
#include "engine/object/Timers.h"
#include "engine/object/Transform.h"

namespace engine {

static constexpr uint32_t Joining = UINT32_MAX; // stands in for the index in calls_ while a component is in joining_

SceneBook& SceneBook::Inst() {
    static PerGame<SceneBook> one;
    return *one;
}

SceneBook::SceneBook() = default;

SceneBook::~SceneBook() {
    DestroyAll();
    FreeMemory();
}

void SceneBook::LogFailed(const Component& component) {
    LogException(Format("{0} on \"{1}\"", component.Class().name, component.Name()));
}

void SceneBook::ForAll(const std::function<void(Component&)>& call) {
    std::vector<Ref<Component>> all;
    for (Scene* one : {&kept, &scene})
        for (SceneObject* root : one->roots_)
            for (SceneObject* object : root->Tree())
                for (Component* component : object->Components()) all.emplace_back(component);
    for (auto& component : all)
        if (component) Guard(*component, [&] { call(*component); });
}

// ---- activity
void SceneBook::Activate(const std::vector<Component*>& components) {
    std::vector<Ref<Component>> all(components.begin(), components.end()); // callbacks may destroy later ones
    for (auto& ref : all) {
        Component* c = ref.get();
        if (!c) continue;
        if (c->owner_->activeInTree_) {
            if (!c->created_) {
                c->created_ = true;
                Guard(*c, [c] { c->OnCreate(); });
            }
            if (ref && c->enabled_ && !c->running_ && c->owner_->activeInTree_ && !c->ending_) {
                c->running_ = true;
                if (c->class_->callbacks & (ClassInfo::HasStart | ClassInfo::HasUpdate | ClassInfo::HasLateUpdate))
                    AskStart(*c);
                else
                    c->started_ = true;
                Guard(*c, [c] { c->OnEnable(); });
            }
        } else {
            if (c->running_) Disable(*c);
            if (c->routines_ && !c->owner_->activeInTree_) Scheduler::Inst().StopAll(*c);
        }
    }
}

void SceneBook::Disable(Component& component) {
    component.running_ = false;
    LeaveFrames(component);
    Guard(component, [&] { component.OnDisable(); });
}

// ---- frames
void SceneBook::AskStart(Component& component) {
    if (component.startPending_) return;
    component.startPending_ = true;
    starts_.emplace_back(&component);
}

void SceneBook::RunStarts() {
    for (size_t i = 0; i < starts_.size(); ++i) { // grows if a Start adds more
        Component* c = starts_[i].get();
        if (!c) continue;
        c->startPending_ = false;
        if (!c->running_) continue; // it is added again when enabled
        if (!c->started_) {
            c->started_ = true;
            if (c->class_->callbacks & ClassInfo::HasStart) Guard(*c, [c] { c->Start(); });
        }
        if (starts_[i] && c->running_ && !c->frameIndex_ &&
            c->class_->callbacks & (ClassInfo::HasUpdate | ClassInfo::HasLateUpdate)) {
            joining_.push_back(c);
            c->frameIndex_ = Joining;
        }
    }
    starts_.clear();
    if (!joining_.empty()) Join();
}

void SceneBook::Join() {
    std::erase(joining_, nullptr);
    std::erase_if(calls_, [](auto& call) { return !call.component; });
    left_ = 0;
    for (Component* c : joining_) calls_.push_back({c, c->class_->callbacks});
    joining_.clear();
    auto created = [](const Call& call) { return call.component->InstanceId(); };
    if (!std::ranges::is_sorted(calls_, {}, created)) std::ranges::sort(calls_, {}, created);
    for (size_t i = 0; i < calls_.size(); ++i) calls_[i].component->frameIndex_ = uint32_t(i + 1);
}

void SceneBook::LeaveFrames(Component& component) {
    if (component.frameIndex_ == Joining)
        *std::ranges::find(joining_, &component) = nullptr;
    else if (component.frameIndex_) {
        calls_[component.frameIndex_ - 1] = {nullptr, 0};
        ++left_;
    }
    component.frameIndex_ = 0;
}

// An exception breaks out of the inner loop, which then continues after the component that threw.
void SceneBook::RunUpdates() {
    for (size_t i = 0, count = calls_.size(); i < count;) {
        try {
            for (; i < count; ++i)
                if (calls_[i].callbacks & ClassInfo::HasUpdate) calls_[i].component->Update();
        } catch (...) {
            LogException(calls_[i].component
                             ? Format("{0} on \"{1}\"", calls_[i].component->Class().name, calls_[i].component->Name())
                             : "a component that has ended");
            ++i;
        }
    }
    if (left_ > 32 && left_ * 2 > calls_.size()) Join();
}

void SceneBook::RunLateUpdates() {
    for (size_t i = 0, count = calls_.size(); i < count; ++i)
        if (calls_[i].callbacks & ClassInfo::HasLateUpdate) {
            Component* c = calls_[i].component;
            Guard(*c, [c] { c->LateUpdate(); });
        }
}

// ---- destruction
void SceneBook::End(Component& c) {
    if (c.destroyed_) return;
    c.ending_ = true; // it can't be enabled again
    if (c.running_) Disable(c);
    if (std::exchange(c.destroyed_, true)) return; // destroyed by its own callback
    Guard(c, [&c] { c.OnDestroy(); });
    if (c.routines_) Scheduler::Inst().StopAll(c);
    Timers::Inst().Cancel(c, "");
}

void SceneBook::DestroyTree(SceneObject& top) {
    if (top.dying_ || !top.Alive()) return;
    std::vector<SceneObject*> dying;
    bool more = true;
    const auto endComponents = [&](const SceneObject& object) {
        for (Component* c : std::vector(object.components_))
            if (!c->destroyed_) {
                End(*c);
                more = true;
            }
    };
    while (more) { // callbacks may add to the tree, or move objects out that aren't destroyed yet
        more = false;
        for (SceneObject* object : top.Tree()) {
            if (!object->transform_->IsBelow(*top.transform_)) continue;
            if (!std::exchange(object->dying_, true)) dying.push_back(object);
            endComponents(*object);
        }
        if (more) continue;
        for (size_t i = 0; i < dying.size(); ++i) { // one may have left the tree and got new children
            endComponents(*dying[i]);
            for (Transform* child : std::vector(dying[i]->transform_->children_))
                if (!child->Owner().dying_) {
                    DestroyTree(child->Owner());
                    more = true;
                }
        }
    }
    for (SceneObject* object : dying) { // detach it from what remains
        Transform& place = *object->transform_;
        if (place.parent_ && (object == &top || !place.parent_->Owner().dying_)) {
            std::erase(place.parent_->children_, &place);
            place.parent_ = nullptr;
        } else if (!place.parent_ && object->scene_) {
            std::erase(object->scene_->roots_, object);
        }
    }
    for (SceneObject* object : dying) {
        object->activeInTree_ = false;
        for (Component* c : object->components_) {
            c->Die();
            deadComponents_.push_back(c);
        }
        object->Die();
        deadObjects_.push_back(object);
    }
}

void SceneBook::DestroyComponent(Component& c) {
    if (c.destroyed_ || !c.Alive()) return;
    if (&c == c.owner_->transform_) return LogError("The place of \"{0}\" cannot be destroyed alone", c.Name());
    End(c);
    if (!c.Alive()) return; // destroyed by its own callback, maybe with the object
    std::erase(c.owner_->components_, &c);
    c.Die();
    deadComponents_.push_back(&c);
}

void SceneBook::FlushDestroyed() {
    for (size_t i = 0; i < doomed_.size(); ++i) {
        Object* object = doomed_[i].get();
        if (!object) continue;
        if (auto* whole = dynamic_cast<SceneObject*>(object))
            DestroyTree(*whole);
        else
            DestroyComponent(static_cast<Component&>(*object));
    }
    doomed_.clear();
}

void SceneBook::FreeMemory() {
    while (!deadComponents_.empty()) { // destructors may release something that destroys more
        auto components = std::exchange(deadComponents_, {});
        for (Component* c : components) delete c;
    }
    for (SceneObject* object : std::exchange(deadObjects_, {})) delete object;
}

void SceneBook::DestroyAll() { // destruction may still create objects, in either scene
    while (!scene.roots_.empty() || !kept.roots_.empty())
        DestroyTree(*(scene.roots_.empty() ? kept : scene).roots_.back());
}

void SceneBook::Quit() {
    ForAll([](Component& c) { c.OnQuit(); });
    DestroyAll();
}

} // namespace engine
