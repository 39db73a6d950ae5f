#include "engine/video/FilmPlayer.h"

#include "engine/content/Assets.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Time.h"
#include "engine/picture/Graphics.h"
#include "engine/sound/SoundSource.h"
#include "engine/ui/RawImage.h"

namespace engine {

void FilmPlayer::Start() {
    if (playOnLoad && state_ == State::Idle) Play();
}

void FilmPlayer::NextFrame(void (FilmPlayer::*then)()) { // also on an inactive object
    Assets::Later("a film", [] { return nullptr; }, {this, [this, then, turn = turn_](Held<Asset>) {
                                                         if (turn == turn_) (this->*then)();
                                                     }});
}

void FilmPlayer::Prepare() {
    if (state_ == State::Preparing) return;
    Stop();
    state_ = State::Preparing;
    NextFrame(&FilmPlayer::Open);
}
void FilmPlayer::Open() {
    reel_ = film && film->open ? film->open() : nullptr;
    if (!reel_) {
        Stop();
        return failed.Guarded("a film that failed", *this, film ? film->name + " can't be shown" : "there is no film");
    }
    state_ = State::Ready;
    const int turn = turn_;
    prepared.Guarded("a prepared film", *this);
    if (turn == turn_ && playWhenReady_) Play();
}

void FilmPlayer::Play() {
    if (state_ == State::Idle) Prepare();
    playWhenReady_ = state_ == State::Preparing;
    if (state_ != State::Ready) return;
    state_ = State::Starting;
    NextFrame(&FilmPlayer::Begin);
}
void FilmPlayer::Begin() {
    state_ = State::Playing;
    begun_ = Time::RealNow();
    Show();
    if (film && film->sound) {
        if (!sound_) sound_ = &Owner().Add<SoundSource>();
        sound_->clip = film->sound;
        sound_->Play();
    }
    started.Guarded("a film that begins", *this);
}

void FilmPlayer::Update() {
    if (state_ != State::Playing) return;
    Show();
    if (film && Time::RealNow() - begun_ < film->length - 1e-4) return;
    Stop();
    ended.Guarded("a film that ended", *this);
}

void FilmPlayer::Show() {
    if (!Graphics::Ready()) return; // it couldn't be seen
    if (auto* image = Owner().Get<RawImage>()) reel_->Show(*image, Time::RealNow() - begun_);
}

void FilmPlayer::Stop() {
    ++turn_;
    state_ = State::Idle;
    playWhenReady_ = false;
    reel_.reset();
    if (sound_) sound_->Stop();
}

float FilmPlayer::Position() const { return Playing() ? float(Time::RealNow() - begun_) : 0; }

CLASS(FilmPlayer, Base<Component>, Member<&FilmPlayer::film>, Member<&FilmPlayer::playOnLoad>,
      Call<&FilmPlayer::Prepare>, Call<&FilmPlayer::Play>, Call<&FilmPlayer::Stop>);

} // namespace engine
