#include "engine/picture/Display.h"

#include "engine/base/Log.h"
#include "engine/content/Memory.h"
#include "engine/object/Game.h"
#include "engine/object/Time.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Texture.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <fstream>
#include <memory>
#include <optional>

namespace engine {

namespace {
struct State {
    Display::Mode mode = Display::Mode::None;
    int width = 1334, height = 750; // of the picture
    Vector2 windowSize{1334, 750};
    std::pair<int, int> ownSize; // of the picture in a full screen; zero: it follows the window
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    double pause = 0;
    Stopwatch sinceDrawn;
    std::string clipboard;
};
State state;

constexpr int titleBar = 40; // the height to leave free for the window's title bar

SDL_Rect FreeRoom() { // the free area of the window's display; empty if unknown
    SDL_Rect room{};
    return SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(state.window), &room) == 0 ? room : SDL_Rect{};
}

void DropPicture() {
    if (state.context) SDL_GL_DeleteContext(state.context);
    if (state.window) SDL_DestroyWindow(state.window);
    state.context = nullptr;
    state.window = nullptr;
}

// SDL gives its first window the desktop's colour format, and only then chooses the one to draw in, with 8 bits per
// channel. On a desktop with 16 or 30 bits the two would be confused. The next window gets the chosen one.
SDL_Window* MakeWindow(const std::string& title) {
    SDL_DisplayMode desktop{};
    SDL_GetDesktopDisplayMode(0, &desktop);
    if (desktop.format == SDL_PIXELFORMAT_UNKNOWN) // 30 bits, where a window with fewer could be transparent
        for (auto part : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE}) SDL_GL_SetAttribute(part, 10);
    SDL_Window* first = nullptr;
    if (SDL_PIXELLAYOUT(desktop.format) != SDL_PACKEDLAYOUT_8888)
        first = SDL_CreateWindow("", 0, 0, 1, 1, SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN);
    SDL_Window* window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, state.width,
                                          state.height, SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE);
    if (first) SDL_DestroyWindow(first);
    return window;
}

bool MakePicture(Display::Mode mode, const std::string& title) {
    DropPicture(); // from an earlier attempt
    state.window = MakeWindow(title);
    state.context = state.window ? SDL_GL_CreateContext(state.window) : nullptr;
    return state.context && Graphics::Open(mode == Display::Mode::Window);
}

// An old card may not support OpenGL ES 3. Mesa then draws in software, as if there were no card.
bool MakePictureWithoutCard(Display::Mode mode, const std::string& title) {
    constexpr auto wish = "LIBGL_ALWAYS_SOFTWARE";
    const char* given = std::getenv(wish);
    const auto before = given ? std::optional<std::string>(given) : std::nullopt;
    ::setenv(wish, "1", true);
    const bool made = MakePicture(mode, title);
    if (before) // a browser opened later must not inherit the change
        ::setenv(wish, before->c_str(), true);
    else
        ::unsetenv(wish);
    return made;
}

bool IsOnScreen() {
    SDL_Rect window{0, 0, state.width, state.height}, screen{};
    SDL_GetWindowPosition(state.window, &window.x, &window.y);
    for (int i = 0; i < SDL_GetNumVideoDisplays(); ++i)
        if (SDL_GetDisplayBounds(i, &screen) == 0 && SDL_HasIntersection(&window, &screen)) return true;
    return false;
}

bool IsHidden() { return SDL_GetWindowFlags(state.window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN); }

void SetPicture(int width, int height) {
    state.width = std::clamp(width, 1, Display::largest);
    state.height = std::clamp(height, 1, Display::largest);
}

// The picture becomes as large as the window.
void Follow(int width, int height) {
    SetPicture(width, height);
    state.windowSize = {float(width), float(height)};
}

void FollowWindow() {
    int width = 0, height = 0;
    SDL_GetWindowSize(state.window, &width, &height);
    Follow(width, height);
}

void Frame() {
    if (state.pause > 0 && state.sinceDrawn.Seconds() < state.pause) return;
    const bool window = state.mode == Display::Mode::Window;
    if (window && IsHidden()) return;
    if (Graphics::DrawFrame() && window) SDL_GL_SwapWindow(state.window);
    state.sinceDrawn.Restart();
}
} // namespace

bool Display::Open(Mode mode, int width, int height, const std::string& title) {
    Close();
    SetSize(width, height);
    if (mode == Mode::None) return true;
    ShareHeap();

    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");        // the program has its own, which also work without a window
    SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");       // or GLX is tried first, which some remote desktops lack
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1"); // otherwise a long composition comes in pieces
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // a click that also brings the window forward counts
    if (mode == Mode::Offscreen) SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    bool ready = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
    if (ready && mode == Mode::Window && !SDL_GetHint(SDL_HINT_VIDEODRIVER) &&
        SDL_GetCurrentVideoDriver() == std::string_view("offscreen")) { // the game would run invisibly
        SDL_SetError("there is no display");
        ready = false;
    }
    if (ready) {
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
        SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
        ready = MakePicture(mode, title) || MakePictureWithoutCard(mode, title);
    }
    if (!ready) {
        LogError("The display can't be opened: {0}", SDL_GetError());
        state.mode = mode; // so that everything created so far is closed
        Close();
        return false;
    }
    state.mode = mode;
    SDL_GL_SetSwapInterval(mode == Mode::Window);
    Game::SetPhase(Phase::Draw, Frame);
    return true;
}

void Display::Close() {
    if (state.mode == Mode::None) return;
    Game::SetPhase(Phase::Draw, nullptr);
    Graphics::Close();
    DropPicture();
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    SDL_ResetHint(SDL_HINT_VIDEODRIVER);
    state.mode = Mode::None;
}

void Display::Tell(const std::string& title, const std::string& text) {
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), text.c_str(), state.window);
}

void Display::SetIcon(const Texture& picture) {
    if (state.mode != Mode::Window) return;
    std::vector<Color32> rows = picture.RowsFromTop();
    SDL_Surface* icon = SDL_CreateRGBSurfaceWithFormatFrom(rows.data(), picture.Width(), picture.Height(), 32,
                                                           picture.Width() * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(state.window, icon); // it keeps a copy
    SDL_FreeSurface(icon);
}

Display::Mode Display::Current() { return state.mode; }
Vector2 Display::Size() { return {float(state.width), float(state.height)}; }
void Display::SetPause(double seconds) { state.pause = seconds; }

std::vector<std::pair<int, int>> Display::DisplaySizes() {
    std::vector<std::pair<int, int>> sizes;
    const int count = state.window ? SDL_GetNumDisplayModes(SDL_GetWindowDisplayIndex(state.window)) : 0;
    SDL_DisplayMode mode;
    for (int i = 0; i < count; ++i)
        if (SDL_GetDisplayMode(SDL_GetWindowDisplayIndex(state.window), i, &mode) == 0 && mode.w > 0)
            sizes.emplace_back(mode.w, mode.h);
    if (sizes.empty()) sizes.emplace_back(state.width, state.height);
    return sizes;
}

bool Display::FullScreen() {
    return state.mode == Mode::Window && SDL_GetWindowFlags(state.window) & SDL_WINDOW_FULLSCREEN;
}

void Display::SetFullScreen(bool full) {
    if (state.mode != Mode::Window || full == FullScreen()) return;
    SDL_SetWindowFullscreen(state.window, full ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    state.ownSize = {};
    FollowWindow();
    // Some desktops put the window back to where it was, even if that screen has been unplugged.
    if (!full && !IsOnScreen()) SDL_SetWindowPosition(state.window, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED);
}

// SDL loses this flag if the window was minimised meanwhile, so its size is checked as well.
bool Display::Maximised() {
    if (state.mode != Mode::Window || FullScreen()) return false;
    const SDL_Rect room = FreeRoom();
    return SDL_GetWindowFlags(state.window) & SDL_WINDOW_MAXIMIZED ||
           (room.w > 0 && state.width >= room.w && state.height + titleBar > room.h);
}

void Display::Maximise() {
    if (state.mode == Mode::Window) SDL_MaximizeWindow(state.window);
}

void Display::SetSize(int width, int height) {
    if (FullScreen()) {
        SDL_Rect screen{};
        SDL_GetDisplayBounds(SDL_GetWindowDisplayIndex(state.window), &screen);
        const bool whole = width == screen.w && height == screen.h;
        state.ownSize = whole ? std::pair(0, 0) : std::pair(width, height);
        return SetPicture(width, height);
    }
    if (state.mode != Mode::Window) return Follow(width, height);
    // The desktop wouldn't resize a maximised window. SDL only restores one that it knows to be maximised.
    if (Maximised()) {
        SDL_MaximizeWindow(state.window);
        SDL_RestoreWindow(state.window);
    }
    SDL_SetWindowSize(state.window, width, height);
    FollowWindow();
}

void Display::FitDesktop() {
    if (state.mode != Mode::Window || FullScreen()) return;
    const SDL_Rect room = FreeRoom();
    if (room.w == 0 || (state.width <= room.w && state.height + titleBar <= room.h)) return;
    SetSize(std::min(state.width, room.w), std::min(state.height, room.h - titleBar));
    SDL_SetWindowPosition(state.window, room.x, room.y);
    Maximise(); // the desktop knows the free area best
}

void Display::WindowChanged(int width, int height) {
    Follow(width, height);
    // A desktop may report full screen only after the picture has been given its own size.
    if (FullScreen() && state.ownSize.first) SetPicture(state.ownSize.first, state.ownSize.second);
}

Vector2 Display::WindowSize() { return state.windowSize; }

Rect Display::Place() {
    const Vector2 scales = state.windowSize / Size();
    const Vector2 size = Size() * std::min(scales.x, scales.y);
    const Vector2 whole(std::round(size.x), std::round(size.y)), beside = (state.windowSize - whole) / 2;
    return {std::floor(beside.x), std::floor(beside.y), whole.x, whole.y};
}

Vector2 Display::PointAt(Vector2 pixel) {
    const Rect place = Place();
    return (Vector2(pixel.x, state.windowSize.y - pixel.y) - place.Min()) * Size() / place.Size();
}

void Display::SetClipboard(const std::string& text) {
    if (state.mode == Mode::Window) SDL_SetClipboardText(text.c_str());
    state.clipboard = text;
}

std::string Display::Clipboard() {
    if (state.mode != Mode::Window) return state.clipboard;
    const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}

bool Display::SavePng(const std::string& file) {
    if (state.mode == Mode::None) return false;
    Graphics::DrawFrame();
    Texture picture(state.width, state.height, Graphics::Read());
    std::string bytes = picture.EncodePng();
    std::ofstream out(file, std::ios::binary);
    out << bytes;
    return !bytes.empty() && out.flush().good();
}

} // namespace engine

#if __has_feature(address_sanitizer)
// With the sanitizers, libraries aren't unloaded: memory that the OpenGL driver still holds would count as leaked.
extern "C" int dlclose(void*) { return 0; }
#endif
