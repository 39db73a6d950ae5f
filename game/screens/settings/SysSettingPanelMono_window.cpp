// The size and the mode of the desktop's window.
#include "game/screens/settings/SysSettingPanelMono.h"

#include "engine/base/Strings.h"
#include "engine/content/Assets.h"
#include "engine/picture/Display.h"
#include "engine/text/Font.h"
#include "engine/text/TextGraphic.h"
#include "engine/ui/widgets/Dropdown.h"
#include "game/platform/GameRenderSettings.h"

#include <algorithm>

using engine::Dropdown;

static constexpr int FullScreenWord = 80250058, WindowWord = 80250059;

static Dropdown& ListOf(const UINode& widget) { return *BaseMono::GetSafeComponent<Dropdown>(*widget.SceneObject()); }

static std::string PresentSize() {
    const auto size = engine::Display::Size();
    return Format("{0}x{1}", int(size.x), int(size.y));
}

static void Fill(Dropdown& list, std::vector<std::string> options, int chosen, Action<int> changed) {
    list.onChanged.Clear();
    // A dropdown writes its texts itself, so it must be given the font of the player's language.
    if (const auto font = engine::Assets::Load<engine::Font>(Tol::inst().m_fontSDFName()))
        for (auto* text : list.Owner().GetAllInChildren<engine::TextGraphic>(true)) text->SetFont(font);
    constexpr float edges = 24, row = 48, most = 330; // the open list is as tall as its rows, and scrolls beyond that
    list.list->Rect()->SetSizeDelta({0, std::min(edges + row * float(options.size()), most)});
    list.SetOptions(std::move(options));
    list.SetValue(chosen);
    list.onChanged.Add(std::move(changed));
}

void SysSettingPanelMono::SetPCGroup() {
    HOOK(this);
    // A size that the display doesn't list comes last, so that a change of only the mode keeps it.
    std::vector<std::string> sizes = GameRenderSettings::Resolutions();
    const int present = int(std::ranges::find(sizes, PresentSize()) - sizes.begin());
    if (present == std::ssize(sizes)) sizes.push_back(PresentSize());
    Fill(ListOf(n.Dropdown_Resolution), sizes, present,
         Action<int>::Of<&SysSettingPanelMono::On_ResolutionChanged>(this));
    Fill(ListOf(n.Dropdown_Fullscreen), {Tol::inst().Word(FullScreenWord), Tol::inst().Word(WindowWord)},
         GameRenderSettings::CurrentFullScreenModeIndex(),
         Action<int>::Of<&SysSettingPanelMono::OnFullscreenModeChanged>(this));
    GameRenderSettings::LogPCSetting();
}

void SysSettingPanelMono::On_ResolutionChanged(int index) {
    HOOK(this, index);
    if (ListOf(n.Dropdown_Resolution).options.at(size_t(index)) != PresentSize()) isPCsettingDirty = true;
}

void SysSettingPanelMono::OnFullscreenModeChanged(int index) {
    HOOK(this, index);
    if (index != GameRenderSettings::CurrentFullScreenModeIndex()) isPCsettingDirty = true;
}

void SysSettingPanelMono::Update() {
    HOOK(this);
    Screen::Update();
    if (isPCsettingDirty) ApplyPCSetting();

    // The desktop and the player change the window, too, and a mode may set its own size.
    const Dropdown& sizes = ListOf(n.Dropdown_Resolution);
    if (!sizes.options.empty() && sizes.Chosen() != PresentSize()) SetPCGroup();
}

void SysSettingPanelMono::ApplyPCSetting() {
    HOOK(this);
    isPCsettingDirty = false;
    const Dropdown& sizes = ListOf(n.Dropdown_Resolution);
    const int mode = ListOf(n.Dropdown_Fullscreen).value;
    if (sizes.value < std::ssize(GameRenderSettings::Resolutions())) {
        GameRenderSettings::SetSetting(sizes.value, mode);
    } else {
        const auto size = engine::Split(sizes.Chosen(), "x");
        GameRenderSettings::SetResolution(engine::ToInt(size.at(0)), engine::ToInt(size.at(1)),
                                          GameRenderSettings::FullScreenModes().at(size_t(mode)));
    }
    GameRenderSettings::Remember();
    GameRenderSettings::LogPCSetting();
}

void SysSettingPanelMono::OnFullscreenChanged(bool isFullScreen) {
    HOOK(this, isFullScreen);
    engine::Display::SetFullScreen(isFullScreen);
}
