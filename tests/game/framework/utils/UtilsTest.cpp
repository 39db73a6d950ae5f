#include "game/framework/utils/Utils.h"
#include "game/framework/utils/Easing.h"
#include "game/framework/utils/Pools.h"

#include "engine/object/Game.h"

#include <gtest/gtest.h>

using namespace TolvanEngine::Utils;
using namespace Unitilities;
using TolvanEngine::Easing::EasingFunctions;
using TolvanEngine::Easing::EasingTypes;

namespace {

// ---- pools

class PoolsTest : public testing::Test {
protected:
    engine::Game game;
    SceneObject &row = SceneObject::Make("row"), &list = SceneObject::Make("list");
    PoolsTest() {
        row.GetTransform().SetLocalEuler({0, 0, 90});
        list.GetTransform().SetPosition({10, 0, 0});
    }
};

TEST_F(PoolsTest, RecycledObjectsComeBack) {
    Ref<SceneObject> one = Pools::Spawn(&row, {.position = {1, 2, 3}, .customParent = &list});
    EXPECT_EQ(one->Parent(), &list);
    EXPECT_EQ(one->GetTransform().LocalPosition(), Vector3(1, 2, 3));
    EXPECT_EQ(Pools::PoolManager::Instance()->GetAllSpawnedFrom(*one).size(), 1u);
    EXPECT_TRUE(Pools::PoolManager::Instance()->GetAllSpawnedFrom(row).empty());
    Pools::Recycle(*one);
    EXPECT_FALSE(one->Active());

    Ref<SceneObject> again = Pools::Spawn(&row, {.position = {4, 0, 0}});
    EXPECT_EQ(again, one);
    EXPECT_TRUE(again->ActiveInHierarchy());
    EXPECT_EQ(again->Parent(), &list); // the first one's parent counts for all
    EXPECT_NEAR(again->GetTransform().LocalEuler().z, 90, 0.01f);
    EXPECT_NE(Pools::Spawn(&row), one);
    EXPECT_FALSE(Pools::Spawn(nullptr));

    SceneObject& strange = SceneObject::Make("strange");
    Ref<SceneObject> watched = &strange;
    Pools::Recycle(strange);
    game.Step(0.1f);
    EXPECT_FALSE(watched);
}

TEST_F(PoolsTest, RecyclingTwiceDoesNothing) {
    for (bool cleanup : {false, true}) {
        Pools::PoolManager::Instance()->forceRecycleCleanup = cleanup;
        Ref<SceneObject> one = Pools::Spawn(&row, {.customParent = &list});
        Pools::Recycle(*one);
        Pools::Recycle(*one);
        game.Step(0.1f);
        ASSERT_TRUE(one);
        EXPECT_EQ(Pools::Spawn(&row), one);
        EXPECT_NE(Pools::Spawn(&row), one); // it is there only once
    }
}

TEST_F(PoolsTest, APoolOutlivesItsObjectsAndEndsWithItsTemplate) {
    auto pool = Pools::CreatePool(row, nullptr, 2);
    EXPECT_EQ(pool->stored.size(), 2u);
    Ref<Transform> holder = pool->parentForPooled;
    DestroyNow(pool->stored.back().get());
    EXPECT_TRUE(Pools::Spawn(&row)->Active());
    Ref<SceneObject> live = Pools::Spawn(&row);

    DestroyNow(&row);
    Pools::Recycle(*live);
    Pools::CreatePool(list);
    game.Step(0.1f);
    EXPECT_FALSE(live);
    EXPECT_FALSE(holder);
    EXPECT_EQ(Pools::PoolManager::Instance()->pools.size(), 1u);
}

TEST_F(PoolsTest, APoolMayLoseItsPlaceFirst) {
    Pools::CreatePool(row);
    DestroyNow(&Pools::PoolManager::Instance()->Owner().Child(0));
    DestroyNow(&row);
    EXPECT_NO_THROW(Pools::CreatePool(list));
}

TEST_F(PoolsTest, PoolsOfAScene) {
    SceneObject& home = SceneObject::Make("home");
    home.SetActive(false);
    auto& manager = home.Add<Pools::PoolManager>();
    manager.pools = {std::make_shared<Pools::Pool>(&row), std::make_shared<Pools::Pool>(nullptr)};
    manager.pools[0]->prefillQuantity = 3;
    home.SetActive(true);
    ASSERT_EQ(manager.pools.size(), 1u);
    EXPECT_EQ(manager.pools[0]->stored.size(), 3u);
    EXPECT_EQ(manager.pools[0]->parentForPooled->Name(), "[Pool Holder: row]");
    const Ref<SceneObject> next = manager.pools[0]->stored.back();
    EXPECT_EQ(Pools::Spawn(&row), next);
    manager.pools[0]->Flush(false);
    EXPECT_EQ(home.Child(0).ChildCount(), 2);
    manager.ClearPools(true);
    game.Step(0.1f);
    EXPECT_EQ(home.ChildCount(), 0);
}

TEST(ObjectPoolTest, NobodySharesAnElement) {
    int gets = 0;
    TolvanEngine::Pool::ObjectPool<std::string> pool([&](std::string&) { ++gets; }, [](std::string& s) { s.clear(); });
    auto text = pool.Get();
    *text = "used";
    pool.Release(text);
    EXPECT_EQ(pool.countInactive(), 1);
    engine::LogCapture log;
    pool.Release(text);
    EXPECT_TRUE(log.Contains("already released to pool"));
    EXPECT_EQ(pool.Get(), text);
    EXPECT_EQ(*text, "");
    EXPECT_NE(pool.Get(), text);
    EXPECT_EQ(pool.countActive(), 2);
    EXPECT_EQ(gets, 3);
}

// ---- easing and moving

TEST(EasingTest, EveryCurveBeginsAndEndsExactly) {
    for (auto& member : engine::MembersOf<EasingTypes>) {
        auto ease = EasingFunctions::Function(EasingTypes(member.value));
        for (auto [from, to] : {std::pair(2.0f, 5.0f), {5.0f, -1.0f}}) {
            EXPECT_EQ(ease(from, to, -1), from) << member.name;
            EXPECT_EQ(ease(from, to, 2), to) << member.name;
            EXPECT_NEAR(ease(from, to, 1e-5f), from, 0.05f) << member.name;
            EXPECT_NEAR(ease(from, to, 0.9999f), to, 0.1f) << member.name;
        }
    }
    EXPECT_THROW(EasingFunctions::Function(EasingTypes(31)), std::out_of_range);
}

TEST(EasingTest, Curves) {
    struct {
        float (*ease)(float, float, float);
        float quarter, half, most; // at 0.25, 0.5 and 0.75
    } cases[] = {
        {EasingFunctions::Linear, 0.25f, 0.5f, 0.75f},
        {EasingFunctions::QuadraticOut, 0.4375f, 0.75f, 0.9375f},
        {EasingFunctions::CubicInOut, 0.0625f, 0.5f, 0.9375f},
        {EasingFunctions::QuarticIn, 0.00390625f, 0.0625f, 0.31640625f},
        {EasingFunctions::SinusoidalInOut, 0.1464466f, 0.5f, 0.8535534f},
        {EasingFunctions::ExponentialOut, 0.8232233f, 0.96875f, 0.9944757f},
        {EasingFunctions::CircularIn, 0.0317542f, 0.1339746f, 0.3385622f},
        {EasingFunctions::ElasticOut, 1.125f, 1, 0.9960938f},
        {EasingFunctions::BounceOut, 0.4726563f, 0.765625f, 0.9726563f},
        {EasingFunctions::BackIn, -0.0641366f, -0.0876975f, 0.1825903f},
        {EasingFunctions::BackInOut, -0.0996818f, 0.5f, 1.0996818f},
    };
    for (auto& c : cases) {
        EXPECT_NEAR(c.ease(0, 1, 0.25f), c.quarter, 1e-5f) << &c - cases;
        EXPECT_NEAR(c.ease(0, 1, 0.5f), c.half, 1e-5f) << &c - cases;
        EXPECT_NEAR(c.ease(0, 1, 0.75f), c.most, 1e-5f) << &c - cases;
    }
    EXPECT_EQ(EasingFunctions::CustomCurve(4, 2, 0.5f, engine::Curve::Linear(0, 0, 1, 1)), 3);
}

TEST(InterpolatorTest, ItMovesOverRealTime) {
    engine::Game game;
    Interpolator value(3, Interpolator::CurveType::SmoothStep);
    EXPECT_FALSE(value.IsMoving());
    value.MoveTo(7, 1);
    game.Step(0.5f);
    EXPECT_FLOAT_EQ(value.GetValue(), 5);
    value.MoveTo(1, 1); // from where it is
    EXPECT_FLOAT_EQ(value.GetValue(), 5);
    EXPECT_EQ(value.Direction(), -1);
    game.Step(0.5f);
    value.Stop();
    game.Step(1);
    EXPECT_FLOAT_EQ(value.GetValue(), 3);
    value.MoveTo(10, 0);
    EXPECT_EQ(value.GetValue(), 10);
}

// ---- numbers

TEST(UtilsTest, DatesAndSizes) {
    const DateTime wednesday = DateTime::Of(2024, 5, 15, 8, 30);
    EXPECT_EQ(DateTimeUtils::GetNextWeekday(wednesday, 1), DateTime::Of(2024, 5, 20, 8, 30));
    EXPECT_EQ(DateTimeUtils::GetNextWeekday(wednesday, 3), wednesday);
    EXPECT_FALSE(DateTimeUtils::IsValid(DateTime::Of(1970, 1, 1)));
    EXPECT_TRUE(DateTimeUtils::IsValid(DateTime::Of(1970, 1, 1, 0, 0, 1)));
    EXPECT_EQ(DateTimeUtils::FromUnixTimeStamp(DateTimeUtils::ToUnixTimeStamp(wednesday)), wednesday);
    EXPECT_EQ(DateTimeUtils::ConvertToUnixTimestamp(DateTimeUtils::ConvertFromUnixTimestamp(86400).ToLocal()), 86400);

    struct {
        int64_t bytes;
        const char* text;
    } sizes[] = {{0, "0B"}, {1023, "1023B"}, {1536, "1.5KB"}, {1 << 20, "1MB"}, {int64_t(2048) << 30, "2048GB"}};
    for (auto& size : sizes) EXPECT_EQ(SizeUtils::GetMemSize(size.bytes, "{0:0.#}{1}"), size.text);
    EXPECT_EQ(SizeUtils::GetMemoryMB(1 << 20), "1.00 MB");
}

} // namespace
