#include "game/config/rows/SkillRows.h"
#include "game/facade/Tol.h"
#include "game/framework/base/TolvanExtensions.h"

#include "engine/base/DateTime.h"
#include "engine/object/Game.h"

#include <cmath>
#include <gtest/gtest.h>

using Cells = std::vector<Vector2>;

TEST(RangesTest, CellsAsSeenByTheUser) {
    engine::Game game;
    EXPECT_EQ(TolvanExtensions::StrToListRangeV2("1*0|2*0|1*1|1*0"), (Cells{{1, 0}, {2, 0}, {1, 1}, {1, 0}}));
    EXPECT_EQ(TolvanExtensions::StrToListRangeV2("1*0|0*-1", false), (Cells{{-1, 0}, {0, -1}}));
    EXPECT_EQ(TolvanExtensions::StrToHashSetRangeV2("1*0|1*0").size(), 1u);
    const auto ahead = TolvanExtensions::StrToHashSetRangeV2("0*1", false);
    EXPECT_TRUE(ahead.contains(Vector2(0, 1)));
    EXPECT_FALSE(std::signbit(ahead.begin()->x)); // a script would write it as "-0.0"
    for (const bool toRight : {false, true}) {
        const auto all = TolvanExtensions::StrToListRangeV2("0", toRight);
        ASSERT_EQ(all.size(), 135u);
        EXPECT_EQ(all.front(), Vector2(-7, -4));
        EXPECT_EQ(all.back(), Vector2(7, 4));
    }
    EXPECT_EQ(*TolvanExtensions::StrToRangeStr("0").begin(), "-7*-4");
    EXPECT_TRUE(TolvanExtensions::StrToListRangeV2("").empty());
    EXPECT_THROW(TolvanExtensions::StrToListRangeV2("1*0|2"), std::exception);

    const auto row = engine::New<SkilleffData>();
    SkilleffData& effect = *row;
    effect.id = 1, effect.frontRange = "1*0|2*0", effect.backRange = "-1*0|1*0";
    Tol::inst().dataManager.AddList({row}, DataEnum::Skilleff);
    EXPECT_EQ(TolvanExtensions::SkillEffRangeStr(effect).size(), 3u);
    EXPECT_EQ(TolvanExtensions::SkillEffRangeV2(effect).size(), 3u);
    EXPECT_TRUE(TolvanExtensions::SkillEffRangeV2(effect, false).contains(Vector2(-2, 0)));
    EXPECT_EQ(&TolvanExtensions::SkillEffRangeV2(effect), &TolvanExtensions::SkillEffRangeV2(effect));

    for (auto [x, y, valid] : {std::tuple{0, 0, true}, {7, 3, true}, {8, 0, false}, {0, 4, false}, {-1, 2, false}})
        EXPECT_EQ(TolvanExtensions::IsValidPlace({float(x), float(y)}), valid);
    std::vector<std::vector<std::string>> ranges;
    TolvanExtensions::AddSetting(ranges, "");
    TolvanExtensions::AddSetting(ranges, "1*2|3*4");
    EXPECT_EQ(ranges, (std::vector<std::vector<std::string>>{{"1", "2"}, {"3", "4"}}));
}

TEST(RangesTest, WeeksBeginOnMonday) {
    for (auto [year, month, day, week] : {std::tuple{2024, 1, 1, 1},
                                          {2024, 1, 7, 1},
                                          {2024, 1, 8, 2},
                                          {2023, 1, 1, 52},
                                          {2023, 1, 2, 1},
                                          {2024, 12, 31, 53}})
        EXPECT_EQ(TolvanExtensions::WeekOfYear(engine::DateTime::Of(year, month, day)), week) << year << month << day;
}
