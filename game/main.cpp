// The client program.
#include "game/Common.h"

#include "engine/content/Assets.h"
#include "engine/content/Template.h"
#include "engine/io/Files.h"
#include "engine/object/Game.h"
#include "engine/object/Time.h"
#include "engine/picture/Screen.h"
#include "game/Options.h"
#include "game/ui/screens/GUIScreenLoaderW5.h"
#include "game/ui/screens/GUIScreenManager.h"

#include <cstdio>
#include <thread>

namespace {

int Fail(const std::string& what) {
    std::fprintf(stderr, "tolvan: %s\n", what.c_str());
    return 2;
}

// Opens a screen by its name, without asking a server for its data; false if there is none of that name.
bool Show(const std::string& name) {
    using TolvanEngine::GUIScreenLoaderW5;
    if (!engine::Assets::Load<engine::Template>(name)) return false;
    if (auto manager = engine::Assets::Load<engine::Template>("GUIScreenManager")) manager->Copy();
    GUIScreenManager::Instance()->ShowScreenInQuene(GUIScreenLoaderW5::GetTypeFromAssetName(name), name);
    return true;
}

// Frames as fast as the game asks for, until it ends.
void Play(engine::Game& game, const Options& options) {
    engine::Stopwatch clock;
    double last = 0;
    for (int frame = 0; !engine::Game::QuitAsked() && (!options.frames || frame < options.frames); ++frame) {
        if (options.headless) {
            game.Step(1 / 60.0f);
            continue;
        }
        const double now = clock.Seconds();
        game.Step(float(now - last));
        last = now;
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
    engine::Game game;
    if (window && !Screen::Open(Screen::Mode::Window, 1334, 750, "Tolvan"))
        return Fail("cannot open a window; --headless runs without one");
    if (!options.shot.empty() && !Screen::Open(Screen::Mode::Offscreen))
        return Fail("cannot draw without a display here");

    const std::string screen = options.screen.empty() ? "gallery" : options.screen;
    if (!Show(screen)) return Fail("there is no screen \"" + screen + "\"");

    if (options.shot.empty())
        Play(game, options);
    else {
        game.Run(options.frames ? float(options.frames) / 60 : 1);
        if (!Screen::SavePng(options.shot)) return Fail("cannot write " + options.shot);
    }
    Screen::Close();
    return 0;
}
