#include "game/Common.h"

#include "app/Battles.h"
#include "app/Client.h"
#include "app/Monkeys.h"
#include "app/Play.h"
#include "app/Watch.h"
#include "engine/io/Files.h"
#include "engine/io/Preferences.h"
#include "engine/io/StandardStreams.h"
#include "engine/picture/Display.h"
#include "engine/picture/DrawnAhead.h"
#include "game/devtools/ContentCheck.h"
#include "game/devtools/ContentPack.h"

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <unistd.h>

namespace {

int Fail(const std::string& what) {
    std::fprintf(stderr, "tolvan: %s\n", what.c_str());
    return 2;
}

// Also shows the message in a box, because players who start the game from the desktop don't see standard error. The
// box waits until somebody closes it, so it isn't shown if nobody plays.
int FailToPlay(const std::string& what, const Options& options) {
    const int status = Fail(what);
    if (options.headless || options.frames || ::isatty(STDERR_FILENO)) return status;
    engine::Display::Close(); // the game's own window may cover the screen
    engine::Display::Tell("Tolvan", what);
    return status;
}

int CheckContent() {
    const ContentCheck check;
    for (auto& finding : check.Findings()) std::puts(finding.c_str());
    std::puts(check.Summary().c_str());
    return check.Findings().empty() ? 0 : 1;
}

int Pack(const Options& options) {
    const auto pack = ContentPack::Write(options.content, options.pack, options.version);
    if (!pack.fault.empty()) return Fail(pack.fault);
    std::printf("Version %s: %zu bundles, %zu of them new or changed.\n", pack.version.c_str(), pack.bundles,
                pack.changed.size());
    return 0;
}

volatile std::sig_atomic_t endAsked = 0;

// Ctrl+C, `kill`, a closed terminal and the end of the desktop session end the game like the window's close button, so
// that its settings are saved.
void EndBySignals() {
    for (int signal : {SIGINT, SIGTERM, SIGHUP})
        if (std::signal(signal, [](int) { endAsked = 1; }) == SIG_IGN) std::signal(signal, SIG_IGN); // as with nohup
    std::signal(SIGPIPE, SIG_IGN); // the program that reads the log may end first

    // If the display goes away, its library ends the program in the middle of a frame. This still saves the settings.
    engine::Preferences::Has(""); // what exists before the function below is registered is destroyed after it
    std::atexit([] {
        if (!engine::Game::Running()) return;
        engine::Preferences::Save();
        std::_Exit(1);
    });
}

} // namespace

int main(int count, char** values) {
    engine::HoldStandardStreams();
    if (count > 1 && values[1] == std::string_view("battles")) return PlayBattles({values + 2, values + count});
    if (count > 1 && values[1] == std::string_view("watch")) return WatchBattle({values + 2, values + count});
    if (count > 1 && values[1] == std::string_view("monkey")) return RunMonkeys({values + 2, values + count});
    Options options;
    if (std::string fault = Options::Read({values + 1, values + count}, options); !fault.empty())
        return count > 1 ? Fail(fault + " (see --help)") : FailToPlay(fault, options);

    Client client(options);
    if (std::string fault = client.OpenGame(); !fault.empty()) return FailToPlay(fault, options);
    if (options.checkContent) return CheckContent();
    if (!options.pack.empty()) return Pack(options);
    if (std::string fault = client.OpenServer(); !fault.empty()) return FailToPlay(fault, options);

    std::optional<engine::DrawnAhead> pictures;
    const std::string& cache = engine::GetFolders().temporary;
    if (!options.headless && options.shot.empty())
        pictures.emplace(options.content, cache.empty() ? "" : cache + "/pictures.drawn");

    if (options.screen.empty())
        client.Boot();
    else if (std::string fault = client.Show(options.screen); !fault.empty())
        return FailToPlay(fault, options);

    if (options.shot.empty()) {
        EndBySignals();
        Play(client, [] { return endAsked != 0; });
        return 0;
    }
    for (int frame = 0; frame < (options.frames ? options.frames : 90); ++frame) client.Step(1 / 60.0f);
    return engine::Display::SavePng(options.shot) ? 0 : Fail("cannot write " + options.shot);
}
