#include "game/shelf/Utility.h"

#include "engine/object/Game.h"
#include "game/shelf/RareUtils.h"

using namespace TolvanEngine::Utils;

TEST(UtilityTest, Numbers) {
    EXPECT_NEAR(Utility::Gaussian(5, 1, 5), 0.3989423f, 1e-6f);
    EXPECT_EQ(Utility::Normalise(5.0f, 2.0f, 2.0f, 0.0f, 1.0f), 5);
    EXPECT_NEAR(Utility::PhaseUpdate(0.9f, 0.1f), 0.2f, 1e-6f);
    EXPECT_NEAR(Utility::PhaseAverage({0.25f}), 0.25f, 1e-6f);
    EXPECT_NEAR(Utility::PhaseAverage({0.9f, 0, 0.1f}), 0, 1e-6f);
    EXPECT_NEAR(Utility::FilterGaussian({1, 1, 1, 1}), 1, 1e-6f);
    EXPECT_EQ(Utility::FilterGaussian({}), 0);
    std::vector<float> values{-1, 3};
    Utility::Normalise(values);
    EXPECT_EQ(values, (std::vector{0.25f, 0.75f}));
    engine::LogCapture log;
    EXPECT_EQ(Utility::Interpolate(values, {1, 2, 3}, 0.5f), values);
    EXPECT_TRUE(log.Contains("Interpolation not possible."));

    EXPECT_EQ(Utility::RotateAround({2, 0, 0}, {1, 0, 0}, Vector3::Forward, 90), Vector3(1, 1, 0));
    EXPECT_NEAR(Utility::GetSignedAngle(Vector3::Right, Vector3::Down, Vector3::Forward), -90, 1e-4f);
    const Quaternion turn = Quaternion::Euler(0, 40, 0);
    EXPECT_EQ(Utility::QuaternionAverage({turn, Quaternion::Euler(0, 20, 0)}), Quaternion::Euler(0, 30, 0));
    EXPECT_EQ(Utility::GetHeight({1, 7, 2}, -1), 7);

    EXPECT_EQ(Utility::ReadArray(" 1 .5  2 "), (std::vector<float>{1, 0.5f, 2}));
    EXPECT_EQ(Utility::FilterValueField("< .5 >"), "<0.5>");
    EXPECT_EQ(Utility::ParseInt("abc"), 0);
}

TEST(UtilityTest, DrawsLieAroundTheirMean) {
    Gaussian gaussian;
    double sums[2] = {}, squares[2] = {};
    constexpr int count = 20000;
    for (int i = 0; i < count; ++i) {
        const double draws[] = {gaussian.NextGaussian(5, 2), double(Utility::GaussianValue(5, 2))};
        for (int k : {0, 1}) sums[k] += draws[k] / count, squares[k] += (draws[k] - 5) * (draws[k] - 5) / count;
    }
    for (int k : {0, 1}) {
        EXPECT_NEAR(sums[k], 5, 0.1);
        EXPECT_NEAR(squares[k], 4, 0.2);
    }
    EXPECT_THROW(gaussian.NextGaussian(0, 0), std::out_of_range);
}
