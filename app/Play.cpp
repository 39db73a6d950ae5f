#include "app/Play.h"

#include "engine/object/Time.h"
#include "engine/picture/Display.h"
#include "game/assets/loading/AssetLoader.h"
#include "game/assets/update/GameUpdateService.h"
#include "game/platform/GameRenderSettings.h"
#include "game/ui/kit/WaitPanelMono.h"
#include "game/ui/stack/GUIScreenManager.h"

#include <thread>

namespace {

constexpr double PictureOfWaiting = 1 / 30.0; // seconds between two pictures while the player can only wait
constexpr double LongestWithoutScreen = 10;   // seconds; a tool may never open a screen
constexpr int IdleFrames = 10;                // loads that follow each other have fewer idle frames between them

bool IsShown(const std::string& name) {
    const auto screen = GUIScreenManager::GetScreenFromName(name);
    return screen && screen->IsShow();
}

bool IsLoading() { return AssetLoader::hasInstance() && AssetLoader::Instance()->IsLoading(); }

void RememberWindow(const Options& options) {
    if (options.fits && engine::Display::Current() == engine::Display::Mode::Window) GameRenderSettings::Remember();
}

} // namespace

bool OnlyWaits() {
    if (!GUIScreenManager::hasInstance() || GUIScreenManager::ScreenCount() == 0) return true;
    if (IsShown("TipsTextPanel") || IsShown("VideoPlayerPanel")) return false;
    if (GUIScreenManager::GetScreenFromName("GameUpdatePanel")) return !GameUpdateService::isDownloading();
    if (IsShown("ExamLoadingPanel")) return true;
    const auto wait = GUIScreenManager::GetScreenFromName(WaitPanelMono::Info.asset);
    const auto* panel = dynamic_cast<WaitPanelMono*>(wait.get());
    return panel && panel->IsResLoadShow();
}

int Play(Client& client, const std::function<bool()>& test) {
    using engine::Display;
    const Options& options = client.options;
    const engine::Stopwatch clock;
    double last = 0, screenSeen = 0;
    int frame = 0, idle = 0;
    engine::Vector2 size = Display::Size();
    for (; !engine::Game::QuitAsked() && (!options.frames || frame < options.frames) && !(test && test()); ++frame) {
        if (options.headless) {
            client.Step(1 / 60.0f);
            continue;
        }
        const double now = clock.Seconds();
        if (GUIScreenManager::hasInstance() && GUIScreenManager::ScreenCount() > 0) screenSeen = now;
        const bool hurries = OnlyWaits() && now - screenSeen < LongestWithoutScreen;
        Display::SetPause(hurries ? PictureOfWaiting : 0);
        client.Step(float(now - last));
        last = now;
        if (Display::Size() != size) {
            size = Display::Size();
            RememberWindow(options); // or a crash would lose it
        }

        // If nothing is being loaded, the game waits for the network or until some time has passed.
        idle = IsLoading() ? 0 : idle + 1;
        const int rate = engine::Game::TargetFrameRate();
        double pause = 0;
        if (!hurries)
            pause = 1.0 / (rate > 0 ? rate : 60) - (clock.Seconds() - now);
        else if (idle > IdleFrames)
            pause = 0.001;
        if (pause > 0) std::this_thread::sleep_for(std::chrono::duration<double>(pause));
    }
    RememberWindow(options);
    return frame;
}
