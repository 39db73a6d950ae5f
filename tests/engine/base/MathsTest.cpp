#include "engine/base/Maths.h"
#include "engine/base/Color.h"
#include "engine/base/Curve.h"
#include "engine/base/Matrix4.h"
#include "engine/base/Random.h"
#include "engine/base/Rect.h"
#include "engine/base/Sort.h"

#include <climits>
#include <gtest/gtest.h>
#include <tuple>

using namespace engine;

namespace {

TEST(Maths, RoundsByName) {
    struct {
        double value;
        int even, floor;
    } cases[] = {{2.5, 2, 2}, {3.5, 4, 3}, {-2.5, -2, -3}, {-0.4, 0, -1}, {1e20, INT_MAX, INT_MAX}, {NAN, 0, 0}};
    for (auto& c : cases) {
        EXPECT_EQ(RoundHalfEven(c.value), c.even) << c.value;
        EXPECT_EQ(Floor(c.value), c.floor) << c.value;
    }
    EXPECT_EQ(Remainder(-5.5f, 2), -1.5f);
}

TEST(Maths, RotationsTurnInTheAgreedOrderAndDirection) {
    EXPECT_EQ(Quaternion::Euler(0, 0, 90) * Vector3::Right, Vector3::Up);
    EXPECT_EQ(Quaternion::Euler(0, 90, 0) * Vector3::Forward, Vector3::Right);
    EXPECT_EQ(Quaternion::Euler(90, 0, 0) * Vector3::Forward, Vector3::Down);
    EXPECT_EQ(Quaternion::Euler(90, 90, 0) * Vector3::Up, Vector3::Right); // x before y

    for (Vector3 angles : {Vector3(10, 20, 30), Vector3(300, 200, 100), Vector3(90, 45, 0), Vector3(0, 0, 270)}) {
        Quaternion q = Quaternion::Euler(angles);
        EXPECT_LT(Distance(q.Angles(), angles), 0.01f) << ToText(q.Angles());
        EXPECT_EQ(q * q.Inverse(), Quaternion());
        Quaternion look = Quaternion::Look(q * Vector3::Forward, q * Vector3::Up);
        EXPECT_LT(Distance(look * Vector3::One, q * Vector3::One), 0.0001f);
    }
    EXPECT_EQ(Quaternion::Look(Vector3::Up) * Vector3::Forward, Vector3::Up);
    Quaternion half = Slerp(Quaternion::Euler(0, 0, 350), Quaternion::Euler(0, 0, 20), 0.5f);
    EXPECT_NEAR(half.Angles().z, 5, 0.001f);
}

TEST(Maths, MatricesPlaceAndUndo) {
    Matrix4 m = Matrix4::Place({1, 2, 3}, Quaternion::Euler(0, 0, 90), {2, 3, 4});
    EXPECT_EQ(m.Point({1, 1, 1}), Vector3(-2, 4, 7));
    EXPECT_EQ(m.Direction({1, 0, 0}), Vector3(0, 2, 0));
    EXPECT_EQ(m(0, 3), 1);
    Matrix4 any = Matrix4::Perspective(-1, 2, -1, 1, 0.5f, 100) * m, one = any * any.Inverse();
    for (int i = 0; i < 16; ++i) EXPECT_NEAR(one.values[i], Matrix4().values[i], 1e-4f);
    EXPECT_EQ(Matrix4::Perspective(-1, 1, -1, 1, 1, 10).Project({2, 0, -2}), Vector3(1, 0, 1 / 9.0f));
    EXPECT_EQ(Matrix4::Place({}, {}, {1, 0, 1}).Inverse()(3, 3), 0);
}

TEST(Maths, VectorsNormalizeAndBoxesMerge) {
    EXPECT_EQ(Vector3(0, 0, 0.000009f).Normalized().LengthSquared(), 0);
    EXPECT_EQ(Vector2(3, 4).Normalized(), Vector2(0.6f, 0.8f));
    EXPECT_EQ(MoveTowards(Vector3(), {3, 4}, 1), Vector3(0.6f, 0.8f));
    EXPECT_EQ(MoveTowards(Vector3(), {3, 4}, 6), Vector3(3, 4));
    EXPECT_EQ(ToText(Vector2(3, -1.25f)), "(3.0, -1.3)");
    EXPECT_TRUE((Rect{1, 1, 2, 2}.Contains({3, 1})));
    Box merged = Box{{0, 0, 0}, {2, 2, 2}}.Merged({{3, 0, 0}, {}});
    EXPECT_EQ(merged, (Box{{1, 0, 0}, {4, 2, 2}}));
}

TEST(Maths, CurvesFollowTheirSlopes) {
    Curve hop{{{0, 0, 0, 2}, {1, 0, -2, 0}}};
    for (float t : {-1.0f, 0.0f, 0.25f, 0.5f, 1.0f, 2.0f})
        EXPECT_FLOAT_EQ(hop.At(t), 2 * Clamp01(t) * (1 - Clamp01(t)));
    EXPECT_FLOAT_EQ(Curve::Linear(1, 10, 3, 20).At(1.5f), 12.5f);
}

TEST(Maths, ColorsReadAndRound) {
    Color32 c;
    ASSERT_TRUE(TryParse("#FF8000", c));
    EXPECT_EQ(c, (Color32{255, 128, 0, 255}));
    ASSERT_TRUE(TryParse("ff800040", c));
    EXPECT_EQ(Color(c).Bytes(), (Color32{255, 128, 0, 64}));
    EXPECT_FALSE(TryParse("#ff80", c));
    EXPECT_FALSE(TryParse("+f8000", c));
    EXPECT_EQ(Color(2, -1, 0.5f).Bytes(), (Color32{255, 0, 128, 255}));
}

// The last four numbers are the published ones of the generator's reference program.
TEST(Random, IsTheSameEverywhereAndCoversItsRange) {
    Random random(42);
    std::vector<int> counts(7);
    for (int i = 0; i < 70000; ++i) ++counts[size_t(random.Int(-3, 4) + 3)];
    for (int count : counts) EXPECT_NEAR(count, 10000, 500);
    for (int i = 0; i < 1000; ++i) {
        float f = random.Float(-1, 2);
        EXPECT_TRUE(f >= -1 && f <= 2);
        EXPECT_GE(random.Int(INT_MIN, INT_MAX), INT_MIN);
    }
    EXPECT_EQ(random.Int(5, 5), 5);
    random.Seed(42);
    for (uint32_t bits : {0xa15c02b7u, 0x7b47f409u, 0xba1d3330u, 0x83d2f293u}) EXPECT_EQ(random.Bits(), bits);
}

TEST(Sort, KeepsTheOrderOfEqualKeys) {
    std::vector<std::pair<int, char>> list{{1, 'a'}, {2, 'b'}, {1, 'c'}, {2, 'd'}};
    SortBy(list, [](auto& entry) { return -entry.first; });
    std::string order;
    for (auto& entry : list) order += entry.second;
    EXPECT_EQ(order, "bdac");
}

} // namespace
