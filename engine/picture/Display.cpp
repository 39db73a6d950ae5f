#include "engine/picture/Display.h"

#include "engine/base/Log.h"
#include "engine/object/Game.h"
#include "engine/object/Time.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Texture.h"

#include <SDL.h>

#include <algorithm>
#include <fstream>

namespace engine {

namespace {
struct State {
    Display::Mode mode = Display::Mode::None;
    int width = 1334, height = 750;
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    double pause = 0;
    Stopwatch sinceDrawn;
};
State state;

bool IsHidden() { return SDL_GetWindowFlags(state.window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN); }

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

    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"); // the program has its own, which also work without a window
    SDL_SetHint(SDL_HINT_OPENGL_ES_DRIVER, "1");
    if (mode == Mode::Offscreen) SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    bool ready = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
    if (ready && mode == Mode::Window && !SDL_GetHint(SDL_HINT_VIDEODRIVER) &&
        SDL_GetCurrentVideoDriver() == std::string_view("offscreen"))
        ready = SDL_SetError("there is no display") == 0; // else the game would run where nobody sees it
    if (ready) {
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
        SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
        state.window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, state.width,
                                        state.height, SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE);
        state.context = state.window ? SDL_GL_CreateContext(state.window) : nullptr;
        ready = state.context && Graphics::Open(mode == Mode::Window);
    }
    if (!ready) {
        LogError("No picture: {0}", SDL_GetError());
        state.mode = mode; // so that everything made so far is taken back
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
    if (state.context) SDL_GL_DeleteContext(state.context);
    if (state.window) SDL_DestroyWindow(state.window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    SDL_ResetHint(SDL_HINT_VIDEODRIVER);
    state.context = nullptr, state.window = nullptr, state.mode = Mode::None;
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

bool Display::FullScreen() { return state.window && SDL_GetWindowFlags(state.window) & SDL_WINDOW_FULLSCREEN_DESKTOP; }

void Display::SetFullScreen(bool full) {
    if (state.window) SDL_SetWindowFullscreen(state.window, full ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
}

void Display::SetSize(int width, int height) {
    width = std::clamp(width, 1, Texture::largest), height = std::clamp(height, 1, Texture::largest);
    if (width == state.width && height == state.height) return;
    state.width = width, state.height = height;
    if (state.mode != Mode::Window) return;
    int oldWidth = 0, oldHeight = 0;
    SDL_GetWindowSize(state.window, &oldWidth, &oldHeight);
    if (oldWidth != width || oldHeight != height) SDL_SetWindowSize(state.window, width, height);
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
// Under the sanitizers no library is unloaded: what the OpenGL driver still holds would then count as leaked.
extern "C" int dlclose(void*) { return 0; }
#endif
