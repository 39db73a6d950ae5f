// Which marks go into which holes of a chain.
#include "game/screens/equip/ChainFit.h"

#include <gtest/gtest.h>

TEST(ChainFit, HolesKeepTheirPreferenceUnlessAnotherChoiceFillsThemAll) {
    using enum ChainFit::Prefer;
    const struct {
        const char* combination;
        ChainFit::Counts available;
        ChainFit::Prefer prefer;
        std::array<int, 6> pick;
        bool complete;
    } cases[] = {
        {"1*2|3", {{1, 1}, {2, 1}, {3, 1}}, First, {1, 3}, true},
        {"1*2|3", {{1, 1}, {2, 1}, {3, 1}}, Last, {2, 3}, true},
        {"1*2|1", {{1, 1}, {2, 1}}, First, {2, 1}, true},
        {"2*1|1", {{1, 1}, {2, 1}}, Last, {2, 1}, true},
        {"1*2|2*3|1", {{1, 1}, {2, 1}, {3, 1}}, First, {2, 3, 1}, true},
        {"1|1", {{1, 2}}, First, {1, 1}, true},
        {"1|1", {{1, 1}}, First, {1, 0}, false},
        {"1*2|1|3", {{1, 1}, {2, 1}}, First, {1, 0, 0}, false},
        {"3|x|1", {{1, 1}}, Last, {0, 0, 1}, false},
        {"1|1|1|1|1|1|1", {{1, 7}}, First, {1, 1, 1, 1, 1, 1}, false},
    };
    for (auto& one : cases) {
        const auto fit = ChainFit::Of(one.combination, one.available, one.prefer);
        EXPECT_EQ(fit.pick, one.pick) << one.combination;
        EXPECT_EQ(fit.Complete(), one.complete) << one.combination;
    }
    EXPECT_EQ(ChainFit::Of("4*5", {}, Last).Shown(0), 4);
}
