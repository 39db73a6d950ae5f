#include "engine/skeleton/Figure.h"

#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"

namespace engine {

void Figure::Follow() {
    if (known_.Share() == skeleton.Share()) return;
    known_ = skeleton;
    tracks_.SetSkeleton(skeleton);
    pose_.SetSkeleton(skeleton);
    if (!skeleton) return;
    tracks_.speed = speed;
    if (!skin.empty()) pose_.SetSkin(skin);
    if (!animation.empty()) tracks_.Set(0, animation, loop);
}

Tracks& Figure::GetTracks() {
    Follow();
    return tracks_;
}

Pose& Figure::GetPose() {
    Follow();
    if (posed_ == tracks_.Version()) return pose_;
    posed_ = tracks_.Version();
    pose_.ResetBones();
    tracks_.ApplyTo(pose_);
    return pose_;
}

bool Figure::FindBone(std::string_view bone, Vector3& place, float& turn) {
    const int index = skeleton ? skeleton->FindBone(bone) : -1;
    if (index < 0) return false;
    const Pose::Place& at = GetPose().PlaceOf(index);
    const Matrix4& world = AsComponent().GetTransform().LocalToWorld();
    place = world.Point(at.at * UnitsPerUnit());
    turn = at.Turn();
    return true;
}

} // namespace engine
