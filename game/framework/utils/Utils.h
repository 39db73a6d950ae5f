// Small helpers: the application, dates, sizes, memory.
#pragma once
#include "engine/base/DateTime.h"
#include "game/Common.h"

namespace TolvanEngine::Utils {

using engine::DateTime;

struct ApplicationUtils {
    static constexpr bool isSupportWebLogin = true;
    static bool IsStandAlone();             // it is the desktop edition
    static const std::string& Identifier(); // of the package
    static void ApplicationQuit();          // after this frame
};

struct DateTimeUtils {
    static constexpr DateTime Default{}, epoch{DateTime::UnixEpoch}, Never{DateTime::MaxTicks}, NotStarted = epoch;

    static bool IsValid(DateTime date) { return date != NotStarted && date != DateTime(); }
    static int64_t ConvertToUnixTimestamp(DateTime local);
    static DateTime ConvertFromUnixTimestamp(int64_t seconds);                        // in UTC
    static double ToUnixTimeStamp(DateTime date) { return date.SecondsSince(epoch); } // ignores time zones
    static DateTime FromUnixTimeStamp(double seconds);                                // to the millisecond
    static DateTime GetNextWeekday(DateTime start, int day); // Sunday is 0; the same date if it is that day
};

struct SizeUtils {
    static constexpr float MEMORY_DIVIDER = 1 << 20;

    static std::string GetMemSize(int64_t len, std::string_view format); // 1536, "{0:0.#}{1}": "1.5KB"
    static std::string GetFileSize(const std::string& path);             // "1.5 KB"
    static std::string GetMemoryMB(int64_t bytes);                       // "1.00 MB"
};

struct MemoryUtils {
    static void CleanupMemory();
    static void AssetCleanupMemory();  // also releases assets whose users are gone
    static void CheckProfilerMemory(); // logs the memory that the process uses
};

} // namespace TolvanEngine::Utils
