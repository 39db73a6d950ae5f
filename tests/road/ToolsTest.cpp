// Every tool and sample, started by its name.
#include "tests/road/Journey.h"

#include "engine/base/Strings.h"
#include "engine/content/Template.h"
#include "engine/input/Input.h"
#include "engine/object/MemberMarks.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/skeleton/FigureRenderer.h"
#include "game/devtools/Tools.h"
#include "game/devtools/console/RuntimeConsole.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/shelf/FieldMarks.h"
#include "game/ui/kit/Layouts.h"

namespace {

struct ToolsRoad : Journey {
    engine::LogCapture log;
    size_t Copies() const {
        const auto* renderer = player.Find(client.options.screen)->Get<engine::InstanceRenderer>();
        return renderer ? renderer->instances.places.size() : 0;
    }
};

struct Case {
    const char* name;
    bool (*shows)(ToolsRoad&);
    std::vector<std::string> arguments = {};
};
void PrintTo(const Case& one, std::ostream* out) { *out << one.name; }

const Case Cases[] = {
    {"BattleEditorSelector", [](ToolsRoad& t) { return t.player.FindAll("EditorMission").size() >= 15; }},
    {"BattleEditor", [](ToolsRoad& t) { return t.player.Text("LevelName") == "1-2"; }, {"21000020"}},
    {"EditorTipsPanel",
     [](ToolsRoad& t) {
         return t.player.Text("obj_Content").starts_with("攻击") && t.player.Visible("spr_break1") &&
                t.player.Find("obj_Content")->ChildCount() > 2;
     },
     {"11900001", "21000250"}},
    {"RangeToolsMono", [](ToolsRoad& t) { return t.player.Reachable("4*3"); }},
    {"RangeToolsPlusMono", [](ToolsRoad& t) { return t.player.Find("grid")->ChildCount() == 135; }},
    {"RuntimeConsole",
     [](ToolsRoad& t) {
         engine::LogWarning("mind the step");
         t.Wait(0.1f);
         const bool before = t.player.Visible("> mind the step");
         t.Tap("Warning");
         return !before && t.player.Visible("> mind the step");
     }},
    {"FPSDisplay", [](ToolsRoad& t) { return t.Wait(1), t.player.Visible("60 FPS") || t.player.Visible("59 FPS"); }},
    {"CheckASCIICodeScript",
     [](ToolsRoad& t) {
         t.Type("input", "\xc3\xa4K");
         t.Tap("unicode");
         return t.player.Text("output") == "4" && t.log.Contains("十六进制= 0XE4    0X0    0X4B    0X0    ");
     }},
    {"TestFullScreenMovie",
     [](ToolsRoad& t) {
         t.Tap("Test Tol");
         t.Tap("FullScreenMovie"); // it can't be skipped
         const bool early = t.log.Contains("PlayFinish");
         t.Wait(3);
         const bool ended = t.log.Contains("PlayFinish");
         t.Tap("PLAY ControlMode.Full");
         t.Shot("film");
         t.Tap("Done");
         return !early && ended && t.log.Contains("PlayFinish : True");
     }},
    {"TestPing", [](ToolsRoad& t) { return t.log.Contains("Ping : isDone : "); }},
    {"TestSpineRePack",
     [](ToolsRoad& t) {
         t.Wait(1.2f);
         auto& figure = *t.player.Find("figure")->Get<engine::FigureRenderer>();
         return figure.GetPose().GetSkin()->name == "repacked skin" && figure.BuildMesh().vertices.size() > 20;
     }},
    {"EngineTimeTest", [](ToolsRoad& t) { return t.log.Contains("FixedUpdate fixedTime: <color=green>"); }},
    {"WWWCacheSample",
     [](ToolsRoad& t) {
         t.Until([&] { return t.log.Contains("Finish\n"); });
         return bool(t.player.Get("picture", "texture"));
     }},
    {"UpdateSystemSample", [](ToolsRoad& t) { return t.player.Get("UpdateSystemSample", "isOver").To<bool>(); }},
    {"NormalTest", [](ToolsRoad& t) { return t.player.FindAll("model").size() == 201; }},
    {"DrawMeshInstancedTest", [](ToolsRoad& t) { return t.Copies() == 1000; }},
    {"DrawMeshInstancedIndirectTest",
     [](ToolsRoad& t) {
         t.Shot("all");
         const bool all = t.Copies() == 100'000 && t.player.Visible("Instance Count: 100,000");
         t.player.TapAt({26, t.player.Place("slider").y});
         t.Wait(0.1f);
         return all && t.Copies() < 50'000;
     }},
    {"SampleSerialization", [](ToolsRoad& t) { return t.log.Contains("Quay") && !t.log.Contains("back changed"); }},
    {"GameEventSysTest", [](ToolsRoad& t) { return t.log.Contains("Callback\n") && !t.log.Contains("Callback100"); }},
    {"GUISample",
     [](ToolsRoad& t) {
         for (const char* button : {"Show Menu", "Show test", "Show test2", "pop "}) t.Tap(button);
         return t.IsOpen("GUIScreen_Test") && t.IsOpen("GUIScreen_Topbar") && !t.IsOpen("GUIScreen_Test2");
     }},
    {"GUIScreen_GeneralAlert", [](ToolsRoad& t) { return t.Tap("Button_OK"), !t.IsOpen("GUIScreen_GeneralAlert"); }},
};

struct Tool : ToolsRoad, testing::WithParamInterface<Case> {};
TEST_P(Tool, ShowsItsThing) {
    StartTool(GetParam().name, GetParam().arguments);
    EXPECT_TRUE(GetParam().shows(*this));
    Shot(GetParam().name);
}
INSTANTIATE_TEST_SUITE_P(All, Tool, testing::ValuesIn(Cases), [](auto& one) { return one.param.name; });

TEST_F(ToolsRoad, TheSampleOfChanceCountsWhatItExpects) {
    StartTool("FPSDisplay");
    SceneObject& sample = engine::Assets::Load<engine::Template>("ExtRandomTest")->Root();
    const auto* draws = sample.Get("ExtRandomTest")->Class().FindSetting("draws");
    draws->type->set(draws->at(*sample.Get("ExtRandomTest")), 20'000);
    sample.Copy();
    EXPECT_TRUE(log.Contains("Sixth: Expected: 0.35  ; Actual: 0.3")) << log.All();
    engine::Input::KeyDown(engine::Key::P);
    Wait(0.1f);
    EXPECT_TRUE(log.Contains("Shuffled: "));
    EXPECT_EQ(std::size(Cases) + 1, Tools::Names().size()); // this one is the last
}

TEST_F(ToolsRoad, WhatIsNamedWrongTakesOneLine) {
    StartTool("FPSDisplay");
    EXPECT_EQ(Tools::Open("BattleEditor", {"7"}), "there is no mission 7");
    EXPECT_EQ(Tools::Open("BattleEditor", {}), "BattleEditor needs a mission");
    EXPECT_EQ(Tools::Open("EditorTipsPanel", {"7", "21000010"}), "there is no actor 7");
}

TEST_F(ToolsRoad, TheConsoleKeepsTheLastMessagesAndMarksHoldTheirSettings) {
    StartTool("RuntimeConsole");
    auto& console = *RuntimeConsole::Instance();
    for (int i = 0; i <= 100; ++i) console.AddMessage(std::to_string(i), "here", LogType::Error);
    EXPECT_EQ(console.logs.size(), 100u);
    EXPECT_EQ(console.logs.front().message, "1");
    Tap("> 2");
    EXPECT_TRUE(player.Visible("here"));
    Tap("Clear");
    EXPECT_FALSE(player.Visible("here"));

    EXPECT_EQ(engine::FindMemberMark<AngleAttribute>(*engine::FindClass("AngleExample"), "angle2")->knobSize, 64);
    EXPECT_FALSE(engine::FindMemberMark<RegexAttribute>(*engine::FindClass("AttributesSample"), "parentOfNewClone"));
}

TEST_F(ToolsRoad, BothRangeToolsWriteWhatTheBattleReads) {
    struct Names {
        const char *tool, *field, *write, *read;
    };
    for (auto [tool, field, write, read] : {Names{"RangeToolsMono", "InputField", "Button", "Button_show"},
                                            Names{"RangeToolsPlusMono", "text", "write", "read"}}) {
        client.CloseGame();
        StartTool(tool);
        for (const char* cell : {"0*1", "-1*0", "2*2", "1*0", "0*-1", "2*2"}) Tap(cell);
        EXPECT_GT(player.Place("0*1").y, player.Place("0*-1").y);
        Tap(write);
        EXPECT_EQ(player.Text(field), "1*0|0*1|0*-1|-1*0");
        EXPECT_TRUE(TolvanExtensions::StrToHashSetRangeV2(player.Text(field)).contains({-1, 0}));
        Shot(tool);
        Type(field, "-2*3|3*0");
        Tap(read);
        Tap(write);
        EXPECT_EQ(player.Text(field), "3*0|-2*3");
    }
    ExpectError("范围没有显示全");
    for (int i = 0; i < 5; ++i) Tap("lower");
    Type("text", "0");
    Tap("read");
    Tap("write");
    EXPECT_EQ(engine::Split(player.Text("text"), "|").size(), 15u * 3);
    EXPECT_TRUE(log.Contains("范围没有显示全"));
}

TEST_F(ToolsRoad, AScreenCanBeOpenedBeforeItIsDrawn) {
    Layouts::Add("UndrawnPanel", "btn_close");
    client.options.screen = "UndrawnPanel";
    EXPECT_EQ(client.OpenGame(), "");
}

} // namespace
