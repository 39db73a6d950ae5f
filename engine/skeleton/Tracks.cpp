#include "engine/skeleton/Tracks.h"

#include "engine/object/Class.h"
#include "engine/skeleton/Pose.h"

#include <algorithm>
#include <cmath>

namespace engine {

struct PlayedAnimation::Members : MEMBERS(PlayedAnimation, name, track, loop, duration, time) {};
RECORDS(PlayedAnimation);

namespace {
constexpr double rounding = 1e-5; // tolerance for added frame times: 50 frames of 0.02 s make a second
constexpr float shortest = 1e-3f; // anything shorter takes a frame, so that no chain of them can hang
} // namespace

void Tracks::SetSkeleton(Held<Skeleton> skeleton) {
    skeleton_ = std::move(skeleton);
    takesOver_ = 0;
    Clear();
}

Tracks::Track* Tracks::Find(int track) {
    auto found = std::ranges::find(tracks_, track, &Track::number);
    return found == tracks_.end() ? nullptr : &*found;
}
Tracks::Track& Tracks::FindOrAdd(int track) {
    if (Track* found = Find(track)) return *found;
    return *tracks_.insert(std::ranges::upper_bound(tracks_, track, {}, &Track::number), Track{track});
}
Tracks::Entry Tracks::Make(int track, std::string_view name, bool loop) const {
    const Animation* animation = skeleton_ ? skeleton_->FindAnimation(name) : nullptr;
    if (!animation) return nullptr;
    Entry entry = New<PlayedAnimation>();
    entry->name = name;
    entry->track = track;
    entry->loop = loop;
    entry->duration = animation->duration;
    entry->animation = std::shared_ptr<const Animation>(skeleton_.Share(), animation);
    return entry;
}

Tracks::Entry Tracks::Set(int track, std::string_view name, bool loop) {
    Entry entry = Make(track, name, loop);
    if (!entry) return nullptr;
    Track& to = FindOrAdd(track);
    to.waiting.clear();
    to.startsIn = -1;
    to.present = entry;
    if (track == 0) takesOver_ = skeleton_->blend;
    ++version_;
    return entry;
}
Tracks::Entry Tracks::Add(int track, std::string_view name, bool loop, float delay) {
    Entry entry = Make(track, name, loop);
    if (!entry) return nullptr;
    entry->delay = std::max(0.0f, delay);
    Track& to = FindOrAdd(track);
    const bool next = to.waiting.empty() && (!to.present || to.present->ended);
    to.waiting.push_back(entry);
    if (next) to.startsIn = entry->delay;
    if (next && entry->delay == 0) {
        Begin(to);
        entry->fresh = true;
    }
    return entry;
}
void Tracks::Begin(Track& track) {
    track.present = track.waiting.front();
    track.waiting.erase(track.waiting.begin());
    track.startsIn = -1;
    track.present->fresh = track.present->duration < shortest;
    if (track.number == 0) takesOver_ = skeleton_->blend;
    ++version_;
}

void Tracks::Clear() { tracks_.clear(); }
void Tracks::Clear(int track) {
    std::erase_if(tracks_, [track](const Track& one) { return one.number == track; });
    if (!tracks_.empty()) ++version_;
}
Tracks::Entry Tracks::Present(int track) const {
    auto found = std::ranges::find(tracks_, track, &Track::number);
    return found == tracks_.end() ? nullptr : found->present;
}
bool Tracks::Playing() const {
    return speed > 0 && std::ranges::any_of(tracks_, [](const Track& track) {
               return !track.waiting.empty() || (track.present && !track.present->ended);
           });
}

float PlayedAnimation::NextTime() const {
    const auto& events = animation->events;
    return nextEvent < events.size() ? events[nextEvent].time : duration;
}

// Seconds until something happens on this track.
double Tracks::Wait(const Track& track) const {
    double wait = track.startsIn >= 0 ? track.startsIn : INFINITY;
    if (!track.present || track.present->ended || track.present->fresh) return wait;
    return std::min(wait, double(track.present->NextTime()) - track.present->exact);
}

void Tracks::Reach(int number) {
    Track& track = *Find(number);
    const Entry entry = track.present;
    if (!entry || entry->ended || entry->fresh) return Begin(track);
    const float next = entry->NextTime();
    if (track.startsIn >= 0 && track.startsIn < double(next) - entry->exact) return Begin(track);
    entry->exact = next;
    entry->time = next;
    if (const auto& events = entry->animation->events; entry->nextEvent < events.size())
        return happened.Guarded("an animation event", entry, std::string(events[entry->nextEvent++].name));

    entry->ended = !entry->loop;
    completed.Guarded("the end of an animation", entry);
    Track* still = Find(number);
    if (!still || still->present != entry) return;
    if (!still->waiting.empty() && still->startsIn < 0) still->startsIn = still->waiting.front()->delay;
    if (still->startsIn == 0) return Begin(*still);
    if (!entry->loop) return;
    entry->exact = 0;
    entry->nextEvent = 0;
    entry->fresh = entry->duration < shortest;
}

void Tracks::Advance(float seconds) {
    double left = double(seconds) * speed;
    if (!(left > 0) || tracks_.empty()) return;
    if (takesOver_ > 0) {
        takesOver_ -= left;
        ++version_;
    }
    for (Track& track : tracks_)
        if (track.present) track.present->fresh = false;
    while (owner_) {
        double wait = left + rounding;
        int next = 0;
        bool any = false;
        for (const Track& track : tracks_)
            if (const double one = Wait(track); one < wait) {
                wait = one;
                next = track.number;
                any = true;
            }
        const double step = any ? std::clamp(wait, 0.0, left) : left;
        left -= step;
        for (Track& track : tracks_) {
            if (track.startsIn > 0) track.startsIn = std::max(0.0, track.startsIn - step);
            if (!track.present || track.present->ended || track.present->fresh || step == 0) continue;
            track.present->exact += step;
            track.present->time = float(track.present->exact);
            ++version_;
        }
        if (!any) break;
        Reach(next);
    }
}

void Tracks::ApplyTo(Pose& pose) const {
    for (const Track& track : tracks_)
        if (track.present) pose.Apply(*track.present->animation, track.present->time);
}
float Tracks::Takeover() const { return takesOver_ > 0 ? float(takesOver_ / skeleton_->blend) : 0; }

} // namespace engine
