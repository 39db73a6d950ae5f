#include "game/shelf/sound/MusicLayer.h"

#include "engine/object/Time.h"

CLASS(MusicLayer, Base<Component>);

engine::SoundSource& MusicLayer::Source() const { return *engine::Checked(Owner().Get<engine::SoundSource>()); }

void MusicLayer::Preload(Held<engine::SoundClip> clip, bool loop, float targetVolume) {
    m_volume = targetVolume;
    m_startVolume = 0;
    m_numberOfPlays = m_lastSamples = 0;
    auto& source = Source();
    source.volume = 0;
    source.clip = std::move(clip);
    source.loop = loop;
    source.Play();
    m_state = State::WaitingToPlay;
}

void MusicLayer::Play(float fadeDuration, int timeInSamples) {
    const int count = GetClip() ? GetClip()->SampleCount() : 0;
    Source().SetPositionInSamples(count > 0 ? timeInSamples % count : 0);
    m_numberOfPlays = timeInSamples < count / 2;
    m_lastSamples = timeInSamples;
    Play(fadeDuration);
}

void MusicLayer::Play(float fadeDuration) { BeginFade(fadeDuration, State::FadingIn); }
void MusicLayer::Stop(float fadeDuration) { FadeOut(fadeDuration, State::FadingOutToStop); }

void MusicLayer::Pause(float fadeDuration) {
    if (IsFadingInOrPlaying()) FadeOut(fadeDuration, State::FadingOutToPause);
}

void MusicLayer::Duck(float fadeDuration, float duckVolume) {
    if (!IsFadingInOrPlaying()) return;
    m_volume = duckVolume;
    FadeOut(fadeDuration, State::FadingOutToDuck);
}

void MusicLayer::Mute() {
    m_state = State::Muted;
    Source().volume = 0;
}

void MusicLayer::SetVolume(float volume) {
    m_volume = volume;
    if (IsFadingInOrPlaying()) Source().volume = volume;
}

void MusicLayer::BeginFade(float duration, State state) {
    m_fadeDuration = duration;
    m_fadeStartTime = engine::Time::RealNow();
    m_state = state;
}

void MusicLayer::FadeOut(float duration, State state) {
    m_startVolume = Source().volume;
    BeginFade(duration, state);
}

// Fast at first and slow at the end, which sounds best.
bool MusicLayer::FadeTowards(float target) {
    const auto elapsed = float(engine::Time::RealNow() - m_fadeStartTime);
    const bool done = m_fadeDuration <= 0 || elapsed > m_fadeDuration;
    Source().volume = done ? target : std::lerp(m_startVolume, target, std::log10(1 + 9 * elapsed / m_fadeDuration));
    return done;
}

void MusicLayer::CountLoops() {
    const int position = Source().PositionInSamples();
    if (GetClip() && position < m_lastSamples - GetClip()->SampleCount() / 2) ++m_numberOfPlays;
    m_lastSamples = position;
}

void MusicLayer::Update() {
    switch (m_state) {
    case State::FadingIn:
        if (FadeTowards(m_volume)) m_state = State::Playing;
        return CountLoops();
    case State::Playing:
        if (Source().Playing() || Source().loop) return CountLoops();
        m_state = State::None;
        return;
    case State::FadingOutToStop:
        if (!FadeTowards(0)) return;
        Source().Stop();
        Source().clip = nullptr;
        m_state = State::None;
        return;
    case State::FadingOutToPause:
    case State::FadingOutToDuck:
        if (FadeTowards(m_state == State::FadingOutToDuck ? m_volume : 0)) m_state = State::WaitingToPlay;
        return;
    default: return;
    }
}
