// A separate sound system. The game itself doesn't use it; a scene or a script can, with the template "LayeredSound".
// Effects play on one source per group. Music plays on three layers in turn, so that one track fades into the next; a
// sting interrupts it. The mixer's parameters duck whole channels and muffle the music.
#pragma once
#include "engine/content/Template.h"
#include "game/shelf/sound/MusicLayer.h"
#include "game/shelf/sound/SoundAssets.h"

class Orvel2SoundManger : public Component {
public:
    using Clip = Held<engine::SoundClip>;
    struct DuckGroupConfig {
        DuckGroup duckGroup = DuckGroup::World;
        std::string volumeParameter;
        using Members = MEMBERS(DuckGroupConfig, duckGroup, volumeParameter);
    };
    struct DuckGroupInstance {
        DuckGroupConfig config;
        float targetVolume = 1, currentVolume = 1;
        OrderedMap<std::string, float> duckRequests;
    };
    struct SoundGroupSource {
        Ref<engine::SoundSource> audioSource;
        Held<AudioSourceSettings> settings;
    };

    static Ref<Orvel2SoundManger>& Instance(); // the last one made
    static Signal<>& StopSFX();

    // ---- the two switches, which are saved
    bool MusicEnabled() const { return m_musicEnabled; }
    void SetMusicEnabled(bool on);
    bool SFXEnabled() const { return m_sfxEnabled; }
    void SetSFXEnabled(bool on); // when off, it ducks every channel to silence

    // ---- effects
    void PlaySound(const Held<Sound>& sound, SoundGroup group);
    void PlaySound(const Clip& clip, SoundGroup group); // deprecated
    void PlayRandomSound(const std::vector<Held<Sound>>& sounds, SoundGroup group);
    void PlayRandomSound(const std::vector<Clip>& clips, SoundGroup group); // deprecated
    void StopAllSFX() { StopSFX()(); }
    bool ReserveFrameUniqueGroup(const std::string& groupName); // false if already taken in this frame
    const SoundGroupSource* GetGroupSource(SoundGroup group) const;
    Held<Sound> GetButtonPressSound(ButtonSoundType type) const;
    Held<Sound> GetButtonReleaseSound(ButtonSoundType type) const;
    Held<Sound> GetTransitionShowSound(TransitionSoundType type) const;
    Held<Sound> GetTransitionHideSound(TransitionSoundType type) const;

    // ---- music and stings
    void PlayMusic(const Held<Sound>& sound, bool syncTime); // with `syncTime` it starts where the old one is
    void StopMusic();
    void SetMusicVolumeScale(float scale);
    Ref<MusicLayer> GetCurrentMusicLayer() const { return m_currentMusicLayer; }
    void PlaySting(const Held<Sound>& sound, bool loop);
    void StopSting(const Held<Sound>& sound); // null stops whichever is playing
    bool IsPlayingSting() const;

    // ---- the mixer. A request holds until the same id asks for something else.
    float GetMixerParameter(const std::string& name) const;
    void SetMixerParameter(const std::string& name, float value);
    void DuckChannel(DuckGroup group, const std::string& requestId, float volume);
    void SetMusicLowpass(const std::string& requestId, bool enableLowpass, bool snapToValue);

    void OnCreate() override;
    void Start() override;
    void Update() override;
    void LateUpdate() override { m_frameUniqueGroups.clear(); }

    Held<engine::SoundMixer> audioMixer;
    std::vector<Held<AudioSourceSettings>> allAudioSourceSettings;
    std::vector<DuckGroupConfig> duckGroupConfigs;
    Held<Sound> enableSfxSound;
    Held<engine::Template> layerPrefab;
    std::vector<ButtonSoundMapping> buttonSounds;
    std::vector<TransitionSoundMapping> transitionSounds;
    float musicVolume = 0.7f, stingVolume = 0.7f;
    float duckDuration = 1, fadeInDuration = 0, fadeOutDuration = 1, crossFadeDuration = 0.5f,
          stingFadeOutDuration = 0.5f;
    int syncDelaySamples = 700;
    std::string musicLowpassParameter = "LowpassCutoff";
    float musicLowpassDisabledValue = 22000, musicLowpassEnabledValue = 2000, musicLowpassTransitionDuration = 1;

private:
    void PlayClip(const Clip& clip, SoundGroup group);
    float MusicVolume() const { return musicVolume * m_musicVolumeScale; }
    int SyncedStart() const;
    void SwitchToNextMusic();
    void UpdateMusic();
    void UpdateDuckTargets();
    void UpdateDuck(float seconds);
    void UpdateLowpass(float seconds);

    OrderedMap<SoundGroup, SoundGroupSource> m_soundGroups;
    bool m_sfxEnabled = true, m_musicEnabled = true, m_syncNextMusicLayer = false, m_isMusicLowpassEnabled = false;
    Ref<MusicLayer> stingLayer, m_currentMusicLayer, m_nextMusicLayer, m_lastMusicLayer;
    float m_musicVolumeScale = 1, m_lastMusicLowpassValue = 0;
    Clip m_lastMusicClip; // starts once music is on
    OrderedMap<std::string, bool> m_musicLowpassRequests;
    OrderedSet<std::string> m_frameUniqueGroups;
    std::vector<DuckGroupInstance> m_duckGroupInstances;
};
