// What all journeys rely on.
#include "tests/road/Journey.h"

#include "engine/content/Assets.h"
#include "engine/content/Template.h"
#include "engine/text/TextMesh.h"
#include "game/config/rows/StoryRows.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/ui/stack/GUIScreenManager.h"

#include <gtest/gtest-spi.h>

namespace {

struct JourneyRoad : Journey {
    static const std::string& Name() { return DataCenter::Instance()->User->Name; }
};

TEST_F(JourneyRoad, APlayerOutlivesALostAnswerAndTheRestartOfBothSides) {
    AtHome();
    EXPECT_EQ(Name(), "Marlow");
    Connection(Line::AnswersLost);
    Tolvan::W5::Net::ProtocolGame_SendRequest::SetNickName("Marten");
    Wait(2);
    EXPECT_EQ(OnServer().state.User->Name, "Marten");
    EXPECT_EQ(Name(), "Marlow");
    Connection(Line::Open);
    Until([] { return Name() == "Marten"; });

    RestartServer();
    RestartClient();
    EXPECT_EQ(Name(), "Marten");
}

TEST(LastingPort, BelongsToNobodyElse) {
    std::optional<LastingPort> port(std::in_place);
    const int number = port->Number();
    const auto isFree = [number] { return LastingPort(number).Number() == number; };
    EXPECT_FALSE(isFree());

    port.reset();
    server::Server other;
    for (const server::ServerOptions& options :
         {server::ServerOptions{.port = number}, {.port = 0, .webPort = number}}) {
        ASSERT_EQ(other.Start(options), "");
        EXPECT_FALSE(isFree());
        other.Stop();
    }
    EXPECT_TRUE(isFree());
}

TEST_F(JourneyRoad, TwoGuidesThatAreDoneAtOnceBothReachTheServer) {
    AtHome();
    Rest();
    std::vector<Ptr<GuidenoviceData>> last;
    for (auto& [id, step] : *Tol::inst().GetExcelDic<GuidenoviceData>())
        if (last.size() < 2 && (last.empty() || last[0]->group != step->group)) last.push_back(step);
    ASSERT_EQ(last.size(), 2u);
    server::Player& its = OnServer();
    client.server.With([&](server::GameServer&) {
        for (auto& step : last) its.state.DictI32.erase(step->group);
    });
    for (auto& step : last) DataCenter::Instance()->GuideNoviceCache.erase(step->group);
    for (auto& step : last) Tol::inst().SaveGuide(step);
    for (auto& step : last) Until([&] { return its.state.DictI32.contains(step->group); });
}

TEST_F(JourneyRoad, AnErrorInTheLogFailsItUnlessItIsExpected) {
    AtHome(Who::New);
    ExpectError("foreseen");
    EXPECT_NONFATAL_FAILURE((engine::LogError("foreseen"), engine::LogError("out of the blue"), Wait(0.1f)),
                            "the blue");
}

TEST_F(JourneyRoad, ATextThatDoesntFitFailsIt) {
    AtHome(Who::New);
    auto label = [](const char* text, Vector2 at) {
        SceneObject& object = SceneObject::MakeUI("label", &GUIScreenManager::CurrentScreen()->Owner());
        object.Rect()->SetSize({100, 40});
        object.Rect()->SetAnchoredPosition(at);
        auto& mesh = object.Add<engine::TextMesh>();
        mesh.SetFont(engine::Assets::Load<engine::Font>("commonFont_SDF__en"));
        mesh.SetText(text);
        return object.Rect();
    };
    label("fits", {});
    auto* passing = label("passing", {5000, 0});
    for (int frame = 0; frame < 60; ++frame) passing->SetAnchoredPosition({5000 - 10.0f * frame, 0}), Wait(0);
    passing->SetAnchoredPosition({});

    EXPECT_NONFATAL_FAILURE((label("far too much for so small a place", {}), Wait(1)), "overflows");
    EXPECT_NONFATAL_FAILURE((label("Unbreakable", {})->SetSize({100, 200}), Wait(1)), "breaks a word");
    EXPECT_NONFATAL_FAILURE((label("가로등지기들의저녁", {})->SetSize({100, 200}), Wait(1)), "breaks a word");
    EXPECT_NONFATAL_FAILURE((label("夕方の光。", {})->SetSize({70, 200}), Wait(1)), "leaves a character alone");
    EXPECT_NONFATAL_FAILURE((label("away", {5000, 0}), Wait(1)), "off the screen");
    EXPECT_NONFATAL_FAILURE((label("Lv. {0}", {}), Wait(1)), "nothing fills");

    SceneObject& button =
        engine::Assets::Load<engine::Template>("ButtonOff")->Copy(&GUIScreenManager::CurrentScreen()->Owner());
    auto& words = *button.Find("label")->Get<engine::TextMesh>();
    words.SetText("Later");
    Wait(1);
    EXPECT_NONFATAL_FAILURE((words.SetColor(engine::Color(1, 1, 1, 1)), Wait(1)), "lost on its grey");
}

} // namespace
