// Fades the sound source of its object in and out, in game time.
#pragma once
#include "game/Common.h"

namespace engine {
class SoundSource;
}

namespace TolvanEngine {

class AudioFadeInOut : public Component {
public:
    enum State { Idle, FadingIn, FadingOut };

    void FadeIn();                                                  // up to the volume that the source has now
    void FadeOut();                                                 // the source stops at the end
    void OnFadeOut(const std::string& /*eventName*/) { FadeOut(); } // for the events of animations

    float FadeInDuration = 0, FadeInStartingVolume = 0; // seconds
    float FadeOutDuration = 0, FadeOutEndingVolume = 0;
    std::string FadeOutEvent;
    State state = Idle;
    float fadeInEndingVolume = 0, fadeOutStartingVolume = 0;
    double startTime = 0;

    void OnCreate() override;
    void Update() override;

private:
    float Progress(float duration) const; // 1 at the end
    Ref<engine::SoundSource> source_;
};

} // namespace TolvanEngine
