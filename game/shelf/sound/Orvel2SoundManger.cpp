#include "game/shelf/sound/Orvel2SoundManger.h"

#include "engine/base/Random.h"
#include "engine/io/Preferences.h"
#include "engine/object/Time.h"
#include "engine/picture/Camera.h"

using engine::LogInfo, engine::LogWarning, engine::Preferences;
using Self = Orvel2SoundManger;

CLASS(Self, Base<Component>, Member<&Self::audioMixer>, Member<&Self::allAudioSourceSettings>,
      Member<&Self::duckGroupConfigs>, Member<&Self::enableSfxSound>, Member<&Self::layerPrefab>,
      Member<&Self::buttonSounds>, Member<&Self::transitionSounds>, Member<&Self::musicVolume>,
      Member<&Self::stingVolume>, Member<&Self::duckDuration>, Member<&Self::fadeInDuration>,
      Member<&Self::fadeOutDuration>, Member<&Self::crossFadeDuration>, Member<&Self::stingFadeOutDuration>,
      Member<&Self::syncDelaySamples>, Member<&Self::musicLowpassParameter>, Member<&Self::musicLowpassDisabledValue>,
      Member<&Self::musicLowpassEnabledValue>, Member<&Self::musicLowpassTransitionDuration>);

static constexpr const char *SfxOff = "SFXDisabled", *MusicOff = "MusicDisabled";

// Moves `value` towards `target`, at a speed that covers `range` in `duration` seconds. False if it was there already.
static bool Approach(float& value, float target, float range, float seconds, float duration) {
    if (value == target) return false;
    const float step = duration > 0 ? std::abs(range) * seconds / duration : std::abs(target - value);
    value = value < target ? std::min(value + step, target) : std::max(value - step, target);
    return true;
}

template <class T> static const T& AnyOf(const std::vector<T>& list) {
    return list[size_t(engine::effectRandom.Int(0, int(list.size())))];
}

template <class Mapping>
static Held<Sound> Mapped(const std::vector<Mapping>& list, auto type, Held<Sound> Mapping::* sound) {
    const auto found = std::ranges::find(list, type, &Mapping::type);
    return found == list.end() ? nullptr : (*found).*sound;
}

Ref<Self>& Orvel2SoundManger::Instance() {
    static PerGame<Ref<Self>> instance;
    return *instance;
}

Signal<>& Orvel2SoundManger::StopSFX() {
    static PerGame<Signal<>> stop;
    return *stop;
}

// ---- life cycle

void Orvel2SoundManger::OnCreate() {
    Instance() = this;
    for (auto& settings : allAudioSourceSettings) {
        SceneObject& object =
            SceneObject::Make(Format("SoundGroup_{0}", engine::NameOfValue(settings->soundGroup)), &Owner());
        m_soundGroups[settings->soundGroup] = {&settings->CreateSource(object), settings};
    }
    for (auto& config : duckGroupConfigs) m_duckGroupInstances.push_back({config});
    auto layer = [this](const char* name) {
        SceneObject& copy = layerPrefab->Copy();
        copy.SetName(name);
        return copy.Get<MusicLayer>();
    };
    stingLayer = layer("stingLayer");
    m_currentMusicLayer = layer("currentMusicLayer");
    m_nextMusicLayer = layer("nextMusicLayer");
    m_lastMusicLayer = layer("lastMusicLayer");
    m_sfxEnabled = m_musicEnabled = false;
}

void Orvel2SoundManger::Start() {
    if (auto* camera = engine::Camera::Main()) {
        for (auto& layer : {stingLayer, m_currentMusicLayer, m_nextMusicLayer, m_lastMusicLayer})
            layer->GetTransform().SetParent(&camera->GetTransform());
        GetTransform().SetParent(&camera->GetTransform());
    }
    m_sfxEnabled = Preferences::GetInt(SfxOff) == 0;
    m_musicEnabled = Preferences::GetInt(MusicOff) == 0;
    UpdateDuckTargets();
    UpdateDuck(duckDuration);
    m_lastMusicLowpassValue = musicLowpassDisabledValue;
}

void Orvel2SoundManger::Update() {
    if (stingLayer->IsWaitingToPlay()) {
        m_currentMusicLayer->Pause(0);
        m_nextMusicLayer->Pause(0);
        m_lastMusicLayer->Mute();
        stingLayer->Play(0, 0);
    } else if (!stingLayer->IsFadingInOrPlaying()) {
        UpdateMusic();
    } else if (!m_musicEnabled) {
        stingLayer->Stop(fadeOutDuration);
    }
    UpdateDuck(engine::Time::RealDelta());
    UpdateLowpass(engine::Time::RealDelta());
}

// ---- the switches

void Orvel2SoundManger::SetMusicEnabled(bool on) {
    m_musicEnabled = on;
    Preferences::SetInt(MusicOff, !on);
}

void Orvel2SoundManger::SetSFXEnabled(bool on) {
    const bool was = std::exchange(m_sfxEnabled, on);
    Preferences::SetInt(SfxOff, !on);
    UpdateDuckTargets();
    if (was || !on) return;
    UpdateDuck(duckDuration);
    PlaySound(enableSfxSound, SoundGroup::UI);
}

// ---- effects

void Orvel2SoundManger::PlayClip(const Clip& clip, SoundGroup group) {
    if (!clip) return;
    const SoundGroupSource* source = GetGroupSource(group);
    if (!source) return LogWarning("No group source for sound group: {0}", engine::NameOfValue(group));
    source->audioSource->loop = false;
    source->audioSource->PlayOnce(clip);
}

void Orvel2SoundManger::PlaySound(const Held<Sound>& sound, SoundGroup group) {
    if (sound) PlayClip(sound->clip, group);
}

void Orvel2SoundManger::PlaySound(const Clip& clip, SoundGroup group) {
    if (clip) LogWarning("@DEPRECATED: PlaySound(AudioClip clip)  with clip: {0}", clip->name);
    PlayClip(clip, group);
}

void Orvel2SoundManger::PlayRandomSound(const std::vector<Held<Sound>>& sounds, SoundGroup group) {
    if (!sounds.empty()) PlaySound(AnyOf(sounds), group);
}

void Orvel2SoundManger::PlayRandomSound(const std::vector<Clip>& clips, SoundGroup group) {
    LogWarning("@DEPRECATED: PlayRandomSound(AudioClip[] clips)");
    if (!clips.empty()) PlayClip(AnyOf(clips), group);
}

bool Orvel2SoundManger::ReserveFrameUniqueGroup(const std::string& groupName) {
    if (m_frameUniqueGroups.contains(groupName)) return false;
    m_frameUniqueGroups.insert(groupName);
    return true;
}

const Self::SoundGroupSource* Orvel2SoundManger::GetGroupSource(SoundGroup group) const {
    const auto found = m_soundGroups.find(group);
    return found == m_soundGroups.end() ? nullptr : &found->second;
}

Held<Sound> Orvel2SoundManger::GetButtonPressSound(ButtonSoundType type) const {
    return Mapped(buttonSounds, type, &ButtonSoundMapping::onPress);
}
Held<Sound> Orvel2SoundManger::GetButtonReleaseSound(ButtonSoundType type) const {
    return Mapped(buttonSounds, type, &ButtonSoundMapping::onRelease);
}
Held<Sound> Orvel2SoundManger::GetTransitionShowSound(TransitionSoundType type) const {
    return Mapped(transitionSounds, type, &TransitionSoundMapping::onShow);
}
Held<Sound> Orvel2SoundManger::GetTransitionHideSound(TransitionSoundType type) const {
    return Mapped(transitionSounds, type, &TransitionSoundMapping::onHide);
}

// ---- music

void Orvel2SoundManger::PlayMusic(const Held<Sound>& sound, bool syncTime) {
    const Clip& clip = sound->clip;
    if (!m_musicEnabled) {
        m_lastMusicClip = clip;
        return;
    }
    if (m_currentMusicLayer->IsFadingInOrPlaying() && m_currentMusicLayer->GetClip() == clip) {
        LogInfo("Already playing music: {0}", clip->name);
        return m_currentMusicLayer->SetVolume(MusicVolume());
    }
    const bool stopped = m_currentMusicLayer->IsStopped();
    LogInfo("Preloading music: {0}, sync time: {1}, is stopped: {2}", clip->name, syncTime, stopped);
    m_nextMusicLayer->Preload(clip, true, MusicVolume());
    m_syncNextMusicLayer = syncTime && !stopped;
}

void Orvel2SoundManger::StopMusic() {
    m_nextMusicLayer->Stop(fadeOutDuration);
    m_currentMusicLayer->Stop(fadeOutDuration);
    m_lastMusicClip = nullptr;
}

void Orvel2SoundManger::SetMusicVolumeScale(float scale) {
    if (!m_musicEnabled) return;
    m_musicVolumeScale = scale;
    for (auto& layer : {m_currentMusicLayer, m_nextMusicLayer, m_lastMusicLayer}) layer->SetVolume(MusicVolume());
}

int Orvel2SoundManger::SyncedStart() const {
    const Clip playing = m_currentMusicLayer->GetClip();
    const int count = m_nextMusicLayer->GetClip()->SampleCount();
    if (!m_syncNextMusicLayer || !playing || count < 1) return 0;
    int position = m_currentMusicLayer->Source().PositionInSamples() + syncDelaySamples;
    if (position < 0) position += playing->SampleCount();
    while (position > count) position -= count;
    return position;
}

void Orvel2SoundManger::SwitchToNextMusic() {
    const int position = SyncedStart();
    const bool crosses = m_currentMusicLayer->IsFadingInOrPlaying();
    if (crosses) m_currentMusicLayer->Stop(crossFadeDuration);
    LogInfo("Switching to next music: {0} at samples: {1}", m_nextMusicLayer->GetClip()->name, position);
    m_nextMusicLayer->Play(crosses ? crossFadeDuration : fadeInDuration, position);

    const auto old = std::exchange(m_currentMusicLayer, m_nextMusicLayer);
    m_nextMusicLayer = std::exchange(m_lastMusicLayer, old);
    if (old->IsWaitingToPlay()) old->Stop(0);
}

void Orvel2SoundManger::UpdateMusic() {
    if (!m_musicEnabled) {
        if (!m_currentMusicLayer->IsFadingInOrPlaying()) return;
        m_lastMusicClip = m_currentMusicLayer->GetClip();
        m_currentMusicLayer->Stop(fadeOutDuration);
    } else if (m_nextMusicLayer->IsWaitingToPlay()) {
        SwitchToNextMusic();
    } else if (m_currentMusicLayer->IsWaitingToPlay()) {
        m_currentMusicLayer->Play(fadeInDuration, 0);
    } else if (m_lastMusicClip) {
        m_nextMusicLayer->Preload(std::exchange(m_lastMusicClip, nullptr), true, MusicVolume());
    }
}

void Orvel2SoundManger::PlaySting(const Held<Sound>& sound, bool loop) {
    if (m_musicEnabled) stingLayer->Preload(sound->clip, loop, stingVolume);
}

void Orvel2SoundManger::StopSting(const Held<Sound>& sound) {
    if (!sound || !sound->clip || stingLayer->GetClip() == sound->clip) stingLayer->Stop(stingFadeOutDuration);
}

bool Orvel2SoundManger::IsPlayingSting() const {
    return stingLayer && (stingLayer->IsFadingInOrPlaying() || stingLayer->IsWaitingToPlay());
}

// ---- the mixer

float Orvel2SoundManger::GetMixerParameter(const std::string& name) const { return audioMixer->Get(name); }
void Orvel2SoundManger::SetMixerParameter(const std::string& name, float value) { audioMixer->Set(name, value); }

void Orvel2SoundManger::DuckChannel(DuckGroup group, const std::string& requestId, float volume) {
    const auto found = std::ranges::find(m_duckGroupInstances, group, [](auto& one) { return one.config.duckGroup; });
    if (found == m_duckGroupInstances.end()) return;
    found->duckRequests[requestId] = volume;
    UpdateDuckTargets();
}

void Orvel2SoundManger::UpdateDuckTargets() {
    for (auto& channel : m_duckGroupInstances) {
        channel.targetVolume = m_sfxEnabled ? 1 : 0;
        for (auto& [id, volume] : channel.duckRequests) channel.targetVolume = std::min(channel.targetVolume, volume);
    }
}

void Orvel2SoundManger::UpdateDuck(float seconds) {
    for (auto& channel : m_duckGroupInstances)
        if (Approach(channel.currentVolume, channel.targetVolume, 1, seconds, duckDuration))
            SetMixerParameter(channel.config.volumeParameter,
                              20 * std::log10(std::clamp(channel.currentVolume, 0.0001f, 1.0f)));
}

void Orvel2SoundManger::SetMusicLowpass(const std::string& requestId, bool enableLowpass, bool snapToValue) {
    m_musicLowpassRequests[requestId] = enableLowpass;
    m_isMusicLowpassEnabled = std::ranges::any_of(m_musicLowpassRequests, [](auto& request) { return request.second; });
    if (snapToValue) UpdateLowpass(musicLowpassTransitionDuration);
}

void Orvel2SoundManger::UpdateLowpass(float seconds) {
    const float target = m_isMusicLowpassEnabled ? musicLowpassEnabledValue : musicLowpassDisabledValue;
    const float range = musicLowpassDisabledValue - musicLowpassEnabledValue;
    if (Approach(m_lastMusicLowpassValue, target, range, seconds, musicLowpassTransitionDuration))
        SetMixerParameter(musicLowpassParameter, m_lastMusicLowpassValue);
}
