// Sounds that belong to an object, in a scene with the layered sound manager.
#pragma once
#include "game/shelf/sound/SoundAssets.h"

class SoundEffect : public Component {
public:
    void PlaySound();
    void PlaySound(const Held<Sound>& played);
    void PlayRandomSound(const std::vector<Held<Sound>>& sounds);
    void StopSound();

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

    Held<AudioSourceSettings> audioSourceSettings;
    Held<Sound> sound;
    bool playOnAwake = true, loop = false, startAtRandomPos = false;
    float volume = 1;
    std::string frameUniqueGroup; // only one of the effects with the same group starts per frame
    Ref<engine::SoundSource> m_audio;

private:
    Routine PlayInAFreeFrame(Held<engine::SoundClip> clip);
    RoutineHandle waiting_;
};

// Keeps the source beside it silent until it is played.
class PreloadedAudioSource : public Component {
public:
    void OnCreate() override;
    void Play();

private:
    float m_volume = 1;
};
