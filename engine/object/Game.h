// The running game: one at a time in a process. It owns every scene and steps the clock, so the same game runs in a
// window, in a test and a thousand times a second.
//
//   Game game;
//   Scene::Load("battle");
//   game.Step(1 / 60.0f);
#pragma once
#include "engine/base/Action.h"

#include <string>
#include <vector>

namespace engine {

// What other parts of the engine do in a frame. Each phase has one function, set when that part is first used.
enum class Phase {
    Loads,  // finished loads, transfers and worker jobs are delivered
    Input,  // window and application events, pointer, keys
    Trees,  // after per-frame callbacks: behaviour trees
    Tweens, // after routines
    Pose,   // after late callbacks: skeletons posed, followers placed
    Layout, // after destruction: layout, text and meshes
    Draw,
    Sound, // the device follows what sounds by now
    Count
};

class Game {
public:
    Game();
    ~Game(); // quits: OnQuit reaches every component, then all is destroyed and the game's statics are gone
    Game(const Game&) = delete;

    void Step(float dt);                           // one frame
    void Run(float seconds, float dt = 1 / 60.0f); // as many frames as it takes
    // Steps at least one frame and leaps over those in which nothing is due, `longest` seconds at most. Answers how
    // far.
    float Leap(float longest, float dt = 1 / 60.0f);
    // What is waited for, one line each: routines, timers, loads, transfers. For tests and tools.
    static std::vector<std::string> Waiting();
    // A part of the engine that has something to do in the next frame adds its lines, and Leap leaps over none.
    static void AddWaiting(void (*tell)(std::vector<std::string>& lines));

    static bool Running(); // there is a game
    static Game& Current();
    static void Quit(); // ask for the end: the main loop leaves after this frame
    static bool QuitAsked();
    static bool Quitting();         // during the end: nothing new is made any more
    static void Pause(bool paused); // tells every component
    static void LowMemory();

    static void SetPhase(Phase phase, void (*run)());
    static void SetTargetFrameRate(int rate); // -1 for none
    static int TargetFrameRate();
    static void SetScreenSleep(bool allowed);
    static bool ScreenSleep();

    // Called for every log message, on the main thread, in the next frame.
    static Signal<std::string, std::string, int>& LogWritten(); // text, stack, kind
};

} // namespace engine
