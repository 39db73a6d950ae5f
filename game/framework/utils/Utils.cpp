#include "game/framework/utils/Utils.h"

#include "game/assets/loading/AssetLoader.h"
#include "game/assets/loading/ResManager.h"
#include "game/facade/Tol.h"

#include "engine/content/Assets.h"
#include "engine/content/Memory.h"
#include "engine/io/Device.h"
#include "engine/io/Files.h"
#include "engine/object/Game.h"
#include "game/platform/AndroidUtils.h"
#include "game/platform/GameSetting.h"

namespace TolvanEngine::Utils {

// ---- the application

const std::string& ApplicationUtils::Identifier() { return engine::ThisDevice().packageId; }
bool ApplicationUtils::IsStandAlone() {
    const auto setting = GameSetting::Instance();
    return setting && setting->isDesktop;
}

void ApplicationUtils::ApplicationQuit() {
    engine::LogWarning("ApplicationQuit");
    if (!AndroidUtils::GetGameActivity()) return engine::Game::Quit();
    AndroidUtils::AndroidFinish();
    AndroidUtils::AndroidQuit();
}

// ---- dates

int64_t DateTimeUtils::ConvertToUnixTimestamp(DateTime local) {
    return (local.ToUtc().ticks - epoch.ticks) / DateTime::TicksPerSecond;
}
DateTime DateTimeUtils::ConvertFromUnixTimestamp(int64_t seconds) {
    return {epoch.ticks + seconds * DateTime::TicksPerSecond};
}
DateTime DateTimeUtils::FromUnixTimeStamp(double seconds) {
    return {epoch.ticks + int64_t(std::round(seconds * 1000)) * DateTime::TicksPerMillisecond};
}
DateTime DateTimeUtils::GetNextWeekday(DateTime start, int day) {
    return {start.ticks + (day - start.DayOfWeek() + 7) % 7 * DateTime::TicksPerDay};
}

// ---- sizes and memory

std::string SizeUtils::GetMemSize(int64_t len, std::string_view format) {
    constexpr const char* units[] = {"B", "KB", "MB", "GB"};
    int64_t divisor = 1;
    size_t unit = 0;
    while (len / divisor >= 1024 && unit + 1 < std::size(units)) {
        divisor *= 1024;
        ++unit;
    }
    return Format(format, float(len) / float(divisor), units[unit]);
}
std::string SizeUtils::GetFileSize(const std::string& path) {
    if (!engine::FileExists(path)) throw std::invalid_argument("There is no file " + path);
    return GetMemSize(engine::FileSize(path), "{0:0.##} {1}");
}
std::string SizeUtils::GetMemoryMB(int64_t bytes) { return Format("{0:0.00} MB", float(bytes) / MEMORY_DIVIDER); }

void MemoryUtils::CleanupMemory() { engine::Assets::UnloadUnused(); }
void MemoryUtils::AssetCleanupMemory() {
    if (Tol::inst().resManager) AssetLoader::Instance()->UnloadUnusedAssets();
    engine::LogInfo("AssetCleanupMemory");
    CleanupMemory();
}
void MemoryUtils::CheckProfilerMemory() {
    const auto use = engine::MeasureMemory();
    for (auto [label, bytes] : {std::pair("systemMemorySize: ", use.device),
                                {"TotalReserved: ", use.reserved},
                                {"TotalAllocated: ", use.allocated},
                                {"TotalUnusedReserved: ", use.unused},
                                {"HeapUsed: ", use.heapUsed},
                                {"HeapSize: ", use.heap},
                                {"usedHeapSize: ", use.resident},
                                {"GCTotalMemory: ", use.allocated}})
        engine::LogWarning("{0}{1}", label, SizeUtils::GetMemoryMB(bytes));
}

} // namespace TolvanEngine::Utils
