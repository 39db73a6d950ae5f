#include "engine/cutscene/Cutscene.h"

#include "engine/base/Log.h"
#include "engine/content/Template.h"
#include "engine/cutscene/Clips.h"
#include "engine/cutscene/OverlayText.h"
#include "engine/io/Files.h"
#include "engine/object/Class.h"
#include "engine/object/Game.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/picture/Camera.h"
#include "engine/text/TextMesh.h"
#include "tests/engine/skeleton/Pup.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

std::vector<std::string> told;
std::string Said(std::string_view name, const char* what, float time = -1) {
    return std::string(name) + " " + what + (time < 0 ? "" : " " + std::to_string(int(std::lround(time * 10))));
}

template <class Part> struct Telling : Part { // writes down what the cutscene calls
    std::string says;
    bool refuses = false, fails = false;
    void Tell(const char* what, float time = -1) {
        told.push_back(Said(says, what, time));
        if (fails) throw std::runtime_error("no luck");
    }
    bool OnInitialise() override { return !refuses; }
    void OnEnter() override { Tell("in"); }
    void OnUpdate(float time, float) override {
        if (std::is_same_v<Part, CutsceneClip>) Tell("at", time);
    }
    void OnExit() override { Tell("out"); }
    void OnReverseEnter() override { Tell("back in"); }
    void OnReverse() override { Tell("back out"); }
};
struct TellingTrack : Telling<CutsceneTrack> {};
struct TellingClip : Telling<CutsceneClip> {};
CLASS(TellingTrack, Base<CutsceneTrack>, Member<&TellingTrack::says>, Member<&TellingTrack::refuses>);
CLASS(TellingClip, Base<CutsceneClip>, Member<&TellingClip::says>, Member<&TellingClip::fails>);

using Texts = std::vector<std::string>;

struct CutsceneTest : testing::Test {
    Game game;
    int ends = 0;
    Action<> end = [this] { ++ends; };

    CutsceneTest() { told.clear(); }
    Cutscene& Make(const std::string& parts, const std::string& settings = "") {
        MemoryFiles files({{"show.xml", "<object><Cutscene " + settings + "/>" + parts + "</object>"}});
        auto show = files.AssetSource::Load("show", typeid(Template));
        return *dynamic_cast<Template&>(*show).Copy().Get<Cutscene>();
    }
};

TEST_F(CutsceneTest, PartsAreEnteredAndLeftInOrder) {
    Cutscene& scene = Make(R"(
        <object name="a"><TellingTrack says="T"/><TellingClip says="A" length="0.3"/><TellingClip says="B" start="0.2" length="0.2"/></object>
        <object name="b"><TellingTrack says="off" refuses="true"/><TellingClip says="C" length="1"/></object>)",
                           "length=\"0.5\"");
    scene.Play(end);
    EXPECT_EQ(told, Texts({"T in", "A in", "A at 0"}));
    told.clear();
    game.Run(0.4f, 0.1f);
    EXPECT_EQ(told, Texts({"A at 1", "A at 2", "B in", "B at 0", "A at 3", "A out", "B at 1", "B at 2", "B out"}));
    told.clear();
    game.Run(0.3f, 0.1f);
    EXPECT_EQ(told, Texts({"T out"}));
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(scene.Playing());

    told.clear();
    scene.Play(0, 0.5f, false, false, end);
    game.Run(0.6f, 0.2f);
    EXPECT_EQ(told, Texts({"T back in", "A back in", "A at 3", "B back in", "B at 1", "A at 1", "B at 0", "B back out",
                           "A at 0", "A back out", "T back out"}));
    EXPECT_EQ(ends, 2);
}

TEST_F(CutsceneTest, SkippingASectionAndAll) {
    Cutscene& scene =
        Make(R"(<TellingClip says="A" start="0.2" length="0.2"/><TellingClip says="B" start="1" length="9"/>)",
             "sections=\"1, 3\"");
    EXPECT_FLOAT_EQ(scene.Length(), 10);
    scene.Play(end);
    scene.SkipSection();
    EXPECT_EQ(told, Texts({"A in", "A at 2", "A out", "B in", "B at 0"}));
    scene.SkipSection();
    EXPECT_FLOAT_EQ(scene.Now(), 3);
    EXPECT_EQ(ends, 0);
    scene.SkipSection(); // the last one
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(told.back(), "B out");
    scene.Play(end);
    scene.SkipAll();
    scene.SkipAll();
    EXPECT_EQ(ends, 2);
    scene.Play(end);
    scene.Stop();
    game.Run(20, 1);
    EXPECT_EQ(ends, 2);
}

TEST_F(CutsceneTest, ALoopGoesOnAndMayBeEndedFromInside) {
    Cutscene& scene = Make(R"(<TellingClip says="A" length="0.2"/>)", "length=\"1\"");
    scene.Play(0, scene.Length(), true, true, end);
    game.Run(2.5f, 0.1f);
    EXPECT_EQ(std::ranges::count(told, "A in"), 3);
    EXPECT_EQ(std::ranges::count(told, "A out"), 3);
    EXPECT_NEAR(scene.Now(), 0.5f, 1e-3f);
    EXPECT_EQ(ends, 0);

    // The callback at the end may play it again or destroy everything.
    scene.Play([&] { scene.Play([&] { DestroyNow(&scene.Owner()); }); });
    game.Step(1);
    EXPECT_TRUE(scene.Playing());
    game.Step(1);
    game.Step(1);
}

TEST_F(CutsceneTest, AFaultyClipSpoilsNothingElse) {
    LogCapture log;
    Cutscene& scene = Make(R"(<TellingClip says="A" fails="true"/><TellingClip says="B"/>)");
    scene.Play(end);
    game.Run(1.1f, 0.5f);
    EXPECT_EQ(std::ranges::count(told, "B out"), 1);
    EXPECT_EQ(ends, 1);
    EXPECT_TRUE(log.Contains("TellingClip on"));
}

TEST_F(CutsceneTest, ActorsAreBoundByTheNameOfTheirGroup) {
    Cutscene& scene = Make(R"(
        <object name="modelgroup0"><CutsceneGroup/><MotionClip length="1"><lines><line kind="X" curve="0 0, 1 10"/></lines></MotionClip></object>
        <object name="modelgroup1"><CutsceneGroup actor="extra"/><MotionClip length="1"><lines><line kind="Y" curve="0 0, 1 10"/></lines></MotionClip></object>
        <object name="extra"/>)");
    auto& hero = SceneObject::Make("hero");
    EXPECT_TRUE(scene.SetActor("modelgroup0", &hero));
    EXPECT_FALSE(scene.SetActor("modelgroup2", &hero));
    scene.Play();
    game.Run(0.5f, 0.25f);
    EXPECT_EQ(hero.GetTransform().Position(), Vector3(5, 0, 0));
    EXPECT_EQ(scene.Owner().Find("extra")->GetTransform().Position(), Vector3(0, 5, 0));
}

TEST_F(CutsceneTest, TheLatestHasTheDirectorsCamera) {
    const std::string view =
        R"(<LetterboxClip length="1" blendIn="0.5"/><object name="view" at="7 0 -5"><Camera size="3"/></object>)";
    std::vector<float> letterbox;
    Cutscene::Letterbox().Add([&](float part) { letterbox.push_back(part); });
    Cutscene &first = Make(view, "camera=\"view\""), &second = Make(view, "camera=\"view\"");
    first.Play();
    Camera& director = Cutscene::Director();
    EXPECT_TRUE(director.Enabled());
    EXPECT_EQ(Camera::All().size(), 2u); // the second one's camera is still on
    EXPECT_EQ(director.GetTransform().Position(), Vector3(7, 0, -5));
    EXPECT_FLOAT_EQ(director.size, 3);
    game.Step(0.25f);
    EXPECT_EQ(letterbox, std::vector<float>({0, 0.5f}));

    second.Play(0, 1, true);
    director.target = MakeAsset<Texture>("target", 8, 8);
    first.Stop(); // leaves it to the other one
    EXPECT_EQ(letterbox.back(), 0);
    EXPECT_TRUE(director.Enabled() && director.target);
    DestroyNow(&second.Owner());
    EXPECT_FALSE(director.Enabled() || director.target);
}

TEST_F(CutsceneTest, OverlayTextsLastAFrame) {
    SetFolders({.builtIn = SOURCE_DIR "/content"});
    OverlayText::Show("Once", Color::White, 26);
    OverlayText::Show("upon", Color::White, 26);
    game.Step(0.1f);
    auto shown = [] {
        Texts texts;
        if (auto* all = FindActive<TextMesh>()) texts.push_back(all->text);
        return texts;
    };
    EXPECT_EQ(shown(), Texts({"Once"}));
    game.Step(0.1f);
    EXPECT_EQ(shown(), Texts());
}

} // namespace
