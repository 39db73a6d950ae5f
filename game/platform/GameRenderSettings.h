// The desktop's choice of window sizes and modes, for the settings screen.
#pragma once
#include "engine/base/Enumeration.h"

#include <string>
#include <vector>

ENUMERATION(FullScreenMode, int, ExclusiveFullScreen, FullScreenWindow, MaximizedWindow, Windowed);

class GameRenderSettings {
public:
    static const std::vector<std::string>& Resolutions(); // "1920x1080", the largest last; determined once
    static const std::vector<FullScreenMode>& FullScreenModes();
    static int InitialResolutionIndex();
    static int CurrentResolutionIndex();     // -1 for a resolution that isn't listed
    static int CurrentFullScreenModeIndex(); // -1 for a mode that isn't listed

    static void SetSetting(int resIdx, int fullIdx); // does nothing for unlisted ones
    static void SetResolution(int width, int height);
    static void SetResolution(int width, int height, FullScreenMode mode);
    static void Remember(); // saves the current size and mode, even if the desktop has changed them
    static void Restore();  // applies the saved ones, if any
    static void LogPCSetting();

    static std::vector<std::string> GetSupportResolutions(std::vector<std::pair<int, int>> sizes); // without duplicates
};
