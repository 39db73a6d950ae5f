// Draws for crystals and for keys, and the boxes that the player owns.
#include "tests/road/Lobby.h"
#include "tests/road/Refusal.h"

#include "engine/object/Scene.h"
#include "engine/object/Time.h"
#include "engine/picture/Display.h"
#include "engine/picture/Graphics.h"
#include "engine/tween/Tweens.h"
#include "engine/ui/Canvas.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ShopRows.h"
#include "server/Purchases.h"

namespace {
using server::CrystalID;
using Tolvan::W5::Common::ErrorCode, Tolvan::W5::Common::OperationCode;
constexpr int Key = 43000009, Parcel = 43500001, Chalk = 43310001, Cog = 43300001, BestBook = 43200003;
constexpr int RooksWeapon = 40000010, Rook = 10000010;
constexpr int One = 81620001, Ten = 81620002, WithAKey = 81620003;
constexpr const char* OK = "TipsTextPanel/btn_ok";

struct DrawRoad : Lobby {
    // From now on the weapon parcel holds only these, each as likely as the other.
    void Holds(const std::string& ids) {
        client.server.With([&](server::GameServer& game) {
            game.world.random.Seed(1);
            for (auto& [id, chance] : *game.world.tables.TryGetAll<DrawpreviewData>())
                if (chance->group == 1) chance->articleID = ids;
            for (auto& [id, amount] : *game.world.tables.TryGetAll<DrawData>()) amount->limit = 1;
        });
    }
    void Draw(int button) {
        Tap(player.WithText("spr_btn_bg", Word(button)));
        if (button != WithAKey) Tap(OK);
    }
    // Skips everything that can be skipped, and returns what the result shows.
    Counts ToTheResult() {
        Sees("UnPackPanel");
        Tap("btn_fingermark");
        EXPECT_FALSE(player.Visible("UnPackPanel/stl_str_80969003")); // the text that asked for the tap
        Tap("btn_fingermark");
        while (!IsOpen("BoxResultPanel"))
            if (IsOpen("ItemAppearPanel"))
                Tap("ItemAppearPanel/btn_skip");
            else
                met.push_back(MeetHero());
        Wait(2);
        Shot("result");
        return Shown("BoxResultPanel");
    }
    // Draws with a key. The server refuses twice to let the player keep the draw, which closes the result.
    Counts DrawAndLeave() {
        Draw(WithAKey);
        const Counts drawn = ToTheResult();
        for (const bool left : {false, true}) {
            const Refusal refusal(OperationCode::DestroyKey,
                                  [](auto&, auto&, auto&, auto&) { return int(ErrorCode::WarehouseFull); });
            Tap("btn_confirm");
            Tap(OK);
            Tap(OK);
            EXPECT_EQ(IsOpen("BoxResultPanel"), !left);
        }
        return drawn;
    }
    Counts Stock() {
        Counts stock;
        for (auto& [id, stack] : OnServer().state.Items) stock[id] = stack->Count;
        return stock;
    }
    std::vector<std::string> met;
};

TEST_F(DrawRoad, TenThenAKeyThenFiveBoxes) {
    AtHome(Who::Seasoned, [](auto&, auto& its) { Own(its, Key, 2), Own(its, Parcel, 6); });
    Tap("btn_supply");
    Sees("BoxShopPanel");
    Tap("btn_detail");
    EXPECT_EQ(player.Text(player.FindAll("lbl_chance").at(0)), Word(80260031, "2.00"));
    Tap("BoxPrePanel/btn_close");

    Holds(Format("{0}|{1}|{1}|{1}|{1}", RooksWeapon, Cog));
    const int crystals = Has(CrystalID);
    Draw(Ten);
    const Counts ten = ToTheResult();
    ASSERT_TRUE(ten.contains(RooksWeapon));
    ASSERT_EQ(int(met.size()), ten.at(RooksWeapon));
    EXPECT_EQ(met[0], Word(80190027) + " " + Tol::inst().GetBaseData(Rook)->NameByWord());
    EXPECT_EQ(Data().Heros[Rook]->Star, ten.at(RooksWeapon));
    Tap("BoxResultPanel/btn_ok");
    EXPECT_EQ(TakeRewards(), (Counts{{Chalk, 12}}));
    EXPECT_EQ(Has(CrystalID), crystals - 450);

    Holds(Format("{0}|{1}|43300002|43300003", Cog, Chalk));
    Counts stock = Stock();
    Draw(WithAKey);
    const Counts first = ToTheResult();
    Tap("btn_reroll");
    Shot("question");
    Tap(OK);
    const Counts kept = ToTheResult();
    EXPECT_NE(first, kept);
    Tap("btn_reroll"); // no key is left
    EXPECT_EQ(Message(), "");
    Tap("btn_confirm");
    Tap(OK);
    EXPECT_EQ(TakeRewards(), kept);
    stock.erase(Key);
    for (auto [id, count] : kept) stock[id] += count;
    EXPECT_EQ(Stock(), stock);
    for (auto [id, count] : kept) EXPECT_EQ(Has(id), stock[id]);

    Tap("btn_openBox");
    Sees("OpenBoxPanel");
    Tap("btn_openFive");
    Sees("OpenBoxShowPanel");
    for (int card = 0; card < 5; ++card) Tap("btn_nextshow");
    for (auto [id, count] : TakeRewards()) stock[id] += count;
    stock[Parcel] -= 5;
    EXPECT_EQ(Stock(), stock);
    EXPECT_TRUE(player.Visible("btn_openOne2"));
    Tap("btn_back");
    Sees("BoxShopPanel");
}

TEST_F(DrawRoad, EachTabHasItsPosterAndItsLimit) {
    AtHome();
    ExpectError("no_such_scene");
    RowOf<ShopData>(50000022).promotionalVideo = "no_such_scene";
    Open("BoxShopPanel", "50000022");
    EXPECT_EQ(player.FindAll("spr_btn_bg").size(), 2u);
    Tap(player.FindAll("ActiveLeftBtnGroupItem").at(2));
    Shot("tuck");
    for (int time = 0; time < 3; ++time) {
        Tap("spr_btn_bg");
        Tap(OK);
        EXPECT_FALSE(TakeRewards().empty()); // without an opening
    }
    Tap("spr_btn_bg");
    EXPECT_EQ(Message(), Word(80260018));
}

TEST_F(DrawRoad, ALostConnectionChargesOnceAndShowsOnce) {
    AtHome();
    Open("BoxShopPanel");
    Holds(std::to_string(Cog));
    const int crystals = Has(CrystalID), cogs = Has(Cog);
    Connection(Line::AnswersLost);
    Draw(One);
    Wait(5);
    Connection(Line::Open);
    const Counts drawn = ToTheResult();
    Tap("BoxResultPanel/btn_ok");
    TakeRewards();
    Wait(5);
    EXPECT_EQ(GUIScreenManager::TopShowedScreen()->Name(), "BoxShopPanel");
    EXPECT_EQ(server::Owned(OnServer(), CrystalID), crystals - 50);
    EXPECT_EQ(Has(Cog), cogs + drawn.at(Cog));
}

TEST_F(DrawRoad, WhatAKeyHasDrawnIsStillToBeKeptAfterALostConnection) {
    AtHome(Who::Seasoned, [](auto&, auto& its) { Own(its, Key, 1); });
    Open("BoxShopPanel");
    Holds(std::to_string(Cog));
    Draw(WithAKey);
    const Counts drawn = ToTheResult();
    Connection(Line::Cut);
    Wait(200); // the server has forgotten the conversation, and the client has given up
    Connection(Line::Open);
    Tap(OK);
    Tap("btn_confirm");
    Tap(OK);
    EXPECT_EQ(TakeRewards(), drawn);
}

TEST_F(DrawRoad, WhatAKeyHasDrawnIsStillThereAfterARefusal) {
    AtHome(Who::Seasoned, [](auto&, auto& its) { Own(its, Key, 2); });
    Open("BoxShopPanel");
    Holds(std::to_string(Cog));
    Draw(WithAKey);
    const Counts drawn = ToTheResult();
    for (auto [button, code] :
         {std::pair("btn_reroll", OperationCode::CostAKey), {"btn_confirm", OperationCode::DestroyKey}}) {
        const Refusal refusal(code);
        Tap(button);
        Tap(OK);
        EXPECT_EQ(Message(), Word(ErrorCode::ServerError));
        Tap(OK);
    }
    Tap("btn_confirm");
    Tap(OK);
    EXPECT_EQ(TakeRewards(), drawn);
}

TEST_F(DrawRoad, ADrawThatTheServerNoLongerKnowsIsLeft) {
    AtHome(Who::Seasoned, [](auto&, auto& its) { Own(its, Key, 1); });
    Open("BoxShopPanel");
    Holds(std::to_string(Cog));
    Draw(WithAKey);
    ToTheResult();
    client.server.With([this](server::GameServer& game) {
        Tolvan::W5::Common::OpInfo request, answer;
        server::FindOperation(OperationCode::DestroyKey)(game, game.world.PlayerOf(token), request, answer);
    });
    Tap("btn_confirm");
    Tap(OK);
    Tap(OK);
    EXPECT_EQ(GUIScreenManager::TopShowedScreen()->Name(), "BoxShopPanel");
}

// The server may have its reasons, such as a full storeroom.
TEST_F(DrawRoad, ADrawThatTheServerRefusesForGoodIsLeftAndComesWithTheNextLogin) {
    AtHome(Who::Seasoned, [](auto&, auto& its) { Own(its, Key, 1); });
    Open("BoxShopPanel");
    Holds(std::to_string(Cog));
    const int cogs = Has(Cog);
    const Counts drawn = DrawAndLeave();
    RestartClient();
    EXPECT_EQ(Has(Cog), cogs + drawn.at(Cog));
}

TEST_F(DrawRoad, TheNextKeyFirstBringsADrawThatTheServerHasRefused) {
    AtHome(Who::Seasoned, [](auto&, auto& its) { Own(its, Key, 2); });
    Open("BoxShopPanel");
    Holds(std::to_string(Cog));
    const Counts drawn = DrawAndLeave();
    Draw(WithAKey);
    EXPECT_EQ(TakeRewards(), drawn);
    Draw(WithAKey);
    ToTheResult();
}

TEST_F(DrawRoad, GoodsThatComeLateWaitForWhatAKeyHasDrawn) {
    AtHome(Who::Seasoned, [](auto&, auto& its) { Own(its, Key, 1); });
    Open("BoxShopPanel");
    Holds(std::to_string(Cog));
    Draw(WithAKey);
    Sees("UnPackPanel");
    client.server.With([this](server::GameServer& game) {
        server::Credit(game, game.world.PlayerOf(token), *game.world.tables.TryGet<RechargeData>(52000001), "late");
    });
    const Counts drawn = ToTheResult();
    Tap("btn_confirm");
    Tap(OK);
    Counts all = drawn;
    all[CrystalID] += 120;
    EXPECT_EQ(TakeRewards(), all);
}

TEST_F(DrawRoad, WhatAKeyHasDrawnLeadsNowhereUntilItIsDecided) {
    constexpr int Mark = 42000001;
    AtHome(Who::Seasoned, [](auto&, auto& its) { Own(its, Key, 1); });
    Open("BoxShopPanel");
    Holds(std::to_string(Mark));
    Draw(WithAKey);
    ToTheResult();
    Tap(Icon("BoxResultPanel", Mark));
    EXPECT_TRUE(player.Visible("Tips_Stigmata"));
    EXPECT_FALSE(player.Visible("btn_create"));
}

TEST_F(DrawRoad, CardsTakeTheirTimeAndTheBackKeyEndsThem) {
    AtHome(Who::Seasoned, [](auto&, auto& its) { Own(its, Parcel, 3), Own(its, 43500004, 2); });
    GUIScreenManager::CloseAllScreen();
    Open("OpenBoxPanel", std::to_string(43500004));
    EXPECT_EQ(player.Text("OpenBoxPanel/lbl_count"), Word(80003040, 2));
    Tap("btn_Arrow_left");
    Wait(0.5f);
    Shot("carousel");
    Tap("btn_Arrow_left");
    Wait(0.5f);

    Holds(std::to_string(BestBook));
    Tap("btn_openOne2");
    Sees("OpenBoxShowPanel");
    Wait(2);
    Shot("announced");
    EXPECT_FALSE(player.Visible("btn_nextshow"));
    Until([&] { return player.Visible("btn_nextshow"); }, 6);
    Shot("special");
    Tap("btn_nextshow");
    EXPECT_EQ(TakeRewards().count(BestBook), 1u);

    Holds(std::to_string(RooksWeapon));
    RowOf<WeaponData>(RooksWeapon).quality = 77; // there is no such light
    ExpectError("77");
    Tap("btn_openOne2");
    Wait(3);
    EXPECT_TRUE(player.Visible("ItemShow_Weapon"));
    Shot("half");
    Until([&] { return player.Visible("btn_nextshow"); }, 8);
    RowOf<WeaponData>(RooksWeapon).quality = 2;
    Tap("btn_nextshow");
    MeetHero();
    TakeRewards();

    Tap("btn_openOne2");
    Wait(5.5f);
    Shot("weapon-card");
    Back();
    MeetHero();
    EXPECT_EQ(TakeRewards(), (Counts{{RooksWeapon, 1}}));
    EXPECT_TRUE(player.Visible("obj_boxmain"));
    EXPECT_TRUE(player.Visible("btn_back"));
}

// More than three flashes a second can harm people with epilepsy.
struct FlashesOfADraw : DrawRoad {
    FlashesOfADraw() { client.options.offscreen = true, client.options.width = 334, client.options.height = 188; }

    // How bright the middle of the screen is, from 0 to 1.
    static double Light() {
        engine::Graphics::DrawFrame();
        const auto pixels = engine::Graphics::Read();
        const size_t width = size_t(engine::Display::Size().x), height = pixels.size() / width;
        double sum = 0;
        for (size_t y = height / 3; y < height * 2 / 3; ++y)
            for (size_t x = width / 3; x < width * 2 / 3; ++x) {
                const auto& pixel = pixels[y * width + x];
                sum += 0.21 * pixel.r * pixel.r + 0.72 * pixel.g * pixel.g + 0.07 * pixel.b * pixel.b;
            }
        return sum * 9 / double(pixels.size()) / (255 * 255);
    }
    // Taps at this pace until the screen closes, and returns how often it flashed for each second.
    double Tapping(const std::string& screen, double pause) {
        Until([&] { return player.Reachable(screen + "/btn_nextshow"); });
        const double began = engine::Time::RealNow();
        double next = began, darkest = 1, brightest = 0;
        int flashes = 0;
        for (bool lit = false; IsOpen(screen); Wait(1 / 60.0f)) {
            if (engine::Time::RealNow() >= next && player.Tap(screen + "/btn_nextshow")) next += pause;
            const double light = Light();
            darkest = std::min(darkest, light), brightest = std::max(brightest, light);
            if (!lit && light > darkest + 0.1) lit = true, brightest = light, ++flashes;
            if (lit && light < brightest - 0.1) lit = false, darkest = light;
        }
        return flashes / (engine::Time::RealNow() - began);
    }
};

TEST_F(FlashesOfADraw, AreFewHoweverQuicklyItIsTappedThrough) {
    AtHome(Who::Seasoned, [](auto&, auto& its) { Own(its, Parcel, 15); });
    Open("BoxShopPanel");
    Holds(Format("{0}|{1}", Cog, BestBook));
    Draw(Ten);
    for (int tap = 0; tap < 2; ++tap) Tap("btn_fingermark");
    for (int tap = 0; tap < 2; ++tap) {
        Until([&] { return player.Tap("ItemAppearPanel/btn_nextshow"); });
        Wait(0.2f);
    }
    EXPECT_TRUE(player.Visible("ItemAppearPanel/ui_eff_revealquality_1")) << "the light of its grade";
    EXPECT_LT(Tapping("ItemAppearPanel", 0.2), 2);
    Wait(2);
    Tap("BoxResultPanel/btn_ok");
    TakeRewards();

    Tap("btn_openBox");
    for (auto [pause, flashes] : {std::pair(0.2, 0), {0.8, 0}, {1.0, 1}}) {
        SCOPED_TRACE(pause);
        Tap("btn_openFive");
        EXPECT_NEAR(Tapping("OpenBoxShowPanel", pause), flashes, 0.5);
        TakeRewards();
    }
}

TEST_F(DrawRoad, AHundredDrawsLeaveNoMoreBehindThanOne) {
    AtHome();
    Open("BoxShopPanel");
    Holds(std::to_string(Cog));
    auto press = [&](const Widget& widget) { Until([&] { return player.Tap(widget); }, 5); };
    auto left = [&] {
        Wait(1);
        size_t listeners = 0;
        for (auto& [key, event] : Tol::inst().notifyDic) listeners += event.execute.Count();
        for (auto& [code, event] : Tol::inst().netDic) listeners += event.execute.Count();
        size_t objects = Tol::inst().TolvanKing->Tree().size() + GUIScreenManager::RootCanvas()->Owner().Tree().size();
        for (SceneObject* root : engine::Scene::Active().Roots()) objects += root->Tree().size();
        int tweens = 0;
        engine::Tweens::Inst().Each([&](auto&) { ++tweens; });
        return std::tuple(objects, tweens, listeners);
    };
    decltype(left()) afterOne;
    for (int draw = 1; draw <= 100; ++draw) {
        press(player.WithText("spr_btn_bg", Word(One)));
        for (const char* widget : {OK, "btn_fingermark", "btn_fingermark", "btn_nextshow"}) press(widget);
        Until([&] { return player.Tap("BoxResultPanel/btn_ok"), IsOpen("rewardPanel"); }, 5);
        Until([&] { return player.Tap("obj_tapHere"), !IsOpen("rewardPanel"); }, 5);
        if (draw == 1) afterOne = left();
    }
    EXPECT_EQ(left(), afterOne);
}

// What may happen at any press while a key's draw is opened. However it ends, a key that was paid has brought what its
// last draw showed, and the player can go on.
struct KeyMishap {
    const char* name;
    void (*befalls)(DrawRoad& its);
};
void PrintTo(const KeyMishap& mishap, std::ostream* out) { *out << mishap.name; }

const KeyMishap keyMishaps[] = {
    {"Nothing", [](auto&) {}},
    {"LateGoods",
     [](auto& its) {
         its.client.server.With([&](server::GameServer& game) {
             static int order = 0;
             server::Credit(game, game.world.PlayerOf(its.token), *game.world.tables.TryGet<RechargeData>(52000001),
                            std::to_string(++order));
         });
     }},
    {"LostAnswers",
     [](auto& its) {
         its.Connection(Journey::Line::AnswersLost);
         its.Wait(5);
     }},
    {"LongSilence",
     [](auto& its) {
         its.Connection(Journey::Line::Cut);
         its.Wait(200);
     }},
    {"NewServer", [](auto& its) { its.RestartServer(); }},
    {"NewServerAfterASilence",
     [](auto& its) {
         its.Connection(Journey::Line::Cut);
         its.Wait(60);
         its.RestartServer();
     }},
    {"NewClient", [](auto& its) { its.RestartClient(); }},
};

struct KeyRoad : DrawRoad, testing::WithParamInterface<KeyMishap> {
    static constexpr int Hourglass = 43220101; // is revealed by itself, unless that is skipped

    // Presses what the screens ask for until they ask for nothing more.
    void GoOn() {
        const auto rests = [&] { return !GUIScreenManager::isLoadingScreen() || !Message().empty(); };
        for (Until(rests, 60);; Until(rests, 60)) {
            Rest();
            if (!Message().empty())
                Tap(OK);
            else if (IsOpen("rewardPanel"))
                TakeRewards();
            else if (IsOpen("UnPackPanel"))
                Tap("btn_fingermark");
            else if (IsOpen("ItemAppearPanel"))
                Tap("ItemAppearPanel/btn_skip");
            else if (IsOpen("BoxResultPanel"))
                Tap("btn_confirm");
            else
                return;
        }
    }
};

TEST_P(KeyRoad, LosesNoDrawAndGoesOn) {
    constexpr int inADraw = 10;
    AtHome();
    for (auto [decision, first] : {std::pair("btn_confirm", 1), {"btn_reroll", 5}})
        for (int presses = first; presses <= 6; ++presses) {
            SCOPED_TRACE(Format("{0}, {1} presses", decision, presses));
            client.server.With([&](auto& game) { Own(game.world.PlayerOf(token), Key, 2); });
            RestartClient();
            Open("BoxShopPanel");
            Holds(std::to_string(Hourglass));
            const int before = Has(Hourglass);
            const Widget way[] = {player.WithText("spr_btn_bg", Word(WithAKey)),
                                  "btn_fingermark",
                                  "btn_fingermark",
                                  "ItemAppearPanel/btn_skip",
                                  decision,
                                  OK};
            for (int i = 0; i < presses - 1; ++i) {
                Tap(way[i]);
                if (IsOpen("BoxResultPanel")) Wait(2); // its icons slide in
            }
            Until([&] { return player.Tap(way[presses - 1]); }); // and it happens at once
            GetParam().befalls(*this);
            Connection(Line::Open);
            Holds(std::to_string(Hourglass)); // a new server has read its tables again
            GoOn();
            const int spent = 2 - server::Owned(OnServer(), Key);
            EXPECT_EQ(server::Owned(OnServer(), Hourglass) - before, spent > 0 ? inADraw : 0);
            EXPECT_EQ(Has(Hourglass), server::Owned(OnServer(), Hourglass));
            EXPECT_TRUE(player.Reachable("btn_detail") || player.Reachable("btn_supply")) << Screens();
            if (presses > 1) EXPECT_GT(spent, 0);
        }
}
INSTANTIATE_TEST_SUITE_P(, KeyRoad, testing::ValuesIn(keyMishaps), [](auto& one) { return one.param.name; });

} // namespace
