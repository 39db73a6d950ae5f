// One track of the layered music, beside its sound source. It plays silently from its preload on, and fades in real
// time.
#pragma once
#include "engine/sound/SoundSource.h"
#include "game/Common.h"

class MusicLayer : public Component {
public:
    enum class State {
        None,
        WaitingToPlay,
        FadingIn,
        Playing,
        FadingOutToStop,
        FadingOutToPause,
        FadingOutToDuck,
        Muted
    };

    void Preload(Held<engine::SoundClip> clip, bool loop, float targetVolume);
    void Play(float fadeDuration, int timeInSamples);
    void Play(float fadeDuration);
    void Stop(float fadeDuration);
    void Pause(float fadeDuration);                  // fades out, then waits to play again
    void Duck(float fadeDuration, float duckVolume); // fades to that volume, then waits to play again
    void Mute();
    void SetVolume(float volume);
    void Update() override;

    engine::SoundSource& Source() const;
    Held<engine::SoundClip> GetClip() const { return Source().clip; }
    bool IsWaitingToPlay() const { return m_state == State::WaitingToPlay && Source().Playing(); }
    bool IsFadingIn() const { return m_state == State::FadingIn; }
    bool IsFadingInOrPlaying() const { return IsFadingIn() || m_state == State::Playing; }
    bool IsStopped() const { return !IsFadingInOrPlaying() && m_state != State::WaitingToPlay; }
    float Volume() const { return m_volume; }
    int NumberOfPlays() const { return m_numberOfPlays; }

private:
    void BeginFade(float duration, State state);
    void FadeOut(float duration, State state);
    bool FadeTowards(float target); // true once it is there
    void CountLoops();

    float m_volume = 0, m_startVolume = 0, m_fadeDuration = 0;
    double m_fadeStartTime = 0;
    State m_state = State::None;
    int m_numberOfPlays = 0, m_lastSamples = 0;
};
