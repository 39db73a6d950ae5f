// Plays sounds: one clip at a time, and any number of short ones over everything. It runs on real time, whatever the
// time scale.
#pragma once
#include "engine/base/Enumeration.h"
#include "engine/base/Fields.h"
#include "engine/content/DataAsset.h"
#include "engine/object/Component.h"
#include "engine/sound/SoundClip.h"

#include <string>
#include <vector>

namespace engine {

ENUMERATION(MixerEffect, int, Volume, LowPass); // Volume in decibels, LowPass by its cut-off in Hz
ENUMERATION(Rolloff, int, Logarithmic, Linear);

// Names the groups that sources play into. Its parameters change a group's volume or cut its high frequencies.
struct SoundMixer : DataAsset {
    struct Parameter {
        std::string name, group;
        MixerEffect effect = MixerEffect::Volume;
        float value = 0;
        using Members = MEMBERS(Parameter, name, group, effect, value);
    };
    static constexpr float NoCutOff = 22000;

    float Get(std::string_view name) const; // 0 without such a parameter
    bool Set(std::string_view name, float value);
    float GainOf(std::string_view group) const;
    float CutOffOf(std::string_view group) const;

    std::vector<std::string> groups;
    std::vector<Parameter> parameters;
};

class SoundListener : public Component { // nothing is heard without an active one
public:
    ~SoundListener() override { OnDisable(); }
    void OnEnable() override;
    void OnDisable() override;
};

class SoundSource : public Component {
public:
    Held<SoundClip> clip;   // what Play starts; changing it doesn't affect what is playing
    bool loop = false;      // from the next Play on
    float volume = 1;       // this and `mute` also affect what is playing
    bool mute = false;      // silent, but time goes on
    std::string group;      // in the mixer; "" is the default output
    Held<SoundMixer> mixer; // its parameters affect that group; may be null
    float pitch = 1;        // how many times faster and higher; from the next Play on
    bool playOnCreate = false;

    // With a blend of 1 it has full volume up to minDistance from the listener, and fades towards maxDistance.
    float spatialBlend = 0, minDistance = 1, maxDistance = 500;
    Rolloff rolloff = Rolloff::Logarithmic;
    // Stored only: there are no such effects, and nothing moves fast enough.
    bool bypassEffects = false, bypassListenerEffects = false, bypassReverbZones = false;
    float dopplerLevel = 1, reverbZoneMix = 1;

    void Play(); // from the beginning; does nothing without a clip or on an inactive object
    void PlayOnce(Held<SoundClip> once, float scale = 1); // over everything else, at `volume` x `scale`
    void Stop();                                          // everything it plays
    bool Playing() const;                                 // turns false by itself at the end
    float Position() const;                               // seconds into the clip, 0 when it doesn't play
    void SetPosition(float seconds);
    int PositionInSamples() const;
    void SetPositionInSamples(int samples);
    float Gain() const; // its volume after mute, mixer and distance

    ~SoundSource() override { OnDisable(); }
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Sound;
    struct Sounding {
        std::shared_ptr<SoundClip> clip;
        double begun; // the real time at which it began
        float scale, pitch;
        bool loop, single;              // single: by PlayOnce
        uint32_t voice = 0, device = 0; // its voice on the device with that number

        bool Over() const;
        float Position() const;
    };
    void Begin(const Held<SoundClip>& what, float scale, bool loop, bool single);
    const Sounding* Main() const; // what Play started, while it lasts

    std::vector<Sounding> sounding_;
};

} // namespace engine
