#include "engine/object/Transform.h"

#include "engine/object/ClassInfo.h"
#include "engine/object/Scene.h"
#include "engine/object/SceneBook.h"

#include <algorithm>

namespace engine {

// ---- tree
Transform& Transform::Child(int index) const {
    if (index < 0 || index >= ChildCount())
        throw std::out_of_range("\"" + Name() + "\" has no child " + std::to_string(index));
    return *children_[size_t(index)];
}

bool Transform::IsBelow(const Transform& other) const {
    for (const Transform* at = this; at; at = at->parent_)
        if (at == &other) return true;
    return false;
}

void Transform::SetParent(Transform* parent, bool keepWorldPlace) {
    SceneObject& object = *Ref<SceneObject>(&Owner());
    if (parent) Checked(Ref<Transform>(parent).get());
    const bool placed = parent_ || object.scene_;
    if (placed && parent == parent_) return;
    if (parent && parent->IsBelow(*this)) throw std::invalid_argument("\"" + Name() + "\" cannot be put below itself");

    Vector3 position, scale;
    Quaternion rotation;
    if (keepWorldPlace) {
        position = Position();
        rotation = Rotation();
        scale = WorldScale();
    }

    Scene* scene = nullptr; // a root stays in its current scene
    if (parent_) {
        if (!parent) scene = object.GetScene();
        std::erase(parent_->children_, this);
    } else if (object.scene_) {
        std::erase(object.scene_->roots_, &object);
        object.scene_ = nullptr;
    }
    parent_ = parent;
    if (parent)
        parent->children_.push_back(this);
    else {
        object.scene_ = scene ? scene : &SceneBook::Inst().scene;
        object.scene_->roots_.push_back(&object);
    }
    Moved();
    if (keepWorldPlace) {
        Vector3 outer = parent ? parent->WorldScale() : Vector3(1, 1, 1);
        auto part = [](float inner, float whole) { return whole == 0 ? 0 : inner / whole; };
        SetLocalScale({part(scale.x, outer.x), part(scale.y, outer.y), part(scale.z, outer.z)});
        SetRotation(rotation);
        SetPosition(position);
    }
    object.UpdateActivity();
    if (!object.GetScene()) return; // a template gets no callbacks
    for (Component* component : object.TreeComponents(true))
        if (component->Class().callbacks & ClassInfo::HasParentChanged && component->Alive())
            SceneBook::Guard(*component, [component] { component->OnParentChanged(); });
}

int Transform::SiblingIndex() const {
    if (parent_) return int(std::ranges::find(parent_->children_, this) - parent_->children_.begin());
    Scene* scene = Owner().GetScene();
    return scene ? int(std::ranges::find(scene->roots_, &Owner()) - scene->roots_.begin()) : 0;
}

void Transform::SetSiblingIndex(int index) {
    auto move = [index](auto& list, auto* what) {
        std::erase(list, what);
        list.insert(list.begin() + std::clamp(index, 0, int(list.size())), what);
    };
    if (parent_) {
        move(parent_->children_, this);
        parent_->Moved();
    } else if (Scene* scene = Owner().GetScene())
        move(scene->roots_, &Owner());
    if (As<UIRect>(this)) ++UIRect::changes.tree;
}

// ---- place
void Transform::Moved() {
    if (!worldKnown_) return; // then nothing below is cached either
    worldKnown_ = false;
    ++version_;
    ++moves_;
    for (Transform* child : children_) child->Moved();
}

void Transform::SetLocalPosition(Vector3 position) {
    if (position.SameKey(position_)) return;
    position_ = position;
    Moved();
}
void Transform::SetLocalRotation(Quaternion rotation) {
    const Quaternion &a = rotation, &b = rotation_;
    if (a.x == b.x && a.y == b.y && a.z == b.z && a.w == b.w) return;
    rotation_ = rotation;
    Moved();
}
void Transform::SetLocalScale(Vector3 scale) {
    if (scale.SameKey(scale_)) return;
    scale_ = scale;
    Moved();
}

const Matrix4& Transform::LocalToWorld() const {
    if (!worldKnown_) {
        Matrix4 local = Matrix4::Place(LocalPosition(), rotation_, scale_);
        world_ = parent_ ? parent_->LocalToWorld() * local : local;
        worldKnown_ = true;
    }
    return world_;
}

Vector3 Transform::Position() const { return parent_ ? parent_->ToWorld(LocalPosition()) : LocalPosition(); }
void Transform::SetPosition(Vector3 position) { SetLocalPosition(parent_ ? parent_->ToLocal(position) : position); }
Quaternion Transform::Rotation() const { return parent_ ? parent_->Rotation() * rotation_ : rotation_; }
void Transform::SetRotation(Quaternion rotation) {
    SetLocalRotation(parent_ ? parent_->Rotation().Inverse() * rotation : rotation);
}
Vector3 Transform::WorldScale() const { return parent_ ? parent_->WorldScale() * scale_ : scale_; }

void Transform::CopyPlace(const Transform& from) {
    position_ = from.LocalPosition();
    rotation_ = from.rotation_;
    scale_ = from.scale_;
    Moved();
}

// ---- rectangles
UIRect* UIRect::ParentRect() const { return Parent() ? As<UIRect>(Parent()) : nullptr; }

Vector2 UIRect::AnchorPoint() const {
    const UIRect* parent = ParentRect();
    if (!parent) return {0, 0};
    Vector2 size = parent->Size();
    return (anchorMin_ + (anchorMax_ - anchorMin_) * pivot_ - parent->pivot_) * size;
}

Vector2 UIRect::Size() const {
    if (anchorMin_.SameKey(anchorMax_)) return sizeDelta_;
    const UIRect* parent = ParentRect();
    return parent ? (anchorMax_ - anchorMin_) * parent->Size() + sizeDelta_ : sizeDelta_;
}

Vector3 UIRect::LocalPosition() const { return Vector3(AnchorPoint() + anchored_, z_); }
void UIRect::SetLocalPosition(Vector3 position) {
    Vector2 anchored = position.XY() - AnchorPoint();
    if (anchored.SameKey(anchored_) && position.z == z_) return;
    anchored_ = anchored;
    z_ = position.z;
    Moved();
}

void UIRect::SetAnchors(Vector2 min, Vector2 max) {
    if (min.SameKey(anchorMin_) && max.SameKey(anchorMax_)) return;
    anchorMin_ = min;
    anchorMax_ = max;
    Resized();
}
void UIRect::SetPivot(Vector2 pivot) {
    if (pivot.SameKey(pivot_)) return;
    pivot_ = pivot;
    Resized();
}
void UIRect::SetAnchoredPosition(Vector2 position) {
    if (position.SameKey(anchored_)) return;
    anchored_ = position;
    Moved();
}
void UIRect::SetSizeDelta(Vector2 delta) {
    if (delta.SameKey(sizeDelta_)) return;
    sizeDelta_ = delta;
    Resized();
}
void UIRect::SetSize(Vector2 size) { SetSizeDelta(size - (Size() - sizeDelta_)); }
void UIRect::Stretch() {
    anchorMin_ = {0, 0};
    anchorMax_ = {1, 1};
    anchored_ = {0, 0};
    sizeDelta_ = {0, 0};
    Resized();
}

Rect UIRect::Area() const {
    Vector2 size = Size(), corner = -(pivot_ * size);
    return {corner.x, corner.y, size.x, size.y};
}

void UIRect::WorldCorners(Vector3 corners[4]) const {
    Rect area = Area();
    const float left = area.x, bottom = area.y, right = area.x + area.width, top = area.y + area.height;
    const Matrix4& world = LocalToWorld();
    corners[0] = world.Point({left, bottom, 0});
    corners[1] = world.Point({left, top, 0});
    corners[2] = world.Point({right, top, 0});
    corners[3] = world.Point({right, bottom, 0});
}

void UIRect::CopyPlace(const Transform& from) {
    if (auto* rect = dynamic_cast<const UIRect*>(&from)) {
        anchorMin_ = rect->anchorMin_;
        anchorMax_ = rect->anchorMax_;
        pivot_ = rect->pivot_;
        anchored_ = rect->anchored_;
        sizeDelta_ = rect->sizeDelta_;
        z_ = rect->z_;
    }
    SetLocalRotation(from.LocalRotation());
    SetLocalScale(from.LocalScale());
    Resized();
}

} // namespace engine
