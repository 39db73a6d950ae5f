// Buying: goods, crystals, packs and energy.
#include "tests/ManualScript.h"
#include "tests/road/Lobby.h"
#include "tests/road/Refusal.h"

#include "engine/base/Log.h"
#include "engine/io/Files.h"
#include "engine/io/ProtectedStore.h"
#include "engine/script/Interpreter.h"
#include "game/config/rows/ShopRows.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/net/CSBehaviour.h"
#include "game/net/NetworkCenter.h"
#include "game/net/Request.h"
#include "game/net/web/ServerConst.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OperationCode.h"
#include "game/platform/channels/SDKManager.h"
#include "game/screens/shop/ShopConfirmTipsMono.h"
#include "game/ui/kit/ShowScreen.h"
#include "server/Purchases.h"
#include "server/web/WebServer.h"

namespace {
using server::CrystalID, server::EnergyId, server::GoldId, server::HonourId;
using Tolvan::W5::Common::ErrorCode, Tolvan::W5::Common::OperationCode;
constexpr int Book = 43200002, Notes = 43200001, Biscuit = 43100001, NamePlate = 43000010, Mark = 42000005,
              Dust = 43230000;
constexpr int CornerShop = 81600001, HonourBoard = 81600002, BrassExchange = 81600003, Packs = 81600005;
constexpr const char* OK = "TipsTextPanel/btn_ok";

struct ShopRoad : Lobby {
    static std::string Name(int id) { return Tol::inst().GetBaseData(id)->NameByWord(); }
    Widget Card(int item) { return {player.WithText("ShopItem", Name(item)), "lbl_progress"}; }
    Widget Offer(int id) { return player.WithSprite("ShopRechargeItem", RowOf<RechargeData>(id).icon); }
    void TapCard(int item) {
        player.TapAt(player.Place(Card(item)));
        Rest();
    }
    void Pay() {
        Tap(OK);
        Tap("ServiceSheet/btn_yes");
    }
    static std::string& OrderAddress() { // where the server is told what was paid
        return GamePlayerInfomation::Instance().ResAllin1->Http_API_URL["API_ChannelOrder"];
    }
    void BarShows(int slot, int item) {
        EXPECT_EQ(player.Text(Format("lbl_menu_{0}", slot)), std::to_string(server::Owned(OnServer(), item))) << item;
    }
};

TEST_F(ShopRoad, FromCoinsToCrystalsToEnergy) {
    AtHome(Who::Seasoned,
           [](auto&, auto& its) { Own(its, CrystalID, 20), Own(its, GoldId, 5000), Own(its, NamePlate, 1); });
    Tap("HomePanel/btn_shop");
    TapTab(CornerShop);
    TapCard(Book);
    Sees("ShopConfirmTips");
    for (int i = 0; i < 4; ++i) Tap("btn_up"); // only three are left
    EXPECT_EQ(player.Text("lbl_cost"), "2400");
    Shot("three");
    Tap("ShopConfirmTips/btn_ok");
    EXPECT_EQ(TakeRewards(), (Counts{{Book, 3}}));
    EXPECT_EQ(Has(GoldId), 2600);
    BarShows(1, GoldId);
    EXPECT_EQ(player.Text({player.WithText("ShopItem", Name(Book)), "lbl_showTips"}), Word(80420009));
    EXPECT_EQ(player.Text({player.WithText("ShopItem", Name(NamePlate)), "lbl_showTips"}), Word(80003092));
    Shot("sold-out");
    TapCard(Book);
    EXPECT_FALSE(IsOpen("ShopConfirmTips"));
    TapCard(Notes);
    EXPECT_EQ(player.Text("lbl_upTips"), Word(80969051, 5)); // this many at a time
    Back();

    TapTab(HonourBoard);
    EXPECT_TRUE(player.Text("lbl_openTime").starts_with(Word(80320031)));
    Tap("btn_refreshShop");
    Tap(OK);
    EXPECT_EQ(Has(HonourId), 1950);
    BarShows(1, HonourId);
    EXPECT_EQ(player.FindAll("ShopItem").size(), Data().Shops[50000002]->Records.size());
    Shot("honour");

    TapTab(CornerShop);
    TapCard(Biscuit);
    EXPECT_EQ(Message(), Word(80320028));
    Tap(OK);
    Shot("crystals");
    Tap(Offer(52000001));
    Sees("PurchseLimitPanel");
    Tap("PurchseLimitPanel/btn_ok"); // nothing is chosen yet
    Tap("btn_shop_limit_bg_2");
    Shot("age");
    Tap("PurchseLimitPanel/btn_ok");
    EXPECT_EQ(Data().User->Age, 17);
    EXPECT_EQ(Tol::inst().RechargeLimit->age2, 17); // and at once, not from the next login on
    Pay();
    EXPECT_EQ(TakeRewards(), (Counts{{CrystalID, 120}}));
    BarShows(1, CrystalID);
    EXPECT_EQ(player.Text({Offer(52000001).object, "lbl_earncount"}), "x 66");
    EXPECT_FALSE(player.Visible({Offer(52000001).object, "spr_bonus_bg"}));

    Tap("btn_back");
    Sees("HomePanel");
    const int energy = Has(EnergyId);
    Tap("btn_menuBg_1");
    Sees("BuyEnergyPanel");
    EXPECT_EQ(player.Text("lbl_energyTime"), Format("{0}/{0}", energy)); // there is nothing to wait for
    Tap("btn_crystalbuy");
    Tap("btn_chargeenergy");
    Shot("energy");
    Tap("btn_chargeenergy");
    Tap("btn_chargeenergy"); // 40 are left
    EXPECT_EQ(Message(), Word(80230030, Tol::inst().GetBaseData(CrystalID)->NameByQualityWord()));
    Tap(OK);
    Tap("btn_batterybuy");
    Tap("btn_chargeenergy");
    EXPECT_EQ(Has(EnergyId), energy + 180);
    EXPECT_EQ(server::Owned(OnServer(), EnergyId), energy + 180);
    BarShows(3, CrystalID);
}

TEST_F(ShopRoad, TheExchangeSaysWhatNoHeroCanWearYet) {
    constexpr int CanvasBelt = 41000001, StarlitBelt = 41000007;
    AtHome(Who::Seasoned, [](auto&, auto& its) {
        for (auto& [id, hero] : its.state.Heros) hero->Level = 10;
    });
    Tap("HomePanel/btn_shop");
    TapTab(BrassExchange);
    const auto band = [&](int item) { return Widget{player.WithText("ShopItem", Name(item)), "lbl_topTips"}; };
    EXPECT_EQ(player.Text(band(StarlitBelt)), Word(80130046));
    EXPECT_FALSE(player.Visible(band(CanvasBelt)));
}

TEST_F(ShopRoad, ADoubleClickBuysOnce) {
    AtHome(Who::Seasoned, [](auto&, auto& its) { Own(its, CrystalID, 1000); });
    Tap("btn_menuBg_1");
    Tap("btn_crystalbuy");
    DoubleClick("btn_chargeenergy");
    EXPECT_EQ(server::Owned(OnServer(), CrystalID), 950);
    DoubleClick("btn_chargeenergy", 5); // whoever keeps clicking means it
    EXPECT_EQ(server::Owned(OnServer(), CrystalID), 750);
}

TEST_F(ShopRoad, EnergyComesWhenTheCountdownEnds) {
    AtHome(Who::Seasoned, [](auto& server, auto& its) {
        Own(its, EnergyId, 50);
        its.energyAt = server.world.clock.Now().AddSeconds(-280); // of the 300 seconds for the next one
    });
    Tap("btn_menuBg_1");
    Sees("BuyEnergyPanel");
    client.server.With([](server::GameServer& game) { game.world.clock.Advance(20); });
    Wait(25);
    EXPECT_EQ(Has(EnergyId), 51);
}

TEST_F(ShopRoad, TheCountdownGoesOnIfAnotherRequestDisplacesItsQuestion) {
    AtHome(Who::Seasoned, [](auto& server, auto& its) {
        Own(its, EnergyId, 10);
        its.energyAt = server.world.clock.Now().AddSeconds(-295); // of the 300 seconds for the next one
    });
    Tap("btn_menuBg_1");
    Tap("btn_crystalbuy");
    client.server.With([](server::GameServer& game) { game.world.clock.Advance(5); });
    Connection(Line::AnswersLost);
    Until([] { return !CSBehaviour::Instance()->m_NetworkCenter->Queue.empty(); });
    Wait(0.1f);
    const Refusal refusal(OperationCode::ChargeEnergy); // the screen hears of no answer
    EXPECT_TRUE(player.Tap("btn_chargeenergy")) << player.Why();
    Connection(Line::Open);
    Wait(10);
    EXPECT_EQ(Has(EnergyId), 11);
    EXPECT_GT(Data().EnergyNextTime.SecondsSince(Data().LocalServerTime), 250);
}

TEST_F(ShopRoad, AScriptInPlaceOfAClicksHandlerGetsTheButtonAndWhatItStandsFor) {
    AtHome();
    Open("PurchseLimitPanel");
    engine::Interpreter script;
    script.Run("replace('PurchseLimitPanelMono.OnClickSelcet', function(original, self, button, choice) "
               "    print(button:Name(), choice) "
               "    return original() "
               "end)",
               "fix");
    engine::LogCapture log;
    Tap("btn_shop_limit_bg_2");
    EXPECT_TRUE(log.Contains("btn_shop_limit_bg_2 2"));
    Tap("PurchseLimitPanel/btn_ok");
    EXPECT_EQ(Data().User->Age, 17);
}

TEST_F(ShopRoad, TheManualsScriptsChangeTheLobbyAndWhatIsOffered) {
    constexpr int DroppedPack = 52000004;
    AtHome();
    engine::Interpreter scripts;
    scripts.Run(ManualScript("-- Recipes"), "fix");
    Tap("HomePanel/btn_shop");
    EXPECT_FALSE(Data().rechargelist.empty());
    for (auto& offer : Data().rechargelist) EXPECT_NE(offer->Id, DroppedPack);
    Back();
    Sees("HomePanel");
    EXPECT_EQ(player.Text("lbl_pvpRank"), "Closed tonight");
}

TEST_F(ShopRoad, ARefusedPurchaseTellsWhyAndChangesNothing) {
    AtHome();
    Open("ShopNewPanel", "no number");
    const int gold = Has(GoldId), books = Has(Book);
    client.server.With([&](auto& game) { game.world.PlayerOf(token).state.Shops[50000001]->Records[51000002] = 3; });
    TapCard(Book);
    Tap("ShopConfirmTips/btn_ok");
    EXPECT_EQ(Message(), Word(ErrorCode::PurchaseTimes));
    EXPECT_FALSE(IsOpen("rewardPanel"));
    EXPECT_EQ(std::pair(Has(GoldId), Has(Book)), std::pair(gold, books));
    EXPECT_EQ(server::Owned(OnServer(), GoldId), gold);
}

TEST_F(ShopRoad, CardsAndPacksKeepToTheirLimits) {
    AtHome(Who::Seasoned, [](auto&, auto& its) { its.state.DictI32[Tolvan::W5::Common::VaryType::ChargeTips] = 15; });
    Tap("HomePanel/btn_shop");
    Tap(Offer(52000005));
    Pay();
    EXPECT_EQ(TakeRewards(), (Counts{{CrystalID, 400}}));
    EXPECT_TRUE(player.Visible({Offer(52000005).object, "cardTime"}));
    Tap(Offer(52000005));
    EXPECT_EQ(Message(), Word(80320047));
    Tap(OK);
    Tap(Offer(52000007)); // with the card it would reach the month's ceiling
    EXPECT_EQ(Message(), Word(81660002));
    Tap(OK);

    TapTab(Packs);
    auto prices = [&] { return player.FindAll("ShopRechargeItem_Special/lbl_rechargeprice"); };
    player.TapAt(player.Place(prices().front()));
    Pay();
    EXPECT_EQ(TakeRewards().size(), 3u);
    EXPECT_EQ(player.Text(prices().back()), Word(80420009));
    Shot("packs");
    player.TapAt(player.Place(prices().back()));
    Rest();
    EXPECT_EQ(Message(), "");
}

TEST_F(ShopRoad, AtMidnightTheDaysGoodsMakeWayForTheNext) {
    AtHome(Who::Seasoned, [](auto& server, auto& its) {
        server.world.clock.Set(engine::DateTime::Of(2026, 12, 31, 23, 59, 40));
        Own(its, HonourId, 2000);
    });
    Tap("HomePanel/btn_shop");
    TapTab(HonourBoard);
    const auto article = [this] { return player.FindAll("ShopItem/lbl_progress").front(); };
    const std::string onOffer = player.Text(article());
    player.TapAt(player.Place(article()));
    Rest();
    Tap("ShopConfirmTips/btn_ok");
    TakeRewards();
    EXPECT_NE(player.Text(article()), onOffer);
    client.server.With([](server::GameServer& game) { game.world.clock.Advance(30); });
    Until([&] { return player.Text(article()) == onOffer; });
    EXPECT_TRUE(player.Text("lbl_openTime").starts_with(Word(80320031) + "23:59:"));
}

TEST_F(ShopRoad, AShopThatHasNoNextPeriodIsAskedForItOnce) {
    AtHome();
    Tap("HomePanel/btn_shop");
    int asked = 0;
    DataCenter::RegisterDataProccessCallBack([&](auto request) {
        asked += request->Req->OpCode == OperationCode::GetShops;
        Data().Shops.at(50000002)->ClosingDate = engine::DateTime::Of(2020, 1, 1);
    });
    Data().Shops.at(50000002)->ClosingDate = engine::DateTime::Of(2020, 1, 1);
    TapTab(HonourBoard);
    Wait(20);
    EXPECT_EQ(asked, 1);
    TapTab(CornerShop);
    TapTab(HonourBoard);
    Wait(20);
    EXPECT_EQ(asked, 2);
}

TEST_F(ShopRoad, ACardIsRenewedByTheServersClock) {
    AtHome(Who::Seasoned, [](auto&, auto& its) { its.state.DictI32[Tolvan::W5::Common::VaryType::ChargeTips] = 30; });
    Tap("HomePanel/btn_shop");
    Tap(Offer(52000005));
    Pay();
    TakeRewards();
    client.server.With([this](server::GameServer& game) {
        for (int day = 0; day < 27; ++day) {
            Tolvan::W5::Common::OpInfo paid;
            game.world.clock.Advance(24 * 60 * 60);
            server::PayMonthCards(game, game.world.PlayerOf(token), paid);
        }
    });
    Wait(61); // until the client hears of it
    Tap(Offer(52000005));
    EXPECT_NE(Message(), Word(80320047));
    Pay();
    EXPECT_EQ(TakeRewards(), (Counts{{CrystalID, 400}}));
}

TEST_F(ShopRoad, WhatIsBoughtOnALostLineComesOnceTheLineIsBack) {
    AtHome(Who::Seasoned, [](auto&, auto& its) { its.state.DictI32[Tolvan::W5::Common::VaryType::ChargeTips] = 15; });
    Tap("HomePanel/btn_shop");
    Tap(Offer(52000001));
    Tap(OK);
    Connection(Line::Cut);
    player.Tap("ServiceSheet/btn_yes");
    Wait(20);
    Connection(Line::Open);
    Until([] { return IsOpen("rewardPanel"); }, 3);
    EXPECT_EQ(TakeRewards(), (Counts{{CrystalID, 120}}));

    Tap(Offer(52000001));
    Tap(OK);
    Connection(Line::Cut);
    player.Tap("ServiceSheet/btn_yes");
    Wait(200); // the server has forgotten the conversation, and the client has given up
    EXPECT_EQ(Message(), Word(words::PurchaseOnItsWay)); // whoever reads "Please try again" pays twice
    Shot("on-its-way");
    Connection(Line::Open);
    Tap(OK);
    EXPECT_EQ(TakeRewards(), (Counts{{CrystalID, 66}}));
    EXPECT_EQ(Has(CrystalID), server::Owned(OnServer(), CrystalID));
}

TEST_F(ShopRoad, WhatWaitsForTheServerIsNotSoldTwice) {
    AtHome(Who::Seasoned, [](auto&, auto& its) { its.state.DictI32[Tolvan::W5::Common::VaryType::ChargeTips] = 15; });
    Tap("HomePanel/btn_shop");
    std::string& address = OrderAddress();
    const std::string known = std::exchange(address, address + "/away");
    Tap(Offer(52000001));
    Pay();
    Until([&] { return Message() == Word(words::PurchaseOnItsWay); }, 90);
    Tap(OK);
    Tap(Offer(52000001)); // which still says that the first brings twice as much
    EXPECT_EQ(Message(), Word(words::PurchaseOnItsWay));
    address = known;
    EXPECT_EQ(TakeRewards(), (Counts{{CrystalID, 120}}));
    Tap(Offer(52000001));
    Pay();
    EXPECT_EQ(TakeRewards(), (Counts{{CrystalID, 66}}));
}

// If the server ends while it takes the order, there is no answer, or only a proxy's.
TEST_F(ShopRoad, WhatIsPaidComesOnceWhereverTheServerOrTheClientEnds) {
    AtHome(Who::Seasoned, [](auto&, auto& its) { its.state.DictI32[Tolvan::W5::Common::VaryType::ChargeTips] = 15; });
    const struct {
        bool isTaken, clientEnds;
        int goods;
    } cases[] = {{false, false, 120}, {false, true, 66}, {true, false, 66}, {true, true, 66}};
    for (auto& [isTaken, clientEnds, goods] : cases) {
        const int before = server::Owned(OnServer(), CrystalID);
        Tap("HomePanel/btn_shop");
        Tap(Offer(52000001));
        Tap(OK);
        std::string& address = OrderAddress();
        const std::string known = address;
        if (!isTaken) address += "/away";
        client.server.WithWeb(
            [](server::WebServer& web) { web.mischief = [](auto&, auto& reply) { reply.body = ""; }; });
        player.Tap("ServiceSheet/btn_yes");
        std::string copy; // is taken when the file itself is damaged
        engine::ReadFile(engine::GetFolders().persistent + "/preferences.json.copy", copy);
        EXPECT_NE(copy.find("services.paid"), std::string::npos);
        if (isTaken) TakeRewards();
        if (!isTaken && !clientEnds) Wait(2); // it may end with the press
        EXPECT_EQ(server::Owned(OnServer(), CrystalID), before + (isTaken ? goods : 0));

        client.server.WithWeb([](server::WebServer& web) { web.mischief = {}; });
        address = known;
        if (clientEnds) RestartClient();
        if (!isTaken) TakeRewards();
        Until([] { return engine::ProtectedStore::Get("services.paid").empty(); });
        EXPECT_EQ(server::Owned(OnServer(), CrystalID), before + goods);
        if (!clientEnds) Back();
    }
}

// The same device may be known to both servers.
TEST_F(ShopRoad, NoOtherServerHearsOfWhatIsPaid) {
    AtHome(Who::Seasoned, [](auto&, auto& its) { its.state.DictI32[Tolvan::W5::Common::VaryType::ChargeTips] = 15; });
    const int before = server::Owned(OnServer(), CrystalID);
    Tap("HomePanel/btn_shop");
    Tap(Offer(52000001));
    Tap(OK);
    std::string& address = OrderAddress();
    const std::string known = address;
    address += "/away";
    player.Tap("ServiceSheet/btn_yes");
    address = known;
    ServerConst::SetBootstrapHost("https://elsewhere.invalid");
    Wait(30);
    EXPECT_EQ(server::Owned(OnServer(), CrystalID), before);

    for (const char* screen : {"HomePanel", ""}) { // the server of a single screen ends with it
        client.options.screen = screen;
        RestartClient([this] { RestartServer(); });
        Wait(30);
    }
    EXPECT_EQ(server::Owned(OnServer(), CrystalID), before + 120);
}

TEST_F(ShopRoad, PacksThatArePaidWhileTheGameIsClosedAreShownOnce) {
    AtHome();
    RestartClient([this] {
        client.server.With([this](server::GameServer& game) {
            for (const int pack : {52000001, 52000002})
                server::Credit(game, game.world.PlayerOf(token), *game.world.tables.TryGet<RechargeData>(pack),
                               std::to_string(pack));
        });
    });
    EXPECT_EQ(TakeRewards(), (Counts{{CrystalID, 120 + 660}}));
}

TEST_F(ShopRoad, WhatIsPaidRightAfterTheServersRestartIsThereAtOnce) {
    AtHome(Who::Seasoned, [](auto&, auto& its) { its.state.DictI32[Tolvan::W5::Common::VaryType::ChargeTips] = 15; });
    Tap("HomePanel/btn_shop");
    Tap(Offer(52000001));
    Tap(OK);
    RestartServer();
    const int before = Has(CrystalID);
    player.Tap("ServiceSheet/btn_yes");
    Until([&] { return Has(CrystalID) > before && !player.Visible("waitPanel/net_loading"); }, 5);
    EXPECT_EQ(Has(CrystalID), server::Owned(OnServer(), CrystalID));
}

TEST_F(ShopRoad, WhatIsPaidWhileALoginIsRefusedComesWithTheNext) {
    AtHome(Who::Seasoned, [](auto&, auto& its) { its.state.DictI32[Tolvan::W5::Common::VaryType::ChargeTips] = 15; });
    Tap("HomePanel/btn_shop");
    Tap(Offer(52000001));
    Tap(OK);
    RestartServer();
    const int before = Has(CrystalID);
    {
        const Refusal refusal(OperationCode::Login);
        player.Tap("ServiceSheet/btn_yes");
        Until([] { return IsOpen("rewardPanel"); });
        EXPECT_EQ(TakeRewards(), (Counts{{CrystalID, 120}}));
        EXPECT_EQ(Message(), Word(ErrorCode::ServerError));
        Tap(OK);
        Wait(150);
        EXPECT_EQ(Message(), ""); // though it was refused twice more
    }
    Until([&] { return Has(CrystalID) > before; }, 90);
}

TEST_F(ShopRoad, WhoeverHasPaidDoesNotWaitForEverForTheGoods) {
    AtHome();
    Tol::inst().Notify(NotifyConst::SHOW_CHARGE_START);
    SDKManager::Instance()->OnPaySuccessCallback("52000001", {}); // and the server never hears of it
    Wait(30);
    EXPECT_TRUE(player.Visible("waitPanel/net_loading"));
    Until([&] { return Message() == Word(80320015); }, 60);
    Tap(OK);
    EXPECT_FALSE(player.Visible("waitPanel/net_loading"));
}

TEST_F(ShopRoad, GoodsThatComeLateEndTheMessageThatTheyAreOnTheirWay) {
    AtHome();
    Tol::inst().TipsText(words::PurchaseOnItsWay);
    client.server.With([this](server::GameServer& game) {
        server::Credit(game, game.world.PlayerOf(token), *game.world.tables.TryGet<RechargeData>(52000001), "late");
    });
    Sees("rewardPanel");
    EXPECT_EQ(Message(), "");
}

TEST_F(ShopRoad, WornMarksCountForTheShopButAreNotTakenApart) {
    AtHome(Who::Seasoned, [](auto&, auto& its) {
        its.state.Heros.begin()->second->Hole1StigmataId = Mark;
        Own(its, Mark, 2);
    });
    ShowScreen<ShopConfirmTipsMono>([](auto& dialog) { dialog.SetMrkSplitDetails(Mark); });
    Sees("ShopConfirmTips");
    EXPECT_EQ(player.Text("lbl_max"), "2");
    Tap("btn_up");
    const int dust = Has(Dust) + std::stoi(player.Text("lbl_cost"));
    Tap("ShopConfirmTips/btn_ok");
    EXPECT_EQ(std::pair(Has(Mark), Has(Dust)), std::pair(0, dust));

    auto& article = RowOf<ShopcommodityData>(51000002);
    article.itemId = Mark, article.limitNum = 1;
    Open("ShopNewPanel");
    EXPECT_EQ(player.Text({player.WithText("ShopItem", Name(Mark)), "lbl_showTips"}), Word(80003092));
}

TEST_F(ShopRoad, ThePaymentChannelIsRemembered) {
    AtHome();
    Open("PayPanel", "52000001");
    EXPECT_TRUE(player.Visible("spr_choose_zfb"));
    Tap("btn_vx");
    Tap("PayPanel/btn_close");
    Open("PayPanel", "52000001");
    EXPECT_TRUE(player.Visible("spr_choose_vx"));
    Tap("btn_pay");
    EXPECT_EQ(Message(), Word(80260016, Tol::GetRechargeLocalizedPrice(52000001)));
}

} // namespace
