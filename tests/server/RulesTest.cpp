// What the server's players own, and the rules that they notice.
#include "game/config/rows/ItemRows.h"
#include "game/net/wire/BattleRecords.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/GameServer.h"
#include "server/Goods.h"
#include "server/NewPlayer.h"

#include <gtest/gtest.h>

using namespace Tolvan::W5::Common;
using server::GoldId, server::CrystalID, server::EnergyId;

namespace {

struct RulesTest : testing::Test {
    server::GameServer server;
    server::Player* player;
    OpInfo answer;

    RulesTest() {
        Table("Actor", R"([{"id": 101, "weaponId": "501*1*1", "initial": "1*1", "actorShowId": 131},
            {"id": 102, "weaponId": "502*1*1", "initial": "1*1"}, {"id": 103, "weaponId": "501*1", "initial": "1*1"}])");
        Table("Sysconf", R"([{"id": 94100001, "value": "70"}, {"id": 94100002, "value": "60"}])");
        Table("Actorshow", R"([{"id": 131, "fashionID": 701}])");
        Table("Actorbreach",
              R"([{"id": 121, "actorId": 101, "showLevel": 1, "maxLevel": 3, "stigmataNum": 3, "cost": "43000001*100"},
                                 {"id": 122, "actorId": 101, "showLevel": 2, "maxLevel": 9, "stigmataNum": 6},
                                 {"id": 123, "actorId": 102, "showLevel": 1, "stigmataNum": 1}])");
        Table("Weapon", R"([{"id": 501, "user": 101}, {"id": 502, "user": 102},
            {"id": 503, "user": 101, "versionOpen": "7",
             "cost": "43000001*300", "MaxWeaponSkillLevel": "1|9", "skillCost": "371"}])");
        Table("Item", R"([{"id": 43000001}, {"id": 43000002}, {"id": 43000003}, {"id": 43200000, "parameter": 100},
                          {"id": 43300001}])");
        Table("Itembox", R"([{"id": 371, "itemId": "43000001*8"}])");
        Table(
            "Exp",
            R"([{"id": 151, "level": 1, "heroExp": 100, "userExp": 30, "weaponExp": "20|60"}, {"id": 152, "level": 2, "heroExp": 150, "userExp": 90}])");
        Table(
            "Leveleffect",
            R"([{"id": 481, "level": 1, "maxSpirit": 40, "upgradeSpirit": 20}, {"id": 482, "level": 2, "maxSpirit": 50, "upgradeSpirit": 99}])");
        Table("Equipment", R"([{"id": 601, "type": 0, "decompose": "43300001*3", "strengthenCost": "371|371"},
                               {"id": 602, "type": 0}])");
        Table("Stigmata", R"([{"id": 421}])");
        Table("Mission", R"([{"id": 21000010, "chapter": 20}, {"id": 21000020, "chapter": 20, "lastCombat": 21000010,
            "consume": 6, "gold": 70, "userExp": 35, "heroExp": 120, "weaponExp": 25, "challengeIds": "17|18|19"}, {"id": 21000030, "lastCombat": 21000020}])");
        Table("Chapter", R"([{"id": 20, "team": 20, "chapterReward": "1*371|2*371"}])");
        Table("Checkin", R"([{"id": 181, "days": 1, "signedAwards": "43000002*5", "grandTotal": "43000002*9"}])");
        player = &server.world.PlayerOf("anna");
    }
    void Table(const std::string& name, const std::string& rows) {
        FileDataManager::InitDataManager(name + "Record", rows, server.world.tables);
    }
    int Ask(OperationCode code, OpInfo request = {}) {
        answer = {};
        return server::FindOperation(code)(server, *player, request, answer);
    }
    int64_t Owns(int item) { return server::Owned(*player, item); }
};

TEST_F(RulesTest, ANewPlayerHasAllThatTheClientNeeds) {
    EXPECT_EQ(Ask(OperationCode::Login), ErrorCode::OK);
    EXPECT_GT(answer.User->Id, 0);
    EXPECT_EQ(answer.User->Level, 1);
    EXPECT_NE(answer.User->Name.value_or(""), "");
    ASSERT_EQ(answer.Heros.size(), 2u); // the third one's weapon is incomplete
    EXPECT_EQ(answer.Heros[101]->Weapon, 501);
    EXPECT_EQ(answer.Heros[101]->FashionId, 701);
    EXPECT_TRUE(answer.Weapons.contains(501));
    for (int item : {GoldId, CrystalID, EnergyId}) EXPECT_TRUE(answer.Items.contains(item)) << item;
    EXPECT_TRUE(answer.Chapters.contains(20));
    EXPECT_EQ(answer.Teams[20]->Hero1, 101);
    ASSERT_TRUE(answer.DictI32.contains(21000010));
    EXPECT_EQ(answer.DictI32[21000010], 0);
    EXPECT_FALSE(answer.DictI32.contains(21000020));
}

TEST_F(RulesTest, AnActivityThatHasClosedBeginsANewRound) {
    Table("Activitymain", R"([{"id": 551}])");
    const auto start = engine::DateTime::Of(2030, 5, 1, 19);
    for (auto [days, opened] : {std::pair(0, 1), {10, 1}, {20, 21}}) {
        server.world.clock.Set(start.AddSeconds(days * 86400));
        Ask(days == 0 ? OperationCode::Login : OperationCode::GetActivities);
        EXPECT_EQ(answer.Activities[551]->OpenTime, engine::DateTime::Of(2030, 5, opened)) << days;
        EXPECT_GT(answer.Activities[551]->CloseTime, server.world.clock.Now());
    }
}

TEST_F(RulesTest, HeroesLearnFromBooksUpToTheirCap) {
    auto learn = [this](int hero, OrderedMap<int, int> books) {
        return Ask(OperationCode::HeroLevelUp, {.Int32_0 = hero, .DictI32 = std::move(books)});
    };
    const int64_t books = Owns(43200000);
    EXPECT_EQ(learn(101, {{43200000, 2}}), ErrorCode::OK);
    EXPECT_EQ(answer.Heros[101]->Level, 2);
    EXPECT_EQ(answer.Heros[101]->Exp, 100);
    EXPECT_EQ(answer.Items[43200000]->Count, books - 2);
    struct Case {
        int hero;
        OrderedMap<int, int> books;
        int refusal;
    } cases[] = {{999, {{43200000, 1}}, ErrorCode::HeroNotExists},
                 {101, {}, ErrorCode::NothingHappened},
                 {101, {{43200000, -5}}, ErrorCode::NotTomeOfKnowledge},
                 {101, {{GoldId, 5}}, ErrorCode::NotTomeOfKnowledge},
                 {101, {{43200000, 2'000'000'000}}, ErrorCode::ItemNotEnough}};
    for (auto& one : cases) EXPECT_EQ(learn(one.hero, one.books), one.refusal);
    EXPECT_EQ(Owns(43200000), books - 2);
    EXPECT_EQ(learn(101, {{43200000, 5}}), ErrorCode::OK);
    EXPECT_EQ(answer.Heros[101]->Level, 3);
    EXPECT_EQ(answer.Items[43200000]->Count, books - 3); // one was enough
    EXPECT_EQ(learn(101, {{43200000, 1}}), ErrorCode::CurrentCap);
    const int64_t gold = Owns(GoldId);
    EXPECT_EQ(Ask(OperationCode::HeroStarUp, {.Int32_0 = 101}), ErrorCode::OK);
    EXPECT_EQ(Owns(GoldId), gold - 100);
    EXPECT_EQ(Ask(OperationCode::HeroStarUp, {.Int32_0 = 101}), ErrorCode::HeroCeiling);
}

// What is missing for the highest level is counted from the same column as on the client's screen.
TEST_F(RulesTest, NoBookIsReadForNothing) {
    auto& tables = server.world.tables;
    server.world.LoadTables(SOURCE_DIR "/content");
    player = &server.world.PlayerOf("bert");
    auto& hero = *player->state.Heros.begin()->second;
    const auto worth = [&](int book) { return tables.TryGet<ItemData>(book)->parameter; };
    const auto below = [&](int level) { // all experience that it takes to get there
        auto* row = server::FirstRow<ExpData>(tables, [=](auto& one) { return one.level == level - 1; });
        return row ? row->heroGeneralExp : 0;
    };
    engine::Random luck(5);
    for (int time = 0; time < 2000; ++time) {
        SCOPED_TRACE(time);
        const int cap = server::HighestLevel(tables, hero.Id, hero.Star = luck.Int(1, 4));
        hero.Level = luck.Int(1, cap);
        hero.Exp = luck.Int(0, below(hero.Level + 1) - below(hero.Level));
        const int before = below(hero.Level) + hero.Exp, missing = below(cap) - before;

        OrderedMap<int, int> books;
        int offered = 0, read = 0;
        for (int book = items::FirstBook; book <= items::LastBook; ++book) {
            const int count = book == items::FirstBook ? luck.Int(25, 90) : luck.Int(0, 3) * luck.Int(1, 30);
            if (count == 0) continue;
            server::Change(*player, book, count - Owns(book));
            books[book] = count, offered += count * worth(book);
        }
        ASSERT_EQ(Ask(OperationCode::HeroLevelUp, {.Int32_0 = hero.Id, .DictI32 = books}), ErrorCode::OK);
        for (auto& [book, count] : books) read += (count - int(Owns(book))) * worth(book);
        if (offered < missing) {
            ASSERT_EQ(read, offered);
            ASSERT_EQ(below(hero.Level) + hero.Exp, before + offered);
        } else {
            ASSERT_EQ(std::pair(hero.Level, hero.Exp), std::pair(cap, 0));
            ASSERT_GE(read, missing);
            ASSERT_LT(read, missing + worth(items::FirstBook)); // not even a thin one is wasted
        }
    }
}

TEST_F(RulesTest, APieceIsWornByOneHero) {
    const std::string first = server::AddPiece(*player, 601), second = server::AddPiece(*player, 602);
    auto wear = [this](int hero, const std::string& piece) {
        EXPECT_EQ(Ask(OperationCode::Equip, {.S_0 = piece, .Int32_0 = hero}), ErrorCode::OK);
    };
    auto& pieces = player->state.Equiments;
    auto& heroes = player->state.Heros;
    wear(101, first);
    wear(102, first); // taken from the other
    EXPECT_EQ(pieces[first]->HeroId, 102);
    EXPECT_EQ(heroes[101]->Belt, std::nullopt);
    EXPECT_EQ(answer.Heros.size(), 2u);
    wear(102, second); // in place of the first
    EXPECT_EQ(pieces[first]->HeroId, 0);
    EXPECT_EQ(answer.Equiments.size(), 2u);
    EXPECT_EQ(Ask(OperationCode::EquipSplit, {.S_0 = second}), ErrorCode::EquipedByOthers);
    wear(102, second); // taken off
    EXPECT_EQ(heroes[102]->Belt, std::nullopt);
    EXPECT_EQ(Ask(OperationCode::Equip, {.S_0 = "none", .Int32_0 = 101}), ErrorCode::EquipmentNotExists);

    EXPECT_EQ(Ask(OperationCode::EquipUpgrade, {.S_0 = first}), ErrorCode::OK);
    const int64_t gold = Owns(GoldId), cogs = Owns(43300001);
    EXPECT_EQ(Ask(OperationCode::EquipBatchSplit, {.DictI32 = {{BaseData::ConvertEquipIdToInt32(first), 0}}}),
              ErrorCode::OK);
    EXPECT_EQ(Owns(GoldId), gold + 6);
    EXPECT_EQ(Owns(43300001), cogs + 3);
    EXPECT_EQ(answer.Equiments[first]->Status, ObjectStatus::Deleted);
}

TEST_F(RulesTest, WeaponsCostWhatTheySay) {
    const int64_t gold = Owns(GoldId);
    EXPECT_EQ(Ask(OperationCode::SwitchWeapon, {.Int32_0 = 503}), ErrorCode::WeaponNotExists);
    EXPECT_EQ(Ask(OperationCode::WeaponForge, {.Int32_0 = 503}), ErrorCode::OK);
    EXPECT_EQ(Ask(OperationCode::WeaponForge, {.Int32_0 = 503}), ErrorCode::AlreadyOwned);
    EXPECT_EQ(Ask(OperationCode::SwitchWeapon, {.Int32_0 = 503}), ErrorCode::OK);
    EXPECT_EQ(answer.Heros[101]->Weapon, 503);
    EXPECT_EQ(Ask(OperationCode::WeaponUpgrade, {.Int32_0 = 503}), ErrorCode::OK);
    EXPECT_EQ(Ask(OperationCode::WeaponUpgrade, {.Int32_0 = 503}), ErrorCode::RenovationHighest);
    EXPECT_EQ(Owns(GoldId), gold - 308);
}

TEST_F(RulesTest, MarksAreInABagOrInAHole) {
    EXPECT_EQ(Owns(421), 1);
    auto put = [this](int hero, OrderedMap<int, int> holes) {
        return Ask(OperationCode::StigmataLoadAndUnload, {.Int32_0 = hero, .DictI32 = std::move(holes)});
    };
    EXPECT_EQ(put(101, {{8, 421}}), ErrorCode::StarNotEnough);
    EXPECT_EQ(put(101, {{8, 0}, {32, 0}}), ErrorCode::OK); // closed holes can be emptied
    EXPECT_EQ(put(101, {{1, 421}, {2, 421}}), ErrorCode::ItemNotEnough);
    EXPECT_EQ(put(101, {{1, 421}}), ErrorCode::OK);
    EXPECT_EQ(put(101, {{1, 421}, {2, 421}}), ErrorCode::ItemNotEnough);
    EXPECT_EQ(put(101, {{4, 421}}), ErrorCode::OK);
    EXPECT_EQ(answer.Heros[101]->Hole3StigmataId, 421);
    EXPECT_EQ(answer.Heros[101]->Hole1StigmataId, 0); // it has moved
    EXPECT_EQ(put(102, {{1, 421}}), ErrorCode::ItemNotEnough);
    player->state.Heros[101]->Star = 2;
    EXPECT_EQ(put(101, {{4, 0}, {32, 421}}), ErrorCode::OK); // from one hole into another
    EXPECT_EQ(put(101, {{3, 421}}), ErrorCode::OpFault);
    EXPECT_EQ(put(101, {{32, 0}}), ErrorCode::OK);
    EXPECT_EQ(Owns(421), 1);
}

TEST_F(RulesTest, AWonBattleOpensTheNextOne) {
    server::PassOpening(*player, server.world.tables);
    auto end = [this](bool won) {
        return Ask(OperationCode::CloseBattle,
                   {.BattleReslut = engine::New<ProtoBattleResult>({.State = won, .ChallengeIdList = {17, 19}})});
    };
    EXPECT_EQ(Ask(OperationCode::CreateBattle, {.Int32_0 = 20, .Int32_1 = 21000030}), ErrorCode::SectionNotExists);
    const int64_t gold = Owns(GoldId), energy = Owns(EnergyId);
    for (bool won : {false, true}) {
        EXPECT_EQ(Ask(OperationCode::CreateBattle, {.Int32_0 = 20, .Int32_1 = 21000020}), ErrorCode::OK);
        EXPECT_EQ(end(won), ErrorCode::OK);
        EXPECT_EQ(answer.BattleReslut->State, won);
        EXPECT_EQ(Owns(GoldId), gold + 70 * won);
    }
    EXPECT_EQ(Owns(EnergyId), energy - 6 + 20); // the player reached a level
    EXPECT_EQ(answer.DictI32[VaryType::Level], 2);
    EXPECT_EQ(answer.DictI32[VaryType::Exp], 5);
    EXPECT_EQ(answer.DictI32[21000020], 1);
    EXPECT_EQ(answer.DictI32[21000030], 0);
    EXPECT_EQ(answer.Chapters[20]->Progress, 2);
    ASSERT_EQ(answer.Heros.size(), 2u); // the whole team
    EXPECT_EQ(answer.Heros[101]->Level, 2);
    EXPECT_EQ(answer.Heros[101]->Exp, 20);
    EXPECT_EQ(answer.Weapons[501]->Level, 2);
    EXPECT_EQ(answer.Weapons[501]->Exp, 5);
    EXPECT_EQ(end(true), ErrorCode::OK); // without a battle: it earns nothing
    EXPECT_FALSE(answer.BattleReslut->State);
    EXPECT_TRUE(answer.Items.empty());
    EXPECT_EQ(Ask(OperationCode::GetSections, {.Int32_0 = 20}), ErrorCode::OK);
    EXPECT_EQ(answer.Sections.size(), 2u);
    auto box = [this](int number) {
        return Ask(OperationCode::GetChapterBoxReward, {.Int32_0 = 20, .Int32_1 = number});
    };
    EXPECT_EQ(box(1), ErrorCode::OK);
    EXPECT_EQ(box(1), ErrorCode::RewardIsReceived);
    EXPECT_EQ(box(-1), ErrorCode::RewardNotExists);
}

TEST_F(RulesTest, TheProfileAndTheDaysReward) {
    server.world.PlayerOf("ben").state.User->Name = "Ben";
    auto rename = [this](const char* name) { return Ask(OperationCode::SetNickName, {.S_0 = name}); };
    EXPECT_EQ(rename(""), ErrorCode::NickNameIsInvaild);
    EXPECT_EQ(rename("Ben"), ErrorCode::NickNameExists);
    player->state.DictI32[VaryType::EquipMax] = 2;
    EXPECT_EQ(rename("Anna"), ErrorCode::OK);
    EXPECT_EQ(answer.User->Name, "Anna");
    EXPECT_EQ(answer.DictI32[VaryType::EquipMax], 2); // or the client forgets it
    EXPECT_EQ(Ask(OperationCode::SetHeadIcon, {.Int32_0 = 5}), ErrorCode::AvatarIsLock);

    const int64_t crystals = Owns(CrystalID);
    EXPECT_EQ(Ask(OperationCode::GetSignInReward, {.Int32_0 = 181}), ErrorCode::NotReached);
    EXPECT_EQ(Ask(OperationCode::SignIn), ErrorCode::OK);
    EXPECT_EQ(answer.DictI32[VaryType::SignInDays], 1);
    EXPECT_EQ(answer.ViewItems.size(), 1u);
    EXPECT_EQ(Ask(OperationCode::SignIn), ErrorCode::OK); // on another device: nothing more
    EXPECT_EQ(answer.DictI32[VaryType::SignInDays], 1);
    EXPECT_TRUE(answer.ViewItems.empty());
    EXPECT_EQ(Ask(OperationCode::GetSignInReward, {.Int32_0 = 181}), ErrorCode::OK);
    EXPECT_EQ(Ask(OperationCode::GetSignInReward, {.Int32_0 = 181}), ErrorCode::RewardIsReceived);
    EXPECT_EQ(Owns(CrystalID), crystals + 14);
}

} // namespace

TEST_F(RulesTest, ANameIsPlainText) {
    server::Change(*player, CrystalID, 1000);
    for (const char* name : {"a\nb", "a\x7f", "\xc2\x85", "\xff", "a\xe3\x81", "\xc0\xaf", "\xed\xa0\x80", "\x80",
                             "   ", "\u3000", " \u00a0\u3164",                         // blanks alone
                             "Anna\u200b", "An\u00adna", "An\u034fna", "7\U000e0100"}) // invisible letters
        EXPECT_EQ(Ask(OperationCode::SetNickName, {.S_0 = name}), ErrorCode::NickNameIsInvaild) << name;
    for (const char* name : {"Zoë K", "灯　台", "등대"})
        EXPECT_EQ(Ask(OperationCode::SetNickName, {.S_0 = name}), 0) << name;
}

TEST_F(RulesTest, BlanksAndCapitalsMakeNoOtherName) {
    server::Change(*player, CrystalID, 1000);
    server.world.PlayerOf("ben").state.User->Name = "Old Ben";
    server.world.PlayerOf("zoë").state.User->Name = "Zoë Ａ";
    for (const char* name : {"Old Ben", " Old Ben", "OldBen", "Old\u3000Ben", "old bEN", "ZOË ａ"})
        EXPECT_EQ(Ask(OperationCode::SetNickName, {.S_0 = name}), ErrorCode::NickNameExists) << name;
    for (const char* name : {"灯台", "灯　台", "berta", "Berta"}) // one's own
        EXPECT_EQ(Ask(OperationCode::SetNickName, {.S_0 = name}), 0) << name;
}

TEST_F(RulesTest, ANameIsAsWideAsTwentyFourLetters) {
    server::Change(*player, CrystalID, 1000);
    for (auto [name, refusal] : {std::pair("BartholomewOfTheHarbours", 0),
                                 {"BartholomewOfTheHarbourss", ErrorCode::NicknameLength},
                                 {"灯台灯台灯台灯台灯台灯台", 0},
                                 {"灯台灯台灯台灯台灯台灯台a", ErrorCode::NicknameLength}})
        EXPECT_EQ(Ask(OperationCode::SetNickName, {.S_0 = name}), refusal) << name;
}

TEST_F(RulesTest, APlanIsOneOfTheKnownOnesAndForATeamThatExists) {
    EXPECT_EQ(Ask(OperationCode::HeroSaveAIStrategy, {.Int32_0 = 101, .Int32_1 = 77}), ErrorCode::NotExist);
    auto save = [this](int attack, int defence, int skill) {
        return Ask(OperationCode::HeroSaveAIStrategy,
                   {.Int32_0 = 101, .Int32_1 = 20, .Int32_2 = attack, .Int32_3 = defence, .Int32_4 = skill});
    };
    for (auto [attack, defence, skill] :
         {std::tuple(0, 1, 1), {4, 1, 1}, {1, 0, 1}, {1, 4, 1}, {1, 1, 0}, {1, 1, 3}, {257, 1, 1}})
        EXPECT_EQ(save(attack, defence, skill), ErrorCode::OpFault) << attack << defence << skill;
    EXPECT_TRUE(player->state.AIStrategy.empty());
    EXPECT_EQ(save(3, 1, 2), ErrorCode::OK);
    EXPECT_EQ(player->state.AIStrategy.at(20).at(101), 0x020103);
}
