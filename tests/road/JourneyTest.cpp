// What all journeys rely on.
#include "tests/road/Journey.h"

#include "engine/content/Assets.h"
#include "engine/text/TextMesh.h"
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

TEST_F(JourneyRoad, AnErrorInTheLogFailsItUnlessItIsExpected) {
    AtHome(Who::New);
    ExpectError("foreseen");
    EXPECT_NONFATAL_FAILURE((engine::LogError("foreseen"), engine::LogError("out of the blue"), Wait(0.1f)),
                            "the blue");
}

TEST_F(JourneyRoad, TextsThatDontFitAreListed) {
    AtHome(Who::New);
    const size_t before = Shots::BadTexts().size();
    auto label = [](const char* text, Vector2 at) {
        SceneObject& object = SceneObject::MakeUI("label", &GUIScreenManager::CurrentScreen()->Owner());
        object.Rect()->SetSize({100, 40});
        object.Rect()->SetAnchoredPosition(at);
        auto& mesh = object.Add<engine::TextMesh>();
        mesh.SetFont(engine::Assets::Load<engine::Font>("commonFont_SDF__en"));
        mesh.SetText(text);
    };
    label("fits", {});
    label("far too much for so small a place", {});
    label("away", {5000, 0});
    label("Lv. {0}", {});
    Wait(0.1f);
    EXPECT_EQ(Shots::BadTexts().size(), before + 3);
}

} // namespace
