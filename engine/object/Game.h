// The running game: one at a time in a process. It owns every scene and advances the clock, so the same game runs in a
// window, in a test, or at a thousand frames a second.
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
    Sound, // the sound device gets the current sounds
    Count
};

class Game {
public:
    Game();
    ~Game(); // quits: calls OnQuit on every component, then destroys everything, the game's statics too
    Game(const Game&) = delete;

    void Step(float dt);                           // one frame
    void Run(float seconds, float dt = 1 / 60.0f); // as many frames as it takes
    // Steps one frame that lasts until the next thing is due: at least `dt` and at most `longest` seconds. Returns its
    // length.
    float Leap(float longest, float dt = 1 / 60.0f);
    // What the game is waiting for, one line each: routines, timers, loads, transfers. For tests and tools.
    static std::vector<std::string> Waiting();
    // `tell` adds a line for each thing that a part of the engine must do in the next frame; Leap then skips no time.
    static void AddWaiting(void (*tell)(std::vector<std::string>& lines));

    static bool Running(); // whether there is a game
    static Game& Current();
    static void Quit(); // asks for the end: the main loop exits after this frame
    static bool QuitAsked();
    static bool Quitting();         // while the game ends: nothing new is created
    static void Pause(bool paused); // calls OnPause on every component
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
