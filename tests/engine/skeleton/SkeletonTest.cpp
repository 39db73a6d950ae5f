// Everything here runs without a picture.
#include "engine/base/Log.h"
#include "engine/content/Bundle.h"
#include "engine/content/BundleWriter.h"
#include "engine/io/Files.h"
#include "engine/object/Class.h"
#include "engine/object/Game.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Time.h"
#include "engine/object/Transform.h"
#include "engine/picture/Sprite.h"
#include "engine/skeleton/BoneFollower.h"
#include "engine/skeleton/FigureGraphic.h"
#include "engine/skeleton/FigureRenderer.h"
#include "tests/engine/skeleton/Pup.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

struct SkeletonTest : testing::Test {
    Game game;
    MemoryFiles files{pupFiles};
    Held<Skeleton> pup = files.Load("pup");
    FigureRenderer& figure = SceneObject::Make("pup").Add<FigureRenderer>();
    std::vector<std::string> told;

    SkeletonTest() {
        figure.skeleton = pup;
        Listen(figure.GetTracks());
    }
    void Listen(Tracks& tracks) {
        tracks.happened.Add([this](Tracks::Entry, std::string event) { told.push_back(event); });
        tracks.completed.Add([this](Tracks::Entry entry) { told.push_back("end of " + entry->name); });
    }
    size_t Count(std::string_view what) const { return size_t(std::ranges::count(told, what)); }
    Vector3 Place(std::string_view bone, Figure& of) {
        Vector3 place;
        float turn;
        EXPECT_TRUE(of.FindBone(bone, place, turn));
        return place;
    }
};
using Texts = std::vector<std::string>;

TEST_F(SkeletonTest, ALoopTellsEachRoundAndNothingOnceReplaced) {
    for (float dt : {0.1f, 0.02f, 1 / 60.0f, 2.6f}) {
        told.clear();
        figure.GetTracks().Set(0, "walk", true);
        game.Run(2.6f, dt);
        EXPECT_EQ(told, Texts({"step", "end of walk", "step", "end of walk", "step"})) << dt;
        figure.GetTracks().Set(0, "still", false);
        game.Run(1, 0.1f);
        EXPECT_EQ(Count("step"), 3u);
        EXPECT_EQ(Count("end of walk"), 2u);
        EXPECT_EQ(Count("end of still"), 1u); // a length of zero takes one frame
    }
}

TEST_F(SkeletonTest, AHiddenFigurePlaysOn) {
    figure.SetEnabled(false);
    figure.GetTracks().Set(0, "walk", true);
    game.Run(1.2f, 0.1f);
    EXPECT_EQ(told, Texts({"step", "end of walk"}));
    figure.SetEnabled(true);
    game.Run(0.5f, 0.1f);
    EXPECT_NEAR(figure.GetTracks().Present()->time, 0.7f, 1e-4f);
    figure.SetEnabled(false);
    figure.Owner().SetActive(false); // its time stands still while it is hidden
    game.Run(5, 0.1f);
    EXPECT_EQ(Count("step"), 2u);
}
TEST_F(SkeletonTest, AQueuedAnimationStartsAtTheEndOfTheRound) {
    Tracks& tracks = figure.GetTracks();
    tracks.Set(0, "walk", true);
    game.Run(1.3f, 0.1f);
    auto queued = tracks.Add(0, "bow", false);
    game.Run(0.6f, 0.1f);
    EXPECT_EQ(tracks.Present()->name, "walk");
    game.Run(0.2f, 0.1f);
    EXPECT_EQ(tracks.Present(), queued);
    EXPECT_NEAR(queued->time, 0.1f, 1e-4f); // it has the rest of the frame
    told.clear();
    game.Run(1, 0.1f);
    EXPECT_EQ(told, Texts({"low", "end of bow"}));
    EXPECT_EQ(tracks.Present(), queued); // and keeps its last pose
    EXPECT_FALSE(tracks.Playing());
    tracks.Add(0, "walk", true); // starts at once if nothing is playing any more
    EXPECT_EQ(tracks.Present()->name, "walk");
    tracks.Add(0, "bow", false, 0.5f);
    game.Run(1.4f, 0.1f);
    EXPECT_EQ(tracks.Present()->name, "walk");
    game.Run(0.2f, 0.1f);
    EXPECT_EQ(tracks.Present()->name, "bow");
}

TEST_F(SkeletonTest, AMissingNameChangesNothing) {
    Tracks& tracks = figure.GetTracks();
    auto walk = tracks.Set(0, "walk", true);
    EXPECT_FALSE(tracks.Set(0, "fly", true));
    EXPECT_FALSE(tracks.Add(0, "fly", true));
    EXPECT_EQ(tracks.Present(), walk);
    EXPECT_FALSE(figure.GetPose().SetSkin("summer"));
    auto& bare = SceneObject::Make().Add<FigureRenderer>();
    EXPECT_FALSE(bare.Ready());
    EXPECT_FALSE(bare.GetTracks().Set(0, "walk", true));
}

TEST_F(SkeletonTest, HandlersMayDoAnything) {
    Tracks& tracks = figure.GetTracks();
    LogCapture log;
    Action<Tracks::Entry> once = [&](Tracks::Entry) { throw std::runtime_error("no luck"); };
    tracks.completed.Add(once);
    Action<Tracks::Entry> next = [&](Tracks::Entry entry) {
        tracks.completed.Remove(next);
        tracks.Set(entry->track, "still", true);
    };
    tracks.completed.Add(next);
    tracks.Set(0, "bow", false);
    game.Run(0.4f, 0.1f);
    EXPECT_TRUE(log.Contains("no luck"));
    EXPECT_EQ(tracks.Present()->name, "still");
    told.clear();
    game.Run(0.5f, 0.1f); // a loop without length ends once per frame
    EXPECT_EQ(Count("end of still"), 5u);

    // After destruction nothing more is reported, not even in the same step.
    told.clear();
    tracks.happened.Add([&](Tracks::Entry, std::string) { DestroyNow(&figure.Owner()); });
    tracks.Set(0, "walk", true);
    game.Step(5);
    EXPECT_EQ(told, Texts({"step"}));
}

TEST_F(SkeletonTest, TracksAreToldInTheOrderOfTime) {
    Tracks& tracks = figure.GetTracks();
    tracks.Set(1, "walk", false);
    tracks.Set(0, "bow", false);
    game.Step(2);
    EXPECT_EQ(told, Texts({"down", "low", "end of bow", "step", "end of walk"}));
}

TEST_F(SkeletonTest, TimeScaleAndSpeedCount) {
    Tracks& tracks = figure.GetTracks();
    tracks.Set(0, "walk", false);
    Time::SetScale(0);
    game.Run(2, 0.1f);
    Time::SetScale(2);
    tracks.speed = 0;
    game.Run(2, 0.1f);
    EXPECT_EQ(told, Texts());
    tracks.speed = 2;
    game.Run(0.3f, 0.1f);
    EXPECT_EQ(told, Texts({"step", "end of walk"}));
}

struct Binder : Component {
    Ref<Component> figure;
    Routine Work() {
        co_await Seconds(0.2f);
        auto& sign = SceneObject::Make("sign");
        sign.Add<BoneFollower>().Bind(figure.get(), "neck");
        As<FigureRenderer>(figure.get())->GetTransform().SetPosition({5, 0, 0});
        co_await EndOfFrame();
        found = sign.GetTransform().Position();
    }
    Vector3 found;
};
CLASS(Binder, Base<Component>);

TEST_F(SkeletonTest, AFollowerIsAtItsBoneInTheFrameInWhichItIsBound) {
    auto& binder = SceneObject::Make().Add<Binder>();
    binder.figure = &figure;
    binder.StartRoutine(binder.Work());
    game.Run(0.4f, 0.1f);
    EXPECT_EQ(binder.found, Vector3(5, 0.5f, 0));
}

TEST_F(SkeletonTest, FollowersStandOnMovedBonesInWorldAndInterface) {
    pup = MemoryFiles({{"arm.skeleton", R"({"bones": {"a": "0,0", "b": "100,0 in a", "c": "200,0 in b"},
        "animations": {"up": {"a": {"turn": "0:90", "move": "0:0,100"}, "b": {"turn": "0:-90", "scale": "0:2"}}}})"}})
              .Load("arm");
    figure.GetTransform().SetPosition({10, 0, 0});
    figure.GetTransform().SetLocalScale({-1, 1, 1}); // faces left
    auto& graphic = SceneObject::MakeUI("ui").Add<FigureGraphic>();
    for (Figure* one : {static_cast<Figure*>(&figure), static_cast<Figure*>(&graphic)}) {
        one->skeleton = pup;
        one->animation = "up";
    }
    auto& follower = SceneObject::Make().Add<BoneFollower>();
    follower.followsRotation = true;
    follower.Bind(&figure, "c");
    game.Step(0.1f);
    EXPECT_EQ(follower.GetTransform().Position(), Vector3(8, 2, 0));
    follower.Bind(&graphic, "c");
    EXPECT_EQ(follower.GetTransform().Position(), graphic.GetTransform().Position() + Vector3(200, 200, 0));
    follower.Bind(&figure, "b");
    follower.Bind(&figure, "missing"); // stays where it is
    EXPECT_EQ(follower.GetTransform().Position(), Vector3(10, 2, 0));
}

TEST_F(SkeletonTest, PosesAreMixed) {
    Pose& pose = figure.GetPose();
    const Animation &walk = *pup->FindAnimation("walk"), &bow = *pup->FindAnimation("bow");
    pose.Apply(walk, 0.5f);
    EXPECT_FLOAT_EQ(pose.Bones()[1].turn, 90);
    pose.Apply(bow, 9, false, 0.5f, Pose::Present); // ends with its last pose
    EXPECT_FLOAT_EQ(pose.Bones()[1].turn, 0);
    pose.Apply(walk, 1.5f, true, 0.5f);
    EXPECT_FLOAT_EQ(pose.Bones()[1].turn, 45);
    game.Step(0.1f);
    EXPECT_FLOAT_EQ(figure.GetPose().Bones()[1].turn, 45); // without anything on the tracks a pose by hand stays
    figure.GetTracks().Set(0, "still", true);
    EXPECT_FLOAT_EQ(figure.GetPose().Bones()[1].turn, 0);
    figure.GetTracks().Set(0, "walk", true);
    game.Step(0.5f);
    EXPECT_FLOAT_EQ(figure.GetPose().Bones()[1].turn, 90);
    game.Step(0.1f);
    figure.GetTracks().Clear();
    EXPECT_FLOAT_EQ(figure.GetPose().Bones()[1].turn, 90); // as it was last seen
}

TEST_F(SkeletonTest, AnAnimationTakesOverFromTheOneBefore) {
    auto all = pupFiles;
    all["calm.skeleton"] = R"({"like": "pup", "blend": 0.2,
                               "animations": {"up": {"neck": "0:60"}, "down": {"neck": "0:-20 1:-20"}}})";
    const MemoryFiles pups(all);
    figure.skeleton = pups.Load("calm");
    Tracks& tracks = figure.GetTracks();
    auto turn = [&] { return figure.GetPose().Bones()[1].turn; };
    auto step = [&] { game.Run(0.05f, 0.05f); };
    tracks.Set(0, "up", false);
    EXPECT_FLOAT_EQ(turn(), 60); // no animation came before
    step();
    EXPECT_FLOAT_EQ(turn(), 60);
    tracks.Set(0, "down", false);
    for (float expected : {60.0f, 40.0f, 20.0f, 0.0f, -20.0f, -20.0f}) {
        EXPECT_NEAR(turn(), expected, 1e-3f);
        step();
    }
    EXPECT_NEAR(tracks.Present()->time, 0.3f, 1e-4f); // counted from its own start
    tracks.Set(1, "still", false);
    EXPECT_FLOAT_EQ(turn(), -20);

    game.Run(1, 0.1f); // nobody asks for the pose meanwhile
    tracks.Set(0, "up", false);
    EXPECT_FLOAT_EQ(turn(), 60);
}

TEST_F(SkeletonTest, SkinsChangeSlotsAndAnimationsOnlyForAWhile) {
    Pose& pose = figure.GetPose();
    const int head = pup->FindSlot("head"), top = pup->FindSlot("top");
    EXPECT_EQ(pose.Shown(head)->part, "head");
    EXPECT_FALSE(pose.Shown(top));
    EXPECT_TRUE(pose.SetSkin("winter"));
    EXPECT_EQ(pose.Shown(head)->part, "hat");

    Skin own{.name = "own"};
    own.Set(head, "head", pup->DefaultSkin()->Find(pup->FindSlot("body"), "body"));
    pose.SetSkin(New<Skin>(own));
    EXPECT_EQ(pose.Attached(head)->part, "body");
    EXPECT_EQ(pup->FindSkin("winter")->Find(head, "head")->part, "hat");

    figure.GetTracks().Set(0, "bow", false);
    game.Step(0.1f);
    EXPECT_EQ(figure.GetPose().Shown(top)->part, "hat");
    EXPECT_FALSE(figure.GetPose().Attached(top));
    game.Step(0.15f);
    EXPECT_FALSE(figure.GetPose().Shown(top));
}

TEST_F(SkeletonTest, AVariantKeepsWhatItDoesNotChange) {
    auto fox = files.Load("fox");
    EXPECT_EQ(fox->animations.size(), pup->animations.size() + 1);
    EXPECT_FLOAT_EQ(fox->FindAnimation("nap")->duration, 2);
    EXPECT_EQ(fox->FindAnimation("nap")->events.size(), 2u);
    EXPECT_FALSE(pup->FindAnimation("nap"));
    figure.animation = "nap";
    figure.skeleton = fox; // what played before is gone
    game.Step(0.1f);
    EXPECT_EQ(told, Texts({"down"}));
}

TEST_F(SkeletonTest, AVariantMayBeBuiltTallerThanItIsDrawn) {
    auto all = pupFiles;
    all["tall.skeleton"] = R"({"like": "pup", "build": {"neck": {"move": "0,20", "scale": "0.5"}}})";
    all["taller.skeleton"] = R"({"like": "tall", "build": {"neck": {"move": "0,30"}}})";
    const MemoryFiles pups(all);
    Pose pose;
    pose.SetSkeleton(pups.Load("tall"));
    EXPECT_NEAR(pose.PlaceOf(1).at.y, 0.7f, 1e-5f);
    EXPECT_FLOAT_EQ(pose.PlaceOf(1).x.x, 0.5f);
    EXPECT_FLOAT_EQ(pose.Shown(1)->joint.y, 0.5f); // its head is still drawn where the pup's is
    pose.SetSkeleton(pups.Load("taller"));
    EXPECT_NEAR(pose.PlaceOf(1).at.y, 0.8f, 1e-5f);
}

TEST_F(SkeletonTest, MistakesInAFileAreNamedAndLeaveTheRest) {
    struct {
        const char *text, *complaint;
    } rows[] = {{R"("bones": {"b": "1,2 in nowhere"})", "the bone \"b\""},
                {R"("slots": {"s": "nowhere"})", "the slot \"s\" is on no bone"},
                {R"("skins": {"k": {"nowhere": "x"}})", "has no slot \"nowhere\""},
                {R"("animations": {"x": {"neck": "0:1 5"}})", "\"5\" in \"0:1 5\""},
                {R"("animations": {"x": {"neck": "1:1 0.5:2"}})", "\"0.5:2\""},
                {R"("animations": {"x": {"neck": "0:much"}})", "\"much\" should be a number"},
                {R"("animations": {"x": {"tail": "0:1"}})", "moves \"tail\""},
                {R"("animations": {"x": {"like": "y"}})", "like no earlier animation \"y\""},
                {R"("build": {"tail": {"move": "0,9"}})", "no bone \"tail\""},
                {R"("palette": {"coat": "green"})", "\"green\" is not a colour"}};
    for (auto& row : rows) {
        auto all = pupFiles;
        all["odd.skeleton"] = "{\"like\": \"pup\", " + std::string(row.text) + "}";
        LogCapture log;
        auto odd = MemoryFiles(all).Load("odd");
        EXPECT_TRUE(odd && odd->FindAnimation("walk")) << row.text;
        EXPECT_TRUE(log.Contains("memory/odd.skeleton") && log.Contains(row.complaint)) << row.text << log.All();
    }
}

TEST_F(SkeletonTest, ACopyWearsAndPlaysTheSameFromTheStart) {
    figure.skin = "winter";
    figure.animation = "walk";
    figure.skeleton = files.Load("fox");
    game.Step(0.1f);
    auto& copy = *figure.Owner().Copy().Get<FigureRenderer>();
    EXPECT_EQ(copy.GetTracks().Present()->name, "walk");
    EXPECT_EQ(copy.GetPose().GetSkin()->name, "winter");

    Skin own{.name = "own"}; // a skin that was put on since is copied, too
    figure.GetPose().SetSkin(New<Skin>(own));
    figure.GetPose().SetColor(Color::Red);
    auto& ghost = *figure.Owner().Copy().Get<FigureRenderer>();
    EXPECT_EQ(ghost.GetPose().GetSkin()->name, "own");
    EXPECT_EQ(ghost.GetPose().GetColor(), Color::Red);
    EXPECT_EQ(figure.Owner().Copy().Get<Renderer>()->materials.size(), 1u);
}

// Bundles carry the parts as a picture, since drawings are rendered only from our own content.
TEST_F(SkeletonTest, ABundleCarriesTheFigureReadyDrawn) {
    const std::string folder = SCRATCH_DIR "/figures";
    DeleteFolder(folder);
    CreateFolder(folder + "/content");
    for (auto& [path, bytes] : pupFiles) WriteFile(folder + "/content/" + path, bytes);
    ASSERT_EQ(
        WriteBundles(folder + "/content", {{"pups", {"pup.skeleton", "pup.svg", "fox.skeleton"}, ""}}, folder, "Linux")
            .size(),
        2u);
    auto opening = Bundle::Open(folder + "/pups");
    game.Step(0.1f);
    auto fox = opening.Get<Bundle>()->Take<Skeleton>("fox"), drawn = files.Load("fox");
    ASSERT_TRUE(fox && fox->drawings.empty());
    fox->Picture(), drawn->Picture();
    ASSERT_EQ(fox->parts.size(), drawn->parts.size());
    for (size_t i = 0; i < fox->parts.size(); ++i) EXPECT_EQ(fox->parts[i].area, drawn->parts[i].area);
    const Sprite &picture = *fox->Picture(), &same = *drawn->Picture();
    EXPECT_EQ(picture.Size(), same.Size());
    auto middle = [](const Sprite& sprite, const Rect& uv) {
        const Vector2 at = uv.Center() * Vector2(float(sprite.texture->Width()), float(sprite.texture->Height()));
        return sprite.texture->Pixels()[size_t(at.y) * size_t(sprite.texture->Width()) + size_t(at.x)];
    };
    for (size_t i = 0; i < fox->parts.size(); ++i)
        EXPECT_EQ(middle(picture, fox->parts[i].uv), middle(same, drawn->parts[i].uv));
}

} // namespace
