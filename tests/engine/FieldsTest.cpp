#include "engine/base/Fields.h"

#include <gtest/gtest.h>

namespace {
struct Hero {
    int Id = 0;
    float template_ = 0;
    struct Wire;
};
struct Hero::Wire : engine::Fields<engine::Tag<1, &Hero::Id>, engine::Tag<7, &Hero::template_>> {};

TEST(Fields, NamesComeFromTheMembersWithoutReservedUnderscores) {
    std::string names;
    Hero::Wire::Each([&](auto field) { names += std::to_string(field.tag) + std::string(field.name) + " "; });
    EXPECT_EQ(names, "1Id 7template ");
}
} // namespace
