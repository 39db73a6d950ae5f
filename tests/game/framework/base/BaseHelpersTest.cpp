// What every component of the game can do: looks of widgets, rows of stars, ranges, layers, and moving objects.
#include "tests/game/ui/GameScreens.h"

#include "engine/text/TextMesh.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/assets/bundles/AssetCount.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/framework/base/Constants.h"
#include "game/ui/kit/GUIScreenBaseMono.h"

namespace {

struct BaseHelpers : GameScreens {
    BaseHelpers() { top = &SceneObject::MakeUI("top", &GUIScreenManager::RootCanvas()->Owner()); }

    SceneObject& Add(const std::string& name, SceneObject* parent = nullptr) {
        return SceneObject::MakeUI(name, parent ? parent : top.get());
    }
    void AddImages(int count) {
        for (int i = 0; i < count; ++i) Add("image" + std::to_string(i)).Add<engine::Image>();
    }
    static std::string Asked(SceneObject& object) { return Tol::AssetCount(object).m_readyAssetName; }

    Ref<SceneObject> top;
};

TEST_F(BaseHelpers, StarsAreLitFromTheEnd) {
    Rows<ActorbreachData>(R"([{"id": 1, "actorId": 7, "showLevel": 8}, {"id": 2, "actorId": 7, "showLevel": 3}])");
    AddImages(6);
    auto stars = [&](int count) {
        Ptr<ActorbreachData> row;
        const bool found = BaseMono::GetActorBreachData(7, count, top.get(), row);
        EXPECT_EQ(found, bool(row));
        EXPECT_EQ(found, top->Active());
        std::string kinds;
        for (int i = 0; found && i < 6; ++i) kinds += Asked(top->Child(i)).back();
        return kinds;
    };
    EXPECT_EQ(stars(8), "111122");
    EXPECT_EQ(stars(3), "000111");
    EXPECT_EQ(stars(4), "");
}

TEST_F(BaseHelpers, ARangeIsPaintedOnItsGrid) {
    AddImages(105);
    BaseMono::SetUpRange(top.get(), "1*0|2*-1|9*9", "reached");
    std::string cells;
    for (int i = 0; i < 105; ++i)
        if (const std::string asked = Asked(top->Child(i)); asked != "common_spr_rangebot")
            cells += std::to_string(i) + asked + " ";
    EXPECT_EQ(cells, "52common_spr_rangewhite 59reached 65reached ");
}

TEST_F(BaseHelpers, AnItemShowsItsIconQualityAndCount) {
    Rows<ItemData>(R"([{"id": 40000001, "icon": "icon_tea", "quality": 3}])");
    engine::LogCapture log;
    BaseMono::SetItemObject(*top, 49999999);
    EXPECT_TRUE(log.Contains("do not contains id:49999999"));

    auto& own = Add("own");
    for (const char* name : {"spr_eiicon", "spr_eivalue"}) Add(name, &own).Add<engine::Image>();
    Add("lbl_amount", &own).Add<engine::TextMesh>();
    BaseMono::SetItemObject(own, 40000001, 12);
    EXPECT_EQ(Asked(own.Child(0)), "icon_tea");
    EXPECT_EQ(Asked(own.Child(1)), "itemquality_3");
    game.Run(0.1f);
    EXPECT_EQ(player.Text("lbl_amount"), "12");

    auto& usual = Add("usual");
    for (const char* name : {"spr_icon", "spr_itemquality_ray"}) Add(name, &usual).Add<engine::Image>();
    Add("lbl_count", &usual).Add<engine::TextMesh>().Owner().SetActive(false);
    BaseMono::SetItemObject(usual, 40000001);
    EXPECT_EQ(Asked(usual.Child(0)), "icon_tea");
    EXPECT_TRUE(usual.Child(2).Active());
}

TEST_F(BaseHelpers, ObjectsMoveAndKeepTheirPlaces) {
    auto& child = Add("child");
    auto& other = Add("other");
    other.GetTransform().SetLocalPosition({50, 0, 0});
    other.GetTransform().SetLocalScale({2, 2, 2});
    BaseMono::SetParentZero(&child, &other);
    EXPECT_EQ(child.GetTransform().LocalPosition(), Vector3(0, 0, 0));
    EXPECT_EQ(child.GetTransform().LocalScale(), Vector3(1, 1, 1));
    BaseMono::SetParentZero(&child, top.get(), true);
    EXPECT_NE(child.GetTransform().LocalPosition().x, 0);
    game.Run(0.3f);
    EXPECT_EQ(child.GetTransform().LocalPosition(), Vector3(0, 0, 0));

    const int home = child.Layer();
    BaseMono::Setlayer(child, LayerConst::hide);
    EXPECT_NE(child.Layer(), home);
    BaseMono::Setlayer(child, LayerConst::Terrain); // its own layer is remembered once
    BaseMono::ResetLayer(child);
    EXPECT_EQ(child.Layer(), home);

    BaseMono::DestroyAllChild(top.get());
    EXPECT_EQ(top->ChildCount(), 0); // at once
}

TEST_F(BaseHelpers, LabelsSayTheWordTheyAreNamedAfter) {
    Rows<WordData>(R"([{"id": 5, "cn": "five"}])");
    Add("stl_str_5").Add<engine::TextMesh>();
    Add("stl_str_x").Add<engine::TextMesh>();
    engine::LogCapture log;
    BaseMono::ReplaceMultilanguage(*top);
    game.Run(0.1f);
    EXPECT_EQ(player.Text("stl_str_5"), "five");
    EXPECT_TRUE(log.Contains("stl_str_xparse error"));
}

TEST_F(BaseHelpers, TheGuideIsAskedForTheTopScreenOnly) {
    std::string asked;
    engine::hook::Replace("GuideCheck::CheckUIOpenGuide", [&](const std::shared_ptr<engine::hook::Call>& call) {
        asked += call->args[1].To<std::string>() + " ";
        return Value(false);
    });
    Open("InnPanel");
    EXPECT_EQ(asked, ""); // not without the bar at the top
    Screen("TipsTextPanel")->Owner().SetName("MenuPanel");
    auto armory = Open<GUIScreenBaseMono>("ArmoryPanel");
    EXPECT_EQ(asked, "ArmoryPanel ");
    tol.Notify(NotifyConst::UIGUIDE_CHECK);
    EXPECT_EQ(asked, "ArmoryPanel ArmoryPanel ");
    armory->CloseThis();
    game.Run(0.3f);
    EXPECT_EQ(asked, "ArmoryPanel ArmoryPanel InnPanel "); // it is gone
    engine::hook::RestoreAll();
}

TEST_F(BaseHelpers, ItemsOfAGridAppearOneAfterTheOther) {
    auto screen = Screen<GUIScreenBaseMono>("UIFeedBackPanel");
    ASSERT_TRUE(screen);
    AddImages(11);
    auto shown = [&] {
        int count = 0;
        for (int i = 0; i < 11; ++i) count += top->Child(i).Active();
        return count;
    };
    screen->ShowGridAnimation(*top);
    EXPECT_EQ(shown(), 0);
    game.Run(0.26f);
    screen->ShowGridAnimation(*top); // starts again
    game.Run(0.13f);
    EXPECT_EQ(shown(), 3);
    game.Run(0.45f);
    EXPECT_EQ(shown(), 11);
}

} // namespace
