#include "game/shelf/sound/GateSoundManager.h"

#include "engine/io/Preferences.h"
#include "engine/object/Time.h"

using engine::Preferences, engine::SoundSource, engine::Time;

CLASS(GateSoundManager, Base<Component>, Member<&GateSoundManager::followThing>, Member<&GateSoundManager::fadeInTime>,
      Member<&GateSoundManager::fadeOutTime>);

int GateSoundManager::GetConfigInt(const std::string& key) {
    if (!Preferences::Has(key)) Preferences::SetInt(key, 0);
    return Preferences::GetInt(key);
}

std::string GateSoundManager::GetConfigString(const std::string& key) {
    if (!Preferences::Has(key)) Preferences::SetText(key, "");
    return Preferences::GetText(key);
}

void GateSoundManager::OnCreate() {
    if (GetConfigInt(KEY_MusicOnOff)) MainMusicVolume = 0;
    if (GetConfigInt(KEY_SoundOnOff)) MainSoundVolume = 0;
    listener = &SceneObject::Make("Listener", &Owner());
    listener->Add<engine::SoundListener>();
    m_MusicSource = &listener->Add<SoundSource>();
    m_AmbSource = &listener->Add<SoundSource>();
    ApplyVolumes();
    uiSounds = Owner().Get<GateSoundSet>();
}

void GateSoundManager::ApplyVolumes() {
    m_MusicSource->volume = fadeVolume * MainMusicVolume;
    m_AmbSource->volume = MainSoundVolume;
}

void GateSoundManager::Update() {
    if (followThing) {
        listener->GetTransform().SetPosition(followThing->GetTransform().Position());
        listener->GetTransform().SetRotation(followThing->GetTransform().Rotation());
    }
    if (m_MusicSource->Playing()) FadeMusic();
    auto begin = [](bool& ready, SoundSource& source) {
        if (ready && !source.Playing() && source.clip) {
            source.Play();
            ready = false;
        }
    };
    begin(ReadyToPlayAmb, *m_AmbSource);
    begin(ReadyToPlayMusic, *m_MusicSource);
}

void GateSoundManager::FadeMusic() {
    fadeVolume = std::clamp(fadeVolume + Time::Delta() * (StopCurrentMusic ? -fadeOutTime : fadeInTime), 0.0f, 1.0f);
    if (StopCurrentMusic && fadeVolume == 0) {
        m_MusicSource->Stop();
        StopCurrentMusic = false;
    }
    ApplyVolumes();
}

// ---- music

void GateSoundManager::PlayeMusic(const std::string& MusicBundleName, bool loop, float fadeTime) {
    if (MusicBundleName == curMusicName) return;
    StopCurrentMusic = m_MusicSource->Playing();
    curMusicName = MusicBundleName;
    StartRoutine(LoadAndPlayMusic(MusicBundleName, loop, fadeTime));
}

Routine GateSoundManager::LoadAndPlayMusic(std::string name, bool, float) {
    ReadyToPlayMusic = false;
    co_await While([this, name] { return m_MusicSource->Playing() && curMusicName == name; });
}

Routine GateSoundManager::LoadAndPlayGameAmb() { co_return; }

void GateSoundManager::StopMusic() {
    curMusicName.clear();
    if (m_MusicSource->Playing()) StopCurrentMusic = true;
}

void GateSoundManager::PlayFadeAudio(Ref<SoundSource> source, bool In, float time) {
    StartRoutine(FadeAudioSource(source, In, time));
}

Routine GateSoundManager::FadeAudioSource(Ref<SoundSource> source, bool In, float time) {
    const float full = source->volume;
    for (float part = time > 0 ? 0 : 1; source; part = std::min(part + Time::Delta() / time, 1.0f)) {
        source->volume = full * (In ? part : 1 - part);
        if (part >= 1) co_return;
        co_await NextFrame();
    }
}

// ---- buttons

void GateSoundManager::PlayButtonHover(SceneObject* obj, bool isHover) { lastHoverObj = isHover ? obj : nullptr; }

void GateSoundManager::PlayButtonClick(SceneObject* obj) {
    lastHoverObj = obj;
    uiSounds->Play("ButtonClick", Owner());
}

void GateSoundManager::PlayButtonPress(SceneObject* obj, bool isOver) {
    lastHoverObj = obj;
    if (isOver) uiSounds->Play("ButtonPress", Owner());
}
