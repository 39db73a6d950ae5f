// A whole client and its own server, played by real presses. Any error in the log that the journey doesn't expect fails
// it, and so does a text that doesn't fit. docs/testing.md says more, and how its pictures are taken.
//
//   struct ShopRoad : Journey {};
//   TEST_F(ShopRoad, Buys) {
//       AtHome();
//       Tap("HomePanel/btn_shop");
//       Sees("ShopNewPanel");
//       EXPECT_EQ(player.Text("lbl_title"), Word(ShopTitle));
//   }
#pragma once
#include "app/Client.h"
#include "engine/input/Hand.h"
#include "game/facade/Tol.h"
#include "tests/road/Shots.h"
#include "tests/road/TextWatch.h"

#include <gtest/gtest.h>
#include <source_location>

struct Journey : testing::Test {
    using Widget = engine::Widget;
    using Here = std::source_location;
    enum class Who { New, Seasoned }; // see server/SeasonedPlayer.h
    enum class Line { Open, Cut, AnswersLost };

    Journey();
    ~Journey() override;

    // ---- the start, once. Until then `client.options` can be changed. A journey that wants to meet the movie, the
    // trials, the guide or the stories of missions switches `client.pastOpening` off.
    void Start(); // as the program does, with an empty data folder
    void StartTool(const std::string& name, const std::vector<std::string>& arguments = {});
    // Starts, and logs in up to the home screen. `prepare` changes the player on the server first.
    void AtHome(Who who = Who::Seasoned, const std::function<void(server::GameServer&, server::Player&)>& prepare = {});

    // ---- doing. Each waits until the widget can be pressed and, afterwards, until the game has come to rest. If that
    // fails, the journey ends and says what was in the way. `player` does the same without any waiting.
    void Tap(const Widget& widget, Here here = Here::current());
    void Hold(const Widget& widget, float seconds, Here here = Here::current());
    void DoubleClick(const Widget& widget, int clicks = 2, Here here = Here::current());
    void Type(const Widget& field, const std::string& text, Here here = Here::current());
    void Drag(const Widget& from, const Widget& to, Here here = Here::current());
    void ScrollTo(const Widget& list, const Widget& widget, Here here = Here::current());
    void Back();
    void Open(const std::string& screen, const std::string& param = "", Here here = Here::current()); // as a link does

    // ---- waiting, in seconds of the game's real clock
    void Wait(float seconds) { player.Wait(seconds); }
    void Rest(); // waits until nothing is being loaded or requested, and a new screen has been open for a second
    void Sees(const std::string& screen, Here here = Here::current());
    void Until(const std::function<bool()>& test, float seconds = 30, Here here = Here::current());

    // ---- looking
    static bool IsOpen(const std::string& screen) { return Client::IsOpen(screen); }
    static std::string Screens(); // the open ones, from the bottom up
    template <class... A> static std::string Word(int id, const A&... arguments) {
        return Tol::inst().Word(id, Value::List{Value(arguments)...});
    }
    std::string Message() const; // what the message box says; "" while there is none
    void Shot(const std::string& name) { shots_.Take(name); }
    // The server's own record of the player whom `AtHome` has logged in. Change it only in `client.server.With`.
    server::Player& OnServer();

    // ---- mishaps
    void Connection(Line line);
    void RestartServer();
    // Closes the client and starts it again, up to the point that `Start` or `AtHome` had reached.
    void RestartClient(const std::function<void()>& meanwhile = {});
    void ExpectError(std::string_view part); // errors with this in their text may occur from now on

    Client client;
    engine::Hand player;
    std::string token = "journey";
    uint64_t seed = 1; // of client and server, at each of their starts

private:
    void Frame();
    void OpenGame();
    void OpenServer();
    void Reach(const Widget& widget, Here here);
    void Must(bool done, const std::string& what, Here here);

    Shots shots_;
    TextWatch texts_;
    std::vector<std::string> expected_;
    bool loggedIn_ = false;
};
