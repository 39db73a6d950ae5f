#include "game/battle/view/BoneFollowerExt.h"
#include "game/framework/extensions/SkeletonAnimExtensions.h"
#include "game/shelf/AniSkinSettingMono.h"
#include "game/shelf/SkeletonEditorHelper.h"
#include "game/story/cutscene/AniUpdateOrder.h"
#include "game/ui/widgets/MeshRendererMask.h"

#include "game/config/LanguageType.h"
#include "game/config/rows/ActorRows.h"
#include "game/framework/base/AniType.h"
#include "game/framework/base/TolvanExtensions.h"

#include "engine/object/Game.h"
#include "engine/skeleton/BoneFollower.h"
#include "engine/skeleton/FigureRenderer.h"
#include "tests/engine/skeleton/Pup.h"

#include <gtest/gtest.h>

using engine::FigureRenderer;

namespace {

class SkeletonExtensionsTest : public testing::Test {
protected:
    engine::Game game;
    engine::MemoryFiles files{engine::pupFiles};
    SceneObject& object = SceneObject::Make("pup");
    FigureRenderer& figure = MakeFigure(object);

    FigureRenderer& MakeFigure(SceneObject& on) {
        auto& made = on.Add<FigureRenderer>();
        made.skeleton = files.Load("pup");
        return made;
    }
    std::string Shown(int slot) {
        auto& shown = figure.GetPose().Attached(slot);
        return shown ? shown->part : "";
    }
};

TEST_F(SkeletonExtensionsTest, OrderByPlace) {
    auto& sorted = object.Add<AniUpdateOrder>();
    game.Step(0.1f);
    struct {
        Vector3 place;
        int order;
    } cases[] = {{{1, 0}, -20}, {{-100, 0}, 999}, {{0, 1}, -1000}, {{0.5f, -0.5f}, 490}, {{0, 0}, 0}};
    for (auto& c : cases) {
        object.GetTransform().SetPosition(c.place);
        sorted.CheckSort();
        EXPECT_EQ(figure.order, c.order);
    }
    figure.order = 5;
    sorted.CheckSort(); // it has not moved
    EXPECT_EQ(figure.order, 5);
}

TEST_F(SkeletonExtensionsTest, MaterialsOfItsOwn) {
    auto& edit = object.Add<MeshRendererMask>();
    EXPECT_EQ(figure.ReplacedCount(), 1u);
    const auto [source, copy] = *edit.m_materialTable.begin(); // they outlive the table
    EXPECT_EQ(source, figure.materials[0]);
    EXPECT_EQ(copy->name, source->name + "_EditReplace");
    EXPECT_EQ(copy->GetFloat("_StencilComp"), 3);
    EXPECT_NE(source->GetFloat("_StencilComp"), 3);

    figure.materials.push_back(source->Copy());
    game.Step(0.1f);
    EXPECT_EQ(figure.ReplacedCount(), 2u);
    edit.SetEnabled(false);
    EXPECT_EQ(figure.ReplacedCount() + edit.m_materialTable.size(), 0u);

    for (auto& material : figure.materials) material = copy; // none is copied twice
    edit.ShaderChange = 0;
    edit.SetEnabled(true);
    EXPECT_EQ(figure.ReplacedCount(), 0u);
    EXPECT_EQ(edit.ShaderChange, 1);
}

TEST_F(SkeletonExtensionsTest, AFollowerMovesToTheNewFigure) {
    SceneObject& sign = SceneObject::Make("sign");
    auto& follower = sign.Add<BoneFollowerExt>();
    game.Step(0.1f);
    follower.SetBoneFollower(&figure, "neck");
    const Vector3 neck = sign.GetTransform().Position();
    EXPECT_GT(neck.y, 0);

    SceneObject& rebuilt = SceneObject::Make("new");
    rebuilt.GetTransform().SetPosition({10, 0, 0});
    FigureRenderer& other = MakeFigure(rebuilt);
    auto tell = [](int id, FigureRenderer* now) { BaseMono::Notify("bonefollowe_rrefresh", {id, now}); };
    tell(other.InstanceId(), &other); // about another figure
    EXPECT_EQ(sign.GetTransform().Position(), neck);
    tell(figure.InstanceId(), &other);
    EXPECT_EQ(sign.GetTransform().Position(), neck + Vector3(10, 0, 0));
    tell(other.InstanceId(), nullptr);
    EXPECT_FALSE(follower.p_boneFollower->Enabled());
    follower.SetBoneFollower(&other, "neck");
    EXPECT_TRUE(follower.p_boneFollower->Enabled());
    follower.SetBoneFollower(&other, "tail");
    EXPECT_EQ(follower.m_rendererInstanceID, 0);
}

TEST_F(SkeletonExtensionsTest, OneFrameOfAnAnimation) {
    auto& helper = object.Add<SkeletonEditorHelper>();
    helper.AnimationName = "walk";
    helper.frame = 15;
    game.Step(0.1f);
    game.Step(0.1f);
    EXPECT_NEAR(figure.GetPose().Bones()[1].turn, 90, 0.01f);
    EXPECT_EQ(helper.m_MaxFrame, 30);
}

TEST_F(SkeletonExtensionsTest, SkinsOverEachOther) {
    auto dressed = engine::pupFiles;
    std::string& text = dressed["pup.skeleton"];
    text.insert(text.find("\"winter\""), "\"bare\": {\"body\": \"hat\"}, ");
    figure.skeleton = engine::MemoryFiles(dressed).Load("pup");
    auto& pose = figure.GetPose();
    EXPECT_FALSE(SkeletonAnimExtensions::SetSkinMergeOld(pose, "summer"));
    EXPECT_FALSE(pose.GetSkin());

    auto& setting = object.Add<AniSkinSettingMono>();
    setting.skinNames = {"winter", "bare"};
    for (int i = 0; i < 9; ++i) game.Step(0.1f);
    EXPECT_EQ(Shown(1), "head");
    game.Step(0.1f);
    EXPECT_EQ(Shown(0), "hat");
    EXPECT_EQ(Shown(1), "hat"); // still that of the first skin
    EXPECT_EQ(pose.GetSkin()->name, "bareClone");
    EXPECT_EQ(figure.skeleton->FindSkin("bare")->entries.size(), 1u); // the asset stays as it is
}

TEST_F(SkeletonExtensionsTest, AnimationsInTheLanguageOfTheirNames) {
    auto animated = engine::pupFiles;
    std::string& text = animated["pup.skeleton"];
    text.insert(text.find("\"walk\""), R"("hi__cn": {}, "hi__en": {}, "bye__cn": {}, )");
    figure.skeleton = engine::MemoryFiles(animated).Load("pup");
    Tol::inst().language = LanguageType::en;
    object.SetActive(false);
    TolvanExtensions::PlaySkeletonAni(object, 0, "hi__cn", false);
    EXPECT_EQ(figure.GetTracks().Present()->name, "hi__en");
    EXPECT_EQ(TolvanExtensions::AddAnimationEx(figure, 0, "bye__xx", true, 0)->name, "bye__cn");
    EXPECT_THROW(TolvanExtensions::SetAnimationEx(figure, 0, "run__cn", false), std::exception);
    EXPECT_EQ(figure.GetTracks().Present()->name, "hi__en");

    ActorshowData looks;
    looks.runAni = "fly1";
    EXPECT_EQ(TolvanExtensions::GetAniName(looks, AniType::RUN1), "fly1");
    EXPECT_EQ(TolvanExtensions::GetAniName(looks, AniType::IDLE1LOSE), "weak1");
    EXPECT_EQ(TolvanExtensions::GetAniName(looks, AniType::NONE), "idle1");
}

} // namespace
