// The storeroom, and taking pieces apart.
#include "tests/road/Lobby.h"

#include "engine/io/Preferences.h"
#include "game/config/Settings.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/TextRows.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/RecordOf.h"
#include "game/screens/items/WareHousePanelMono.h"
#include "game/ui/kit/UIEventListener.h"

using namespace Tolvan::W5::Common;

namespace {

enum { Things = 80170000, Materials, Equipment, Marks };
enum { CanvasBelt = 41000001, CanvasApron, CanvasBadge, StarlitBelt = 41000007, PatchedBelt = 41000010 };
constexpr int Cog = 43300001, Parcel = 43500001;

struct WarehouseRoad : Lobby {
    // A seasoned player who has these pieces and no others.
    void WithPieces(const std::vector<int>& kinds, const std::function<void(server::Player&)>& more = {}) {
        AtHome(Who::Seasoned, [&](auto&, server::Player& its) {
            its.state.Equiments.clear();
            for (int kind : kinds) ids.push_back(server::AddPiece(its, kind));
            if (more) more(its);
        });
    }
    void ToSplit() {
        Open("WarehousePanel", "4");
        Tap("btn_splitModel");
        Sees("SplitModelPanel");
    }
    size_t Ticks() { return player.FindAll("rankScroll/obj_check").size(); }
    std::map<int, int> Preview() {
        std::map<int, int> gives;
        for (auto* icon : Icons("preGrid")) gives[icon->m_id] = icon->m_count;
        return gives;
    }

    std::vector<std::string> ids;
};

TEST_F(WarehouseRoad, FromTheLobbyThroughAllOfItAndHome) {
    WithPieces({CanvasBelt, CanvasApron, CanvasBadge, StarlitBelt},
               [&](auto& its) { its.state.Equiments[ids[1]]->Level = 2; });
    Tap("btn_wareHouse");
    EXPECT_EQ(player.Text("lbl_panelTitle"), Word(80000017));
    TapTab(Materials);
    Tap(Icon("rankScroll", Cog));
    EXPECT_EQ(player.Text("lbl_num"), Word(80130070, Has(Cog)));
    EXPECT_TRUE(player.Visible("address3"));
    Shot("TipsNormalPanel");
    Back(); // closes the tips only
    EXPECT_TRUE(player.Visible({Icon("rankScroll", Cog), "spr_choose"}));

    TapTab(Equipment);
    EXPECT_EQ(Ids("rankScroll"), (std::vector<int>{StarlitBelt, CanvasBelt, CanvasApron, CanvasBadge}));
    EXPECT_FALSE(player.Visible("spr_choose"));
    Tap(Icon("rankScroll", CanvasBelt));
    Tap("btn_lock");
    EXPECT_EQ(player.Text("lbl_lock"), Word(80130088));
    CloseTips();
    EXPECT_TRUE(player.Visible({Icon("rankScroll", CanvasBelt), "spr_lock"}));

    Tap("btn_splitModel");
    EXPECT_EQ(Ids("rankScroll"), (std::vector<int>{CanvasBadge, CanvasApron, CanvasBelt, StarlitBelt}));
    Tap(Icon("rankScroll", CanvasBelt));
    EXPECT_EQ(Message(), Word(80004181));
    Tap("TipsTextPanel/btn_ok");
    Tap("btn_wait_2");
    Tap("btn_allChoose");
    EXPECT_EQ(Ticks(), 2u);
    const auto promised = Preview();
    ASSERT_GT(promised.size(), 1u);
    Shot("ticked");
    std::map<int, int> after;
    for (auto [item, count] : promised) after[item] = Has(item) + count;
    Tap("btn_split");
    EXPECT_EQ(Message(), Word(80004130)); // one of them has been strengthened
    Tap("TipsTextPanel/btn_cancel");
    EXPECT_EQ(Ticks(), 2u);
    Tap("btn_split");
    Tap("TipsTextPanel/btn_ok");
    EXPECT_EQ(TakeRewards(), promised);
    for (auto [item, count] : after) EXPECT_EQ(Has(item), count) << item;
    EXPECT_EQ(Ids("rankScroll"), std::vector<int>{CanvasBelt});
    EXPECT_TRUE(Preview().empty());

    Tap("btn_back");
    Sees("WarehousePanel");
    EXPECT_EQ(player.Text("lbl_currentNum"), "2/100");
    const int crystals = Has(Tol::CrystalID);
    Tap("btn_increaseBag");
    Shot("TipsTextPanel");
    Tap("TipsTextPanel/btn_ok");
    EXPECT_EQ(player.Text("lbl_currentNum"), "2/120");
    EXPECT_EQ(player.Text("lbl_menu_2"), std::to_string(crystals - 50));
    Tap("btn_home");
    Sees("HomePanel");
    EXPECT_TRUE(player.Visible("btn_user"));
    EXPECT_FALSE(player.Visible("btn_back"));

    Tap("btn_wareHouse");
    EXPECT_FALSE(player.Visible("btn_splitModel")); // on its first tab again
    Back();
    Sees("HomePanel");
}

TEST_F(WarehouseRoad, AFullOneShowsWornPiecesFirstAndOnlyTheCellsInView) {
    std::vector<int> kinds;
    for (int i = 0; i < 300; ++i) kinds.push_back(41000001 + i % 15);
    WithPieces(kinds, [&](auto& its) {
        its.state.Equiments[ids[6]]->HeroId = 10000001;
        its.state.Equiments[ids[4]]->HeroId = 10000002;
        its.state.Equiments[ids[27]]->Level = 3;
        Own(its, Tol::CrystalID, 1);
    });
    for (int piece : {6, 27}) engine::Preferences::SetInt(Tol::NewKey(ids[size_t(piece)]), 1);
    Open("WarehousePanel", "4");
    auto icons = Icons("rankScroll");
    EXPECT_LE(icons.size(), 9u * 6);
    for (size_t place = 0; size_t piece : {4u, 6u, 27u, 12u})
        EXPECT_EQ(RecordOf<EquipInfo>(icons[place++]->m_info)->Id, ids[piece]);
    EXPECT_EQ(player.FindAll("newTips").size(), 1u); // a worn piece is never new
    EXPECT_EQ(player.Text("lbl_currentNum"), "<color=#ff5039>300</color>/100");
    Tol::inst().Notify(NotifyConst::REFRESH_EQUIPUP);
    EXPECT_FALSE(player.Visible("newTips"));
    player.DragBy("rankScroll", {0, 260});
    EXPECT_LE(Icons("rankScroll").size(), 9u * 6);
    Shot("scrolled");

    Tap("btn_increaseBag");
    Tap("TipsTextPanel/btn_ok");
    EXPECT_EQ(Message(), Word(80320028));
    Tap("TipsTextPanel/btn_cancel");
    Data().User->EquipMax = 99;
    Tap("btn_increaseBag");
    EXPECT_EQ(Message(), Word(80004192));
}

TEST_F(WarehouseRoad, WhatHasNoRowLeavesTheRestUsable) {
    ExpectError("1999999");
    ExpectError("3999999");
    WithPieces({41999999, CanvasBelt}, [](auto& its) {
        Own(its, 43999999, 5);
        for (int mark = 42000001; mark <= 42000008; ++mark) Own(its, mark, 0);
    });
    Open("WarehousePanel", "3");
    EXPECT_TRUE(player.Visible("spr_empty"));
    EXPECT_EQ(player.Sprite("spr_menuIcon_3"), "item_43230000");
    Tap("btn_markSplit");
    EXPECT_EQ(Message(), Word(80004189));
    Tap("TipsTextPanel/btn_ok");
    TapTab(Things);
    EXPECT_TRUE(Icon("rankScroll", Parcel));
    TapTab(Equipment);
    EXPECT_EQ(Ids("rankScroll"), std::vector<int>{CanvasBelt});
    Tap("btn_splitModel");
    EXPECT_EQ(Ids("rankScroll"), std::vector<int>{CanvasBelt});
}

TEST_F(WarehouseRoad, TicksFollowFiltersAndLocks) {
    WithPieces({CanvasBelt, CanvasApron, CanvasBadge, PatchedBelt});
    ToSplit();
    player.Tap("btn_allChoose"); // does nothing while pieces of all stars are listed
    EXPECT_EQ(Ticks(), 0u);
    Tap(Icon("rankScroll", PatchedBelt));
    Tap("btn_wait_2");
    EXPECT_TRUE(Preview().empty());
    Tap(Icon("rankScroll", CanvasBelt));
    for (size_t ticks : {3u, 0u, 3u}) {
        Tap("btn_allChoose");
        EXPECT_EQ(Ticks(), ticks);
    }
    for (bool choosable : {false, true}) { // locked, and unlocked again
        Hold(Icon("rankScroll", CanvasBelt), 1.2f);
        Tap("btn_lock");
        CloseTips();
        EXPECT_EQ(Ticks(), 2u);
        EXPECT_EQ(player.Visible({Icon("rankScroll", CanvasBelt), "spr_choice"}), choosable);
    }
    EXPECT_EQ(Preview()[Tol::EquipSplitID], 20);

    // Locked on another device meanwhile: the server refuses, and nothing changes.
    client.server.With([&](auto& game) { game.world.PlayerOf(token).state.Equiments[ids[1]]->State = 1; });
    Tap("btn_split");
    EXPECT_EQ(Message(), Word(ErrorCode::EquipmentLock));
    EXPECT_EQ(Ticks(), 2u);
    EXPECT_EQ(Data().Equips.size(), 4u);
}

TEST_F(WarehouseRoad, AConnectionLostDuringASplitLosesNothing) {
    WithPieces({CanvasBelt, CanvasApron});
    ToSplit();
    const int brass = Has(Tol::EquipSplitID);
    Tap(Icon("rankScroll", CanvasBelt));
    Connection(Line::AnswersLost);
    Tap("btn_split");
    Wait(5); // it is sent again meanwhile
    EXPECT_FALSE(IsOpen("rewardPanel"));
    Connection(Line::Open);
    EXPECT_EQ(TakeRewards(), (Counts{{Tol::EquipSplitID, 10}}));
    EXPECT_EQ(Has(Tol::EquipSplitID), brass + 10);
    EXPECT_EQ(Ids("rankScroll"), std::vector<int>{CanvasApron});
    Tap("btn_back");
    Sees("WarehousePanel");
}

TEST_F(WarehouseRoad, ItFillsNoCellOfAnotherListAndLeavesNothingOnItsOwn) {
    WithPieces({CanvasBelt});
    Open("WarehousePanel", "4");
    auto stranger = BaseMono::EquipItemShow(player.Find("WarehousePanel"), Cog, 1, false, false, {}, false, 1);
    stranger->Owner().SetName("EquipItem");
    Tol::inst().Notify(NotifyConst::SCROLL_CELL_CONTENT, {&stranger->Owner(), Data().Equips[ids[0]]});
    EXPECT_EQ(stranger->m_id, Cog);

    auto& cell = *Icons("rankScroll").at(0);
    cell.Selected(true);
    auto& store = Opened<WareHousePanelMono>();
    store.m_equips.clear();
    store.ShowTab();
    EXPECT_FALSE(cell.Owner().Get<UIEventListener>());
    EXPECT_FALSE(cell.Owner().FindInTree("obj_check")->Active());
    EXPECT_FALSE(cell.m_info);
}

TEST_F(WarehouseRoad, TheLastMarkAndTheLastParcelsLeaveTheirLists) {
    constexpr int mark = 42000005;
    WithPieces({}, [](auto& its) { Own(its, mark, 1), Own(its, Parcel, 5); });
    Tap("btn_wareHouse");
    Tap(*Icon("rankScroll", Parcel));
    Tap("TipsNormalPanel/btn_openFive");
    while (IsOpen("WeaponDevAniPanel")) MeetHero(); // as chance has it
    EXPECT_FALSE(TakeRewards().empty());
    EXPECT_FALSE(Icon("rankScroll", Parcel));

    TapTab(Marks);
    Tap(*Icon("rankScroll", mark));
    CloseTips();
    const int dust = Has(Tol::MarkSplitID);
    Tap("btn_markSplit");
    Tap("ShopConfirmTips/btn_ok");
    const int got = TakeRewards()[Tol::MarkSplitID];
    EXPECT_GT(got, 0);
    EXPECT_EQ(player.Text("lbl_menu_3"), std::to_string(dust + got));
    EXPECT_FALSE(Icon("rankScroll", mark));
}

TEST_F(WarehouseRoad, ASourceLeadsToItsBattleAndThatToMoreEnergy) {
    WithPieces({}, [](auto& its) { Own(its, Tol::EnergyId, 1); });
    Tap("btn_wareHouse");
    TapTab(Materials);
    Tap(*Icon("rankScroll", Cog));
    Tap("TipsNormalPanel/address1");
    Sees("ReadyPanel");
    Tap("ReadyPanel/btn_startbattle");
    Tap("TipsTextPanel/btn_ok");
    Sees("BuyEnergyPanel");
    Tap("btn_closebuyenergy");
    Tap("MenuPanel/btn_back");
    Sees("BattleSectionPanel");
}

TEST_F(WarehouseRoad, QualitiesArePickedAndAnnounced) {
    AtHome();
    RowOf<SysconfData>(settings::DismantledQualities).value = "0|2|3";
    std::vector<int> announced;
    Tol::inst().AddNotifyListener(NotifyConst::RESOLVE_QUALITY,
                                  [&](const Value::List& args) { announced = args.at(0).To<std::vector<int>>(); });
    Open("WarehousePanel");
    Opened<WareHousePanelMono>().OnClickBatchChoose();
    Sees("ResolveMorePanel");
    EXPECT_FALSE(player.Visible("btn_filter1"));
    for (auto* toggle : {"btn_filter2", "btn_filter3", "btn_filter0", "btn_filter2"}) Tap(toggle);
    Shot("picked");
    Tap("ResolveMorePanel/btn_ok");
    Tap("TipsTextPanel/btn_ok");
    EXPECT_EQ(announced, (std::vector<int>{3, 0}));
    EXPECT_FALSE(IsOpen("ResolveMorePanel"));
}

} // namespace
