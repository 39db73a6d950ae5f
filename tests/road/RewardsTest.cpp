// How players see the items that they are granted, whoever has granted them.
#include "tests/road/RewardJourney.h"

#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/data/DataCenter.h"
#include "game/facade/NotifyConst.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/screens/rewards/RewardPanelMono.h"

namespace {
using Tolvan::W5::Common::ProtoViewItem;
constexpr int Gold = 43000001, Cog = 43300001, Chalk = 43310001, BestBook = 43200003;
constexpr int Parcel = 43500001, BigParcel = 43500002, RooksWeapon = 40000010, Rook = 10000010, OdosWeapon = 40000002;

struct RewardsRoad : RewardJourney {
    RewardsRoad() {
        AtHome();
        Tol::inst().AddNotifyListener(NotifyConst::UI_REWARD_CLOSE, [this](const Value::List&) { ++ends; });
    }
    void Grant(const std::vector<ProtoViewItem>& items, bool oneByOne = false) {
        ViewItems list;
        for (auto& item : items) list.push_back(engine::New(item));
        Tol::inst().ShowReward(list, oneByOne);
    }
    static ProtoViewItem From(int box, int id) { return {.Id = id, .Count = 1, .OriginID = box}; }
    static std::string Name(int id) { return Tol::inst().GetBaseData(id)->NameByWord(); }
    int ends = 0;
};

TEST_F(RewardsRoad, LooseItemsAreSummedAndPaged) {
    std::vector<ProtoViewItem> items{{.Id = Gold, .Count = 5}, {.Id = 43999999, .Count = 1}};
    Counts expected{{Gold, 5}};
    for (auto& [id, row] : *Tol::inst().GetExcelDic<ItemData>())
        if (expected.size() < 13) items.push_back({.Id = id, .Count = 2}), expected[id] += 2;
    ExpectError("43999999");
    Grant(items);
    Sees("rewardPanel");
    EXPECT_EQ(Shown("rewardPanel").size(), 10u);
    Tap("obj_tapHere"); // lands the icons, and no more
    EXPECT_EQ(TakeRewards(), expected);
    EXPECT_EQ(ends, 1);
}

TEST_F(RewardsRoad, TheBackKeyEndsTheListLikeTheLastTap) {
    Grant({{.Id = Gold, .Count = 5}});
    Sees("rewardPanel");
    int finished = 0;
    player.Find("rewardPanel")->Get<RewardPanelMono>()->FinishCallback = [&] { ++finished; };
    Back();
    EXPECT_FALSE(IsOpen("rewardPanel"));
    EXPECT_EQ(std::pair(ends, finished), std::pair(1, 1));
}

TEST_F(RewardsRoad, BoxesComeInTheirOrderAndASkipSparesTheBest) {
    Grant({{.Id = Gold, .Count = 9},
           From(BigParcel, Cog),
           From(Parcel, Cog),
           From(Parcel, Chalk),
           From(Parcel, BestBook),
           From(Parcel, RooksWeapon)});
    Sees("UnPackPanel");
    EXPECT_EQ(player.Get("UnPackPanel", "aniName").To<std::string>(), "in3");
    Back();
    Tap("btn_fingermark");
    for (int second = 0; second < 4; ++second) Wait(2.1f), Shot("unpacking");
    Sees("ItemAppearPanel"); // by itself
    Tap("btn_skip");
    Wait(1.7f);
    Shot("best");
    EXPECT_EQ(Shown("ItemAppearPanel"), (Counts{{BestBook, 1}}));
    Tap("btn_nextshow");
    EXPECT_EQ(MeetHero(), Word(80190027) + " " + Name(Rook));
    Sees("BoxResultPanel");
    EXPECT_EQ(Shown("BoxResultPanel").size(), 4u);
    Tap("BoxResultPanel/btn_ok");

    Sees("UnPackPanel");
    Tap("btn_fingermark");
    Tap("btn_fingermark");
    Sees("ItemAppearPanel"); // the skip held for one box
    Tap("btn_nextshow");
    Sees("BoxResultPanel");
    Tap("BoxResultPanel/btn_ok");
    EXPECT_EQ(ends, 0);
    EXPECT_EQ(TakeRewards(), (Counts{{Gold, 9}}));
    EXPECT_EQ(ends, 1);
}

TEST_F(RewardsRoad, AHeroWhoHasJoinedShowsWhatTheNextStarBrings) {
    DataCenter::Instance()->HeroStateQueue = {{10000002, 3}};
    Grant({{.Id = OdosWeapon, .Count = 1}});
    Sees("WeaponDevAniPanel");
    Wait(6);
    Tap("obj_deveffect_ray");
    Sees("CallPanel");
    Wait(1.5f);
    Shot("star");
    EXPECT_EQ(player.Text("lbl_breakDesc1"), Word(80190028) + Word(80190029, 40));
    EXPECT_TRUE(player.Visible("ui_eff_starup_3"));
    EXPECT_FALSE(player.Visible("ui_eff_starup_4"));
    Tap("CallPanel/btn_mask");
    EXPECT_EQ(TakeRewards(), (Counts{{OdosWeapon, 1}}));
}

TEST_F(RewardsRoad, WhatTheContentLacksIsLeftOut) {
    auto& tol = Tol::inst();
    auto& weapon = *tol.GetExcelData<WeaponData>(RooksWeapon);
    weapon.PumpingCard1 = weapon.quality = weapon.star = weapon.code = 77;
    weapon.line = "no_such_picture";
    tol.GetExcelData<FashionData>(49000010)->callID = 33999999;
    tol.GetBaseData(Cog)->PumpingCard2 = 77;
    for (const char* part : {"77", "no_such_picture", "33999999"}) ExpectError(part);
    Grant({From(Parcel, Cog), From(Parcel, RooksWeapon)});
    Sees("UnPackPanel");
    Tap("btn_fingermark");
    Sees("ItemAppearPanel");
    Tap("btn_nextshow");
    MeetHero();
    Sees("BoxResultPanel");
    Wait(1);
    EXPECT_EQ(ends, 0);
    Tap("BoxResultPanel/btn_ok");
    EXPECT_EQ(ends, 1); // even without a list of loose items
}

} // namespace
