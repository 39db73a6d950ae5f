#include "tests/road/Journey.h"

#include "app/CheckedIn.h"
#include "engine/base/Random.h"
#include "engine/input/Input.h"
#include "engine/io/Files.h"
#include "engine/io/Preferences.h"
#include "engine/io/UdpSocket.h"
#include "engine/object/Time.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/net/CSBehaviour.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/ui/kit/Screen.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "server/SeasonedPlayer.h"

#include <filesystem>

static Options OfJourneys() {
    Options options{.content = SOURCE_DIR "/content", .headless = true};
    options.data = std::filesystem::absolute(SCRATCH_DIR "/journey").string();
    Shots::Prepare(options);
    return options;
}

static bool HasOneOf(const std::vector<std::string>& parts, const std::string& text) {
    return std::ranges::any_of(parts, [&](auto& part) { return text.find(part) != text.npos; });
}

Journey::Journey() : client(OfJourneys()) {
    // The previous journey's preferences stay in memory until they are looked for in another folder.
    engine::SetFolders({});
    engine::Preferences::Save();
    engine::DeleteFolder(client.options.data);
    client.pastOpening = true;
    player.frame = [this] { Frame(); };
    CountAsCheckedIn(true);
}

Journey::~Journey() {
    Connection(Line::Open);
    if (engine::Game::Running()) client.Step(1 / 60.0f); // this delivers the last errors
    if (engine::Game::Running() && HasFailure()) Shot("failed");
    client.CloseGame();
}

void Journey::Must(bool done, const std::string& what, Here here) {
    if (done) return;
    const std::string message = engine::Game::Running() ? Message() : "";
    const std::string text = what + "\nOpen: " + Screens() + (message.empty() ? "" : "\nThe message box: " + message);
    ADD_FAILURE_AT(here.file_name(), int(here.line())) << text;
    throw testing::AssertionException({testing::TestPartResult::kFatalFailure, here.file_name(), int(here.line()), ""});
}

void Journey::Frame() {
    client.Step(1 / 60.0f);
    shots_.Frame();
    for (const std::string& line : texts_.Frame())
        if (!HasOneOf(expected_, line)) ADD_FAILURE() << "A text doesn't fit: " << line;
}

// ---- the start

void Journey::OpenGame() {
    const std::string fault = client.OpenGame();
    Must(fault.empty(), fault, Here::current());
    engine::ruleRandom.Seed(seed);
    engine::effectRandom.Seed(seed);
    engine::Game::LogWritten().Add([this](std::string text, std::string, int kind) {
        if (kind == int(engine::LogLevel::Information) || kind == int(engine::LogLevel::Warning)) return;
        if (!HasOneOf(expected_, text)) ADD_FAILURE() << "An error in the log: " << text;
    });
}

void Journey::OpenServer() {
    const std::string fault = client.OpenServer();
    Must(fault.empty(), fault, Here::current());
    client.server.With([this](server::GameServer& game) { game.world.random.Seed(seed); });
}

void Journey::Start() {
    OpenGame();
    OpenServer();
    client.Boot();
}

void Journey::StartTool(const std::string& name, const std::vector<std::string>& arguments) {
    client.options.screen = name, client.options.toolArguments = arguments;
    OpenGame();
    std::string fault = client.OpenServer();
    if (fault.empty()) fault = client.Show(name);
    Must(fault.empty(), fault, Here::current());
    Rest();
}

void Journey::AtHome(Who who, const std::function<void(server::GameServer&, server::Player&)>& prepare) {
    Start();
    GamePlayerInfomation::SetPlayedGameOpenning(true);
    client.server.With([&](server::GameServer& game) {
        server::Player& its = game.world.PlayerOf(token);
        its.state.User->Name = "Robin";
        if (who == Who::Seasoned) server::Season(game, its);
        if (prepare) prepare(game, its);
    });
    loggedIn_ = true;
    Must(client.GoHome(token), "The player doesn't get home", Here::current());
    Rest();
}

// ---- doing

void Journey::Reach(const Widget& widget, Here here) {
    const bool reached = player.WaitUntil([&] { return player.Reachable(widget); }, 20);
    Must(reached, player.Why(), here);
    shots_.BeforeAPress();
}

void Journey::Tap(const Widget& widget, Here here) { Hold(widget, 0, here); }

void Journey::Hold(const Widget& widget, float seconds, Here here) {
    Reach(widget, here);
    player.Hold(widget, seconds);
    Rest();
}

void Journey::DoubleClick(const Widget& widget, int clicks, Here here) {
    Reach(widget, here);
    const engine::Vector2 place = player.Place(widget);
    for (int click = 0; click < clicks; ++click) {
        engine::Input::Press(place, engine::PointerButton::Primary, click == 1);
        Wait(0.05f);
        engine::Input::Release();
        Wait(0.15f);
    }
    Rest();
}

void Journey::Type(const Widget& field, const std::string& text, Here here) {
    Reach(field, here);
    const bool typed = player.Type(field, text);
    Must(typed, player.Why(), here);
}

void Journey::Drag(const Widget& from, const Widget& to, Here here) {
    const bool dragged = player.WaitUntil([&] { return player.Drag(from, to); }, 20);
    Must(dragged, player.Why(), here);
    Rest();
}

void Journey::ScrollTo(const Widget& list, const Widget& widget, Here here) {
    const bool found = player.WaitFor(list) && player.ScrollTo(list, widget);
    Must(found, player.Why(), here);
}

void Journey::Back() {
    shots_.BeforeAPress();
    player.Back();
    Rest();
}

void Journey::Open(const std::string& screen, const std::string& param, Here here) {
    screen_words::Open(screen, param);
    Sees(screen, here);
}

// ---- waiting

void Journey::Rest() {
    constexpr double usual = 0.4, ofANewScreen = 1;
    double end = engine::Time::RealNow() + usual;
    std::string screens = Screens();
    player.WaitUntil(
        [&] {
            const double now = engine::Time::RealNow();
            if (Tol::inst().num > 0 || (GUIScreenManager::hasInstance() && GUIScreenManager::isLoadingScreen()))
                end = std::max(end, now + usual);
            if (std::exchange(screens, Screens()) != Screens()) end = now + ofANewScreen;
            return now >= end;
        },
        5); // a cut connection never rests
}

void Journey::Sees(const std::string& screen, Here here) {
    const bool wasOpen = IsOpen(screen);
    Must(player.WaitUntil([&] { return IsOpen(screen); }, 30), "\"" + screen + "\" doesn't open", here);
    if (wasOpen) return;
    Wait(0.6f);
    Rest();
}

void Journey::Until(const std::function<bool()>& test, float seconds, Here here) {
    Must(player.WaitUntil(test, seconds), "What the journey waits for doesn't happen", here);
}

// ---- looking

std::string Journey::Screens() {
    std::string names;
    if (engine::Game::Running() && GUIScreenManager::hasInstance())
        for (auto& screen : GUIScreenManager::Instance()->m_screenStack)
            if (screen && screen->IsOpen()) names += screen->Name() + " ";
    return names;
}

std::string Journey::Message() const { return player.Text("TipsTextPanel/lbl_content"); }

server::Player& Journey::OnServer() {
    server::Player* its = nullptr;
    client.server.With([&](server::GameServer& game) { its = &game.world.PlayerOf(token); });
    return *its;
}

// ---- mishaps

void Journey::Connection(Line line) { engine::UdpSocket::Lose(line == Line::Cut, line != Line::Open); }

void Journey::RestartServer() {
    client.CloseServer();
    OpenServer();
}

void Journey::RestartClient(const std::function<void()>& meanwhile) {
    Frame();
    client.CloseGame();
    if (meanwhile) meanwhile();
    OpenGame();
    client.Boot();
    if (!loggedIn_) return;
    Must(client.GoHome(token), "The player doesn't get home again", Here::current());
    Rest();
}

void Journey::ExpectError(std::string_view part) { expected_.emplace_back(part); }
