// Small helpers for tests of the interface: they make widgets, and say where these are.
#pragma once
#include "engine/object/Game.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Display.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Scaler.h"
#include "engine/ui/Taps.h"

#include <gtest/gtest.h>

struct UITest : testing::Test {
    UITest() { engine::Display::SetSize(1334, 750); }
    ~UITest() override { engine::Display::SetSize(1334, 750); }
    engine::Game game;

    engine::SceneObject& MakeCanvas(const char* name = "canvas", int order = 0) {
        auto& object = engine::SceneObject::MakeUI(name);
        object.Add<engine::Canvas>().order = order;
        object.Add<engine::Scaler>();
        object.Add<engine::TapTester>();
        return object;
    }
    // A widget that covers this area of its parent's rectangle, measured from the bottom-left corner.
    template <class T = engine::Image> static T& Put(engine::SceneObject& parent, const char* name, engine::Rect area) {
        auto& object = engine::SceneObject::MakeUI(name, &parent);
        object.Rect()->SetAnchors({0, 0}, {0, 0});
        object.Rect()->SetPivot({0, 0});
        object.Rect()->SetAnchoredPosition(area.Min());
        object.Rect()->SetSizeDelta(area.Size());
        return object.Add<T>();
    }
    // Its area in its parent's rectangle, measured from the upper-left corner.
    static engine::Rect Place(const engine::SceneObject& object) {
        const engine::UIRect &rect = *object.Rect(), &parent = *object.Parent()->Rect();
        engine::Vector2 corner = rect.LocalPosition().XY() + rect.Area().Min() - parent.Area().Min();
        return {corner.x, parent.Size().y - corner.y - rect.Size().y, rect.Size().x, rect.Size().y};
    }
    static std::string Places(const engine::SceneObject& parent) { // "x,y,width,height" of each active child
        std::string all;
        for (int i = 0; i < parent.ChildCount(); ++i) {
            if (!parent.Child(i).Active()) continue;
            engine::Rect at = Place(parent.Child(i));
            for (float v : {at.x, at.y, at.width, at.height}) all += std::to_string(int(std::lround(v))) + ",";
            all.back() = ' ';
        }
        return all.empty() ? all : all.substr(0, all.size() - 1);
    }
};
