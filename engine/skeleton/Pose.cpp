#include "engine/skeleton/Pose.h"

#include "engine/picture/Mesh.h"
#include "engine/picture/Sprite.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace engine {

namespace {
constexpr float radians = std::numbers::pi_v<float> / 180;
}

float Pose::Place::Turn() const { return std::atan2(x.y, x.x) / radians; }

void Pose::SetSkeleton(Held<Skeleton> skeleton) {
    skeleton_ = std::move(skeleton);
    skin_ = nullptr;
    bones_.assign(skeleton_ ? skeleton_->bones.size() : 0, {});
    places_.assign(bones_.size(), {});
    slots_.assign(skeleton_ ? skeleton_->slots.size() : 0, {});
    SetUp();
}

void Pose::ResetBones() {
    std::ranges::fill(bones_, Bone());
    for (Slot& slot : slots_) {
        slot.alpha = 1;
        if (slot.isReplaced) {
            slot.isReplaced = false;
            slot.replaced = nullptr;
        }
    }
    placed_ = false;
    ++version_;
}
void Pose::Lean(const std::vector<Bone>& towards, float share) {
    if (share <= 0 || towards.size() != bones_.size()) return;
    for (size_t i = 0; i < bones_.size(); ++i) {
        bones_[i].turn += std::remainder(towards[i].turn - bones_[i].turn, 360.0f) * share; // the short way round
        bones_[i].move += (towards[i].move - bones_[i].move) * share;
        bones_[i].scale += (towards[i].scale - bones_[i].scale) * share;
    }
}
void Pose::SetUp() {
    ResetBones();
    for (size_t i = 0; i < slots_.size() && skeleton_; ++i) Attach(int(i), skeleton_->slots[i].attachment);
}

void Pose::Apply(const Animation& animation, float time, bool loop, float weight, From from) {
    if (loop && animation.duration > 0) {
        time = std::fmod(time, animation.duration);
        if (time < 0) time += animation.duration;
    }
    const bool whole = weight >= 1;
    auto set = [=](float& value, float to, float rest) {
        value = whole ? to : (from == Rest ? rest : value) * (1 - weight) + to * weight;
    };
    for (const auto& channel : animation.channels) {
        const float value = channel.curve.At(time);
        const auto target = size_t(channel.target);
        if (channel.property == Animation::Alpha) {
            if (target < slots_.size()) set(slots_[target].alpha, value, 1);
            continue;
        }
        if (target >= bones_.size()) continue;
        Bone& bone = bones_[target];
        switch (channel.property) {
        case Animation::Turn: set(bone.turn, value, 0); break;
        case Animation::MoveX: set(bone.move.x, value, 0); break;
        case Animation::MoveY: set(bone.move.y, value, 0); break;
        case Animation::ScaleX: set(bone.scale.x, value, 1); break;
        default: set(bone.scale.y, value, 1);
        }
    }
    for (const auto& showing : animation.showings) {
        const std::string* name = nullptr;
        for (auto& change : showing.changes)
            if (change.time <= time) name = &change.name;
        if (!name || size_t(showing.slot) >= slots_.size()) continue;
        Slot& slot = slots_[size_t(showing.slot)];
        slot.isReplaced = true;
        slot.replaced = Find(showing.slot, *name);
    }
    placed_ = false;
    ++version_;
}

const Pose::Place& Pose::PlaceOf(int bone) {
    if (!placed_ && skeleton_) {
        placed_ = true;
        const auto* anatomy = skeleton_->bones.data();
        for (size_t i = 0; i < bones_.size(); ++i) {
            const Bone& own = bones_[i];
            Place& place = places_[i];
            const Vector2 scale = own.scale * anatomy[i].scale;
            Vector2 x(scale.x, 0), y(0, scale.y);
            if (own.turn != 0) {
                float sine, cosine;
                sincosf(own.turn * radians, &sine, &cosine);
                x = {cosine * scale.x, sine * scale.x};
                y = {-sine * scale.y, cosine * scale.y};
            }
            const Vector2 at = anatomy[i].offset + own.move;
            if (anatomy[i].parent < 0) {
                place = {x, y, at};
                continue;
            }
            const Place& parent = places_[size_t(anatomy[i].parent)];
            place.x = parent.x * x.x + parent.y * x.y;
            place.y = parent.x * y.x + parent.y * y.y;
            place.at = parent.Point(at);
        }
    }
    return places_.at(size_t(bone));
}

// ---- what the slots show
Ptr<const Attachment> Pose::Find(int slot, std::string_view name) const {
    if (name.empty() || !skeleton_) return nullptr;
    if (skin_)
        if (auto found = skin_->Find(slot, name)) return found;
    return skeleton_->DefaultSkin()->Find(slot, name);
}
void Pose::Attach(int slot, std::string_view name) {
    Slot& to = slots_.at(size_t(slot));
    to.attachment = Find(slot, name);
    to.name = name;
    ++version_;
}
const Ptr<const Attachment>& Pose::Shown(int slot) const {
    const Slot& from = slots_.at(size_t(slot));
    return from.isReplaced ? from.replaced : from.attachment;
}
void Pose::SetSkin(Ptr<const Skin> skin) {
    skin_ = std::move(skin);
    for (size_t i = 0; i < slots_.size(); ++i) Attach(int(i), std::string(slots_[i].name));
}
bool Pose::SetSkin(std::string_view name) {
    auto skin = skeleton_ ? skeleton_->FindSkin(name) : nullptr;
    if (!skin) return false;
    SetSkin(std::move(skin));
    return true;
}

void Pose::BuildMesh(Mesh& mesh, Color tint, float scale) {
    if (!skeleton_ || bones_.empty()) return;
    skeleton_->Picture();
    PlaceOf(0);
    for (size_t i = 0; i < slots_.size(); ++i) {
        const auto& attachment = Shown(int(i));
        const float alpha = color_.a * tint.a * slots_[i].alpha;
        if (!attachment || alpha <= 0 || size_t(attachment->index) >= skeleton_->parts.size()) continue;
        const auto& part = skeleton_->parts[size_t(attachment->index)];
        const auto& slot = skeleton_->slots[i];
        if (part.area.width <= 0) continue;
        const Place& place = places_[size_t(slot.bone)];
        const Vector2 low = part.area.Min() - attachment->joint, high = part.area.Max() - attachment->joint;
        const Vector2 from = part.uv.Min(), to = part.uv.Max();
        const Color32 color = Color(color_.r * tint.r, color_.g * tint.g, color_.b * tint.b, alpha).Bytes();
        const Vector2 extra(0, slot.glows ? 1 : 0);
        const auto corner = [&](Vector2 at) { // from 0 to 1 of the part
            return Vertex{place.Point(low + (high - low) * at) * scale, from + (to - from) * at, color, extra};
        };
        if (part.triangles.empty()) {
            mesh.AddQuad(corner({0, 0}), corner({0, 1}), corner({1, 1}), corner({1, 0}));
            continue;
        }
        const auto first = uint32_t(mesh.vertices.size());
        for (const Vector2 at : part.corners) mesh.vertices.push_back(corner(at));
        for (const uint32_t index : part.triangles) mesh.indices.push_back(first + index);
    }
}

} // namespace engine
