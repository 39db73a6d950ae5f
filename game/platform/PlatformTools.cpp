#include "game/platform/PlatformTools.h"

#include "engine/io/Files.h"
#include "engine/picture/Display.h"
#include "engine/video/FullScreenMovie.h"
#include "game/assets/files/CustomPersistentDataPath.h"
#include "game/framework/core/StaticRoutine.h"

static Routine MovieAndTwoFrames() {
    co_await engine::FullScreenMovie::Playing();
    co_await EndOfFrame();
    co_await EndOfFrame();
}

void PlatformTools::PlayMovie(const std::string& filename, bool isCanSkip, Action<> onComplete) {
    HOOK(filename, isCanSkip, onComplete);
    PlayMovieImmediate(filename, isCanSkip);
    StaticRoutine::DoRoutine(MovieAndTwoFrames(), std::move(onComplete));
}

void PlatformTools::PlayMovieImmediate(const std::string& filename, bool isCanSkip) {
    HOOK(filename, isCanSkip);
    using enum engine::MovieControl;
    engine::FullScreenMovie::Play(filename, isCanSkip ? CancelOnInput : Hidden, engine::MovieScaling::AspectFit);
}

std::string PlatformTools::persistentDataPath() {
    HOOK_RETURN();
    if (std::string path = engine::GetFolders().persistent; !path.empty()) return path;
    engine::LogError("There is no folder for the client's files; looking for another");
    return CustomPersistentDataPath::persistentDataPath();
}

PerGame<int> ScreenUtils::CachedWidth, ScreenUtils::CachedHeight;

void ScreenUtils::Refresh() {
    *CachedWidth = int(engine::Display::Size().x);
    *CachedHeight = int(engine::Display::Size().y);
}

bool ScreenUtils::isChange() {
    return int(engine::Display::Size().x) != *CachedWidth || int(engine::Display::Size().y) != *CachedHeight;
}

void RateReview::OpenReview(const std::string& appid) { HOOK(appid); }
