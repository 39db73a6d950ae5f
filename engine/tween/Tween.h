// Animates something over game time: a position, a colour, a fill, any number.
//
//   Tween::Fill(bar, 0.5f, 0.3f);
//   Tween::Scale(frame, {1, 1, 1}, 1).Delay(0.1f).Ease(Ease::OutBack).OnComplete({this, [this] { ShowButtons(); }});
//   Tween::LocalX(icon, 1400, 0.2f).From();   slides in from there to where it is now
//   Tween::Alpha(arrow, 0.2f, 1).BackAndForth();
//
// A target is a component or its object. Tweens go on while it is inactive, and end without completion when it is
// destroyed. The first step comes in the frame's phase for tweens, never inside the call.
#pragma once
#include "engine/base/Action.h"
#include "engine/base/Color.h"
#include "engine/base/Vector.h"

#include <cstdint>
#include <string>

namespace engine {

struct Curve;

enum class Ease : uint8_t { Linear, OutQuad, InOutQuad, InOutExpo, InBack, OutBack };
float Eased(Ease ease, float t); // 0 at 0 and 1 at 1; some go beyond on the way

class Tween { // refers to a running one; copies refer to the same
public:
    // ---- what moves, where to, in how many seconds
    static Tween Position(Object& target, Vector3 to, float seconds); // in the world
    static Tween Height(Object& target, float y, float seconds);      // in the world
    static Tween LocalPosition(Object& target, Vector3 to, float seconds);
    static Tween LocalX(Object& target, float to, float seconds);
    static Tween LocalY(Object& target, float to, float seconds);
    static Tween LocalRotation(Object& target, Vector3 degrees, float seconds); // the shorter way round
    static Tween Scale(Object& target, Vector3 to, float seconds);
    static Tween ScaleX(Object& target, float to, float seconds);
    static Tween ScaleY(Object& target, float to, float seconds);
    static Tween AnchoredX(Object& target, float to, float seconds);
    static Tween Size(Object& target, Vector2 to, float seconds);             // of a UI rectangle
    static Tween Color(Object& target, engine::Color to, float seconds);      // an image, a text, a sprite, a material
    static Tween Alpha(Object& target, float to, float seconds);              // whatever has a colour, or a group
    static Tween Fill(Object& target, float to, float seconds);               // of an image
    static Tween CameraSize(Object& target, float to, float seconds);         // orthographic
    static Tween Typewriter(Object& target, std::string text, float seconds); // tags take no time; linear
    static Tween Number(Object& owner, float from, float to, float seconds, Action<float> step);
    static Tween Count(Object& owner, int from, int to, float seconds, Action<int> step);
    // Shakes it about its place, `swings` times a second, with fading strength. Each swing goes in the direction
    // opposite to the last, give or take `spread` degrees.
    static Tween Shake(Object& target, Vector2 strength, float seconds, float swings, float spread);

    // ---- how
    Tween Delay(float seconds) const;              // the start value is read after it
    Tween Ease(engine::Ease ease) const;           // the default is OutQuad
    Tween Ease(const Curve& curve) const;          // from time 0 to 1; its value at 1 decides the end value
    Tween Loop(int times = Endless) const;         // each time from the start
    Tween BackAndForth(int times = Endless) const; // each way counts as one time
    Tween Snapping() const;                        // rounds to whole units
    Tween By() const;                              // the given value is relative to the start
    Tween From() const; // the given value is the start, set at once despite any delay; the current one is the end
    // Called after the delay, before the first step. If it moves the target of a tween with From, that is the new end.
    Tween OnStart(Action<> action) const;
    Tween OnStep(Action<> action) const;
    Tween OnComplete(Action<> action) const;
    static constexpr int Endless = -1;

    // ---- what is running
    bool Playing() const;     // delayed ones too
    bool KeepWaiting() const; // a routine can wait for its end
    void Kill() const;        // without completion
    void Complete() const;    // jumps to the end and calls what is due before it returns; not for endless ones
    void Pause() const;
    void Restart() const; // from the beginning, without the delay

    // All tweens of a target. An object's include those of its components.
    static void Kill(const Object& target);
    static void Complete(const Object& target);
    static bool Playing(const Object& target);
    static void CompleteAll(); // every one in the game; those started meanwhile go on

private:
    friend class Tweens;
    uint32_t slot_ = 0, serial_ = 0;
};

} // namespace engine
