// Small services of the device.
#pragma once
#include "game/Common.h"

class PlatformTools {
public:
    // Plays over everything. `onComplete` is called two frames after the film has ended or failed.
    static void PlayMovie(const std::string& filename, bool isCanSkip, Action<> onComplete);
    static void PlayMovieImmediate(const std::string& filename, bool isCanSkip);
    static std::string persistentDataPath(); // where the client keeps its files
};

class ScreenUtils { // tells whether the screen's size has changed since the last Refresh
public:
    static void Refresh();
    static bool isChange();

private:
    static PerGame<int> CachedWidth, CachedHeight;
};

class RateReview {
public:
    static void OpenReview(const std::string& appid); // for scripts to replace
};
