#include "game/shelf/extensions/NumberExtensions.h"
#include "game/shelf/extensions/RareColors.h"
#include "game/shelf/extensions/VectorExtensions.h"

#include "engine/base/Random.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace TolvanEngine::Extensions;

namespace {

constexpr float quarter = std::numbers::pi_v<float> / 2;

TEST(NumberExtensionsTest, Ranges) {
    struct {
        float value, wrapped, mapped, remapped; // into 0 to 10, and from there to 0 to 100
    } cases[] = {{12, 2, 120, 100}, {-3, 7, -30, 0}, {25, 15, 250, 100}, {4, 4, 40, 40}};
    for (auto& c : cases) {
        EXPECT_FLOAT_EQ(Wrapped(c.value, 0, 10), c.wrapped);
        EXPECT_FLOAT_EQ(MapRange(c.value, 0.0f, 10.0f, 0.0f, 100.0f), c.mapped);
        EXPECT_FLOAT_EQ(Remap(c.value, 0, 10, 0, 100), c.remapped);
    }
    EXPECT_EQ(MapRange(1, 0, 4, 0, 10), 2); // halves go to the even number
    EXPECT_EQ(MapRange(3, 0, 4, 0, 10), 8);
    EXPECT_EQ(Difference(0, 5, 2), -3);
}

TEST(NumberExtensionsTest, Addresses) {
    struct {
        const char* text;
        bool mail, ip4, ip6;
    } cases[] = {
        {"first.last-x@mail.example.org", true, false, false},
        {"é_1@a.co", true, false, false},
        {"a@b.museum", false, false, false},
        {"a@b..co", false, false, false},
        {"@b.co", false, false, false},
        {"a@b@c.co", false, false, false},
        {"192.168.0.001", false, true, false},
        {"256.1.1.1", false, false, false},
        {"1.2.3", false, false, false},
        {"1.2.3.4.", false, false, false},
        {"2001:DB8:0:0:0:0:0:1", false, false, true},
        {"2001:db8:0:0:0:0:0:1", false, false, false},
        {"2001:DB8::1", false, false, false},
        {"", false, false, false},
    };
    for (auto& c : cases) {
        EXPECT_EQ(IsValidEmailAddress(c.text), c.mail) << c.text;
        EXPECT_EQ(IsValidIPv4Address(c.text), c.ip4) << c.text;
        EXPECT_EQ(IsValidIPv6Address(c.text), c.ip6) << c.text;
    }
    EXPECT_EQ(WordCount("  two \u3000 words\n"), 2);
    EXPECT_EQ(WordCount(""), 0);
}

TEST(NumberExtensionsTest, PartsOfAMatrix) {
    const Quaternion turn = Quaternion::Euler(10, 50, 200);
    Matrix4 matrix = Matrix4::Place({7, 8, 9}, turn, {2, 3, 4});
    EXPECT_EQ(GetPosition(matrix), Vector3(7, 8, 9));
    EXPECT_EQ(GetScale(matrix), Vector3(2, 3, 4));
    for (Vector3 v : {Vector3::Right, Vector3::Up})
        EXPECT_LT(engine::Distance(GetRotation(matrix) * v, turn * v), 1e-5f);
    SetPosition(matrix, {1, 2, 3});
    SetScale(matrix, {5, 5, 5});
    EXPECT_EQ(matrix.Point({}), Vector3(1, 2, 3));
    EXPECT_LT(engine::Distance(matrix.Direction(Vector3::Up), turn * Vector3(0, 5, 0)), 1e-5f);
    EXPECT_LT(engine::Distance(GetForward(matrix), GetForward(turn)), 1e-5f);

    const Matrix4 same = GetRelativeTransformationTo(matrix, matrix);
    for (Vector3 v : {Vector3(), Vector3(1, 2, 3)}) EXPECT_LT(engine::Distance(same.Point(v), v), 1e-5f);
    engine::LogCapture log;
    EXPECT_EQ(GetMirror(matrix, Vector3::Up).Point({}), Vector3(1, 2, 3));
    EXPECT_TRUE(log.Contains("Mirroring against Y-axis not yet implemented"));
    EXPECT_EQ(GetMirror(matrix, Vector3::Right).Point({}), Vector3(-1, 2, 3));
    EXPECT_EQ(GetExp({}), Quaternion());
}

TEST(VectorExtensionsTest, Vectors) {
    EXPECT_EQ(Perpendicular({1, 0}), Vector2(0, 1));
    EXPECT_EQ(PerpendicularRight({1, 0}), Vector2(0, -1));
    EXPECT_FLOAT_EQ(SignedAngle({1, 0}, {0, 1}), quarter);
    EXPECT_FLOAT_EQ(SignedAngle({1, 0}, {0, -1}), -quarter);
    EXPECT_FLOAT_EQ(SignedAngle({1, 0}, {-1, 0}), 2 * quarter);
    EXPECT_EQ(Rotate({1, 0}, quarter), Vector2(0, 1));
    EXPECT_EQ(Proj(Vector3(1, 2, 3), Vector3(0, 0, 5)), Vector3(0, 0, 3));
    EXPECT_EQ(Rej(Vector3(1, 2, 3), Vector3(0, 0, 5)), Vector3(1, 2, 0));
    EXPECT_EQ(Rej(Vector4(1, 2, 3, 4), Vector4()), Vector4(1, 2, 3, 4));
    EXPECT_EQ(WithX(Vector4(1, 2, 3, 4), 9), Vector4(9, 2, 3, 4));
    EXPECT_EQ(MultiplyY(AddX(Vector2(1, 2), 1), 3), Vector2(2, 6));
    EXPECT_EQ(Clamp({5, -5, 0}, {0, 0, 1}, {1, 1, 0}), Vector3(1, 0, 0));
    EXPECT_TRUE(Near({1, 2, 3}, {1, 2, 3}));
    EXPECT_FALSE(Near({1, 2, 3}, {1, 2, 3}, 0));
    EXPECT_EQ(To3DXZ({2, 3}), Vector3(2, 0, 3));
    EXPECT_EQ(SmoothStep({}, {0, 8, 0}, 0.25f), Vector3(0, 1.25f, 0));
    EXPECT_EQ(ToRect({{0, 0, 0}, {2, 4, 6}}), engine::Rect(-1, 2, 2, 4));
}

TEST(RareColorsTest, Texts) {
    EXPECT_EQ(ToHex(Color::Red), "FF0000FF");
    EXPECT_EQ(ToHex(Color::Clear), "0");
    EXPECT_EQ(ToHex(Color::Red, false), "FF0000");
    EXPECT_EQ(ToHex({0, 0.5f, 1, 1}, true), "007FFFFF");
    EXPECT_EQ(ColorToHex({18, 52, 86, 0}), "123456");
    EXPECT_EQ(ToUInt({2, -1, 0.5f, 1}), 0xFF7F00FFu);
    EXPECT_EQ(ToUInt(ToColor(0x12345678)), 0x12345678u);
    EXPECT_EQ(AsColorTextBlock({0, 0, 0, 0.5f}, 4), "██▓▓");
}

TEST(RareColorsTest, Mixing) {
    EXPECT_EQ(ToHSB(Color::Red), Vector4(1, 1, 0.5f, 1));
    EXPECT_EQ(ToHSB(Color::Green), Vector4(1 / 3.0f, 1, 0.5f, 1));
    EXPECT_EQ(ToHSB({0.5f, 0.5f, 0.5f}), Vector4());
    engine::Random random;
    for (int i = 0; i < 100; ++i) {
        const Color color(random.Float(0, 1), random.Float(0, 1), random.Float(0, 1), random.Float(0, 1));
        const Vector4 parts = ToHSB(color);
        const Color back = FromHSB(parts.x, parts.y, parts.z, parts.w);
        EXPECT_NEAR(back.r, color.r, 1e-4f);
        EXPECT_NEAR(back.g, color.g, 1e-4f);
        EXPECT_NEAR(back.b, color.b, 1e-4f);
    }
    EXPECT_EQ(FromTemperature(0.5f), Warm);
    EXPECT_EQ(FromTemperature(0.375f), Color(0, 1, 0.5f));
    EXPECT_EQ(FromTemperature(9), Hot);
    EXPECT_EQ(FromTemperature(NAN), Color::White);
    EXPECT_EQ(WithBrightness({0, 0, 0, 0.5f}, 0.2f), Color(0.2f, 0.2f, 0.2f, 0.5f));
    EXPECT_EQ(WithBrightness({0.1f, 0.2f, 0.3f}, 0.4f), Color(0.2f, 0.4f, 0.6f));
}

} // namespace
