#include "game/Common.h"

#include "engine/base/Strings.h"
#include "engine/io/Preferences.h"
#include "engine/picture/Display.h"
#include "engine/script/HookKept.h"
#include "game/platform/GameRenderSettings.h"

#include <algorithm>
#include <set>

using engine::Preferences;

static constexpr const char *WidthKey = "Screen_Width", *HeightKey = "Screen_Height", *ModeKey = "Screen_Mode";

static std::string SizeText(int width, int height) { return Format("{0}x{1}", width, height); }
static FullScreenMode CurrentMode() {
    return engine::Display::FullScreen() ? FullScreenMode::FullScreenWindow : FullScreenMode::Windowed;
}
template <class T> static int IndexIn(const std::vector<T>& list, const T& value) {
    auto at = std::ranges::find(list, value);
    return at == list.end() ? -1 : int(at - list.begin());
}

std::vector<std::string> GameRenderSettings::GetSupportResolutions(std::vector<std::pair<int, int>> sizes) {
    HOOK_RETURN();
    std::vector<std::string> texts;
    for (auto [width, height] : std::set(sizes.begin(), sizes.end())) texts.push_back(SizeText(width, height));
    return texts;
}

const std::vector<std::string>& GameRenderSettings::Resolutions() {
    HOOK_RETURN_KEPT(std::vector<std::string>);
    static PerGame<std::vector<std::string>> m_Resolutions;
    if (m_Resolutions->empty()) *m_Resolutions = GetSupportResolutions(engine::Display::DisplaySizes());
    return *m_Resolutions;
}

const std::vector<FullScreenMode>& GameRenderSettings::FullScreenModes() {
    HOOK_RETURN_KEPT(std::vector<FullScreenMode>);
    static const std::vector m_FullScreenModes{FullScreenMode::FullScreenWindow, FullScreenMode::Windowed};
    return m_FullScreenModes;
}

int GameRenderSettings::InitialResolutionIndex() {
    HOOK_RETURN();
    return int(Resolutions().size()) - 1;
}

int GameRenderSettings::CurrentResolutionIndex() {
    HOOK_RETURN();
    const auto size = engine::Display::Size();
    const int index = IndexIn(Resolutions(), SizeText(int(size.x), int(size.y)));
    if (index < 0)
        engine::LogError("CurrentResolutionIndex Error: Screen.width: {0} Screen.height: {1}", size.x, size.y);
    return index;
}

int GameRenderSettings::CurrentFullScreenModeIndex() {
    HOOK_RETURN();
    const int index = IndexIn(FullScreenModes(), CurrentMode());
    if (index < 0) engine::LogError("CurrentFullScreenModeIndex Error: {0}", engine::NameOfValue(CurrentMode()));
    return index;
}

void GameRenderSettings::SetSetting(int resIdx, int fullIdx) {
    HOOK(resIdx, fullIdx);
    if (resIdx < 0 || resIdx >= int(Resolutions().size()) || fullIdx < 0 || fullIdx >= int(FullScreenModes().size()))
        return;
    const auto size = engine::Split(Resolutions()[size_t(resIdx)], "x");
    SetResolution(engine::ToInt(size[0]), engine::ToInt(size[1]), FullScreenModes()[size_t(fullIdx)]);
}

void GameRenderSettings::SetResolution(int width, int height) {
    HOOK(width, height);
    SetResolution(width, height, CurrentMode());
}

void GameRenderSettings::SetResolution(int width, int height, FullScreenMode mode) {
    HOOK(width, height, mode);
    engine::LogInfo("Screen.SetResolution width: {0}, height: {1}, fullScreenMode: {2}", width, height,
                    engine::NameOfValue(mode));
    // If only the mode changes, the window chooses the size: the display's, or the one it had before.
    const bool resizes = engine::Display::Size() != engine::Vector2(float(width), float(height));
    engine::Display::SetFullScreen(mode < FullScreenMode::MaximizedWindow);
    if (resizes) engine::Display::SetSize(width, height);
    if (mode == FullScreenMode::MaximizedWindow) engine::Display::Maximise();
}

void GameRenderSettings::Remember() {
    HOOK();
    const bool maximised = engine::Display::Maximised();
    Preferences::SetInt(ModeKey, int(maximised ? FullScreenMode::MaximizedWindow : CurrentMode()));
    if (maximised) return; // keep the size that it had before
    const auto size = engine::Display::Size();
    Preferences::SetInt(WidthKey, int(size.x));
    Preferences::SetInt(HeightKey, int(size.y));
}

void GameRenderSettings::Restore() {
    HOOK();
    const auto size = engine::Display::Size();
    const int width = Preferences::GetInt(WidthKey, int(size.x)), height = Preferences::GetInt(HeightKey, int(size.y));
    constexpr int smallest = 200; // a smaller window is hard to find, and hardly intended
    if (std::min(width, height) < smallest || std::max(width, height) > engine::Display::largest) return;
    SetResolution(width, height, FullScreenMode(Preferences::GetInt(ModeKey, int(FullScreenMode::Windowed))));
}

void GameRenderSettings::LogPCSetting() {
    HOOK();
    const auto size = engine::Display::Size();
    const auto largest = engine::Display::DisplaySizes().front();
    engine::LogInfo("Screen.currentResolution: {0}", SizeText(largest.first, largest.second));
    engine::LogInfo("Screen.width: {0} Screen.height: {1}", size.x, size.y);
    engine::LogInfo("Screen.fullScreenMode: {0}  {1} fullScreen: {2}", int(CurrentMode()),
                    engine::NameOfValue(CurrentMode()), engine::Display::FullScreen());
}
