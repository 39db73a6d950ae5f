#include "engine/skeleton/Figure.h"

#include "engine/object/SceneObject.h"
#include "engine/object/Time.h"
#include "engine/object/Transform.h"

#include <utility>

namespace engine {

void Figure::Follow() {
    if (tracks_.GetSkeleton().Share() == skeleton.Share()) return;
    tracks_.SetSkeleton(skeleton);
    playing_ = nullptr;
    if (pose.GetSkeleton().Share() != skeleton.Share()) { // otherwise it was copied with the figure
        pose.SetSkeleton(skeleton);
        if (!skin.empty()) pose.SetSkin(skin);
    }
    tracks_.speed = speed;
    if (!animation.empty()) tracks_.Set(0, animation, loop);
}

Tracks& Figure::GetTracks() {
    Follow();
    return tracks_;
}

Pose& Figure::GetPose() {
    Follow();
    const double unseen = Time::Now() - std::exchange(posedAt_, Time::Now());
    if (posed_ == tracks_.Version()) return pose;
    posed_ = tracks_.Version();
    if (tracks_.Empty()) return pose;
    if (auto present = tracks_.Present(); present != playing_) {
        before_.clear();
        if (playing_ && unseen <= skeleton->blend) before_ = pose.Bones(); // otherwise the pose is outdated
        playing_ = std::move(present);
    }
    pose.ResetBones();
    tracks_.ApplyTo(pose);
    pose.Lean(before_, tracks_.Takeover());
    return pose;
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
