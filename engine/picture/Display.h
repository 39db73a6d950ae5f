// The window, or its substitute: without a display, the screen still has a size and, if wanted, pixels.
//
// It can be opened late, just to take a picture of a running game. The graphics driver's threads run while it is open,
// so a process must not fork then.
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
    // Shows a message box of the desktop, even if no screen is open, and waits until it is closed. Does nothing without
    // a display.
    static void Tell(const std::string& title, const std::string& text);
    static void SetIcon(const Texture& picture); // the window's icon, which the desktop shows in lists of windows
    static Mode Current();
    static constexpr int largest = 8192;                    // on each side
    static Vector2 Size();                                  // of the picture; 1334 x 750 until it is opened
    static void SetSize(int width, int height);             // the window's too, unless it is full screen
    static void FitDesktop();                               // shrinks a window that is too large for its display
    static std::vector<std::pair<int, int>> DisplaySizes(); // what the display offers; without one, the current size
    static bool FullScreen();                               // whether the window covers the desktop
    static void SetFullScreen(bool full);                   // the picture gets the window's new size
    static bool Maximised();                                // whether the window fills the free part of the desktop
    static void Maximise();

    // A window and its picture have the same size, but a full screen may show a smaller picture, enlarged, with black
    // bars if its shape differs.
    static Vector2 WindowSize();
    static Rect Place();                              // of the picture in the window, from the bottom left
    static Vector2 PointAt(Vector2 pixel);            // of the picture; `pixel` counts from the window's top
    static void WindowChanged(int width, int height); // call it when the player or the desktop has resized it
    // Skips drawing a frame that comes sooner than this after the last one drawn, so that the display doesn't slow the
    // game down. 0 draws them all.
    static void SetPause(double seconds);
    static void SetClipboard(const std::string& text); // the desktop's; without a window, the program's own
    static std::string Clipboard();
    static bool SavePng(const std::string& file); // draws the current state and saves it; false without a picture
};

} // namespace engine
