#include "engine/base/Format.h"
#include "engine/base/DateTime.h"

#include <cfloat>
#include <cstdlib>
#include <ctime>
#include <gtest/gtest.h>

using namespace engine;

namespace {

TEST(Format, FillsPlacesAndPatterns) {
    struct {
        std::string made, wanted;
    } cases[] = {
        {Format("{0}*{1}|{0}", 12, "x"), "12*x|12"},
        {Format("{{{0}}} {1}", true, 2.5f), "{True} 2.5"},
        {Format("{0} {3} {", 1, 2), "1 {3} {"},
        {Format("{0} {{"), "{0} {{"},
        {Format("{0:00}:{1:00}:{2:000}", 7, 130, -4), "07:130:-004"},
        {Format("{0:0.#} {1:0.#} {2:0.#}", 1.0f, 0.25f, 99.96), "1 0.3 100"},
        {Format("{0:0.##} {1:0.00} {2:0.00}", 1.005, 3, 1.239f), "1.01 3.00 1.24"},
        {Format("{0:#0.#%} {1:#0.#%} {2:0%}", 0.1234f, 1, 0.005), "12.3% 100% 1%"},
        {Format("{0:0.#} {1:0.0} {2:0.000}", -0.04f, 0.05f, 0.0004f), "0 0.1 0.000"},
        {Format("{0} {1}", INT64_MIN, UINT64_MAX), "-9223372036854775808 18446744073709551615"},
        {ToText(-3.0f) + " " + ToText(1.5f) + " " + ToText(1 / 3.0f) + " " + ToText(0.1f + 0.2f),
         "-3 1.5 0.3333333 0.3"},
        {ToText(1234567.0f) + " " + ToText(0.00001f) + " " + ToText(FLT_MAX) + " " + ToText(-0.0f),
         "1234567 0.00001 3.402823E+38 0"},
    };
    for (auto& c : cases) EXPECT_EQ(c.made, c.wanted);
}

TEST(DateTime, ReadsManyFormsAndWritesOne) {
    setenv("TZ", "Asia/Shanghai", 1);
    tzset();
    struct {
        const char *text, *wanted;
    } cases[] = {
        {"2024-1-2 3:04", "2024-01-02 03:04:00"},
        {"2024/02/29 23:59:58", "2024-02-29 23:59:58"},
        {" 12/31/2024 ", "2024-12-31 00:00:00"},
        {"1/2/2024 12:05:06 AM", "2024-01-02 00:05:06"},
        {"2024-01-02T03:04:05.5Z", "2024-01-02 11:04:05"},
        {"2024-01-02 03:04:05 +09:30", "2024-01-02 01:34:05"},
        {"Tue, 15 Nov 1994 18:12:31 GMT", "1994-11-16 02:12:31"},
        {"2023-02-29", nullptr},
        {"2024-01-02 25:00", nullptr},
        {"2024-01-02 3", nullptr},
        {"5", nullptr},
        {"", nullptr},
        {"soon", nullptr},
        {"99999999999999999999-1-1", nullptr},
    };
    for (auto& c : cases) {
        DateTime date;
        EXPECT_EQ(DateTime::Parse(c.text, date), c.wanted != nullptr) << c.text;
        if (c.wanted) EXPECT_EQ(date.Text(), c.wanted) << c.text;
    }
    DateTime now = DateTime::UtcNow(), date;
    EXPECT_EQ(now.ToLocal().ToUtc(), now);
    EXPECT_LT(std::abs(DateTime::Now().SecondsSince(now) - 8 * 3600), 5);
    ASSERT_TRUE(DateTime::Parse("7:30", date));
    EXPECT_EQ(date.Text("H:m"), "7:30");
    EXPECT_EQ(DateTime::Of(1970, 1, 1).ticks, DateTime::UnixEpoch);
    EXPECT_EQ(DateTime::Of(2024, 2, 4).DayOfWeek(), 0);
    EXPECT_EQ(DateTime().Text("yyyy/M/d HH:mm:ss.fff"), "0001/1/1 00:00:00.000");
    unsetenv("TZ");
    tzset();
}

} // namespace
