// The client as a program: the game with its folders and its screen, and the server that it brings along. Each of the
// two can be closed and opened again separately, so that journeys play the same client as people do.
//
//   Client client(options);
//   if (std::string fault = client.Open(); !fault.empty()) ...
//   client.Boot();
//   while (!engine::Game::QuitAsked()) client.Step(1 / 60.0f);
#pragma once
#include "app/LastingPort.h"
#include "app/Options.h"
#include "engine/object/Game.h"
#include "server/Server.h"

#include <functional>
#include <optional>

class Client {
public:
    explicit Client(Options options) : options(std::move(options)) {}
    ~Client();

    // Each returns an empty text, or in one line why it cannot.
    std::string Open(); // the game and its server
    std::string OpenGame();
    std::string OpenServer(); // the next one gets the same port; opens none if another web API is set
    void CloseGame();
    void CloseServer();
    void ForgetPort() { port_.reset(); } // so that the next server has a new one, as after a restart

    void Boot(); // starts the game as its player does; it then goes to the login gate
    // One frame. Without a window its own server takes a step in it too, and time keeps to the real clock only while
    // the client waits for somebody else.
    void Step(float dt);
    void Leap(float seconds) { game_->Step(seconds); } // one long frame that waits for nobody
    void Serve(float dt);                              // the part of `Step` after the game's frame
    bool StepUntil(const std::function<bool()>& test, float seconds);

    // Goes from the boot to the home screen without a press, as the token's player. False if it doesn't get there.
    bool GoHome(const std::string& token);
    bool LogIn(const std::string& token); // from the boot up to the touch at the gate
    // Opens one screen, and runs until it is complete. A screen of the game opens over a seasoned player's home screen.
    std::string Show(const std::string& screen);

    static bool IsOpen(const std::string& screen);

    Options options;
    // For tests: the device has seen the movie, new players have the trials, the first mission and the guide behind
    // them, and missions tell no stories.
    bool pastOpening = false;
    server::Server server;

private:
    bool HoldFolder(); // locks the data folder until the next call; false while another program holds it
    void KeepPace(float dt) const;
    void NameServers();
    void GoHomeByToken(const std::string& token);
    std::string ShowTool(const std::string& name);

    std::optional<engine::Game> game_;
    std::string scratch_; // for the downloads of a client that keeps nothing
    int held_ = -1;       // the locked data folder
    bool serving_ = false, hasOtherWeb_ = false;
    std::optional<LastingPort> port_; // of the game server and the web API
    double serverTime_ = 0;
};
