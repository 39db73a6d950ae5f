#include "game/shelf/sound/SoundEffect.h"

#include "engine/base/Random.h"
#include "game/shelf/sound/Orvel2SoundManger.h"

using engine::effectRandom, engine::SoundSource;

CLASS(SoundEffect, Base<Component>, Member<&SoundEffect::audioSourceSettings>, Member<&SoundEffect::sound>,
      Member<&SoundEffect::playOnAwake>, Member<&SoundEffect::loop>, Member<&SoundEffect::startAtRandomPos>,
      Member<&SoundEffect::volume>, Member<&SoundEffect::frameUniqueGroup>);
CLASS(PreloadedAudioSource, Base<Component>, Call<&PreloadedAudioSource::Play>);

void SoundEffect::OnCreate() {
    m_audio = &audioSourceSettings->CreateSource(Owner());
    m_audio->loop = loop;
    m_audio->volume *= volume;
}

void SoundEffect::OnEnable() {
    if (playOnAwake) CallAfter(0, {this, [this] { PlaySound(); }}, "PlaySound");
    Orvel2SoundManger::StopSFX().Add(Action<>::Of<&SoundEffect::StopSound>(this));
}

void SoundEffect::OnDisable() {
    Orvel2SoundManger::StopSFX().RemoveOwner(this);
    CancelTimer();
    waiting_.Stop();
}

void SoundEffect::PlaySound() {
    if (sound) PlaySound(sound);
}

void SoundEffect::PlaySound(const Held<Sound>& played) {
    if (!Orvel2SoundManger::Instance() || !played || !played->clip) return;
    if (m_audio->loop && m_audio->Playing()) return m_audio->PlayOnce(played->clip);
    if (!frameUniqueGroup.empty()) {
        waiting_ = StartRoutine(PlayInAFreeFrame(played->clip));
        return;
    }
    m_audio->clip = played->clip;
    m_audio->Play();
    if (startAtRandomPos) m_audio->SetPositionInSamples(effectRandom.Int(0, played->clip->SampleCount()));
}

Routine SoundEffect::PlayInAFreeFrame(Held<engine::SoundClip> clip) {
    const std::string name = sound ? sound->name : "";
    for (int attempt = 0; attempt < 200; ++attempt) {
        if (!Orvel2SoundManger::Instance()->ReserveFrameUniqueGroup(frameUniqueGroup)) {
            co_await NextFrame();
            continue;
        }
        if (m_audio->loop || m_audio->Playing()) {
            engine::LogWarning("[Audio] Sound effect [{0}] in frame unique group [{1}] was already looping or playing",
                               name, frameUniqueGroup);
            m_audio->Stop();
            m_audio->loop = false;
        }
        m_audio->clip = clip;
        m_audio->Play();
        co_return;
    }
    engine::LogWarning("[Audio] Could not play sound [{0}] in frame unique group [{1}], ran out of attempts", name,
                       frameUniqueGroup);
}

void SoundEffect::PlayRandomSound(const std::vector<Held<Sound>>& sounds) {
    if (!sounds.empty()) PlaySound(sounds[size_t(effectRandom.Int(0, int(sounds.size())))]);
}

void SoundEffect::StopSound() { m_audio->Stop(); }

void PreloadedAudioSource::OnCreate() {
    m_volume = std::exchange(engine::Checked(Owner().Get<SoundSource>())->volume, 0);
}

void PreloadedAudioSource::Play() {
    auto& source = *engine::Checked(Owner().Get<SoundSource>());
    source.volume = m_volume;
    source.Play();
}
