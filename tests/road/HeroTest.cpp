// The hero screen with its strip, its tabs and its board for stars, and the page for outfits.
#include "engine/picture/Renderer.h"
#include "engine/skeleton/Figure.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/facade/BaseExtensions.h"
#include "game/net/CSBehaviour.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/screens/hero/HeroBreakMono.h"
#include "game/ui/kit/FigureShelf.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "server/GameServer.h"
#include "server/Goods.h"
#include "tests/road/Journey.h"

using Tolvan::W5::Common::ErrorCode, Tolvan::W5::Common::OperationCode;

namespace {
constexpr int Wren = 10000001, Odo = 10000002, Teo = 10000012; // Teo hasn't joined
constexpr int WrensCoat = 49000101, Tickets = 43600000, ThickBook = 43200001, StarStuff = 43310001;
constexpr const char* Tabs[] = {"btn_equip", "btn_skill", "btn_property", "btn_level", "btn_mark", "btn_fashion"};

struct HeroRoad : Journey {
    static HeroInfo& Hero(int id) { return *BaseMono::GetHeroInfo(id); }
    static int Owned(int item) { return DataCenter::Instance()->GetXCount(item, false); }
    static std::string Name(int id) { return Tol::inst().GetBaseData(id)->NameByWord(); }

    void ToHeroes() {
        Tap("HomePanel/btn_hero");
        Sees("HeroPanel");
    }
    SceneObject* Head(size_t place) { return player.FindAll("DownHeroItemGrid/DownHeroItem").at(place); }
    SceneObject* Card(size_t place) { return player.FindAll("obj_fashiongrid/ChangeFashionItem").at(place); }
    void Choose(size_t place) {
        ScrollTo("DownHeroScrollView", Head(place));
        Tap(Head(place));
    }
    FigureShelf& Shelf(const char* place = "spine_role") { return *player.Find(place, true)->Get<FigureShelf>(); }
    std::string Figure(const char* place = "spine_role") {
        return Shelf(place).Shown() ? Shelf(place).Shown()->Name() : "";
    }
    void Centre(size_t card) {
        Tap(Card(card));
        Wait(0.4f);
    }
    void Confirm() { Tap("TipsTextPanel/btn_ok"); }
    // Presses the button, and lets its answer come only after these further clicks. The wait panel blocks presses
    // meanwhile, so the clicks go straight to their handlers, as those of a script would.
    void AnswerComesAfter(const char* button, const std::vector<SceneObject*>& clicks) {
        Connection(Line::AnswersLost);
        ASSERT_TRUE(player.Tap(button));
        for (SceneObject* widget : clicks) UIEventListener::Get(*widget).onClick(*widget);
        Connection(Line::Open);
        Until([] { return !CSBehaviour::Instance()->isRequesting(); });
        Rest();
    }
};

TEST_F(HeroRoad, BooksBringTheLevelThatThePreviewPromised) {
    AtHome();
    ToHeroes();
    Choose(1);
    EXPECT_EQ(player.Text("lbl_roleName"), Name(Odo));
    Tap("btn_property");
    const int attack = std::stoi(player.Text("lbl_4"));

    Tap("btn_level");
    Tap("equipItemParent_0");
    Tap("Hero_UpPart/btn_right");
    Tap("Hero_UpPart/btn_ok"); // too little for a level
    EXPECT_FALSE(IsOpen("RoleLvUpPanel"));
    EXPECT_EQ(Hero(Odo).Exp, 100);

    player.TapAt(player.Place("book_1/lbl_propName_1")); // the whole card responds
    Tap("btn_right_double");
    const int books = std::stoi(player.Text("lbl_propNum")), had = Owned(ThickBook);
    EXPECT_EQ(player.Text("obj_unlock/lbl_lv"), Word(80006000, 20));
    Tap("Hero_UpPart/btn_left");
    EXPECT_EQ(player.Text("obj_unlock/lbl_lv"), Word(80006000, 19));
    Shot("preview");
    Tap("Hero_UpPart/btn_right");
    Tap("Hero_UpPart/btn_ok");
    Sees("RoleLvUpPanel");
    EXPECT_EQ(player.Text("lbl_lv1"), "15");
    EXPECT_EQ(player.Text("lbl_lv2"), "20");
    Tap("btn_mask");
    EXPECT_EQ(Owned(ThickBook), had - books);
    EXPECT_EQ(player.Text("obj_unlock/lbl_exp"), "--/--");
    EXPECT_TRUE(player.Visible("spr_chooseTip_1"));
    EXPECT_EQ(player.Sprite({Head(0), "spr_headTx"}), "head_odo");
    EXPECT_TRUE(player.Visible({Head(0), "obj_choosed"}));

    Tap("Hero_UpPart/btn_right");
    EXPECT_EQ(player.Text("lbl_propNum"), "0");
    Tap("Hero_UpPart/btn_ok");
    EXPECT_EQ(Message(), Word(80130037));
    Confirm();
    Tap("btn_closebreak");
    Tap("btn_property");
    EXPECT_GT(std::stoi(player.Text("lbl_4")), attack);
}

// Earlier servers accept every book that they are sent.
TEST_F(HeroRoad, BooksBeyondTheHighestLevelAreNotSent) {
    AtHome(Who::Seasoned, [](auto&, server::Player& own) { server::Change(own, ThickBook, 1000); });
    static int sent;
    const auto read = server::FindOperation(OperationCode::HeroLevelUp);
    server::AddOperation(OperationCode::HeroLevelUp, [](auto&, auto&, const server::OpInfo& request, auto&) {
        sent = request.DictI32.at(ThickBook);
        return int(ErrorCode::OK);
    });
    Open("HeroPanel", "0*3");
    Tap("equipItemParent_1");
    Tap("btn_right_double");
    const int needed = std::stoi(player.Text("lbl_propNum"));
    for (int more = 0; more < 3; ++more) Tap("Hero_UpPart/btn_right");
    EXPECT_EQ(player.Text("lbl_propNum"), std::to_string(needed + 3));
    Tap("Hero_UpPart/btn_ok");
    server::AddOperation(OperationCode::HeroLevelUp, read);
    EXPECT_EQ(sent, needed);
}

TEST_F(HeroRoad, TheStripKnowsWhoHasRisenWhileItWasClosed) {
    AtHome();
    ToHeroes();
    Back();
    Tolvan::W5::Net::ProtocolGame_SendRequest::LevelUpHero(Odo, {{ThickBook, 10}});
    Rest();
    ASSERT_GT(Hero(Odo).Level, Hero(Wren).Level);
    ToHeroes();
    EXPECT_EQ(player.Sprite({Head(0), "spr_headTx"}), "head_odo");
}

TEST_F(HeroRoad, APreviewEndsWithItsTab) {
    AtHome();
    Open("HeroPanel", "0*3");
    Tap("btn_right_double");
    EXPECT_NE(player.Text("obj_unlock/lbl_lv"), Word(80006000, 15));
    Tap("btn_skill");
    EXPECT_EQ(player.Text("obj_unlock/lbl_lv"), Word(80006000, 15));
    EXPECT_FALSE(player.Visible("spr_exp_pre"));
}

TEST_F(HeroRoad, ANewPlayerBuysAnOutfitAndFindsItInTheLobby) {
    AtHome(Who::New);
    ToHeroes();
    Tap("btn_fashion");
    EXPECT_EQ(player.Text("lbl_btnContent"), Word(80220003));
    Centre(1);
    Until([&] { return Figure() == "wren_2_1"; });
    Shot("tried-on");
    Tap("Hero_FashionPart/btn_ok");
    EXPECT_EQ(Message(), Word(80220005, 300));
    Confirm();
    Wait(1.1f);
    EXPECT_EQ(Owned(Tickets), 0);
    EXPECT_FALSE(player.Visible({Card(1), "ui_eff_weaponcock"}));
    EXPECT_EQ(player.Text("lbl_btnContent"), Word(80220004));
    Tap("Hero_FashionPart/btn_ok");
    EXPECT_EQ(OnServer().state.Heros[Wren]->FashionId, WrensCoat);
    EXPECT_EQ(player.Sprite({Head(0), "spr_headTx"}), "head_wren2");

    Tap("btn_detail");
    Sees("HeroDetailPanel");
    EXPECT_EQ(player.Text("lbl_age"), "13");
    Back();
    Sees("HeroPanel");
    EXPECT_EQ(player.Text("lbl_btnContent"), Word(80220003));
    EXPECT_EQ(Figure(), "wren_2_1");
    Back();
    Sees("HomePanel");
    EXPECT_TRUE(player.Visible("SpineShowParent/wren_2_at_home"));
}

TEST_F(HeroRoad, WhatFailsCostsNothingAndLeavesTheTabUsable) {
    AtHome();
    Open("HeroPanel", "10000001*4");
    Centre(1);
    server::Player& own = OnServer();
    client.server.With([&](auto&) { server::Change(own, Tickets, 299 - Owned(Tickets)); }); // the client doesn't know
    Tap("Hero_FashionPart/btn_ok");
    Confirm();
    EXPECT_NE(Message(), "");
    Confirm();
    EXPECT_EQ(server::Owned(OnServer(), Tickets), 299);
    EXPECT_EQ(player.Text("lbl_btnContent"), Word(80220001));

    RestartClient();
    Open("HeroPanel", "10000001*4");
    Centre(1);
    Tap("Hero_FashionPart/btn_ok");
    EXPECT_EQ(Message(), Word(80220006));
    Confirm();

    Tap("btn_level");
    Tap("equipItemParent_1");
    Tap("Hero_UpPart/btn_right");
    const int had = Owned(ThickBook);
    Connection(Line::Cut);
    player.Tap("Hero_UpPart/btn_ok");
    Until([&] { return !Message().empty(); }, 120);
    EXPECT_EQ(server::Owned(OnServer(), ThickBook), had);
    Connection(Line::Open);
    Confirm();
    Until([&] { return player.Reachable("btn_skill"); });
    EXPECT_EQ(server::Owned(OnServer(), ThickBook), Owned(ThickBook));
    EXPECT_GE(Owned(ThickBook), had - 1); // it may have been sent again, but only once
}

TEST_F(HeroRoad, ALateLevelIsThatOfTheHeroWhoReadTheBooks) {
    AtHome(Who::Seasoned, [](auto&, server::Player& own) { own.state.Heros[Odo]->Level = 14; });
    Open("HeroPanel", "10000001*3");
    const size_t odo = 7; // the last of those who have joined
    ScrollTo("DownHeroScrollView", Head(odo));
    Tap("Hero_UpPart/btn_right"); // too little for a level
    AnswerComesAfter("Hero_UpPart/btn_ok",
                     {Head(odo), player.Find("Hero_UpPart/btn_right"), player.Find("Hero_UpPart/btn_ok")});
    ASSERT_FALSE(IsOpen("RoleLvUpPanel"));
    EXPECT_EQ(Hero(Wren).Exp, 100);

    Tap("equipItemParent_1");
    Tap("btn_right_double");
    AnswerComesAfter("Hero_UpPart/btn_ok", {Head(odo - 1)});
    Sees("RoleLvUpPanel");
    EXPECT_EQ(player.Text("lbl_lv1"), "14");
    EXPECT_EQ(player.Text("lbl_lv2"), "20");
    Tap("btn_mask");
    EXPECT_NE(player.Text("lbl_roleName"), Name(Odo));
    EXPECT_EQ(player.Text("obj_unlock/lbl_lv"), Word(80006000, 15));
}

TEST_F(HeroRoad, ALateOutfitDressesItsOwnHeroOnWhicheverTab) {
    AtHome();
    Open("HeroPanel", "10000001*4");
    Centre(1);
    Tap("Hero_FashionPart/btn_ok");
    AnswerComesAfter("TipsTextPanel/btn_ok", {Head(1)});
    Wait(1.1f);
    EXPECT_EQ(Figure(), FigureShelf::ModelOf(Hero(Odo)));
    EXPECT_EQ(player.Text("lbl_btnContent"), Word(80220003));

    Choose(0);
    Centre(1);
    AnswerComesAfter("Hero_FashionPart/btn_ok", {player.Find("btn_skill")});
    EXPECT_EQ(Hero(Wren).FashionId, WrensCoat);
    EXPECT_EQ(Figure(), "wren_2_1");
}

TEST_F(HeroRoad, AWeaponThatCostsNothingHasAFullBar) {
    AtHome();
    Tol::inst().GetExcelData<WeaponData>(Hero(Teo).Weapon)->cost = "43320001*0";
    Open("HeroPanel", std::to_string(Teo));
    EXPECT_EQ(player.Text("lbl_progress"), Format("{0}/0", Owned(43320001)));
    EXPECT_EQ(player.Find("spr_progressValue")->Rect()->Size().x, 260);
}

TEST_F(HeroRoad, AHeroWhoseRowsAreMissingLeavesEveryTabUsable) {
    AtHome();
    ExpectError("not contains id");
    ExpectError("odo_");
    ExpectError("lbl_painter is left blank");
    HeroInfo& odo = Hero(Odo);
    odo.Star = 99, odo.Weapon = 40009999, odo.FashionId = 49009999;
    odo.Prototype->skillId1 = "30009999", odo.Prototype->skillId2 = "";
    Open("HeroPanel", std::to_string(Odo));
    EXPECT_EQ(player.Sprite({Head(1), "spr_headTx"}), "head_unknown");
    for (auto* tab : Tabs) Tap(tab);
    EXPECT_EQ(player.Text("obj_unlock/lbl_exp"), "--/--");
    Tap("btn_level");
    Tap("btn_right_double");
    Tap("Hero_UpPart/btn_ok");
    EXPECT_EQ(Message(), Word(80130037));
    Confirm();
    Tap("btn_detail");
    Back();
    Choose(0);
    EXPECT_EQ(Figure(), "wren_1_1");
}

TEST_F(HeroRoad, TheBackKeyRightAfterAnUnlockLeavesTheGameAnswering) {
    AtHome();
    ToHeroes();
    Tap("btn_fashion");
    Centre(1);
    Tap("Hero_FashionPart/btn_ok");
    player.Tap("TipsTextPanel/btn_ok");
    Until([] { return DataCache::shieldClickevent(); });
    Back();
    Sees("HomePanel");
    ToHeroes();
}

TEST_F(HeroRoad, AHeroWhoHasNotJoinedRefusesTwoTabs) {
    AtHome();
    Tol::inst().m_extensions().TurnToOption(Format("HeroPanel|2|{0}*3", Teo));
    Sees("HeroPanel");
    EXPECT_EQ(Message(), "");
    EXPECT_TRUE(player.Visible("Hero_EquipPart/obj_lock"));
    EXPECT_TRUE(player.Reachable(Head(11)));
    EXPECT_FALSE(player.Visible("btn_ai_setting"));
    for (auto* refused : {"btn_level", "btn_mark", "btn_equip1"}) {
        Tap(refused);
        EXPECT_EQ(Message(), Word(80130068)) << refused;
        Confirm();
        EXPECT_TRUE(player.Visible("Hero_EquipPart"));
    }
}

TEST_F(HeroRoad, TheOpeningParameterChoosesHeroAndTab) {
    AtHome();
    const struct {
        const char* parameter;
        int hero;
        const char* tab;
    } cases[] = {{"1*1", Odo, "Hero_SkillPart"},         {"-1*5", Odo, "Hero_PropertyPart"},
                 {"19999999", Odo, "Hero_EquipPart"},    {"500*1", Teo, "Hero_SkillPart"},
                 {"10000001*9", Wren, "Hero_EquipPart"}, {"who*1", Wren, "Hero_EquipPart"}};
    for (auto& one : cases) {
        Open("HeroPanel", one.parameter);
        EXPECT_EQ(player.Text("lbl_roleName"), Name(one.hero)) << one.parameter;
        EXPECT_TRUE(player.Visible(one.tab)) << one.parameter;
        Back();
        Sees("HomePanel");
    }
}

TEST_F(HeroRoad, MarksAndASetAreShownAndTheHolesEmptied) {
    AtHome(Who::Seasoned, [](auto&, server::Player& own) {
        auto& wren = *own.state.Heros[Wren];
        wren.Star = 4;
        wren.Hole1StigmataId = 42000001, wren.Hole2StigmataId = 42000002, wren.Hole3StigmataId = 42000003;
        std::optional<std::string>* slots[] = {&wren.Belt, &wren.Armor, &wren.Emblem};
        for (int i = 0; i < 3; ++i) {
            *slots[i] = server::AddPiece(own, 41000007 + i);
            own.state.Equiments[**slots[i]]->HeroId = Wren;
        }
    });
    ToHeroes();
    EXPECT_EQ(player.Text("lbl_suitName"), Name(45000001));
    EXPECT_TRUE(player.Visible("ui_eff_suitpanel_2"));
    Tap("btn_mark");
    Wait(0.3f);
    Shot("chain");
    EXPECT_EQ(player.Text("lbl_markSuitName"), Name(Hero(Wren).StigmataInfo.ChainId));
    EXPECT_TRUE(player.Visible("ui_eff_stigmataplus_3"));
    EXPECT_TRUE(player.Visible("spr_star_1_0") && !player.Visible("spr_star_1_3"));
    Tap("btn_mark_4");
    EXPECT_EQ(Message(), Word(80180000, 5));
    Confirm();
    Tap("btn_unload");
    EXPECT_EQ(OnServer().state.Heros[Wren]->Hole2StigmataId, 0);
    EXPECT_TRUE(player.Visible("noactive"));
    EXPECT_FALSE(player.Visible("spr_stigmaicon_1"));
}

TEST_F(HeroRoad, EveryHeroWalksThroughEveryTabAndNoFigureIsLeft) {
    AtHome();
    ToHeroes();
    const auto heroes = Tol::inst().dataCache->m_HeroList();
    for (size_t place = 0; place < heroes.size(); ++place) {
        Choose(place);
        for (std::string tab : Tabs) {
            if (heroes[place]->State != HeroInfo::HeroState::Opened && (tab == "btn_level" || tab == "btn_mark"))
                continue;
            Tap(tab);
            if (place == 2) Shot(tab);
        }
        EXPECT_EQ(Figure(), FigureShelf::ModelOf(*heroes[place]));
        EXPECT_EQ(player.Find("spine_role")->ChildCount(), 1);
        EXPECT_LE(player.Find("weaponSpineParent", true)->ChildCount(), 6);
        for (int taps = 1; taps <= 4; ++taps) {
            Tap("btn_playRoleAni");
            EXPECT_EQ(Tol::inst().dataCache->m_aniIndex, taps % 4);
        }
    }
    const Ref<SceneObject> last = Shelf().Shown();
    Back();
    Sees("HomePanel");
    EXPECT_FALSE(last);
    EXPECT_EQ(player.All("FigureRenderer").size(), 1u); // the hero who is shown
}

TEST_F(HeroRoad, AFigureThatFailsIsAskedForAgainAndALateOneStaysHidden) {
    AtHome();
    ToHeroes();
    ExpectError("nobody_1_1");
    for (int attempt = 0; attempt < 2; ++attempt) {
        Shelf().Show("nobody_1_1", {});
        Rest();
        EXPECT_FALSE(Shelf().Loading());
        EXPECT_EQ(Shelf().Count(), 1u);
    }
    Shelf().Show("teo_1_12", {});
    Shelf().Show("wren_1_1", {});
    Rest();
    EXPECT_EQ(Figure(), "wren_1_1");
    EXPECT_FALSE(Shelf().Find("teo_1_12")->Active());
}

TEST_F(HeroRoad, TheWorkshopsLeadBackToTheSameHeroAndTab) {
    AtHome();
    Open("HeroPanel", "1");
    const struct {
        const char *tab, *button, *screen;
    } ways[] = {{"btn_equip", "Hero_EquipPart/weapon", "WeaponPanel"},
                {"btn_equip", "btn_equip2", "EquipPanel"},
                {"btn_mark", "btn_mark_0", "ChangeStigmaPanel"},
                {"btn_mark", "btn_suitstigma", "WearStiChainPanel"},
                {"btn_mark", "btn_caststigma", "StiMarkDevPanel"}};
    for (auto& way : ways) {
        Tap(way.tab);
        Tap(way.button);
        Sees(way.screen);
        Back();
        Sees("HeroPanel");
        EXPECT_EQ(player.Text("HeroPanel/lbl_roleName"), Name(Odo));
        EXPECT_TRUE(player.Visible(way.button)) << way.screen;
    }
    Tap("btn_level");
    Tap("btn_turnto");
    Sees("BattleSectionPanel");
    EXPECT_FALSE(IsOpen("HeroPanel"));
}

TEST_F(HeroRoad, ThePlansOpenAboveTheFigure) {
    AtHome();
    ToHeroes();
    Tap("btn_ai_setting");
    Sees("AISettingPanel");
    const int order = Shelf().Shown()->Get<engine::Renderer>()->order;
    EXPECT_GT(order, GUIScreenManager::GetScreenFromName("HeroPanel")->LayerSortingOrder());
    EXPECT_LT(order, GUIScreenManager::GetScreenFromName("AISettingPanel")->LayerSortingOrder());
}

TEST_F(HeroRoad, TheOutfitScreenStepsThroughHeroesBuysAndDresses) {
    AtHome();
    GUIScreenManager::_ShowScreen(
        engine::FindClass("ChangeFashionMono"), "ChangeFashionPanel", [](Ref<GUIScreen> it) { it->DemandOpen("1"); },
        nullptr, true);
    Sees("ChangeFashionPanel");
    EXPECT_EQ(player.Text("lbl_heroName"), Name(Odo));
    Tap("ChangeFashionPanel/btn_left");
    EXPECT_EQ(player.FindAll("obj_fashionpt/pt").size(), 2u);
    Centre(1);
    Shot("locked");
    const int tickets = Owned(Tickets);
    Tap("btn_fashionbtn");
    Confirm();
    Wait(1.1f);
    EXPECT_EQ(player.Text("lbl_fashionticketnum"), std::to_string(tickets - 300));
    Tap("btn_fashionbtn");
    EXPECT_EQ(Hero(Wren).FashionId, WrensCoat);
    EXPECT_EQ(Figure("obj_spineParent"), "wren_2_1");

    Tap("ChangeFashionPanel/btn_left"); // from the first hero to the last
    EXPECT_EQ(player.Text("lbl_heroName"), Name(10000008));
    EXPECT_EQ(player.FindAll("obj_fashionpt/pt").size(), 1u);
    EXPECT_EQ(Shelf("obj_spineParent").Count(), 1u);
    Back();
    Sees("HeroPanel");
}

TEST_F(HeroRoad, AHeroAtTheCapLearnsOfTheBoardBuysAStarAndReadsOn) {
    AtHome(Who::Seasoned, [](auto&, server::Player& own) {
        own.state.Heros[Odo]->Level = 20;
        own.state.Heros[Wren]->Star = 6, own.state.Heros[Wren]->Level = 70;
    });
    Open("HeroPanel", std::to_string(Odo) + "*3");
    auto readOn = [&] {
        Tap("btn_right_double");
        Tap("Hero_UpPart/btn_ok");
    };
    readOn();
    EXPECT_EQ(Message(), Word(80130037));
    Shot("cap");
    Confirm();
    EXPECT_EQ(player.Text("HeroBreak/lbl_lv"), "20");
    EXPECT_EQ(player.Text("HeroBreak/lbl_lvafter"), "30");
    EXPECT_FALSE(player.Visible("spine_role"));
    Wait(0.5f);
    Shot("board");
    const int had = Owned(StarStuff);
    Tap("btn_herobreak");
    EXPECT_TRUE(player.Visible("obj_breakeffwig"));
    Shot("flight");
    Until([&] { return player.Visible("templabelwig"); }, 3);
    Wait(0.7f);
    Shot("banner");
    EXPECT_EQ(player.Text("lbl_diatitle"), Name(Odo));
    Tap("templabelwig");
    EXPECT_EQ(OnServer().state.Heros[Odo]->Star, 2);
    EXPECT_EQ(Owned(StarStuff), had - 5);
    EXPECT_EQ(player.Text("HeroBreak/lbl_lv"), "30");
    EXPECT_EQ(player.Sprite("btn_herobreak"), "common_btn_unablebuttontype3"); // below the new cap

    HeroBreakMono::Of(*player.Find("HeroBreak")).TestAni();
    Tap("obj_breakeffwig");
    EXPECT_TRUE(player.Visible("templabelwig"));
    Tap("templabelwig");

    Back(); // from the board only
    EXPECT_FALSE(player.Visible("HeroBreak"));
    EXPECT_EQ(Figure(), FigureShelf::ModelOf(Hero(Odo)));
    EXPECT_TRUE(player.Visible("spine_role"));
    readOn();
    Sees("RoleLvUpPanel");
    EXPECT_GT(Hero(Odo).Level, 20);
    Tap("btn_mask");

    Choose(0);
    ASSERT_EQ(player.Text("lbl_roleName"), Name(Wren));
    Tap("Hero_UpPart/btn_ok");
    EXPECT_EQ(Message(), Word(80130037));
    Confirm();
    EXPECT_FALSE(player.Visible("HeroBreak")); // there is no further star
    Back();
    Sees("HomePanel");
}
} // namespace
