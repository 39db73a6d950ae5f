#include "game/shelf/sound/GateSoundSet.h"

#include "engine/base/Random.h"
#include "game/shelf/sound/GateSoundManager.h"

using engine::SoundSource;

CLASS(GateSoundSet, Base<Component>, Member<&GateSoundSet::m_audioGroups>, Member<&GateSoundSet::m_pitchRange>,
      Member<&GateSoundSet::m_rolloffDistance>, Member<&GateSoundSet::m_rolloffMode>);

static float MainVolume() { return GateSoundManager::Instance()->MainSoundVolume; }

// ---- on a new object

Ref<SoundSource> GateSoundSet::Play(const std::string& GroupName, SceneObject& sourceObject, bool attachToObject) {
    return Play(GroupName, sourceObject, MainVolume(), false, attachToObject);
}

Ref<SoundSource> GateSoundSet::PlayLoop(const std::string& GroupName, SceneObject& sourceObject) {
    return Play(GroupName, sourceObject, MainVolume(), true);
}

Ref<SoundSource> GateSoundSet::Play(const std::string& GroupName, SceneObject& sourceObject, float volume, bool loop,
                                    bool attachToObject) {
    const Source source = Play(GroupName, sourceObject.GetTransform().Position(), volume, loop);
    if (!source) return nullptr;
    if (attachToObject) source->GetTransform().SetParent(&sourceObject.GetTransform());
    source->Owner().SetName(source->Name() + " Spawned from " + sourceObject.Name());
    return source;
}

Ref<SoundSource> GateSoundSet::Play(const std::string& GroupName, Vector3 position) {
    return Play(GroupName, position, MainVolume());
}

Ref<SoundSource> GateSoundSet::Play(const std::string& GroupName, Vector3 position, float volume, bool loop) {
    if (!SetCurrentGroup(GroupName)) return nullptr;
    SceneObject& object = SceneObject::Make("AudioSource");
    object.GetTransform().SetPosition(position);
    auto& source = object.Add<SoundSource>();
    source.loop = loop;
    Play(&source, volume);
    object.SetName(
        Format("AudioSource: {0}{1}]", loop ? ", Looping clip[" : "Clip[", source.clip ? source.clip->name : "null"));
    if (!source.clip) {
        Destroy(&object);
        return nullptr;
    }
    if (!loop) source.CallAfter(source.clip->Length(), [&object] { Destroy(&object); });
    return &source;
}

// ---- the current group

bool GateSoundSet::SetCurrentGroup(const std::string& groupName) {
    const auto found = std::ranges::find(m_audioGroups, groupName, &GateSoundGroup::groupName);
    if (found != m_audioGroups.end()) m_currentGroup = size_t(found - m_audioGroups.begin());
    return found != m_audioGroups.end();
}

Held<engine::SoundClip> GateSoundSet::GetRandomClip() {
    std::vector<Held<engine::SoundClip>> clips;
    if (HasSounds()) clips = m_audioGroups.at(m_currentGroup).m_audioClips;
    std::erase_if(
        clips, [this, several = clips.size() > 1](auto& clip) { return !clip || (several && clip == m_currentClip); });
    m_currentClip = clips.empty() ? nullptr : clips[size_t(engine::effectRandom.Int(0, int(clips.size())))];
    return m_currentClip;
}

bool GateSoundSet::SetupAudioSource(SoundSource* source, float volume) {
    if (!source || !GetRandomClip()) return false;
    source->clip = m_currentClip;
    source->volume = m_audioGroups[m_currentGroup].Volume * volume;
    source->pitch = m_pitchRange.GetRandomValue();
    source->dopplerLevel = 0;
    source->minDistance = m_rolloffDistance.min;
    source->maxDistance = m_rolloffDistance.max;
    source->rolloff = m_rolloffMode;
    source->playOnCreate = false;
    return true;
}

void GateSoundSet::Play(SoundSource* source, float volume) {
    if (SetupAudioSource(source, volume)) source->Play();
}

void GateSoundSet::PlayOneShot(SoundSource* source, float volume) {
    if (SetupAudioSource(source, volume)) source->PlayOnce(m_currentClip);
}
