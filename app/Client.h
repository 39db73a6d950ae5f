// The client as a program runs it: the game with its folders and its screen, and the server that it brings along. Each
// of the two can end and start again by itself, so that journeys play the same client as people do.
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

    // Each answers an empty text, or in one line why it cannot.
    std::string Open(); // the game and its server
    std::string OpenGame();
    std::string OpenServer(); // a further one has the port of the first. With another web API there is none
    void CloseGame();
    void CloseServer();
    void ForgetPort() { port_.reset(); } // so that the next server has a new one, as after a restart

    void Boot(); // starts the game as its player does; it then goes to the login gate
    // One frame. Without a window the own server takes its step in it too, and time only keeps to the real clock while
    // somebody else is waited for.
    void Step(float dt);
    void Leap(float seconds) { game_->Step(seconds); } // one long frame that waits for nobody
    void Serve(float dt);                              // what follows the game's frame in `Step`
    bool StepUntil(const std::function<bool()>& test, float seconds);

    // From the boot to the home screen without a press, as the player whom the token names. False if that doesn't end.
    bool GoHome(const std::string& token);
    bool LogIn(const std::string& token); // from the boot up to the touch at the gate
    // Opens one screen, and runs until it stands. A screen of the game opens over the home of a seasoned player.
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
    int held_ = -1;       // the folder of one that keeps something
    bool serving_ = false, hasOtherWeb_ = false;
    std::optional<LastingPort> port_; // of the game server and the web API
    double serverTime_ = 0;
};
