#include "game/framework/extensions/ColorExtensions.h"

#include <gtest/gtest.h>

using namespace TolvanEngine::Extensions;

TEST(ColorExtensionsTest, ColoursFromTexts) {
    struct {
        const char* hex;
        Color color;
    } cases[] = {
        {"ffde61", {1, 222 / 255.0f, 97 / 255.0f}},
        {"#FF000080", {1, 0, 0, 128 / 255.0f}},
        {"#f00", {1, 0, 1}},
        {"FF00FF7", {1, 0, 1}}, // surplus digits are ignored
        {"00FF8C", {0, 1, 140 / 255.0f}},
    };
    for (auto& c : cases) EXPECT_EQ(HexToColor(c.hex), c.color) << c.hex;
    for (auto* wrong : {"ff00gg", "#ff00f", "-1-1-1", "blue  "}) EXPECT_THROW(HexToColor(wrong), std::invalid_argument);
}
