#include "bench/TimedGame.h"

#include "app/CheckedIn.h"
#include "bench/OwnTime.h"
#include "engine/base/Random.h"
#include "engine/io/Files.h"
#include "engine/picture/Display.h"
#include "engine/picture/Graphics.h"
#include "engine/service/StandIns.h"
#include "engine/text/LetterAtlas.h"
#include "game/facade/NotifyConst.h"
#include "game/facade/Tol.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "server/GameServer.h"
#include "server/SeasonedPlayer.h"

#include <filesystem>
#include <unistd.h>

static constexpr const char* Token = "timed";

static Options OfTimedGames() {
    static int games = 0;
    Options options;
    Options::Read({"--headless"}, options); // this also finds the content
    options.offscreen = true;
    options.data = std::filesystem::temp_directory_path() / Format("tolvan-timed-{0}-{1}", getpid(), ++games);
    return options;
}

std::unique_ptr<engine::DrawnAhead> TimedGame::DrawAhead() {
    auto pictures = std::make_unique<engine::DrawnAhead>(OfTimedGames().content);
    while (!pictures->Done()) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    return pictures;
}

TimedGame::TimedGame() : client_(OfTimedGames()) {
    engine::SetLogEnabled(false);
    engine::LetterAtlas::Clear(); // or it would still have the previous game's letters
    hand.frame = [this] { Step(); };
    client_.pastOpening = true;
    CountAsCheckedIn(true);
    if (const std::string fault = client_.Open(); !fault.empty()) throw std::runtime_error(fault);
    engine::ruleRandom.Seed(1);
    engine::effectRandom.Seed(1);
    client_.server.With([](server::GameServer& game) {
        game.world.random.Seed(1);
        server::Player& player = game.world.PlayerOf(Token);
        server::Season(game, player);
        player.state.DictI32[LastBoss] = 0;
    });
    client_.Boot();
    if (!client_.LogIn(Token)) throw std::runtime_error("the player doesn't get past the gate");
}

TimedGame::~TimedGame() {
    client_.CloseGame();
    client_.CloseServer();
    engine::DeleteFolder(client_.options.data);
    CountAsCheckedIn(false);
    engine::SetLogEnabled(true);
}

void TimedGame::Step() {
    const double start = OwnTime();
    client_.Leap(FrameTime);
    frames.push_back({OwnTime() - start, engine::Graphics::LastFrame().drawCalls});
    client_.Serve(FrameTime);
}

void TimedGame::Until(const std::function<bool()>& test, const std::string& what, float seconds) {
    if (!hand.WaitUntil(test, seconds)) throw std::runtime_error("waited in vain for " + what);
}

void TimedGame::ComeHome() {
    Until([] { return Client::IsOpen("HomePanel") && !IsLoading(); }, "home");
    Tol::inst().Notify(NotifyConst::LOADING_HIDE);
    Rest();
}

void TimedGame::Reach(const engine::Widget& widget) {
    if (!hand.WaitUntil([&] { return hand.Reachable(widget); }, 20)) throw std::runtime_error(hand.Why());
}

void TimedGame::Tap(const engine::Widget& widget) {
    Reach(widget);
    hand.Tap(widget);
}

void TimedGame::Rest() {
    hand.Wait(0.5f);
    Until([] { return !IsLoading(); }, "the end of loading");
    hand.Wait(1);
}

bool TimedGame::IsLoading() {
    return Tol::inst().num > 0 || GUIScreenManager::isLoadingScreen() ||
           std::ranges::any_of(engine::Game::Waiting(), [](auto& line) { return line.starts_with("loading "); });
}

void TimedGame::Watch() {
    engine::Display::SetPause(0);
    Step();
    frames.clear();
}

void TimedGame::WatchFromLastFrame() {
    engine::Display::SetPause(0);
    engine::Graphics::DrawFrame();
    if (!frames.empty()) frames = {frames.back()};
}

void TimedGame::LookAway() { engine::Display::SetPause(1e9); }
