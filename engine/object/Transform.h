// Where a scene object is: its parent, its ordered children, and its place in the parent's space. UIRect adds anchors
// and a size for the user interface.
#pragma once
#include "engine/base/Matrix4.h"
#include "engine/base/Quaternion.h"
#include "engine/base/Rect.h"
#include "engine/base/Vector.h"
#include "engine/object/Component.h"

#include <vector>

namespace engine {

class UIRect;

class Transform : public Component {
public:
    // ---- tree. Children count while inactive and while they await deferred destruction.
    Transform* Parent() const { return parent_; }
    void SetParent(Transform* parent, bool keepWorldPlace = true); // a new child goes last; null makes it a root
    int ChildCount() const { return int(children_.size()); }
    Transform& Child(int index) const;
    const std::vector<Transform*>& Children() const { return children_; }
    int SiblingIndex() const;
    void SetSiblingIndex(int index); // out of range means first or last
    void SetAsLast() { SetSiblingIndex(1 << 30); }
    bool IsBelow(const Transform& other) const; // also true for `other` itself

    // ---- place
    virtual Vector3 LocalPosition() const { return position_; }
    virtual void SetLocalPosition(Vector3 position);
    Quaternion LocalRotation() const { return rotation_; }
    void SetLocalRotation(Quaternion rotation);
    Vector3 LocalEuler() const { return rotation_.Angles(); } // degrees
    void SetLocalEuler(Vector3 degrees) { SetLocalRotation(Quaternion::Euler(degrees)); }
    Vector3 LocalScale() const { return scale_; }
    void SetLocalScale(Vector3 scale);

    Vector3 Position() const; // in the world
    void SetPosition(Vector3 position);
    Quaternion Rotation() const;
    void SetRotation(Quaternion rotation);
    Vector3 Euler() const { return Rotation().Angles(); }
    Vector3 WorldScale() const; // exact unless something above is both turned and stretched

    const Matrix4& LocalToWorld() const;
    Matrix4 WorldToLocal() const { return LocalToWorld().Inverse(); }
    Vector3 ToWorld(Vector3 localPoint) const { return LocalToWorld().Point(localPoint); }
    Vector3 ToLocal(Vector3 worldPoint) const { return WorldToLocal().Point(worldPoint); }

    // Grows whenever the place in the world may have changed since LocalToWorld was last read.
    uint32_t Version() const { return version_; }
    static uint32_t Moves() { return moves_; } // grows whenever any transform's version does

    virtual void CopyPlace(const Transform& from); // the local place, and a rectangle's anchors and size

protected:
    void Moved(); // the local place changed

private:
    friend class SceneObject;
    friend class Copier;
    friend class SceneBook;
    Transform* parent_ = nullptr;
    std::vector<Transform*> children_;
    Vector3 position_{0, 0, 0}, scale_{1, 1, 1};
    Quaternion rotation_;
    mutable Matrix4 world_;
    mutable bool worldKnown_ = false;
    uint32_t version_ = 1;
    inline static uint32_t moves_ = 0;
};

// The place of a widget: a rectangle anchored to its parent's. Its position is that of its pivot.
class UIRect : public Transform {
public:
    // Counters that grow with every change of any rectangle, so that the interface only searches when there is one.
    struct Changes {
        uint32_t sizes, tree; // tree: rectangles added or removed, their parents, order, layers and activity
        bool operator==(const Changes&) const = default;
    };
    inline static Changes changes{1, 1};
    ~UIRect() override { ++changes.tree; } // invalidates lists made while it was being destroyed

    Vector2 AnchorMin() const { return anchorMin_; } // 0..1 of the parent's rectangle
    Vector2 AnchorMax() const { return anchorMax_; }
    void SetAnchors(Vector2 min, Vector2 max); // keeps anchored position and size relative to the anchors
    Vector2 Pivot() const { return pivot_; }
    void SetPivot(Vector2 pivot);
    Vector2 AnchoredPosition() const { return anchored_; } // the pivot's offset from its point between the anchors
    void SetAnchoredPosition(Vector2 position);
    Vector2 SizeDelta() const { return sizeDelta_; } // how much larger than the area between the anchors
    void SetSizeDelta(Vector2 delta);

    Vector2 Size() const;
    void SetSize(Vector2 size);                  // changes SizeDelta
    void Stretch();                              // fills the parent
    Rect Area() const;                           // in its own space, around the pivot
    void WorldCorners(Vector3 corners[4]) const; // bottom-left, top-left, top-right, bottom-right

    Vector3 LocalPosition() const override;
    void SetLocalPosition(Vector3 position) override;
    void CopyPlace(const Transform& from) override;

    void OnEnable() override { ++changes.tree; }
    void OnDisable() override { ++changes.tree; }
    void OnParentChanged() override {
        ++changes.tree;
        ++changes.sizes;
    }

private:
    void Resized() {
        ++changes.sizes;
        Moved();
    }
    UIRect* ParentRect() const;
    Vector2 AnchorPoint() const; // in the parent's space
    Vector2 anchorMin_{0.5f, 0.5f}, anchorMax_{0.5f, 0.5f}, pivot_{0.5f, 0.5f};
    Vector2 anchored_{0, 0}, sizeDelta_{100, 100};
    float z_ = 0;
};

} // namespace engine
