// What the two ways of showing a skeletal figure have in common: FigureRenderer in the world and FigureGraphic in the
// interface. It plays and poses without a picture, too.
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
    // What it wears and plays as soon as it has its skeleton; later changes have no effect.
    std::string skin, animation;
    bool loop = true;
    float speed = 1;
    Pose pose; // a setting so that copies wear the same; ask for it with GetPose

    bool Ready() const { return bool(skeleton); }
    Tracks& GetTracks();
    // As it stands now. What is done to it by hand lasts until the tracks move on; without anything on them it stays.
    Pose& GetPose();
    bool HasBone(std::string_view bone) const { return skeleton && skeleton->FindBone(bone) >= 0; }
    // In the world, with the angle in degrees. False without such a bone.
    bool FindBone(std::string_view bone, Vector3& place, float& turn);

    // For scripts: the same as the tracks' own.
    Ptr<PlayedAnimation> Play(int track, const std::string& name, bool loops) {
        return GetTracks().Set(track, name, loops);
    }
    Ptr<PlayedAnimation> Queue(int track, const std::string& name, bool loops) {
        return GetTracks().Add(track, name, loops);
    }
    bool Wear(const std::string& name) { return GetPose().SetSkin(name); }

    virtual Component& AsComponent() = 0;
    virtual float UnitsPerUnit() const { return 1; } // how large it is drawn

protected:
    explicit Figure(const Object& owner) : tracks_(owner) {}
    virtual ~Figure() = default;

private:
    void Follow(); // a change of the skeleton
    Tracks tracks_;
    uint32_t posed_ = 0;             // the tracks' version
    double posedAt_ = 0;             // game time
    Tracks::Entry playing_;          // when it was posed last
    std::vector<Pose::Bone> before_; // how it stood when that began
};

} // namespace engine
