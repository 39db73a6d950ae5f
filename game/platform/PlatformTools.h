// Small services of the device.
#pragma once
#include "game/Common.h"

class PlatformTools {
public:
    // On a phone the system's own player takes the whole screen; a desktop has none and goes on at once.
    static void PlayMovie(const std::string& filename, bool isCanSkip, Action<> onComplete);
    static void PlayMovieImmediate(const std::string& filename, bool isCanSkip);
    static std::string persistentDataPath(); // where the client keeps its files
};

class ScreenUtils { // has the screen changed its size since the last look?
public:
    static void Refresh();
    static bool isChange();

private:
    static PerGame<Vector2>& Cached();
};

class RateReview {
public:
    static void OpenReview(const std::string& appid); // for scripts to replace
};
