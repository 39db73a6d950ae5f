// Two whole clients on one server. The host is this process and brings the server; the guest is a process of its own,
// which keeps to the real clock. They take turns, and each sends a line of text when theirs is over.
#include "engine/service/Channel.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/platform/channels/GamePotSDK.h"
#include "server/SeasonedPlayer.h"
#include "server/web/Accounts.h"
#include "tests/road/TownJourney.h"

#include <csignal>
#include <fcntl.h>
#include <poll.h>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

struct TwoPlayersRoad : TownJourney {
    int line = -1;
    pid_t guest = 0;

    ~TwoPlayersRoad() override {
        if (guest > 0) kill(guest, SIGKILL), waitpid(guest, nullptr, 0);
        close(line);
    }
    void Say(const std::string& text) { ::send(line, text.data(), text.size(), MSG_NOSIGNAL); }
    // Waits for what the other player says. Meanwhile the game goes on, no faster than theirs.
    std::string Hear() {
        pollfd wanted{line, POLLIN, 0};
        while (poll(&wanted, 1, 15) == 0)
            if (engine::Game::Running()) Wait(0.01f);
        char text[512];
        const ssize_t size = recv(line, text, sizeof text, 0);
        if (size <= 0) throw std::runtime_error("The other player has gone.");
        return {text, size_t(size)};
    }
    bool Lists(int tab, const std::string& name) {
        Tap(Tab(FindTab));
        Tap(Tab(tab));
        return player.WithText("friendItem", name);
    }

    // Starts this program again, with this test alone.
    void InviteTheGuest() {
        int ends[2];
        ASSERT_EQ(socketpair(AF_UNIX, SOCK_SEQPACKET, 0, ends), 0);
        fcntl(line = ends[0], F_SETFD, FD_CLOEXEC);
        std::string self = "/proc/self/exe", brief = "--gtest_brief=1", filter = "--gtest_filter=TwoPlayersRoad.";
        filter += testing::UnitTest::GetInstance()->current_test_info()->name();
        std::string role = Format("TOLVAN_TEST_GUEST={0}", ends[1]);
        char *arguments[] = {self.data(), filter.data(), brief.data(), nullptr}, *settings[] = {role.data(), nullptr};
        EXPECT_EQ(posix_spawn(&guest, self.c_str(), nullptr, nullptr, arguments, settings), 0);
        close(ends[1]);
    }

    void GuestLogsIn() {
        Sees("LoginGatePanel");
        constexpr auto provider = NCommon::LoginType::GOOGLE;
        engine::Channel& channel = engine::Channel::Inst();
        GamePlayerInfomation::SetIsGameAgreed(true);
        GamePotSDK::Instance()->SetLoginType(provider);
        channel.Login(int(provider), {});
        Until([&] { return !channel.Member().id.empty(); });
        Say(channel.Member().id);
        Say(channel.Member().token);
        Hear();
        Tap("btn_touchtostart");
        Tap("HomePanel/btn_friend");
    }
    void HostLetsTheGuestIn() {
        const std::string member = Hear(), secret = Hear();
        client.server.With([&](server::GameServer& game) {
            server::Player& its = game.world.PlayerOf("guest");
            server::Season(game, its);
            its.state.User->Name = "Gwen";
            server::OpenAccount(game.world, member, secret, its.key);
        });
        Say("come in");
    }

    // Plays up to the point where the host has asked to be friends, and the guest has agreed.
    void GuestBecomesAFriend() {
        client.options.bootstrap = Hear();
        Start();
        GamePlayerInfomation::SetPlayedGameOpenning(true);
        GuestLogsIn();
        Say(std::to_string(DataCenter::UserId()));
        Hear();
        EXPECT_TRUE(Lists(RequestsTab, "Marlow"));
        Tap({player.WithText("friendItem", "Marlow"), "btn_agree"});
        EXPECT_TRUE(Lists(FriendsTab, "Marlow"));
    }

    void HostBecomesAFriend() {
        InviteTheGuest();
        AtHome();
        Say(client.server.WebAddress());
        HostLetsTheGuestIn();
        const std::string id = Hear();
        Tap("btn_friend");
        Find(id);
        EXPECT_EQ(player.Text("lbl_name_find"), "Gwen");
        Tap("btn_recommend__find");
        Tap(Tab(FriendsTab));
        Say("asked");
        Hear();
        Until([&] { return player.WithText("friendItem", "Gwen"); }); // who has agreed meanwhile
    }
    void GuestHasEnded() {
        int status = -1;
        waitpid(std::exchange(guest, 0), &status, 0);
        EXPECT_EQ(status, 0) << "The guest's half has failed.";
    }

    void PlayTheGuest() {
        GuestBecomesAFriend();
        Say("agreed");
        Hear();
        RestartClient();
        GuestLogsIn();
        EXPECT_TRUE(player.WithText("friendItem", "Marlow"));
        Say("back again");
        Hear();
        EXPECT_FALSE(Lists(FriendsTab, "Marlow"));
        Say("done");
    }
};

TEST_F(TwoPlayersRoad, FindEachOtherStayFriendsAndPart) {
    if (const char* given = std::getenv("TOLVAN_TEST_GUEST")) {
        line = std::atoi(given);
        return PlayTheGuest();
    }
    HostBecomesAFriend();

    RestartServer();
    RestartClient();
    Say("restarted");
    HostLetsTheGuestIn();
    Hear();
    Tap("btn_friend");
    Tap(player.WithText("friendItem", "Gwen"));
    Tap("btn_delete");
    Tap("TipsTextPanel/btn_ok");
    EXPECT_FALSE(player.WithText("friendItem", "Gwen"));
    Say("deleted");
    Hear();
    GuestHasEnded();
}

TEST_F(TwoPlayersRoad, MeetInTheRankingAndInADuel) {
    static constexpr int ExamTeam = 20600000, Odo = 10000002;
    if (const char* given = std::getenv("TOLVAN_TEST_GUEST")) {
        line = std::atoi(given);
        GuestBecomesAFriend();
        GoBack();
        Tap("btn_pvp");
        Sees("ExamPanel");
        Tolvan::W5::Net::ProtocolGame_SendRequest::SaveTeam(ExamTeam, 0, Odo, 0, 0);
        Until([] { return Data().Teams.at(ExamTeam)->Hero1 == 0; });
        return Say("saved");
    }
    HostBecomesAFriend();
    GuestHasEnded();
    GoBack();
    Tap("btn_pvp");
    Tap("btn_ranking");
    EXPECT_TRUE(player.ScrollTo("rankScroll", [this] { return player.WithText("RankGroupItem", "Gwen"); }));
    GoBack();
    GoBack();
    Tap("btn_friend");
    Tap(player.WithText("friendItem", "Gwen"));
    Tap("btn_testVS");
    Until([] { return Tol::inst().isInBattle() && !IsOpen("ExamLoadingPanel"); });
    UntilTurn();
    EXPECT_EQ(Foes().size(), 1u);
    EXPECT_EQ(Session().m_enemyTeam[1]->Id, Odo);
}

} // namespace
