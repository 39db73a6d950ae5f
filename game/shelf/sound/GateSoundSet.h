// Named groups of clips. Playing a group picks one of its clips, never the same twice in a row, on a short-lived
// object.
#pragma once
#include "engine/sound/SoundSource.h"
#include "game/Common.h"
#include "game/shelf/Ranges.h"

struct GateSoundGroup {
    std::string groupName;
    std::vector<Held<engine::SoundClip>> m_audioClips;
    float Volume = 1;
    using Members = MEMBERS(GateSoundGroup, groupName, m_audioClips, Volume);
};

class GateSoundSet : public Component {
public:
    using Source = Ref<engine::SoundSource>;

    // ---- on a new object. They return null without such a group or a clip in it; a loop stays until it is destroyed.
    Source Play(const std::string& GroupName, SceneObject& sourceObject, bool attachToObject = true);
    Source Play(const std::string& GroupName, SceneObject& sourceObject, float volume, bool loop = false,
                bool attachToObject = true);
    Source PlayLoop(const std::string& GroupName, SceneObject& sourceObject);
    Source Play(const std::string& GroupName, Vector3 position);
    Source Play(const std::string& GroupName, Vector3 position, float volume, bool loop = false);

    // ---- the current group, on a given source
    bool SetCurrentGroup(const std::string& groupName);
    bool HasSounds() const { return !m_audioGroups.empty(); }
    Held<engine::SoundClip> GetRandomClip();
    bool SetupAudioSource(engine::SoundSource* source, float volume);
    void Play(engine::SoundSource* source, float volume);
    void PlayOneShot(engine::SoundSource* source, float volume);

    std::vector<GateSoundGroup> m_audioGroups;
    FloatRange m_pitchRange{1, 1}, m_rolloffDistance{1, 100};
    engine::Rolloff m_rolloffMode = engine::Rolloff::Linear;

private:
    size_t m_currentGroup = 0;
    Held<engine::SoundClip> m_currentClip;
};
