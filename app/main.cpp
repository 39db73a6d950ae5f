// The client program.
#include "game/Common.h"

#include "app/Options.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/content/Assets.h"
#include "engine/content/Data.h"
#include "engine/content/Template.h"
#include "engine/io/Codec.h"
#include "engine/io/Files.h"
#include "engine/object/Game.h"
#include "engine/object/Scene.h"
#include "engine/object/Time.h"
#include "engine/picture/Screen.h"
#include "engine/sound/Sound.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/devtools/ContentCheck.h"
#include "game/facade/Tol.h"
#include "game/platform/start/EntryPoint.h"
#include "game/ui/stack/GUIScreenLoaderW5.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "server/Server.h"

#include <boost/json/value.hpp>
#include <cstdio>
#include <thread>

namespace {

int Fail(const std::string& what) {
    std::fprintf(stderr, "tolvan: %s\n", what.c_str());
    return 2;
}

// What is wrong with the content, in one line: the files that the program can't do without are missing or broken.
std::string FindFault(const std::string& screen) {
    const engine::AssetSource& content = engine::Assets::BuiltIn();
    if (!content.Has("GUIScreenManager")) return "there is no game in the content folder " + content.Where();
    for (auto& [path, name] : content.Contents()) {
        if (name != screen && name != "GUIScreenManager" && name != "ClientSettings" && name != "GameSetting") continue;
        std::string bytes, error;
        engine::Data root;
        engine::JsonValue json;
        if (!content.Read(path, bytes)) return content.Where() + path + " can't be read";
        if (path.ends_with(".xml") && !engine::ReadXml(bytes, root, error)) return content.Where() + path + ":" + error;
        if (path.ends_with(".data") && !engine::ParseJson(bytes, json)) return content.Where() + path + " is no JSON";
    }
    return content.Has("GameSetting") ? "" : "the content folder " + content.Where() + " has no GameSetting";
}

// Starts the game as its player does.
void Start() {
    EntryPoint::DefineScenes();
    engine::Scene::Load(0);
}

// Opens one screen, with the texts and tables it needs but without asking a server; false if there is none of that
// name.
bool Show(const std::string& name) {
    using TolvanEngine::GUIScreenLoaderW5;
    if (!engine::Assets::Load<engine::Template>(name)) return false;
    Tol::inst().Init([name] {
        GUIScreenManager::Instance()->ShowScreenInQuene(GUIScreenLoaderW5::GetTypeFromAssetName(name), name);
    });
    return true;
}
bool IsOpen(const std::string& name) {
    auto screen = GUIScreenManager::GetScreenFromName(name);
    return screen && screen->IsOpen();
}

// The game server that the login connects to: the one that was named, or one of our own, which keeps its players.
std::string FindServer(const Options& options, server::Server& inner) {
    const size_t colon = options.server.rfind(':');
    if (colon != std::string::npos) {
        GamePlayerInfomation::Instance().SetServerOne(options.server.substr(0, colon),
                                                      engine::ToInt(options.server.substr(colon + 1)));
        return "";
    }
    const std::string& folder = engine::GetFolders().persistent;
    std::string fault = inner.Start({.port = 0, .content = options.content, .state = folder + "/players.db"});
    GamePlayerInfomation::Instance().SetServerOne("127.0.0.1", inner.Port());
    return fault;
}

uint64_t RandomSeed() {
    uint64_t seed;
    engine::SecureRandom(sizeof seed).copy(reinterpret_cast<char*>(&seed), sizeof seed);
    return seed;
}

int CheckContent() {
    const ContentCheck check;
    for (auto& finding : check.Findings()) std::puts(finding.c_str());
    std::puts(check.Summary().c_str());
    return check.Findings().empty() ? 0 : 1;
}

// Until the first screen stands, one thing after the other is read, each in a frame of its own. Those frames come as
// fast as they can; if no screen ever comes, not for long.
bool IsStarting(double seconds) {
    return seconds < 10 && (!GUIScreenManager::hasInstance() || GUIScreenManager::ScreenCount() == 0);
}

// Frames as fast as the game asks for, until it ends.
void Play(engine::Game& game, const Options& options) {
    using engine::Screen;
    engine::Stopwatch clock;
    double last = 0;
    bool starting = true;
    for (int frame = 0; !engine::Game::QuitAsked() && (!options.frames || frame < options.frames); ++frame) {
        if (options.headless) {
            game.Step(1 / 60.0f);
            continue;
        }
        const double now = clock.Seconds();
        starting = starting && IsStarting(now);
        Screen::SetPause(starting ? 1 / 30.0 : 0);
        game.Step(float(now - last));
        last = now;
        if (starting) continue;
        const int rate = engine::Game::TargetFrameRate();
        const double left = 1.0 / (rate > 0 ? rate : 60) - (clock.Seconds() - now);
        if (left > 0) std::this_thread::sleep_for(std::chrono::duration<double>(left));
    }
}

} // namespace

int main(int count, char** values) {
    Options options;
    if (std::string fault = Options::Read({values + 1, values + count}, options); !fault.empty())
        return Fail(fault + " (--help tells more)");
    if (options.help) return std::fputs(Options::Usage, stdout), 0;

    engine::Folders folders = options.shot.empty() ? engine::UserFolders("tolvan") : engine::Folders{};
    folders.package = folders.builtIn = options.content;
    if (!engine::SetFolders(folders)) return Fail("cannot write to " + folders.persistent);

    using engine::Screen;
    const bool window = !options.headless && options.shot.empty();
    server::Server inner;
    engine::Game game;
    if (std::string fault = FindFault(options.screen); !fault.empty()) return Fail(fault);
    engine::ruleRandom.Seed(RandomSeed());
    engine::effectRandom.Seed(RandomSeed());
    if (options.checkContent) return CheckContent();
    if (window && !Screen::Open(Screen::Mode::Window, 1334, 750, "Tolvan"))
        return Fail("cannot open a window; --headless runs without one");
    if (!options.shot.empty() && !Screen::Open(Screen::Mode::Offscreen))
        return Fail("cannot draw without a display here");
    if (window) {
        engine::Sound::Open();
        engine::Assets::SetFrameBudget(0.008);
    }

    if (options.screen.empty()) {
        if (std::string fault = FindServer(options, inner); !fault.empty()) return Fail(fault);
        Start();
    } else if (!Show(options.screen))
        return Fail("there is no screen \"" + options.screen + "\"");

    if (options.shot.empty())
        Play(game, options);
    else {
        for (int frame = 0; frame < 600 && !IsOpen(options.screen); ++frame) game.Step(1 / 60.0f);
        game.Run(options.frames ? float(options.frames) / 60 : 1);
        if (!Screen::SavePng(options.shot)) return Fail("cannot write " + options.shot);
    }
    Screen::Close();
    return 0;
}
