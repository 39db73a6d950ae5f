#include "game/framework/extensions/DateTimeExtensions.h"

#include <gtest/gtest.h>

using namespace TolvanEngine::Extensions;

TEST(DateTimeExtensions, LengthsOfTimeShowHoursWithoutEnd) {
    struct {
        double seconds;
        const char* text;
    } spans[] = {{6330, "01:45:30"}, {3599.9, "00:59:59"}, {0, "00:00:00"}, {93900, "26:05:00"}, {360000, "100:00:00"}};
    for (auto& span : spans) EXPECT_EQ(ToStringFormat(span.seconds), span.text);
}
