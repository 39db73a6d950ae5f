// Copies of templates and skeletons by name.
#include "engine/content/Template.h"
#include "engine/picture/Camera.h"
#include "engine/skeleton/FigureGraphic.h"
#include "engine/skeleton/FigureRenderer.h"
#include "engine/ui/RawImage.h"
#include "tests/game/assets/Loads.h"

namespace {

struct Children : Loads {
    Children() {
        Write("pup.skeleton", R"({"bones": {"root": "0,0"}, "animations": {"idle": {"root": "0:0 1:5"}}})");
        Write("badge.skeleton", R"({"like": "pup", "interface": true, "plays": "idle"})");
        Write("knight.skeleton", R"({"like": "pup"})");
        Write("knight.xml", R"(<object><object name="horse"/></object>)");
        Write("view.target", R"({"width": 64, "height": 32})");
        Write("Mirror.xml", R"(<ui><Camera target="view"/><RawImage texture="view"/></ui>)");
    }
    Ref<SceneObject> Add(const std::string& name) {
        Ref<SceneObject> made;
        Tol::inst().AddChild(
            name, &parent, [&](Ref<SceneObject> copy, auto&) { made = copy; }, {}, [&] { diary += "failed "; });
        Settle();
        return made;
    }
    SceneObject& parent = SceneObject::MakeUI("parent");
};

TEST_F(Children, ASkeletonServesAsItsTemplateAlsoAfterAPreload) {
    parent.SetLayer(7);
    for (const bool preloaded : {false, true}) {
        if (preloaded) {
            manager->ClearAll();
            for (const char* name : {"pup", "badge", "knight"}) Load(name);
        }
        const auto pup = Add("pup"), badge = Add("badge"), knight = Add("knight");
        ASSERT_TRUE(pup && badge && knight);
        EXPECT_EQ(pup->Get<engine::FigureRenderer>()->skeleton->name, "pup");
        EXPECT_EQ(pup->Layer(), 7);
        EXPECT_EQ(badge->Get<engine::FigureGraphic>()->animation, "idle");
        EXPECT_TRUE(knight->Find("horse")); // a template of that name comes first
    }
}

TEST_F(Children, WhoAsksHearsOfAMissingOne) {
    EXPECT_FALSE(Add("nothing"));
    EXPECT_FALSE(Add("broken"));
    EXPECT_EQ(diary, "failed failed ");
}

TEST_F(Children, ACameraAndARawImageShareTheTextureThatTheyName) {
    const auto mirror = Add("Mirror");
    const auto target = mirror->Get<engine::Camera>()->target;
    EXPECT_EQ(target->Width(), 64);
    EXPECT_EQ(mirror->Get<engine::RawImage>()->texture, target);
}

} // namespace
