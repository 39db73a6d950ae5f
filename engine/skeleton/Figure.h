// What the two ways of showing a skeletal figure have in common: FigureRenderer in the world and FigureGraphic in the
// interface. It plays and poses even without a window.
//
//   auto& figure = object.Add<FigureRenderer>();
//   figure.skeleton = Assets::Load<Skeleton>("hero");
//   figure.GetTracks().Set(0, "run1", true);
#pragma once
#include "engine/skeleton/Pose.h"
#include "engine/skeleton/Tracks.h"

#include <string>

namespace engine {

class Component;

class Figure {
public:
    Held<Skeleton> skeleton;
    // Its skin and animation as soon as it has its skeleton; later changes have no effect.
    std::string skin, animation;
    bool loop = true;
    float speed = 1;
    Pose pose; // a setting, so that copies look the same; read it with GetPose

    bool Ready() const { return bool(skeleton); }
    Tracks& GetTracks();
    // The current pose. Changes by hand last until the tracks advance, or for good if no track plays.
    Pose& GetPose();
    bool HasBone(std::string_view bone) const { return skeleton && skeleton->FindBone(bone) >= 0; }
    // Returns a bone's place in the world and its angle in degrees. False without such a bone.
    bool FindBone(std::string_view bone, Vector3& place, float& turn);

    // Short forms for scripts of what Tracks and Pose do.
    Ptr<PlayedAnimation> Play(int track, const std::string& name, bool loops) {
        return GetTracks().Set(track, name, loops);
    }
    Ptr<PlayedAnimation> Queue(int track, const std::string& name, bool loops) {
        return GetTracks().Add(track, name, loops);
    }
    bool Wear(const std::string& name) { return GetPose().SetSkin(name); }

    virtual Component& AsComponent() = 0;
    virtual float UnitsPerUnit() const { return 1; } // world or canvas units per unit of the skeleton

protected:
    explicit Figure(const Object& owner) : tracks_(owner) {}
    virtual ~Figure() = default;

private:
    void Follow(); // applies a change of the skeleton
    Tracks tracks_;
    uint32_t posed_ = 0;             // the tracks' version when last posed
    double posedAt_ = 0;             // the game time of the last GetPose
    Tracks::Entry playing_;          // what it played when last posed
    std::vector<Pose::Bone> before_; // its pose when `playing_` began
};

} // namespace engine
