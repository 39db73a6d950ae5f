#include "engine/skeleton/Skeleton.h"

#include "engine/object/Class.h"

#include <algorithm>

namespace engine {

struct AnimationEvent::Members : MEMBERS(AnimationEvent, time, name) {};
struct Animation::Members : MEMBERS(Animation, name, duration, events) {};
RECORDS(Animation);

namespace {
int IndexOf(const auto& list, std::string_view name) {
    for (size_t i = 0; i < list.size(); ++i)
        if (list[i].name == name) return int(i);
    return -1;
}
auto Same(int slot, std::string_view name) {
    return [=](const Skin::Entry& entry) { return entry.slot == slot && entry.name == name; };
}
} // namespace

Ptr<const Attachment> Skin::Find(int slot, std::string_view attachment) const {
    auto found = std::ranges::find_if(entries, Same(slot, attachment));
    return found == entries.end() ? nullptr : found->attachment;
}
void Skin::Set(int slot, std::string_view attachment, Ptr<const Attachment> value) {
    auto found = std::ranges::find_if(entries, Same(slot, attachment));
    if (found == entries.end())
        entries.push_back({slot, std::string(attachment), std::move(value)});
    else
        found->attachment = std::move(value);
}

int Skeleton::FindBone(std::string_view wanted) const { return IndexOf(bones, wanted); }
int Skeleton::FindSlot(std::string_view wanted) const { return IndexOf(slots, wanted); }
const Animation* Skeleton::FindAnimation(std::string_view wanted) const {
    const int index = IndexOf(animations, wanted);
    return index < 0 ? nullptr : &animations[size_t(index)];
}
Ptr<const Skin> Skeleton::FindSkin(std::string_view wanted) const {
    for (auto& skin : skins)
        if (skin->name == wanted) return skin;
    return nullptr;
}

} // namespace engine
