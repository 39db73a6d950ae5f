#include "game/ui/widgets/EffectComponents.h"

#include "engine/object/Game.h"
#include "engine/object/Time.h"
#include "engine/picture/SpriteRenderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/ui/stack/GUIScreenManager.h"

#include <gtest/gtest.h>

TEST(EffectComponentsTest, OrdersAmongThemselvesStay) {
    engine::Game game;
    SceneObject& effect = SceneObject::Make("effect");
    std::vector<engine::SpriteRenderer*> parts;
    for (int order : {0, 1, 5}) {
        parts.push_back(&SceneObject::Make("part", &effect).Add<engine::SpriteRenderer>());
        parts.back()->order = order;
    }
    parts[2]->Owner().SetActive(false);
    auto& order = effect.Add<ParticleOrderMono>();
    order.SortingOrder(300);
    auto& late = SceneObject::Make("late", &effect).Add<engine::SpriteRenderer>();
    engine::DestroyNow(&parts[0]->Owner());
    order.SortingOrder(400);
    EXPECT_EQ(parts[1]->order, 401);
    EXPECT_EQ(parts[2]->order, 405);
    EXPECT_EQ(late.order, 0);
}

TEST(EffectComponentsTest, TexturesMoveByStepsInRealTime) {
    engine::Game game;
    auto& renderer = SceneObject::Make("belt").Add<engine::SpriteRenderer>();
    auto& stepper = renderer.Owner().Add<UVStepper>();
    engine::Time::SetScale(0);
    game.Step(0.01f);
    std::string seen;
    for (int i = 0; i < 4; ++i) {
        game.Run(0.51f, 0.017f);
        seen += Format("{0} ", stepper.m_material->MainOffset().x);
    }
    EXPECT_EQ(seen, "0.5 1 0 0.5 ");
    stepper.useRealTime = false;
    game.Run(1);
    EXPECT_EQ(stepper.m_material->MainOffset().x, 0.5f);
    stepper.SetEnabled(false);
    EXPECT_EQ(stepper.m_material->MainOffset().x, 0);
}

TEST(EffectComponentsTest, DepthFollowsTheCanvas) {
    engine::Game game;
    auto& canvas = SceneObject::MakeUI("root").Add<engine::Canvas>();
    canvas.SetMode(engine::CanvasMode::InWorld);
    TolvanEngine::GUIScreenManager::RootCanvas() = &canvas;
    auto& place = SceneObject::Make("effect").GetTransform();
    place.SetLocalPosition({1, 2, 3});
    place.Owner().Add<ParticleFixByScreen>();
    for (auto [height, z] : {std::pair{750, 3}, {900, -147}, {750, 3}}) {
        canvas.Owner().Rect()->SetSize({1334, float(height)});
        game.Step(0.01f);
        EXPECT_EQ(place.LocalPosition(), Vector3(1, 2, float(z)));
    }
}
