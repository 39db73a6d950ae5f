// What all screens of the game have in common, and how one leads to another.
#include "tests/game/ui/GameScreens.h"

#include "engine/io/Preferences.h"
#include "engine/ui/Image.h"
#include "game/config/rows/MissionRows.h"
#include "game/facade/BaseExtensions.h"
#include "game/net/CSBehaviour.h"
#include "game/net/Request.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OpInfo.h"
#include "game/ui/kit/Screen.h"

#include <filesystem>

namespace {

WIDGET_MAP(InnpanelNode, "InnPanel", btn_close, ItemGrid);
WIDGET_MAP(InnitemNode, "InnItem", lbl_name);

class InnPanelMono : public Screen<InnPanelMono, InnpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "InnPanel", .title = 80140038, .background = "background_city"};
    std::vector<std::string> PreloadAssets() const override { return {"star", "InnItem"}; }
    void PreloadAssetComplete() override {
        ++loaded;
        parked = GetTransform().LocalPosition().y;
    }
    void DemandOpen(const std::string& value) override { param = value; }
    void List(std::vector<int> values) {
        each<InnitemNode>(n.ItemGrid, values, [](auto& row, int value) { row.lbl_name.text("{0}", value); });
    }
    int loaded = 0;
    float parked = 0;
    std::string param;
};
SCREEN(InnPanelMono);

WIDGET_MAP(BarrackspanelNode, "BarracksPanel", btn_close);
class BarracksPanelMono : public Screen<BarracksPanelMono, BarrackspanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "BarracksPanel", .background = "background_hall"};
    std::string BGEffName() const override { return "spineShadow"; }
};
SCREEN(BarracksPanelMono);
WIDGET_MAP(ArmorypanelNode, "ArmoryPanel", btn_close);
class ArmoryPanelMono : public Screen<ArmoryPanelMono, ArmorypanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "ArmoryPanel", .background = "background_hall"};
    std::string BGEffName() const override { return "spineShadow"; }
};
SCREEN(ArmoryPanelMono);

struct GameScreen : GameScreens {
    std::string Background() const {
        auto picture = GUIScreenManager::BGSprite();
        return picture->sprite ? picture->sprite->name : "";
    }
};

TEST_F(GameScreen, LoadsOutOfSightAndShowsItsBackgroundAndTitle) {
    std::string titles;
    tol.AddNotifyListener(NotifyConst::SET_TITLE_QUIT, [&](const Value::List& a) { titles += a[0].Describe() + " "; });
    tol.AddNotifyListener(NotifyConst::CLOSE_TITIE, [&](const Value::List&) { titles += "closed"; });
    EXPECT_EQ(Background(), "");
    EXPECT_NEAR(GUIScreenManager::BGSprite()->color.a, 1, 0.001);
    auto inn = Open<InnPanelMono>("InnPanel");
    ASSERT_TRUE(inn);
    EXPECT_EQ(inn->loaded, 1);
    EXPECT_EQ(inn->GetTransform().LocalPosition(), Vector3(0, 0, 0));
    EXPECT_EQ(Background(), "background_city");
    EXPECT_EQ(GUIScreenManager::BGSprite()->color.a, 1); // nearly clear while there was nothing to show
    inn->CloseThis();
    game.Run(0.3f);
    EXPECT_EQ(titles, "80140038 closed");
}

TEST_F(GameScreen, ABackgroundIsShownThoughItsScreenIsGone) {
    GUIScreenManager::ShowScreen(
        "InnPanel", [](Ref<GUIScreen> screen) { screen->CallAfter(0, [screen] { Destroy(&screen->Owner()); }); });
    game.Run(0.3f);
    EXPECT_FALSE(Screen("InnPanel"));
    EXPECT_EQ(Background(), "background_city");
}

TEST_F(GameScreen, AScreenInPlaceOfAnotherKeepsTheirBackground) {
    Open("InnPanel");
    auto hall = Open("BarracksPanel");
    ASSERT_EQ(Background(), "background_hall");
    GUIScreenManager::ShowScreen("ArmoryPanel", {}, hall.get()); // the inn regains the top for a moment
    game.Run(0.5f);
    EXPECT_FALSE(hall);
    EXPECT_EQ(Background(), "background_hall");
    EXPECT_TRUE(player.Visible("spineShadow"));
    Screen<GUIScreenBaseMono>("ArmoryPanel")->CloseThis();
    game.Run(0.5f);
    EXPECT_EQ(Background(), "background_city");
    EXPECT_FALSE(player.Find("spineShadow"));
}

TEST_F(GameScreen, ABackgroundIsLoadedFirstAndShownLater) {
    GUIScreenManager::SetBGSprite("background_hall");
    game.Run(0.1f);
    EXPECT_EQ(Background(), "");
    GUIScreenManager::ShowBGSprite("background_city"); // never asked for
    EXPECT_EQ(Background(), "");
    GUIScreenManager::ShowBGSprite("background_hall");
    EXPECT_EQ(Background(), "background_hall");
    bool told = false;
    GUIScreenManager::SetBGSprite("background_hall", [&] { told = true; });
    game.Run(0.1f);
    EXPECT_FALSE(told);
    GUIScreenManager::ShowBGSprite(GUIScreenManager::BACKGROUND_NONE);
    EXPECT_FALSE(GUIScreenManager::BGSprite()->Enabled());
}

// The normal content, and a picture that exists once per language.
std::string WithTavern() {
    namespace files = std::filesystem;
    const std::string folder = SCRATCH_DIR "/tavern";
    engine::DeleteFolder(folder);
    files::copy(SOURCE_DIR "/content", folder, files::copy_options::recursive);
    files::copy(SOURCE_DIR "/content/sprites/common_star_1.svg", folder + "/tavern__en.svg");
    return folder;
}
struct Tavern : GameScreens {
    Tavern() : GameScreens(WithTavern()) {}
};

TEST_F(Tavern, ABackgroundIsThatOfTheLanguage) {
    GUIScreenManager::SetBGSprite("tavern__cn");
    game.Run(0.1f);
    GUIScreenManager::ShowBGSprite("tavern__cn");
    ASSERT_TRUE(GUIScreenManager::BGSprite()->sprite);
    EXPECT_EQ(GUIScreenManager::BGSprite()->sprite->name, "tavern__en");
    GUIScreenManager::SetBGSprite("tavern__cn", [] { ADD_FAILURE() << "it is there already"; });
    game.Run(0.1f);
}

TEST_F(GameScreen, ListsUseTheirRowsAgain) {
    auto inn = Open<InnPanelMono>("InnPanel");
    auto texts = [&] {
        std::string all;
        auto* grid = player.Find("ItemGrid");
        for (int i = 0; i < grid->ChildCount(); ++i)
            if (grid->Child(i).Active()) all += BaseNode::Of<InnitemNode>(grid->Child(i)).lbl_name.text() + " ";
        return all;
    };
    inn->List({1, 2, 3});
    EXPECT_EQ(texts(), "1 2 3 ");
    inn->List({4});
    EXPECT_EQ(texts(), "4 ");
    inn->List({5, 6});
    EXPECT_EQ(texts(), "5 6 ");
    EXPECT_EQ(player.Find("ItemGrid")->ChildCount(), 3);
}

TEST_F(GameScreen, LinksLeadToScreens) {
    std::string tips;
    tol.AddNotifyListener(NotifyConst::TIPS_TEXT_BIG_SHOW, [&](const Value::List& a) {
        tips += a[0].Describe() + (a.size() > 5 ? ":" + a[5].Describe() : "") + " ";
    });
    Rows<ChapterData>(R"([{"id": 20001000, "grouping": 3, "versionOpen": "2002"}])");
    Rows<MissionData>(R"([{"id": 21000010, "chapter": 20001000}])");
    auto& ways = tol.m_extensions();
    auto& store = *DataCenter::Instance();
    store.User->Level = 20;
    auto home = Open("HomePanel");
    struct {
        const char *link, *tips;
        bool opens, closesHome;
    } const cases[] = {
        {"", "", false, false},
        {"0", "", false, false},
        {"77777777", "", false, false},
        {"20001000", "80007004 ", false, false},
        {"21000010", "80130038 ", false, false},
        {"InnPanel|1|10|-1*80140038", "80140038 ", false, false},
        {"InnPanel|1|10|30*80140038", "80140038:30 ", false, false},
        {"InnPanel|x", "", false, false},
        {"InnPanel", "", true, false},
        {"InnPanel|0|10|20*80140038", "", true, false},
        {"InnPanel|1|10", "", true, true},
    };
    for (auto& c : cases) {
        tips.clear();
        ways.TurnToOption(c.link, {}, home.get());
        game.Run(0.3f);
        auto inn = Screen<InnPanelMono>("InnPanel");
        EXPECT_EQ(bool(inn), c.opens) << c.link;
        EXPECT_EQ(tips, c.tips) << c.link;
        EXPECT_EQ(!home, c.closesHome) << c.link;
        if (!inn) continue;
        EXPECT_EQ(inn->param, std::string(c.link).find("10") == std::string::npos ? "" : "10") << c.link;
        EXPECT_EQ(inn->LastResName(), "HomePanel");
        inn->CloseThis();
        game.Run(0.3f);
    }

    // The server is asked once per chapter.
    CSBehaviour::Instance()->Connect("127.0.0.1", 9, "token", true);
    store.Chapters[20001000] = engine::New<Tolvan::W5::Common::ProtoChapter>();
    ways.TurnTo(20001000);
    auto& queue = CSBehaviour::Instance()->m_NetworkCenter->Queue;
    ASSERT_EQ(queue.size(), 1u);
    auto request = queue.back();
    EXPECT_EQ(request->Req->Int32_0, 20001000);
    request->Res = request->Req;
    tol.DataProccessCallBack(request);
    game.Run(0.3f);
    EXPECT_TRUE(Screen("BattleSectionPanel"));
    EXPECT_EQ(store.RequestedSections, std::vector{20001000});
}

TEST_F(GameScreen, HelpIsSeenOnce) {
    engine::Preferences::Delete("tutorialmark");
    EXPECT_FALSE(BaseMono::IsCheckHelp(7));
    EXPECT_FALSE(engine::Preferences::Has("tutorialmark"));
    for (int page : {7, 9, 7}) EXPECT_TRUE(BaseMono::IsCheckHelp(page, true));
    EXPECT_EQ(engine::Preferences::GetText("tutorialmark"), "7|9");
    EXPECT_TRUE(BaseMono::IsCheckHelp(9));
    EXPECT_EQ(BaseMono::StrToV3("1|2"), Vector3(1, 2, 0));
    EXPECT_EQ(BaseMono::StrToV3("1*x*3"), Vector3(1, 0, 3));
    EXPECT_EQ(BaseMono::StrToV3("5"), Vector3(0, 0, 0));
}

} // namespace
