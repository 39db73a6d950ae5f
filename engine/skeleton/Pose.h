// A figure's current state: its bones, what its slots show, its skin and colour. Animations are applied to it by the
// figure's tracks or by hand:
//
//   pose.SetUp();
//   pose.Apply(*skeleton->FindAnimation("run1"), 0.2f);
#pragma once
#include "engine/base/Color.h"
#include "engine/content/Asset.h"
#include "engine/skeleton/Skeleton.h"

namespace engine {

struct Mesh;

class Pose {
public:
    enum From { Rest, Present }; // what an animation with a weight below 1 is mixed with

    struct Bone { // how far it is from rest
        float turn = 0;
        Vector2 move, scale{1, 1};
    };
    struct Place { // a bone in the figure's space: its axes and its joint
        Vector2 x{1, 0}, y{0, 1}, at;
        Vector2 Point(Vector2 p) const { return at + x * p.x + y * p.y; }
        float Turn() const; // degrees
    };

    void SetSkeleton(Held<Skeleton> skeleton); // resets everything to rest, in the default skin
    const Held<Skeleton>& GetSkeleton() const { return skeleton_; }

    void SetUp(); // resets bones and slots to rest; skin and colour stay
    // With `loop` any time is valid; without, it stops at the animation's end. Slots show what it says at any weight.
    void Apply(const Animation& animation, float time, bool loop = false, float weight = 1, From from = Rest);

    const std::vector<Bone>& Bones() const { return bones_; }
    const Place& PlaceOf(int bone);

    const Ptr<const Skin>& GetSkin() const { return skin_; } // null is the default one
    void SetSkin(Ptr<const Skin> skin);                      // slots show its attachment of the same name
    bool SetSkin(std::string_view name);                     // false for an unknown one, which changes nothing

    // What a slot shows apart from what an animation temporarily shows there.
    const Ptr<const Attachment>& Attached(int slot) const { return slots_[size_t(slot)].attachment; }
    void Attach(int slot, std::string_view name); // looked up in the skin; "" for nothing
    const Ptr<const Attachment>& Shown(int slot) const;

    Color GetColor() const { return color_; }
    void SetColor(Color color) {
        color_ = color;
        ++version_;
    }
    uint32_t Version() const { return version_; } // grows with every change

    // From back to front, relative to the first bone's joint. Draws the figure's picture if there is none yet.
    void BuildMesh(Mesh& mesh, Color tint = Color::White, float scale = 1);

private:
    friend class Figure;
    struct Slot {
        std::string name;
        Ptr<const Attachment> attachment, replaced; // `replaced`: what an animation shows instead
        bool isReplaced = false;
        float alpha = 1;
    };
    void ResetBones();                                        // also undoes what animations have done to slots
    void Lean(const std::vector<Bone>& towards, float share); // mixes them in; 1 is all the way
    Ptr<const Attachment> Find(int slot, std::string_view name) const;

    Held<Skeleton> skeleton_;
    std::vector<Bone> bones_;
    std::vector<Place> places_;
    std::vector<Slot> slots_;
    Ptr<const Skin> skin_;
    Color color_{1, 1, 1, 1};
    uint32_t version_ = 1;
    bool placed_ = false;
};

} // namespace engine
