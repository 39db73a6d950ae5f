// The animations that a figure plays. Each track has one current animation and a queue; higher tracks override lower
// ones. Everything here runs on game time and needs no window.
//
//   figure.GetTracks().Set(0, "win1", false);
//   figure.GetTracks().Add(0, "idle1", true);
//
// Within a step, signals come in the order of time. A handler may do anything, even destroy the figure.
#pragma once
#include "engine/base/Action.h"
#include "engine/skeleton/Skeleton.h"

#include <cstdint>

namespace engine {

class Pose;

struct PlayedAnimation {
    std::string name;
    int track = 0;
    bool loop = false;
    float duration = 0;
    float time = 0; // the position in it; starts again with each loop
    Ptr<const Animation> animation;

    struct Members;

private:
    friend class Tracks;
    float NextTime() const; // the time of its next event or of its end
    double exact = 0;
    float delay = 0;
    size_t nextEvent = 0;
    bool ended = false, fresh = true;
};

class Tracks {
public:
    using Entry = Ptr<PlayedAnimation>;

    explicit Tracks(const Object& owner) : owner_(&owner) {}

    // Replaces what the track plays and has queued. Returns null and changes nothing if there is no such animation.
    Entry Set(int track, std::string_view name, bool loop);
    // Queues it: it starts `delay` seconds after the end of the previous one, or of its current loop if that repeats.
    Entry Add(int track, std::string_view name, bool loop, float delay = 0);
    void Clear(); // the figure keeps its pose
    void Clear(int track);
    Entry Present(int track = 0) const; // even if it has ended and nothing followed; null for an empty track
    bool Empty() const { return tracks_.empty(); }
    bool Playing() const; // whether something still moves

    float speed = 1; // 0 pauses it

    Signal<Entry> completed;             // an animation ended, or one loop of it
    Signal<Entry, std::string> happened; // an event of the animation, by name

    const Held<Skeleton>& GetSkeleton() const { return skeleton_; }
    void SetSkeleton(Held<Skeleton> skeleton); // then nothing plays

    void Advance(float seconds);
    void ApplyTo(Pose& pose) const;               // on top of its current state
    float Takeover() const;                       // the weight of the previous pose: from 1, as track 0 begins, to 0
    uint32_t Version() const { return version_; } // grows whenever the figure has to be posed again

private:
    struct Track {
        int number = 0;
        Entry present;
        std::vector<Entry> waiting;
        double startsIn = -1; // seconds until the next one begins; below 0 while it isn't its turn
    };
    Track* Find(int track);
    Track& FindOrAdd(int track);
    Entry Make(int track, std::string_view name, bool loop) const;
    void Begin(Track& track); // begins the next of its waiting animations
    double Wait(const Track& track) const;
    void Reach(int track);

    Held<Skeleton> skeleton_;
    Ref<const Object> owner_;
    std::vector<Track> tracks_; // by number
    double takesOver_ = 0;      // seconds until nothing is left of the previous pose
    uint32_t version_ = 1;
};

} // namespace engine
