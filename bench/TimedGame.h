// The real client, just started and logged in as a seasoned player, with its picture on. It records what each frame has
// cost. A step that can't be done throws.
#pragma once
#include "app/Client.h"
#include "engine/input/Hand.h"
#include "engine/picture/DrawnAhead.h"

class TimedGame {
public:
    struct Frame {
        double seconds = 0; // see OwnTime.h; without the server's step
        int drawCalls = 0;
    };
    static constexpr float FrameTime = 1 / 60.0f;
    static constexpr int LastBoss = 21000250; // this mission is open to the player, too

    // Draws all the pictures that the program draws ahead in its first seconds.
    static std::unique_ptr<engine::DrawnAhead> DrawAhead();

    TimedGame(); // up to the touch at the gate
    ~TimedGame();

    void ComeHome();
    void Tap(const engine::Widget& widget); // as soon as it can be reached
    void Reach(const engine::Widget& widget);
    void Until(const std::function<bool()>& test, const std::string& what, float seconds = 30);
    void Rest();
    static bool IsLoading(); // whether a screen, an asset or an answer is awaited

    // Drawing in software is slow, so frames are only drawn from here on. What has been put off until something is
    // drawn is done first; then `frames` starts again.
    void Watch();
    void WatchFromLastFrame(); // like `Watch`, but the last frame counts, too
    void LookAway();

    engine::Hand hand;
    std::vector<Frame> frames;

private:
    void Step();

    Client client_;
};
