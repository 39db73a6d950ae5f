// A small sound system for a scene that contains it (the template "GateSounds"): a listener with one source for music
// and one for ambience, and the sounds of buttons. Its user gives the sources their clips and sets the ready flags.
#pragma once
#include "game/framework/core/SingletonBehaviour.h"
#include "game/shelf/sound/GateSoundSet.h"

class GateSoundManager : public SingletonBehaviour<GateSoundManager> {
public:
    // Preferences; anything but 0 means off.
    static constexpr const char *KEY_SoundOnOff = "KEY_SoundOnOff", *KEY_MusicOnOff = "KEY_MusicOnOff",
                                *KEY_AutoOnOff = "KEY_AutoOnOff";
    static int GetConfigInt(const std::string& key);            // a missing one is stored as 0
    static std::string GetConfigString(const std::string& key); // a missing one is stored as ""

    void PlayButtonHover(SceneObject* obj, bool isHover);
    void PlayButtonClick(SceneObject* obj);
    void PlayButtonPress(SceneObject* obj, bool isOver);

    // Fades out the current music. It loads nothing.
    void PlayeMusic(const std::string& MusicBundleName, bool loop, float fadeTime);
    void StopMusic();
    Routine LoadAndPlayMusic(std::string name, bool loop, float fadeTime);
    Routine LoadAndPlayGameAmb();
    void PlayFadeAudio(Ref<engine::SoundSource> source, bool In, float time);
    Routine FadeAudioSource(Ref<engine::SoundSource> source, bool In, float time);

    void OnCreate() override; // unlike other singletons, it is destroyed with its scene
    void Update() override;

    float MainSoundVolume = 1, MainMusicVolume = 1;
    Ref<engine::SoundSource> m_MusicSource, m_AmbSource;
    bool ReadyToPlayMusic = false, ReadyToPlayAmb = false, StopCurrentMusic = false;
    float fadeVolume = 0, fadeInTime = 1, fadeOutTime = 1; // the last two are speeds, per second
    Ref<SceneObject> listener, followThing, lastHoverObj;
    std::string curMusicName;
    Ref<GateSoundSet> uiSounds;

private:
    void FadeMusic();
    void ApplyVolumes();
};
