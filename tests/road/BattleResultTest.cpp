// A mission from the home screen to the server's records, even when something goes wrong on the way.
#include "game/net/wire/OperationCode.h"
#include "tests/road/BattleJourney.h"

#include "game/battle/director/BattleHost.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/ShopRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/net/Request.h"
#include "game/net/wire/BattleRecords.h"
#include "game/net/wire/CampaignRecords.h"
#include "server/Goods.h"
#include "server/Operation.h"
#include "server/Purchases.h"
#include "server/web/WebServer.h"

using namespace Tolvan::W5::Common;

namespace {
constexpr int Mission = 21000020; // of two waves
enum { ResultNotTaken = 80961002 };

// The return codes with which the server answers the next results, instead of taking them.
std::vector<int> refusals;
server::Operation takeResult = nullptr;
int RefuseOrTake(server::GameServer& game, server::Player& player, const OpInfo& request, OpInfo& answer) {
    if (refusals.empty()) return takeResult(game, player, request, answer);
    const int code = refusals.front();
    refusals.erase(refusals.begin());
    return code;
}
} // namespace

struct BattleResultRoad : BattleJourney {
    BattleResultRoad() {
        refusals.clear();
        takeResult = server::FindOperation(OperationCode::CloseBattle);
        server::AddOperation(OperationCode::CloseBattle, RefuseOrTake);
    }
    ~BattleResultRoad() override { server::AddOperation(OperationCode::CloseBattle, takeResult); }

    void SetUp() override {
        AtHome(Who::Seasoned, [](server::GameServer&, server::Player& its) { its.state.Sections.erase(Mission); });
        gold = Gold();
    }
    int Gold() { return server::Owned(OnServer(), server::GoldId); }
    int Stars() {
        auto& sections = OnServer().state.Sections;
        return sections.contains(Mission) ? int(sections.at(Mission)->StarStatus) : 0;
    }
    static const MissionData& Row() { return *Tol::inst().GetExcelData<MissionData>(Mission); }

    void Begin() {
        Session().m_battleEndReq = nullptr;
        Enter(Mission);
        UntilTurn();
    }

    // Each hero goes where it hits the most, or else as close as it can to the first foe.
    void PlayTurn() {
        for (RoleNews* hero : Team()) {
            const Vector2 foe = Foes().front()->m_place;
            hero->CalMovableIndexs();
            const Vector2 best = std::ranges::max(hero->m_MovablesAndSelf, {}, [&](Vector2 place) {
                const size_t hits = hero->CheckSkillTargets(place, *hero->normalSkill, hero->currentToRight()).size();
                return float(hits) * 100 - (place.x < foe.x ? 0 : 50) - (place - foe).LengthSquared();
            });
            if (best == hero->m_place) continue;
            TapCell(hero->m_place);
            TapCell(best);
            ASSERT_EQ(hero->m_realPlace(), best);
        }
        ASSERT_TRUE(player.Tap("btn_action")) << player.Why();
    }
    void Fight() {
        Begin();
        do PlayTurn();
        while (!HasFatalFailure() && UntilTurn());
    }
    bool ResultComes() {
        Until([] { return bool(Session().m_battleEndReq); }, 60);
        return Session().m_battleEndReq->Res->BattleReslut->State;
    }
    void IsHomeAndFree() {
        Sees("HomePanel");
        EXPECT_FALSE(Tol::inst().isInBattle());
        EXPECT_EQ(Message(), "");
        Until([&] { return player.Reachable("HomePanel/btn_fight"); });
    }

    int gold = 0;
};

TEST_F(BattleResultRoad, GoodsThatComeInABattleAreShownAfterIt) {
    Begin();
    client.server.With([this](server::GameServer& game) {
        server::Credit(game, game.world.PlayerOf(token), *game.world.tables.TryGet<RechargeData>(52000001), "late");
    });
    Wait(3);
    EXPECT_FALSE(IsOpen("rewardPanel"));
    BattleHost::Inst().GoHome();
    Sees("rewardPanel");
}

TEST_F(BattleResultRoad, GivingUpCostsNothingAndAWinIsPaidOnceOverABadLine) {
    Begin();
    Tap("btn_menu");
    Tap("BattleMenuPanel/btn_giveup");
    Tap("TipsTextPanel/btn_ok");
    EXPECT_FALSE(ResultComes());
    EXPECT_EQ(Gold(), gold);
    EXPECT_EQ(Stars(), 0);
    BattleHost::Inst().GoHome();
    IsHomeAndFree();

    Fight();
    Connection(Line::Cut);
    Wait(10);
    EXPECT_EQ(Gold(), gold);
    Connection(Line::AnswersLost); // the server gets it, and gets it again
    Until([&] { return Gold() > gold; });
    Wait(10);
    EXPECT_FALSE(Session().m_battleEndReq);
    Connection(Line::Open);
    EXPECT_TRUE(ResultComes());
    EXPECT_EQ(Gold(), gold + Row().gold);
    EXPECT_EQ(Stars() & 0b011, 0b011); // nobody fell, and it was quick
    EXPECT_EQ(int(DataCenter::Instance()->Sections.at(Mission)->StarStatus), Stars());
    EXPECT_EQ(DataCenter::Instance()->GetXCount(Tol::GoldId, false), Gold());
}

TEST_F(BattleResultRoad, ARefusedResultIsKeptAndSentAgain) {
    refusals = {ErrorCode::SectionNotExists, ErrorCode::OK}; // the second is an answer without a result
    Fight();
    Until([&] { return Message() == Word(ErrorCode::SectionNotExists); });
    Tap("TipsTextPanel/btn_ok");
    for (int refused = 0; refused < 2; ++refused) {
        EXPECT_EQ(Message(), Word(ResultNotTaken));
        EXPECT_EQ(Gold(), gold);
        Shot("refused");
        Tap("TipsTextPanel/btn_ok");
    }
    EXPECT_TRUE(ResultComes());
    EXPECT_EQ(Gold(), gold + Row().gold);
    EXPECT_NE(Stars(), 0);
}

TEST_F(BattleResultRoad, WhoeverLosesTheLineOverTheQuestionAnswersItOnce) {
    refusals = {ErrorCode::SectionNotExists, ErrorCode::SectionNotExists};
    Begin();
    Director().GiveUp();
    for (const char* answer : {"btn_ok", "btn_cancel"}) {
        Until([&] { return Message() == Word(ErrorCode::SectionNotExists); });
        Tap("TipsTextPanel/btn_ok");
        Connection(Line::Cut);
        Until([&] { return Message() == Word(ErrorCode::NetworkTimeout); }, 300);
        Connection(Line::Open);
        Tap("TipsTextPanel/btn_ok");
        EXPECT_EQ(Message(), Word(ResultNotTaken));
        Tap(Format("TipsTextPanel/{0}", answer));
    }
    IsHomeAndFree();
}

// The result is answered first, and then the login, which sends everything once more.
TEST_F(BattleResultRoad, AServerThatWasAwayAtTheEndStillShowsWhatTheHeroesLearned) {
    Begin();
    client.CloseServer();
    do PlayTurn();
    while (!HasFatalFailure() && UntilTurn());
    RestartServer();
    EXPECT_TRUE(ResultComes());
    Until([&] { return player.Visible("lbl_expUpValue"); });
    EXPECT_NE(player.Text("lbl_expUpValue"), "+0");
    Until([&] { return player.Visible("lbl_expUpValue_weapon"); });
    EXPECT_NE(player.Text("lbl_expUpValue_weapon"), "+0");
}

TEST_F(BattleResultRoad, AfterARefusalThePlayerCanGoHome) {
    refusals = {ErrorCode::SectionNotExists};
    Begin();
    Director().GiveUp();
    Until([&] { return !Message().empty(); });
    Tap("TipsTextPanel/btn_ok");
    EXPECT_EQ(Message(), Word(ResultNotTaken));
    Tap("TipsTextPanel/btn_cancel");
    IsHomeAndFree();
}

TEST_F(BattleResultRoad, TheWebServerTakesTheReportOfTheHeroes) {
    Begin();
    const auto heard = std::make_shared<std::vector<std::pair<server::WebCall, std::string>>>();
    client.server.WithWeb([=](server::WebServer& web) {
        web.mischief = [=](auto& call, auto& reply) {
            if (call.path == "/api/API_SaveProps") heard->emplace_back(call, reply.body);
        };
    });
    const auto reports = [&] {
        decltype(heard)::element_type copy;
        client.server.WithWeb([&](server::WebServer&) { copy = *heard; });
        return copy;
    };
    State().SetlastSendDay(-1);
    for (int turn = 0; turn < 300; ++turn) Director().SendNewsToServer();
    Until([&] { return !reports().empty(); });
    Rest();
    ASSERT_EQ(reports().size(), 1u);
    const auto [call, reply] = reports()[0];
    EXPECT_EQ(reply, server::Refusal(0));
    EXPECT_EQ(call.Field("mid"), std::to_string(Mission));
    const RoleNews& last = *Team().at(3);
    EXPECT_NE(call.Field("h3").find(Format("|id*{0}|lv*{1}|", last.FirstActorID(), last.lv())), std::string::npos);
}
