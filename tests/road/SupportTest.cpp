// The calls for help: from home through five battles to the box.
#include "tests/road/TownJourney.h"

#include "engine/text/TextMesh.h"

using namespace Tolvan::W5::Common;

namespace {
enum { SoManyAnswered = 80380019, AllAnswered = 80380025, SomeStillOpen = 80380213, CollectedAlready = 80150017 };
} // namespace

struct SupportRoad : TownJourney {
    std::string map; // its number

    void Arrive(engine::DateTime day) {
        AtHome(Who::Seasoned, [day](server::GameServer& game, server::Player&) { game.world.clock.Set(day); });
        OpenBoard();
    }
    void OpenBoard() {
        Tap("HomePanel/btn_support");
        Sees("SupportPanel");
        Shot("reveal");
        Wait(3);
        map = player.Sprite("supportbase_bg_index").substr(std::string("supportbase_bg").size());
        Shot("map");
    }
    std::string Slot(int slot, const std::string& widget) { return Format("pos_{0}_{1}/{2}", map, slot, widget); }
    void OpenBox() {
        Tap("SupportPanel/btn_box");
        Tap("TipsTextPanel/btn_ok");
    }
};

TEST_F(SupportRoad, AnswersFiveCallsAndTakesTheBox) {
    Arrive(engine::DateTime::Of(2030, 7, 19, 12)); // the year's 200th day
    EXPECT_EQ(map, "3");
    const auto sizeOfMessages = [&] {
        return player.Find("TipsTextPanel/lbl_content", true)->Get<engine::TextMesh>()->size;
    };
    const float usual = sizeOfMessages();
    OpenBox();
    IsTold(SomeStillOpen);
    EXPECT_EQ(sizeOfMessages(), usual);

    const int first = Data().FC->Carnivals.at(1)->Id;
    Tap("btn_refresh");
    const int second = Data().FC->Carnivals.at(1)->Id;
    EXPECT_NE(second, first);
    Tap("btn_refresh"); // while they are being revealed
    EXPECT_EQ(Data().FC->Carnivals.at(1)->Id, second);

    for (auto& [place, call] : Data().FC->Carnivals) Weaken(call->SectionId);
    for (int slot = 0; slot < 5; ++slot) {
        Tap(Slot(slot, "obj_click"));
        Sees("ReadyPanel");
        SetOut("btn_startbattle");
        if (slot == 0) UntilTurn(), Tap("btn_auto");
        Until([this] { return player.Reachable("BattleEndWinPanel/btn_right"); }, 600);
        Wait(2);
        Shot("won");
        EXPECT_GT(Shown("BattleEndWinPanel")[server::GoldId], 0);
        Tap("BattleEndWinPanel/btn_right");
        IsFreeOn("SupportPanel");
        EXPECT_TRUE(player.Visible(Slot(slot, "obj_clear")));
        EXPECT_EQ(player.Text("lbl_clearTimes"), Word(SoManyAnswered, slot + 1, 5));
        EXPECT_EQ(player.Visible("ui_eff_assistround"), slot == 4);
    }
    Tap("btn_refresh");
    IsTold(AllAnswered);
    OpenBox();
    EXPECT_EQ(TakeRewards()[server::CrystalID], 30);
    EXPECT_TRUE(player.Visible("SupportPanel/spr_received"));
    EXPECT_FALSE(player.Visible("ui_eff_assistround"));
    Shot("done");

    RestartServer();
    RestartClient();
    OpenBoard();
    OpenBox();
    IsTold(CollectedAlready);
}

TEST_F(SupportRoad, SetsOutForAnAllyAndGivesUp) {
    Arrive(engine::DateTime::Of(2030, 7, 20, 12));
    EXPECT_EQ(map, "1");
    Tap("btn_supportTotal");
    Sees("SupportTotalPanel");
    EXPECT_EQ(player.Text("lbl_nickName"), Data().FC->AllyList.at(0)->FriendName);
    Tap("btn_action");
    Sees("ReadyPanel");
    SetOut("btn_startbattle");
    UntilTurn();
    Director().GiveUp();
    Sees("BattleEndFailPanel");
    Tap("BattleEndFailPanel/btn_right");
    IsFreeOn("SupportPanel");
    EXPECT_FALSE(IsOpen("SupportTotalPanel"));
    EXPECT_EQ(Data().FC->AllyList.at(0)->State, CarnivalState::Emergency);
    GoBack();
    Sees("HomePanel");
}

TEST_F(SupportRoad, AStrangeRecordBreaksNothing) {
    Arrive(engine::DateTime::Of(2030, 7, 21, 12));
    GoBack();
    ProtoFC& board = *OnServer().state.FC;
    client.server.With([&](server::GameServer&) {
        board.Carnivals.at(1)->SectionId = 7;
        board.Carnivals.erase(2);
        board.Carnivals.at(3)->FriendName = "<size=90>Big</size>";
        board.AllyList.at(0)->HeadIcon = 7;
    });
    OpenBoard();
    for (int slot : {0, 1}) EXPECT_FALSE(player.Visible(Slot(slot, "obj_click")));
    EXPECT_EQ(player.Text(Slot(2, "lbl_playerName")).find("<size"), std::string::npos);
    Tap("btn_supportTotal");
    Sees("SupportTotalPanel");
    EXPECT_TRUE(player.Visible("btn_action"));
}

TEST_F(SupportRoad, ACallThatIsLeftByACounterDoesNotDrawAStoryMissionBack) {
    Arrive(engine::DateTime::Of(2030, 7, 20, 12));
    Tap(Slot(0, "obj_click"));
    Sees("ReadyPanel");
    Tap("btn_menuBg_3");
    Sees("ShopNewPanel");
    GoBack();
    Sees("HomePanel");
    ReadyFor(21000010);
    GoBack();
    Sees("BattleSectionPanel");
}

TEST_F(SupportRoad, ALostConnectionLeavesTheBoardUsableAndPaysTheBoxOnce) {
    Arrive(engine::DateTime::Of(2030, 7, 21, 12));
    for (Line line : {Line::Cut, Line::AnswersLost}) {
        const int before = Data().FC->Carnivals.at(1)->Id;
        TapOnALostLine("btn_refresh", line);
        Wait(3);
        EXPECT_NE(Data().FC->Carnivals.at(1)->Id, before);
        EXPECT_TRUE(player.Reachable(Slot(0, "obj_click"))) << player.Why();
        TapOnALostLine("btn_supportTotal", line);
        Tap("SupportTotalPanel/btn_close");
    }
    GoBack();
    ProtoFC& board = *OnServer().state.FC;
    client.server.With([&](server::GameServer&) {
        for (auto& [place, call] : board.Carnivals) call->State = CarnivalState::Clear, ++board.Progress;
    });
    OpenBoard();
    const int crystals = Has(server::CrystalID);
    Tap("SupportPanel/btn_box");
    TapOnALostLine("TipsTextPanel/btn_ok", Line::AnswersLost);
    EXPECT_EQ(TakeRewards()[server::CrystalID], 30);
    EXPECT_EQ(server::Owned(OnServer(), server::CrystalID), crystals + 30);
    IsFreeOn("SupportPanel");
}
