// The two clocks. Game time obeys the time scale; real time does not. Both stay the same throughout a frame. The wall
// clock, `DateTime::Now`, is only for dates that are shown or sent.
#pragma once
#include <cstdint>

namespace engine {

class Time {
public:
    static double Now();     // game seconds since the start
    static float Delta();    // game seconds of this frame
    static double RealNow(); // seconds since the start, whatever the scale
    static float RealDelta();
    static int64_t Frame(); // how many frames have begun
    static float Scale();
    static void SetScale(float scale); // 0 stops game time

private:
    friend class Game;
    struct State {
        double now = 0, realNow = 0;
        float delta = 0, realDelta = 0, scale = 1;
        int64_t frame = 0;
    };
    static State state;
};

inline double Time::Now() { return state.now; }
inline float Time::Delta() { return state.delta; }
inline double Time::RealNow() { return state.realNow; }
inline float Time::RealDelta() { return state.realDelta; }
inline int64_t Time::Frame() { return state.frame; }
inline float Time::Scale() { return state.scale; }
inline void Time::SetScale(float scale) { state.scale = scale < 0 ? 0 : scale; }

// Measures how long something takes, in real seconds; not for game rules.
class Stopwatch {
public:
    Stopwatch() { Restart(); }
    void Restart();
    double Seconds() const;

private:
    int64_t start_;
};

} // namespace engine
