// Plays a film into the raw image on the same object. Its events come in later frames, by real time, even without a
// window or a sound device: Prepare always leads to `prepared` or `failed`.
#pragma once
#include "engine/object/Component.h"
#include "engine/video/Film.h"

namespace engine {

class SoundSource;

class FilmPlayer : public Component {
public:
    Held<Film> film;
    bool playOnLoad = true; // can still be turned off before its first frame

    Signal<FilmPlayer&> prepared, started, ended;
    Signal<FilmPlayer&, std::string> failed; // with the reason

    void Prepare();
    void Play(); // prepares it first if needed
    void Stop(); // no event follows
    bool Playing() const { return state_ == State::Playing; }
    float Position() const; // seconds

    void Start() override;
    void Update() override;
    void OnDestroy() override { Stop(); }

private:
    enum class State { Idle, Preparing, Ready, Starting, Playing };
    void NextFrame(void (FilmPlayer::*then)()); // calls `then` in the next frame, unless stopped before
    void Open();
    void Begin();
    void Show();

    State state_ = State::Idle;
    bool playWhenReady_ = false;
    int turn_ = 0; // grows when pending calls are no longer valid
    double begun_ = 0;
    std::unique_ptr<Film::Reel> reel_;
    Ref<SoundSource> sound_;
};

} // namespace engine
