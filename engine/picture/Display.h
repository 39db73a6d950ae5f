// The window, or what stands for it: without a display the screen has a size and, where asked for, pixels.
//
// It can be opened late, just for a picture of what already runs. An open screen has threads of the graphics driver, so
// a process that forks must do it without one.
#pragma once
#include "engine/base/Rect.h"

#include <string>
#include <utility>
#include <vector>

namespace engine {

class Texture;

class Display {
public:
    enum class Mode { None, Offscreen, Window }; // no picture at all; a picture in memory; a real window

    static bool Open(Mode mode, int width = 1334, int height = 750, const std::string& title = "");
    static void Close();
    // A box of the desktop's own, also when no screen is open. Waits until it is closed; without a display there is
    // none.
    static void Tell(const std::string& title, const std::string& text);
    static void SetIcon(const Texture& picture); // of the window, which the desktop shows in lists of windows
    static Mode Current();
    static constexpr int largest = 8192;                    // on each side
    static Vector2 Size();                                  // of the picture; 1334 x 750 until it is opened
    static void SetSize(int width, int height);             // and that of the window, unless that is a full screen
    static void FitDesktop();                               // makes a window smaller that its display has no room for
    static std::vector<std::pair<int, int>> DisplaySizes(); // what the display offers; without one only the own size
    static bool FullScreen();                               // the window covers the desktop
    static void SetFullScreen(bool full);                   // the picture gets the window's new size
    static bool Maximised();                                // the window fills what the desktop has free
    static void Maximise();

    // A window and its picture have the same size, but a full screen may show a smaller picture. That is enlarged,
    // between black bars if its shape is another.
    static Vector2 WindowSize();
    static Rect Place();                              // of the picture in the window, from the bottom left
    static Vector2 PointAt(Vector2 pixel);            // of the picture; the window's pixels are counted from the top
    static void WindowChanged(int width, int height); // by the player or the desktop
    // Frames that follow sooner than this after one that was drawn aren't drawn: the display doesn't hold the game up
    // then. 0 draws them all.
    static void SetPause(double seconds);
    static void SetClipboard(const std::string& text); // the desktop's; without a window one of the program's own
    static std::string Clipboard();
    static bool SavePng(const std::string& file); // draws the present state and saves it; false without a picture
};

} // namespace engine
