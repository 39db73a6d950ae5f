// Plays sounds: one clip at a time, and any number of short ones over everything. It runs on real time, whatever the
// time scale.
#pragma once
#include "engine/content/DataAsset.h"
#include "engine/object/Component.h"
#include "engine/sound/SoundClip.h"

#include <string>
#include <vector>

namespace engine {

struct SoundMixer : DataAsset { // names the groups that sources play into, all at full volume
    std::vector<std::string> groups;
};

class SoundListener : public Component { // nothing is heard without an active one
public:
    ~SoundListener() override { OnDisable(); }
    void OnEnable() override;
    void OnDisable() override;

private:
    bool listening_ = false;
};

class SoundSource : public Component {
public:
    Held<SoundClip> clip; // what Play starts; a change leaves alone what sounds
    bool loop = false;    // from the next Play on
    float volume = 1;     // this and `mute` also change what sounds
    bool mute = false;    // unheard, but time goes on
    std::string group;    // of the mixer; none is the default output

    void Play(); // from the beginning; nothing without a clip or on an inactive object
    void PlayOnce(Held<SoundClip> once, float scale = 1); // over everything else, at `volume` x `scale`
    void Stop();                                          // all of it
    bool Playing() const;                                 // turns false by itself at the end
    float Position() const;                               // seconds into the clip, 0 when it doesn't play
    void SetPosition(float seconds);

    ~SoundSource() override { OnDisable(); }
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Sound;
    struct Sounding {
        std::shared_ptr<SoundClip> clip;
        double begun; // the real time at which its beginning sounded
        float scale;
        bool loop, single;              // single: by PlayOnce
        uint32_t voice = 0, device = 0; // what the device of that number plays it with

        bool Over() const;
        float Position() const;
    };
    void Begin(const Held<SoundClip>& what, float scale, bool loop, bool single);
    const Sounding* Main() const; // what Play started, while it sounds

    std::vector<Sounding> sounding_;
};

} // namespace engine
