#include "game/story/sound/AudioFadeInOut.h"

#include "engine/object/Time.h"
#include "engine/sound/SoundSource.h"

namespace TolvanEngine {

CLASS(AudioFadeInOut, Base<Component>, KEEPS(AudioFadeInOut, fadeInEndingVolume, fadeOutStartingVolume, startTime),
      Member<&AudioFadeInOut::FadeInDuration>, Member<&AudioFadeInOut::FadeInStartingVolume>,
      Member<&AudioFadeInOut::FadeOutDuration>, Member<&AudioFadeInOut::FadeOutEndingVolume>,
      Member<&AudioFadeInOut::FadeOutEvent>, Call<&AudioFadeInOut::FadeIn>, Call<&AudioFadeInOut::FadeOut>,
      Call<&AudioFadeInOut::OnFadeOut>);

void AudioFadeInOut::OnCreate() { source_ = Owner().Get<engine::SoundSource>(); }

void AudioFadeInOut::FadeIn() {
    fadeInEndingVolume = source_->volume;
    source_->volume = FadeInStartingVolume;
    startTime = engine::Time::Now();
    state = FadingIn;
}

void AudioFadeInOut::FadeOut() {
    fadeOutStartingVolume = source_->volume;
    startTime = engine::Time::Now();
    state = FadingOut;
}

float AudioFadeInOut::Progress(float duration) const {
    const double passed = engine::Time::Now() - startTime;
    return passed < double(duration) ? float(passed / double(duration)) : 1;
}

void AudioFadeInOut::Update() {
    if (state == Idle) return;
    const bool in = state == FadingIn;
    const float progress = Progress(in ? FadeInDuration : FadeOutDuration);
    if (progress >= 1) state = Idle;
    if (in)
        source_->volume = std::lerp(FadeInStartingVolume, fadeInEndingVolume, progress);
    else if (progress < 1)
        source_->volume = std::lerp(fadeOutStartingVolume, FadeOutEndingVolume, progress);
    else
        source_->Stop();
}

} // namespace TolvanEngine
