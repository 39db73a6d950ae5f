// Plays a film on black over everything else, as a phone's own player does.
//
//   co_await FullScreenMovie::Play("opening.mp4", MovieControl::CancelOnInput, MovieScaling::AspectFit);
#pragma once
#include "engine/base/Enumeration.h"
#include "engine/input/Handlers.h"
#include "engine/object/Component.h"

namespace engine {

// Full shows the time and a button that ends it, Minimal only the button; Hidden can't be ended by the player.
ENUMERATION(MovieControl, int, Full, Minimal, CancelOnInput, Hidden);
ENUMERATION(MovieScaling, int, None, AspectFit, AspectFill, Fill);

class FullScreenMovie : public Component, public ClickHandler {
public:
    // The extension is ignored: "test.mp4" finds the film "test". `whenOver` gets whether it could be played.
    static Ref<FullScreenMovie> Play(const std::string& file, MovieControl control, MovieScaling scaling,
                                     Action<bool> whenOver = {});
    static Ref<FullScreenMovie> Playing();    // the last one that was started, until it is over
    bool KeepWaiting() const { return true; } // it is gone once it is over

    void LateUpdate() override;
    void OnPointerClick(PointerEvent& event) override;

private:
    void DrawControls();
    void End(bool played);

    MovieControl control_ = MovieControl::Full;
    MovieScaling scaling_ = MovieScaling::AspectFit;
    Action<bool> whenOver_;
};

} // namespace engine
