// What a figure plays. Each track has one present animation and others that wait for their turn; higher tracks lie over
// lower ones. Everything here runs on game time and needs no picture.
//
//   figure.GetTracks().Set(0, "win1", false);
//   figure.GetTracks().Add(0, "idle1", true);
//
// Within a step all that happens is told in the order of time. A handler may do what it likes, destroying the figure
// included.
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
    float time = 0; // how far it is; starts again with each round of a looping one
    Ptr<const Animation> animation;

    struct Members;

private:
    friend class Tracks;
    float NextTime() const; // of its next event, or of its end
    double exact = 0;
    float delay = 0;
    size_t nextEvent = 0;
    bool ended = false, fresh = true;
};

class Tracks {
public:
    using Entry = Ptr<PlayedAnimation>;

    explicit Tracks(const Object& owner) : owner_(&owner) {}

    // Takes the place of what plays there and of what waits. None, and nothing changed, if there is no such animation.
    Entry Set(int track, std::string_view name, bool loop);
    // Follows when what plays there ends, a looping one at the end of its round; `delay` seconds later if so wanted.
    Entry Add(int track, std::string_view name, bool loop, float delay = 0);
    void Clear(); // the figure stays as it stands
    void Clear(int track);
    Entry Present(int track = 0) const; // also when it has ended and nothing followed; none for an empty track
    bool Empty() const { return tracks_.empty(); }
    bool Playing() const; // something still moves

    float speed = 1; // 0 stands still

    Signal<Entry> completed;             // an animation ended, or a round of a looping one
    Signal<Entry, std::string> happened; // an event of the animation, by name

    const Held<Skeleton>& GetSkeleton() const { return skeleton_; }
    void SetSkeleton(Held<Skeleton> skeleton); // plays nothing then

    void Advance(float seconds);
    void ApplyTo(Pose& pose) const;               // over what it is now
    float Takeover() const;                       // how much the pose before counts: from 1 as track 0 begins, to 0
    uint32_t Version() const { return version_; } // grows whenever the figure has to be posed anew

private:
    struct Track {
        int number = 0;
        Entry present;
        std::vector<Entry> waiting;
        double startsIn = -1; // the next one; below 0 while its turn hasn't come
    };
    Track* Find(int track);
    Track& FindOrAdd(int track);
    Entry Make(int track, std::string_view name, bool loop) const;
    void Begin(Track& track); // the next one
    double Wait(const Track& track) const;
    void Reach(int track);

    Held<Skeleton> skeleton_;
    Ref<const Object> owner_;
    std::vector<Track> tracks_; // by number
    double takesOver_ = 0;      // for so many seconds more
    uint32_t version_ = 1;
};

} // namespace engine
