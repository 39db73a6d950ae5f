#include "game/shelf/RareUtils.h"

#include "engine/object/Game.h"

#include <gtest/gtest.h>

using namespace TolvanEngine::Utils;

TEST(RareUtilsTest, NumbersAndScreens) {
    struct {
        float value;
        int power;
        float reduced;
    } cases[] = {{2.5f, 0, 2}, {3.5f, 0, 4}, {-2.5f, 0, -2}, {1.26f, 1, 1.3f}};
    for (auto& c : cases) EXPECT_FLOAT_EQ(MathUtils::ReduceDecimals(c.value, c.power), c.reduced);
    EXPECT_TRUE(MathUtils::IsOdd(-3));
    EXPECT_EQ(MathUtils::InterpolateSpline(Vector3(), {0, 1, 0}, {1, 0, 0}, {0, -1, 0}, 0.5f), Vector3(0.5f, 0.25f, 0));
    EXPECT_EQ(SplitScreenHelper::GetCameraViewportRect(1, 2), engine::Rect(0.5f, 0.5f, 0.5f, 0.5f));
    EXPECT_THROW(SplitScreenHelper::GetCameraViewportRect(2, 2), std::invalid_argument);
}

TEST(RareUtilsTest, CopiesStandToTheirParentAsTheTemplateDoes) {
    engine::Game game;
    SceneObject &shelf = SceneObject::Make("shelf"), &cup = SceneObject::Make("cup"),
                &table = SceneObject::Make("table");
    cup.GetTransform().SetParent(&shelf.GetTransform());
    cup.GetTransform().SetLocalPosition({0, 1, 0});
    table.GetTransform().SetPosition({5, 0, 0});
    table.GetTransform().SetLocalEuler({0, 0, 90});
    for (bool pooled : {false, true}) {
        auto copy = TransformUtils::Instantiate(&cup, &table, true, pooled);
        EXPECT_EQ(copy->GetTransform().Position(), Vector3(4, 0, 0)) << pooled;
        EXPECT_EQ(copy->Parent(), &table);
        EXPECT_EQ(TransformUtils::GetPath(copy->GetTransform()), "table/" + copy->Name());
    }
    TransformUtils::MoveChildren(table.GetTransform(), {0, 0, 2});
    EXPECT_EQ(table.Child(0).GetTransform().Position(), Vector3(4, 0, 2));
}
