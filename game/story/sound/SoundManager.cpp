#include "game/story/sound/SoundManager.h"

#include "engine/content/Assets.h"
#include "engine/io/Preferences.h"
#include "engine/sound/SoundSource.h"
#include "game/assets/loading/AssetHolder.h"
#include "game/assets/loading/AssetInfoManager.h"
#include "game/assets/loading/LoadEvent.h"
#include "game/assets/loading/ResManager.h"
#include "game/config/rows/StoryRows.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/Constants.h"
#include "game/platform/GameSetting.h"
#include "game/story/sound/AudioFadeInOut.h"

#include <algorithm>

using engine::Preferences, engine::SoundClip, engine::SoundSource;
using TolvanEngine::AudioFadeInOut;

CLASS(SoundManager, Base<BaseMono>,
      KEEPS(SoundManager, audioMixer, dic_audioSource, m_TypeHolderDic, dic_audioMute, dic_audioVolume, shotAudioTypes,
            MusicFade, m_dialogSoundIDs, m_dialogCoroutin),
      Call<&SoundManager::Play>, Call<&SoundManager::StopAudio>, Call<&SoundManager::StopPlayByType>,
      Call<&SoundManager::StopAllAudio>, Call<&SoundManager::StopBgm>, Call<&SoundManager::IsMute>,
      Call<&SoundManager::Sound_ON_OFF>);

static constexpr int Effects = 1, Music = 3, Dialog = 5, Looped = 6, Cutting = 100; // types
static constexpr const char *OnKey = SystemConst::SOUND_ON_TYPE, *VolumeKey = SystemConst::SOUND_VOLUME_TYPE;

static int GroupOf(int type) { return type == Music ? Music : Effects; }
static std::string KeyOf(const char* key, int number) { return key + std::to_string(number); }
static Held<SoundClip> ClipOf(const Ptr<AssetHolder>& holder) {
    return holder ? dynamic_cast<SoundClip*>(holder->asset.get()) : nullptr;
}

SoundManager::SoundManager() = default;
SoundManager::~SoundManager() = default;

void SoundManager::Start() {
    HOOK(this);
    audioMixer = engine::Assets::Load<engine::SoundMixer>("W5_AudioMixer");
}

void SoundManager::OnDestroyBefore() {
    HOOK(this);
    ClearAll();
}

// ---- playing

void SoundManager::Play(int audioID) {
    HOOK(this, audioID);
    const Ptr<SoundData> row = Tol::inst().GetExcelData<SoundData>(audioID);
    if (!row || row->cn.empty()) return;
    if (!AssetInfoManager::Instance()->IsHaveAsset(row->cn))
        return engine::LogError("找不到资源 {0},请检查资源或者生成资源列表", row->cn);
    const int type = row->type;
    SoundSource& source = m_audioSource(type);
    source.volume = Volume(type) * row->volume;

    const bool shot = std::ranges::count(shotAudioTypes, type) > 0;
    if (shot && IsMute(type)) return;
    if (type > Cutting) source.Stop();
    if (Held<SoundClip> clip = ClipOf(TypeHolder(type)); !shot && clip && clip->name == row->cn) {
        if (source.clip != clip) {
            source.Stop();
            source.clip = clip;
        }
        return TypePlay(type);
    }
    auto event = engine::New<LoadEvent>(Value::List{row, stops_[type]});
    event->ParamSet(shot ? Action<Ptr<LoadEvent>>::Of<&SoundManager::ShotLoaded>(this)
                         : Action<Ptr<LoadEvent>>::Of<&SoundManager::ClipLoaded>(this),
                    this);
    Tol::inst().resManager->LoadRes(row->cn, event, LoadingPriority::MIDDLE, &typeid(SoundClip));
}

bool SoundManager::IsLate(const LoadEvent& event) {
    return event.m_param.at(1).To<int>() != stops_[event.m_param.at(0).To<Ptr<SoundData>>()->type];
}

void SoundManager::ShotLoaded(Ptr<LoadEvent> event) {
    HOOK(this, event);
    if (IsLate(*event)) return;
    const auto row = event->m_param.at(0).To<Ptr<SoundData>>();
    m_audioSource(row->type).PlayOnce(ClipOf(event->m_AssetHolder), row->volume);
}

void SoundManager::ClipLoaded(Ptr<LoadEvent> event) {
    HOOK(this, event);
    if (IsLate(*event)) return;
    const auto row = event->m_param.at(0).To<Ptr<SoundData>>();
    const int type = row->type;
    SoundSource& source = m_audioSource(type);
    source.Stop();
    event->m_AssetHolder->RefUp(this); // before the old clip is released, which may be the same
    LetGo(type);
    if (type == Dialog) m_dialogCoroutin.Stop();
    m_TypeHolderDic[type] = event->m_AssetHolder;
    source.clip = ClipOf(event->m_AssetHolder);
    source.volume = Volume(type) * row->volume;
    TypePlay(type);
}

void SoundManager::TypePlay(int soundType) {
    HOOK(this, soundType);
    SoundSource& source = m_audioSource(soundType);
    if (!source.clip || source.Playing()) return;
    source.loop = soundType == Music || soundType == Looped;
    source.Play();
    if (soundType == Dialog) {
        m_dialogCoroutin.Stop();
        m_dialogCoroutin = StartRoutine(WaitAutoNext(source.clip->Length()));
    }
    if (soundType == Music && MusicFade) MusicFade->FadeIn();
}

// ---- stopping

void SoundManager::StopAudio(int audioID) {
    HOOK(this, audioID);
    const Ptr<SoundData> row = Tol::inst().GetExcelData<SoundData>(audioID);
    if (!row || row->cn.empty()) return;
    SoundSource& source = m_audioSource(row->type);
    if (source.clip && source.clip->name == row->cn) source.Stop();
}

void SoundManager::StopPlayByType(int soundType) {
    HOOK(this, soundType);
    if (soundType == Dialog) {
        m_dialogCoroutin.Stop();
        if (m_dialogSoundIDs) m_dialogSoundIDs->clear();
    }
    ++stops_[soundType];
    m_audioSource(soundType).Stop();
    LetGo(soundType);
}

void SoundManager::StopAllAudio() {
    HOOK(this);
    for (auto& [_, source] : dic_audioSource)
        if (source) source->Stop();
}

void SoundManager::ClearAll() {
    HOOK(this);
    StopAllAudio();
    while (!m_TypeHolderDic.empty()) LetGo(m_TypeHolderDic.begin()->first);
}

void SoundManager::LetGo(int soundType) {
    auto held = m_TypeHolderDic.find(soundType);
    if (held == m_TypeHolderDic.end()) return;
    const Ptr<AssetHolder> holder = held->second;
    m_TypeHolderDic.erase(held);
    if (auto source = dic_audioSource[soundType]) source->clip = nullptr;
    holder->RefDown(this);
}

// ---- music

void SoundManager::StopBgm() {
    HOOK(this);
    if (m_audioSource(Music).Playing() && MusicFade) MusicFade->FadeOut();
}

void SoundManager::ReplayBGM() {
    HOOK(this);
    m_audioSource(Music).SetPosition(0);
}

void SoundManager::BGMMute() {
    HOOK(this);
    m_audioSource(Music).mute = true;
}

void SoundManager::BGM_No_Mute() {
    HOOK(this);
    m_audioSource(Music).mute = IsMute(Music);
}

// ---- voices

void SoundManager::AddNextDialogSound(Ptr<std::vector<int>> soundIDs) {
    HOOK(this, soundIDs);
    m_dialogSoundIDs = std::move(soundIDs);
}

void SoundManager::StopDialog() {
    HOOK(this);
    StopPlayByType(Dialog);
}

Routine SoundManager::WaitAutoNext(float time) {
    HOOK_ROUTINE(this, time);
    co_await Seconds(time);
    if (!m_dialogSoundIDs || m_dialogSoundIDs->empty()) {
        Notify(NotifyConst::DIALOG_AUDIO_END);
        co_return;
    }
    const int next = m_dialogSoundIDs->front();
    m_dialogSoundIDs->erase(m_dialogSoundIDs->begin());
    // In a fast battle the last voice may still be playing. Then Play would ignore the same clip.
    m_audioSource(Dialog).Stop();
    Play(next);
}

// ---- settings

bool SoundManager::IsMute(int type) {
    HOOK_RETURN(this, type);
    const int group = GroupOf(type);
    auto [known, isNew] = dic_audioMute.try_emplace(group);
    if (isNew) known->second = Preferences::GetInt(KeyOf(OnKey, group), 1) == 0;
    return known->second;
}

float SoundManager::Volume(int type) {
    HOOK_RETURN(this, type);
    const int group = GroupOf(type);
    auto [known, isNew] = dic_audioVolume.try_emplace(group);
    if (isNew) known->second = Preferences::GetFloat(KeyOf(VolumeKey, group), 1);
    return known->second;
}

void SoundManager::Sound_ON_OFF(int type, bool isMute) {
    HOOK(this, type, isMute);
    dic_audioMute[type] = isMute;
    m_audioSource(type).mute = isMute;
    for (auto& [other, source] : dic_audioSource)
        if (type == Effects && source && GroupOf(other) == Effects) source->mute = isMute;
    Preferences::SetInt(KeyOf(OnKey, type), !isMute);
}

void SoundManager::Sound_Volume(int type, float volume) {
    HOOK(this, type, volume);
    const float before = Volume(type);
    SoundSource& source = m_audioSource(type);
    source.volume = volume == before || before == 0 ? volume : source.volume / before * volume;
    dic_audioVolume[type] = volume;
    Preferences::SetFloat(KeyOf(VolumeKey, type), volume);
}

// ---- channels

SoundSource& SoundManager::m_audioSource(int type) {
    HOOK_RETURN(this, type);
    if (auto known = dic_audioSource.find(type); known != dic_audioSource.end() && known->second) return *known->second;
    Ref<SceneObject> channels = Owner().Find("audioLive");
    if (!channels) channels = &SceneObject::Make("audioLive", &Owner());
    SceneObject& channel = SceneObject::Make("AudioSource_" + std::to_string(type), channels.get());
    SoundSource& source = channel.Add<SoundSource>();
    dic_audioSource[type] = &source;
    source.volume = Volume(type);
    if (auto setting = GameSetting::Instance()) {
        auto group = std::ranges::find(setting->AudioGroups, type, &AudioMixGroupSetting::audioType);
        if (group != setting->AudioGroups.end()) source.group = group->group;
    }
    if (type == Music) {
        MusicFade = &channel.Add<AudioFadeInOut>();
        MusicFade->FadeInDuration = MusicFade->FadeOutDuration = 1;
    }
    source.mute = IsMute(type);
    return source;
}

Ptr<AssetHolder> SoundManager::TypeHolder(int soundType) const {
    HOOK_RETURN(this, soundType);
    auto held = m_TypeHolderDic.find(soundType);
    return held == m_TypeHolderDic.end() ? nullptr : held->second;
}
