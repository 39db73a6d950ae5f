// Weapons, equipment and marks: forged, worn and improved, and the messages when that isn't possible.
#include "tests/road/BattleJourney.h"
#include "tests/road/RewardJourney.h"

#include "engine/picture/Display.h"
#include "engine/skeleton/FigureRenderer.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/facade/NotifyConst.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/Request.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/screens/equip/DevAniPlayPanelMono.h"
#include "game/screens/equip/Gear.h"
#include "game/ui/kit/LevelUpPopup.h"
#include "game/ui/kit/ShowScreen.h"
#include "server/GameServer.h"
#include "server/Goods.h"

namespace {
using gear::NameOf;
using Tolvan::W5::Common::ErrorCode;
constexpr int Wren = 10000001, Odo = 10000002, Rook = 10000010;
constexpr int Wickblade = 40000001, RooksWeapon = 40000010, Broom = 40000013, FirstLight = 40000016,
              LateMoon = 40000019;
constexpr int CanvasBelt = 41000001, BrassBelt = 41000004, StarlitBelt = 41000007;
constexpr int Bread = 42000001, Flint = 42000002, Door = 42000003, Salt = 42000004, Wool = 42000007, Honey = 42000008;
constexpr int Gold = 43000001, Cog = 43300001, Thread = 43300003, Splinter = 43320001, Dust = 43230000,
              Hourglass = 43220101;
constexpr int PackedLunch = 44000001, HarbourFeast = 44000004;

struct GearRoad : RewardJourney {
    // Opens Wren's screens, for a player who has exactly this many of these items.
    void Begin(const Counts& having = {}, int wrensStars = 2) {
        AtHome(Who::Seasoned, [&](server::GameServer&, server::Player& own) {
            for (auto [id, count] : having) server::Change(own, id, count - server::Owned(own, id));
            own.state.Heros.at(Wren)->Star = wrensStars;
        });
        Session().m_currentHeroId = Wren;
    }
    void Page(const std::string& screen, const std::string& param = "") {
        GUIScreenManager::CloseAllScreen();
        Rest();
        Open(screen, param);
    }
    static HeroInfo& Hero(int id = Wren) { return *BaseMono::GetHeroInfo(id); }
    static std::string Plain(int id) { return Tol::inst().GetBaseData(id)->NameByWord(); }
    SceneObject* Icon(const std::string& list, int id) {
        for (auto* icon : player.Find(list)->GetAllInChildren<EquipItemMono>())
            if (icon->m_id == id) return &icon->Owner();
        return nullptr;
    }
    void ChooseRecipe(const std::string& cell, int id) { Tap(player.WithText(cell, NameOf(id))); }
    void ChooseTab(int word) { Tap(player.WithText("LeftBtnGroupItem", Word(word))); }
    void Says(const std::string& message, Here here = Here::current()) {
        EXPECT_EQ(Message(), message) << "line " << here.line();
        Tap("TipsTextPanel/btn_ok", here);
    }
    Counts WatchForging() {
        Sees("ItemAppearPanel");
        Tap("btn_nextshow");
        return TakeRewards();
    }
    std::string Playing(const std::string& figure) {
        return player.Find(figure)->Get<engine::FigureRenderer>()->GetTracks().Present()->name;
    }
};

TEST_F(GearRoad, FromTheLobbyTheHerosValuesFollowEachStep) {
    Begin();
    int attack = 0, health = 0;
    auto readValues = [&] { // returns whether they have grown
        Sees("HeroPanel");
        Tap("btn_property");
        const int before = attack + health;
        attack = engine::ToInt(player.Text("lbl_3")), health = engine::ToInt(player.Text("lbl_4"));
        return attack + health > before;
    };
    Tap("btn_hero");
    EXPECT_TRUE(readValues());
    Tap("btn_mark");
    Tap("btn_mark_2");
    Says(Word(80180000, 3));

    Tap("btn_equip");
    Tap("Hero_EquipPart/weapon");
    Sees("WeaponPanel");
    Tap("WeaponPanel/btn_right");
    Tap("btn_dev");
    MeetHero();
    TakeRewards();
    Tap("btn_dev");
    Back();
    EXPECT_TRUE(readValues());

    Tap("btn_equip");
    Tap("btn_equip1");
    Tap(Icon("obj_equipgrid", BrassBelt)); // the best ones ask for a higher level
    Tap("btn_changetheequip");
    Back();
    EXPECT_TRUE(readValues());
    Tap("btn_equip");
    Tap("btn_equip1");
    Tap("btn_equipUp");
    Tap("btn_up");
    Tap("EquipUpPanel/btn_close");
    Back();
    EXPECT_TRUE(readValues());

    Tap("btn_mark");
    Tap("btn_mark_2"); // the new star has opened it
    Tap("btn_load");
    Back();
    Tap("btn_caststigma");
    Sees("StiMarkDevPanel");
    Back();
    EXPECT_TRUE(readValues());
    Tap("btn_mark");
    Tap("btn_suitstigma");
    Tap(player.WithText("StiMarkItem", Word(Tol::inst().GetBaseData(HarbourFeast)->describe1Id)));
    ChooseTab(Tol::inst().GetBaseData(PackedLunch)->nameId);
    Tap("btn_dev");
    Back();
    Back();
    Shot("chain");
    EXPECT_TRUE(readValues());

    const auto reached = std::pair(attack, health);
    RestartClient();
    Session().m_currentHeroId = Wren;
    Tap("btn_hero");
    readValues();
    EXPECT_EQ(std::pair(attack, health), reached);
}

// ---- weapons

TEST_F(GearRoad, AWeaponIsForgedTakenStrengthenedAndReset) {
    Begin({{Splinter, 60}, {Hourglass, 1}});
    Page("WeaponPanel");
    EXPECT_EQ(player.Text("lbl_dev"), Word(80130010));
    EXPECT_FALSE(player.Visible("WeaponPanel/btn_left"));
    Tap("btn_downgrade");
    Says(Word(80190038));
    Tap("WeaponPanel/btn_right");
    Until([&] { return player.Visible("obj_lock"); });
    EXPECT_EQ(player.Text("lbl_progress"), "60/40");
    Shot("locked");
    Tap("btn_dev");
    MeetHero();
    TakeRewards();
    EXPECT_EQ(Hero().Star, 3);
    EXPECT_EQ(player.Text("lbl_dev"), Word(80130014));
    player.Tap("btn_dev");
    Until([&] { return Playing("m_w_13") == "show"; });
    Until([&] { return Playing("m_w_13") == "idle1"; });
    EXPECT_EQ(Hero().Weapon, Broom);
    Shot("in-hand");

    Tap("btn_remake"); // the broom has to see some battles first
    EXPECT_FALSE(player.Tap("btn_up") && (Wait(1), player.Visible("obj_deveffect_ray")));
    Back();
    Tap("WeaponPanel/btn_left");
    Until([&] { return player.Text("WeaponPanel/lbl_weaponName") == NameOf(Wickblade); });
    const int gold = Owned(Gold);
    Tap("btn_remake");
    Tap("btn_up");
    Wait(2);
    Shot("strengthening");
    Tap("obj_deveffect_ray");
    EXPECT_EQ(player.Text("lbl_currentLevel"), Word(80130053, 2));
    EXPECT_EQ(Owned(Splinter), 15);
    Tap("WeaponUpgradePanel/btn_right");
    EXPECT_EQ(player.Text("lbl_skillLevel"), Word(80130053, 3));
    EXPECT_FALSE(player.Visible("WeaponUpgradePanel/btn_right"));
    Tap("WeaponUpgradePanel/btn_close");

    Tap("btn_downgrade");
    EXPECT_EQ(player.Text(Icon("materialGrid", Splinter)), "5");
    EXPECT_EQ(player.Text(Icon("materialGrid", Gold)), "1000");
    Tap("btn_up");
    Says(Word(80190040, 1));
    EXPECT_EQ(TakeRewards(), (Counts{{Splinter, 5}, {Gold, 1000}}));
    EXPECT_EQ(Owned(Gold), gold);
    EXPECT_EQ(Owned(Hourglass), 0);
    EXPECT_TRUE(player.Reachable("btn_dev"));

    RestartClient();
    EXPECT_EQ(Hero().Weapon, Broom);
    EXPECT_EQ(Hero().Star, 3);
    EXPECT_EQ(DataCenter::Instance()->WeaponSkillLevel(Wickblade), 1);
}

TEST_F(GearRoad, ASkillAtItsHighestOffersNoStepAndItsResetTakesAnHourglassALevel) {
    AtHome(Who::Seasoned, [](auto&, server::Player& own) {
        own.state.Weapons.at(Wickblade)->SkillLevel = 3;
        server::Change(own, Hourglass, 1 - server::Owned(own, Hourglass));
    });
    Page("WeaponPanel", std::to_string(Wickblade));
    Tap("btn_remake");
    EXPECT_TRUE(player.Visible("maxTip"));
    EXPECT_FALSE(player.Visible("materialGrid"));
    Shot("highest");
    Back();
    Tap("btn_downgrade");
    Tap("btn_up");
    Says(Word(80190039));
    EXPECT_EQ(DataCenter::Instance()->WeaponSkillLevel(Wickblade), 3);
}

TEST_F(GearRoad, AWeaponWithoutItsDrawingIsStrengthenedAllTheSame) {
    Begin({{Splinter, 99}, {Gold, 9999}});
    ExpectError("no_such_picture");
    Tol::inst().GetExcelData<WeaponData>(Wickblade)->line = "no_such_picture";
    Page("WeaponPanel", std::to_string(Wickblade));
    Tap("btn_remake");
    EXPECT_EQ(player.Text("lbl_skillLevel"), Word(80130053, 1));
    Tap("btn_up");
    Wait(6);
    Tap("obj_deveffect_ray");
    EXPECT_EQ(player.Text("lbl_currentLevel"), Word(80130053, 2));
}

TEST_F(GearRoad, LinksNameAWeaponAndItsForgingBringsItsHeroOnce) {
    Begin({{Splinter, 25}});
    for (const char* nonsense : {"-1", "x", "10009999", "43000001"}) {
        Page("WeaponPanel", nonsense);
        EXPECT_EQ(player.Text("lbl_weaponName"), NameOf(Wickblade)) << nonsense;
    }
    player.DragBy("obj_weaponscroll", {0, 60}); // which moves nothing
    Until([&] { return player.Visible("rightOther"); }, 2);
    player.DragBy("obj_weaponscroll", {-0.255f * engine::Display::Size().x, 0});
    Until([&] { return player.Visible("obj_lock"); }, 2);

    Page("WeaponPanel", Format("{0}*{1}", Wren, FirstLight));
    EXPECT_EQ(player.Text("lbl_weaponName"), NameOf(FirstLight));
    EXPECT_FALSE(player.Visible("WeaponPanel/btn_right"));
    Tap("btn_dev");
    Says(Word(80230030, NameOf(Splinter)));
    Tap("btn_remake");
    Sees("TipsNormalPanel");
    Back();

    Page("WeaponPanel", std::to_string(RooksWeapon));
    Connection(Line::AnswersLost);
    player.Tap("btn_dev");
    Wait(5); // it is sent again meanwhile
    Connection(Line::Open);
    MeetHero();
    TakeRewards();
    EXPECT_EQ(Hero(Rook).State, HeroInfo::HeroState::Opened);
    EXPECT_EQ(Owned(Splinter), 5);
    Until([&] { return player.Visible("obj_unlock"); });
}

TEST_F(GearRoad, ALinkToAnOpenScreenLaysItOutAgain) {
    Begin();
    auto link = [&](const std::string& screen, const std::string& param) {
        Open(screen, param);
        Rest();
    };
    Page("WeaponPanel");
    link("WeaponPanel", std::to_string(FirstLight));
    EXPECT_EQ(player.Text("lbl_weaponName"), NameOf(FirstLight));
    link("WeaponPanel", std::to_string(Odo));
    Shot("another hero");
    EXPECT_EQ(player.Text("lbl_weaponName"), NameOf(Hero(Odo).Weapon));
    EXPECT_EQ(Playing(Format("m_w_{0}", Hero(Odo).WeaponInfomation->Prototype->code)), "idle1");
    EXPECT_FALSE(player.Find(Format("m_w_{0}", Hero().WeaponInfomation->Prototype->code)));
    Tap("WeaponPanel/btn_right");
    Until([&] { return player.Visible("obj_lock"); });
    EXPECT_FALSE(player.Visible("WeaponPanel/btn_right")); // he has two weapons

    const int belts = Tol::inst().GetBaseData(CanvasBelt)->type;
    Page("EquipPanel", Format("{0}*{1}", Wren, belts));
    EXPECT_TRUE(Icon("obj_equipgrid", CanvasBelt));
    link("EquipPanel", Format("{0}*{1}", Wren, (belts + 1) % 3));
    EXPECT_FALSE(Icon("obj_equipgrid", CanvasBelt));

    Page("EquipDevPanel");
    EXPECT_TRUE(Icon("EquipDevGrid", CanvasBelt));
    link("EquipDevPanel", "1");
    EXPECT_FALSE(Icon("EquipDevGrid", CanvasBelt));

    Page("EquipDevPanel", "-1"); // no tab at all
    EXPECT_FALSE(Icon("EquipDevGrid", CanvasBelt));

    Page("StiMarkDevPanel");
    EXPECT_FALSE(Icon("EquipDevGrid", Honey));
    Tol::inst().Notify(NotifyConst::TIPS_NORMAL_SHOW, {int(Honey)});
    Rest();
    Tap("btn_create");
    EXPECT_TRUE(Icon("EquipDevGrid", Honey));
}

TEST_F(GearRoad, ANewWeaponLevelTellsItsMasteryOnlyIfAskedAndTheBackKeyGoesOn) {
    Begin();
    auto& weapon = *Hero().WeaponInfomation;
    weapon.Level = BaseData::SplitToInt32List(weapon.Prototype->MaxWeaponSkillLevel, '|').at(1);
    for (bool withTip : {false, true}) {
        int closed = 0;
        weapon.LastLevel = weapon.Level - 1;
        GUIScreenManager::ShowScreen("WeaponLvUpPanel", [&](Ref<GUIScreen> screen) {
            *static_cast<bool*>(screen->Class().FindMember("m_showTips")->at(*screen)) = withTip;
            dynamic_cast<LevelUpPopup&>(*screen).Init(Wren, [&closed] { ++closed; });
        });
        Sees("WeaponLvUpPanel");
        Wait(1);
        Shot("level");
        EXPECT_EQ(player.Visible("WeaponLvUpPanel/lbl_tips"), withTip);
        if (withTip) EXPECT_EQ(player.Text("WeaponLvUpPanel/lbl_tips"), Word(80410017, 1));
        withTip ? Tap("WeaponLvUpPanel/btn_mask") : Back();
        EXPECT_FALSE(IsOpen("WeaponLvUpPanel"));
        EXPECT_EQ(closed, 1);
        EXPECT_EQ(weapon.LastLevel, weapon.Level);
    }
}

struct GearInBattle : GearRoad, BattleJourney {};

TEST_F(GearInBattle, AForgedWeaponIsCarriedIntoBattleAndLearnsThere) {
    Begin({{Splinter, 60}});
    Page("WeaponPanel", std::to_string(Broom));
    Tap("btn_dev");
    MeetHero();
    TakeRewards();
    Tap("btn_dev");
    ASSERT_EQ(Hero().Weapon, Broom);
    Page("HomePanel");

    Enter(KettleMission);
    ASSERT_TRUE(UntilTurn());
    Shot("new weapon");
    const WeaponData& broom = *Hero().WeaponInfomation->Prototype;
    const RoleNews& wren = *Team().front();
    EXPECT_EQ(wren.normalSkill->id, broom.skillId + 1);
    EXPECT_TRUE(wren.modelName.ends_with(Format("_{0}", broom.code))) << wren.modelName;
    Tap("btn_auto");
    Until([] { return IsOpen("BattleEndWinPanel"); }, 600);
    const auto& carried = *OnServer().state.Weapons.at(Broom);
    EXPECT_TRUE(carried.Level > 1 || carried.Exp > 0);
}

// ---- equipment

TEST_F(GearRoad, ABeltIsForgedWornImprovedAndTakenOver) {
    Begin();
    Tap("btn_develop");
    Sees("EquipDevPanel");
    Tap("btn_dev");
    Says(Word(80004189));
    EXPECT_EQ(player.Text({player.FindAll("EquipDevItem").front(), "lbl_name"}), NameOf(BrassBelt)); // the event's
    ChooseRecipe("EquipDevItem", BrassBelt);
    Shot("chosen");
    Tap("btn_dev");
    Says(Word(80230040, NameOf(BrassBelt)));
    EXPECT_TRUE(WatchForging().contains(BrassBelt));
    EXPECT_EQ(Owned(BrassBelt), 2);
    ChooseTab(81250003);
    EXPECT_FALSE(Icon("EquipDevGrid", BrassBelt));
    Tap("btn_collect"); // the choice went with the tab
    Says(Word(80004189));
    Back();
    Sees("HomePanel");

    const float bare = Hero()[PROPERTY(3000)];
    Page("EquipPanel", Format("{0}*0", Wren));
    Tap(Icon("obj_equipgrid", BrassBelt));
    Tap("btn_changetheequip");
    const std::string belt = Hero().Belt;
    const float worn = Hero()[PROPERTY(3000)];
    EXPECT_GT(worn, bare);
    EXPECT_EQ(player.Text("lbl_equipstatus"), Word(80130031));
    Tap("btn_equipUp");
    EXPECT_EQ(player.Text("EquipUpPanel/lbl_propertyValue_1_next"), "132");
    for (int level = 0; level < 5; ++level) Tap("btn_up");
    EXPECT_TRUE(player.Visible("maxTip"));
    Shot("highest");
    Back();
    EXPECT_EQ(player.Text("Tips_Equip/lbl_propertyValue_1"), "180");
    EXPECT_GT(Hero()[PROPERTY(3000)], worn);
    Page("EquipPanel", Format("{0}*0", Wren));
    EXPECT_EQ(player.Text("lbl_equipstatus"), Word(80130031));

    Page("EquipPanel", Format("{0}*0", Odo));
    Tap("btn_changetheequip");
    Tap("TipsTextPanel/btn_cancel");
    EXPECT_EQ(Hero().Belt, belt);
    Tap("btn_changetheequip");
    Says(Word(80130047));
    RestartClient();
    EXPECT_EQ(Hero(Odo).Belt, belt);
    EXPECT_EQ(Hero()[PROPERTY(3000)], bare);
    EXPECT_EQ(DataCenter::Instance()->Equips.at(belt)->Level, 5);
}

TEST_F(GearRoad, TheFilterKeepsOneQualityAndTheMarkerStaysOutOfThePool) {
    Begin();
    Page("EquipPanel", "0*0");
    const Counts all = Shown("obj_equipgrid");
    Tap("btn_filter");
    EXPECT_FALSE(player.Visible("btn_filter5"));
    Tap("btn_filter1");
    Tap("FilterPanel/btn_cannel");
    EXPECT_EQ(Shown("obj_equipgrid"), all);
    Tap("btn_filter");
    for (int quality : {0, 1, 2, 4, 3}) Tap(Format("btn_filter{0}", quality));
    Says(Word(80004160));
    Shot("one-left");
    Tap("FilterPanel/btn_ok");
    EXPECT_EQ(Shown("obj_equipgrid"), (Counts{{StarlitBelt, 1}}));
    EXPECT_TRUE(player.Visible({Icon("obj_equipgrid", StarlitBelt), "chooseTips"}));
    Tap("btn_changetheequip");
    Says(Word(80130045, 20));
    EXPECT_EQ(OnServer().state.Heros.at(Session().m_currentHeroId)->Belt, std::nullopt);
    Page("WarehousePanel", "2");
    EXPECT_FALSE(player.Find("chooseTips", true));
}

TEST_F(GearRoad, WhatIsShortIsSaidAndNothingIsSent) {
    Begin({{Cog, 4}, {Gold, 499}, {Dust, 29}, {43000005, 0}});
    Page("EquipDevPanel");
    for (auto [piece, message] : {std::pair(BrassBelt, Word(80230030, NameOf(Cog))), {CanvasBelt, Word(80230041)}}) {
        ChooseRecipe("EquipDevItem", piece);
        Tap("btn_dev");
        Says(message);
    }
    Page("EquipPanel", "0*0");
    Tap("btn_equipUp");
    Tap("btn_up");
    Says(Word(80230036));
    Page("EquipPanel", "0*7"); // no such kind, so no piece
    for (const char* button : {"btn_changetheequip", "btn_equipUp"}) {
        Tap(button);
        Says(Word(80004140));
    }
    Page("StiMarkDevPanel");
    ChooseRecipe("StiMarkDevItem", Bread);
    Tap("btn_dev");
    Says(Word(80230030, NameOf(Dust)));
    EXPECT_EQ(server::Owned(OnServer(), Gold), 499);
}

TEST_F(GearRoad, AFullStoreroomTakesNoMore) {
    AtHome(Who::Seasoned, [](server::GameServer&, server::Player& own) {
        while (own.state.Equiments.size() < 100) server::AddPiece(own, CanvasBelt);
    });
    const int gold = Owned(Gold);
    Page("EquipDevPanel");
    ChooseRecipe("EquipDevItem", CanvasBelt);
    Tap("btn_dev");
    Tap("TipsTextPanel/btn_ok");
    Says(Word(ErrorCode::WarehouseFull));
    EXPECT_EQ(server::Owned(OnServer(), Gold), gold);
}

TEST_F(GearRoad, TheRevealTakesItsTapOnlyAfterTheName) {
    Begin();
    const auto request = Tolvan::W5::Net::ProtocolGame_SendRequest::ForgeEquip(46000004);
    Rest();
    ShowScreen<DevAniPlayPanelMono>([&](auto& screen) { screen.Demand(request); });
    Sees("DevAniPlayPanel");
    Wait(1.9f);
    Shot("making");
    player.TapAt(player.Place("DevAniPlayPanel"));
    EXPECT_FALSE(player.Visible("lbl_weaponName"));
    Until([&] { return player.Visible("lbl_weaponName"); }, 6);
    Wait(0.6f);
    Shot("made");
    Tap("DevAniPlayPanel");
    EXPECT_TRUE(TakeRewards().contains(BrassBelt));

    ShowScreen<DevAniPlayPanelMono>([](auto&) {}); // with nothing to reveal
    Wait(2);
    EXPECT_FALSE(IsOpen("DevAniPlayPanel"));
    EXPECT_TRUE(player.Reachable("btn_develop"));
}

TEST_F(GearRoad, TheWorkshopNamesTheMaterialThatIsMissing) {
    Begin({{Cog, 1}, {Thread, 1}});
    Page("EquipDevPanel");
    auto* starlit = player.WithText("EquipDevItem", NameOf(StarlitBelt));
    EXPECT_NE(player.Text({starlit, "lbl_progress"}).find("1/"), std::string::npos);
    ChooseRecipe("EquipDevItem", BrassBelt);
    Tap("btn_collect");
    EXPECT_EQ(player.Text("TipsNormalPanel/lbl_name"), NameOf(Cog));
}

TEST_F(GearRoad, TheWorkshopSaysWhatNoHeroCanWearYet) {
    AtHome(Who::Seasoned, [](server::GameServer&, server::Player& own) {
        for (auto& [id, hero] : own.state.Heros) hero->Level = 10;
    });
    Page("EquipDevPanel");
    EXPECT_EQ(player.Text({player.WithText("EquipDevItem", NameOf(StarlitBelt)), "lbl_topTips"}), Word(80130046));
    EXPECT_FALSE(player.Visible({player.WithText("EquipDevItem", NameOf(BrassBelt)), "lbl_topTips"}));
}

// ---- marks

TEST_F(GearRoad, AMarkIsForgedAndAChainWorn) {
    Begin({{Door, 0}}, 3);
    Page("WearStiChainPanel");
    Tap(player.FindAll("StiMarkItem").front());
    Tap("btn_dev");
    Says(Word(80001151));

    Page("StiMarkDevPanel");
    ChooseTab(81250009);
    Tap("btn_collect");
    Sees("WarehousePanel");
    Back();
    Sees("StiMarkDevPanel");
    EXPECT_TRUE(Icon("EquipDevGrid", Honey));
    ChooseTab(81250007);
    ChooseRecipe("StiMarkDevItem", Door);
    Tap("btn_dev");
    Says(Word(80001142, NameOf(Dust), 30, NameOf(Door)));
    EXPECT_EQ(WatchForging(), (Counts{{Door, 1}}));

    Session().m_currentHoleIndex = 2;
    Page("ChangeStigmaPanel");
    Tap(Icon("obj_equipgrid", Flint));
    Tap("btn_load");
    Shot("worn");
    Tap("btn_load");
    Says(Word(80001152));
    Tap("btn_unload");
    EXPECT_EQ(Hero().StigmataInfo.GetHoleStigmata(2), 0);
    Tap("btn_load"); // the first in the bag, which the chain wants in another hole
    EXPECT_EQ(Hero().StigmataInfo.GetHoleStigmata(2), Bread);

    const float attack = Hero()[PROPERTY(3003)];
    Page("WearStiChainPanel");
    Tap(player.FindAll("StiMarkItem").front()); // it has the best level that there are marks for
    EXPECT_EQ(player.Text("lbl_combiName"), Plain(HarbourFeast));
    Tap("btn_dev");
    Says(Word(80001150));
    ChooseTab(Tol::inst().GetBaseData(PackedLunch)->nameId);
    Tap("btn_dev");
    EXPECT_GT(Hero()[PROPERTY(3003)], attack);
    Tap("btn_dev");
    Says(Word(80270000));
    Back();
    Sees("WearStiChainPanel");
    RestartClient();
    EXPECT_EQ(Hero().StigmataInfo.ChainId, PackedLunch);
}

TEST_F(GearRoad, WithAllHerWeaponsWrenWearsTheLongestChain) {
    Begin({{Splinter, 400}});
    for (int weapon = Broom; weapon <= LateMoon; ++weapon) {
        Tolvan::W5::Net::ProtocolGame_SendRequest::WeaponForge(weapon);
        Rest();
        Page("WeaponPanel", std::to_string(weapon));
        EXPECT_EQ(Playing(Format("m_w_{0}", weapon % 100)), "idle1");
    }
    Session().m_currentHeroId = Wren;
    Page("WearStiChainPanel");
    Tap(player.FindAll("StiMarkItem").front());
    Tap("btn_dev");
    EXPECT_EQ(Hero().StigmataInfo.dic_stigmata, (std::array{Bread, Flint, Door, Salt, Wool, Honey}));
    EXPECT_EQ(Hero().StigmataInfo.ChainId, HarbourFeast);
}
} // namespace
