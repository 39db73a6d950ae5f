// What screens ask about the player, and the helpers for prices and texts.
#include "game/config/rows/ActivityRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/data/DataTool.h"
#include "game/facade/BaseExtensions.h"
#include "game/framework/base/BaseMono.h"
#include "game/net/wire/ErrorCode.h"
#include "tests/game/data/PlayerWorld.h"

using namespace Tolvan::W5::Common;
using engine::New;
using P = ::PROPERTY;

namespace {

struct QueriesTest : PlayerWorld {
    QueriesTest() { store().User = New<UserInfo>({}); }
    static void Own(int id, int count) { Merge({.Items = {{id, New<ProtoItem>({.Id = id, .Count = count})}}}); }
};

TEST_F(QueriesTest, EverythingCanBeCounted) {
    Table("Stigmata", R"([{"id": 421}])");
    Merge(
        {.Heros = {{1001, New<ProtoHero>({.Id = 1001, .Level = 7, .Hole1StigmataId = 421, .Hole6StigmataId = 421})}}});
    EXPECT_EQ(store().GetXCount(421, true), 0); // worn ones count only if some are in the bag, too
    Own(421, 2);
    for (const char* id : {"a", "b", "c"})
        store().Equips[id] = New(EquipInfo(ProtoEquipment{.Id = id, .EquipmentId = 601}));
    struct Case {
        int id;
        bool total;
        int count;
    } cases[] = {{421, true, 4},    {421, false, 2}, {601, false, 3}, {501, false, 0}, {1001, false, 1},
                 {10010, false, 0}, {701, false, 1}, {702, false, 0}, {123, false, 0}};
    for (auto& one : cases) EXPECT_EQ(store().GetXCount(one.id, one.total), one.count) << one.id;
    Own(432, 6);
    EXPECT_EQ(store().GetHeroIntimacy(1001), 6);
    EXPECT_EQ(store().GetHeroIntimacy(10010), 0);
    EXPECT_EQ(store().GetCountByType<ItemData>(), 6);
    EXPECT_EQ(store().GetMaxHeroIDAndStart(), (std::pair{1001, 0}));
}

TEST_F(QueriesTest, QuestsShowWhenTheirTimeHasCome) {
    Table("Task", R"([{"id": 1, "versionOpen": "7"}, {"id": 2, "versionOpen": "7", "show": "1*20"},
        {"id": 3, "versionOpen": "7", "show": "2*1"}, {"id": 4, "versionOpen": "7", "show": "3*210"},
        {"id": 5, "versionOpen": "2001"}, {"id": 6, "versionOpen": "7", "displayPanel": 3}])");
    auto shown = [] {
        std::string ids;
        for (int id = 1; id <= 6; ++id)
            if (store().CheckTaskStateByID(id, 0, true)) ids += std::to_string(id);
        return ids;
    };
    store().User->Level = 20;
    EXPECT_EQ(shown(), "126");
    store().User->Level = 21;
    Merge({.Quests = {{1, New<ProtoQuest>({.Id = 1, .State = QuestState::Received})},
                      {6, New<ProtoQuest>({.Id = 6, .State = QuestState::Finished})}}});
    store().sectionSnapshot[210] = 1;
    EXPECT_EQ(shown(), "34");
    EXPECT_TRUE(store().CheckTaskStateByID(1, int(QuestState::Received), false));
    EXPECT_FALSE(store().CheckTaskStateByID(2, int(QuestState::Finished), false));
    EXPECT_TRUE(store().QuestHaveFinished("1|3"));
    EXPECT_FALSE(store().QuestHaveFinished("1|2"));
}

TEST_F(QueriesTest, TheWarehouseGrowsByItsSteps) {
    EXPECT_EQ(store().EquipMax(), 0); // without any step
    Table("Cost", R"([{"id": 3, "times": 1, "warehouseCeilinge": 120}, {"id": 1, "times": 0, "warehouseCeilinge": 100},
                      {"id": 2, "times": 2}])");
    EXPECT_EQ(store().EquipMax(), 100);
    EXPECT_TRUE(store().EquipMaxHaveNext());
    store().User->EquipMax = 5;
    EXPECT_EQ(store().EquipMax(), 120);
    EXPECT_EQ(store().NextEquipMax()->id, 3);
    EXPECT_FALSE(store().EquipMaxHaveNext());
}

TEST_F(QueriesTest, ActivitiesHaveTheirTime) {
    Table("Activitymain", R"([{"id": 1}, {"id": 5, "type": 5}])");
    auto entry = [](int state) { return New<ProtoActivitySub>({.State = state}); };
    auto activity = [&](int id) { return New<ProtoActivity>({.Id = id, .OpenTime = {100}, .CloseTime = {200}}); };
    Merge({.Activities = {{1, activity(1)}, {5, activity(5)}}});
    for (auto [now, open] : {std::pair{99, false}, {100, true}, {200, true}, {201, false}}) {
        store().LocalServerTime = {now};
        EXPECT_EQ(store().IsActivityOpening(1), open) << now;
        EXPECT_EQ(store().IsActivityOver(), !open) << now;
    }
    store().LocalServerTime = {150};
    EXPECT_FALSE(store().IsActivityTypeOpening(5)); // without entries
    store().Activities[5]->Data = {{1, entry(SignInHolidayType::Received)}, {2, entry(SignInHolidayType::Ready)}};
    EXPECT_TRUE(store().IsActivityTypeOpening(5));
    store().Activities[5]->Data[2]->State = SignInHolidayType::Received;
    EXPECT_FALSE(store().IsActivityTypeOpening(5));
}

TEST_F(QueriesTest, ChaptersOpenStepByStep) {
    Table("Mission", R"([{"id": 210, "chapter": 20}, {"id": 211, "chapter": 20}, {"id": 299, "chapter": 29}])");
    Table("Chapter", R"([{"id": 20, "versionOpen": "7", "describeId2": 5, "unlockCondition": "1*3|2*1001*7"},
        {"id": 21, "versionOpen": "7", "precedentChapter": 20}, {"id": 22, "versionOpen": "2001"},
        {"id": 23, "versionOpen": "7", "front": 210}, {"id": 29, "versionOpen": "7", "chapterType": 99, "front": 210}])");
    auto open = [] {
        std::string ids;
        for (int id = 20; id < 30; ++id)
            if (BaseExtensions::IsOpenChapter(id)) ids += std::to_string(id) + " ";
        return ids;
    };
    engine::LogCapture log;
    store().User->Level = 3;
    EXPECT_EQ(open(), "29 ");
    EXPECT_TRUE(store().IsSectionOpening(299));
    Merge({.Heros = {{1001, New<ProtoHero>({.Id = 1001, .Level = 7})}}});
    store().sectionSnapshot = {{210, 1}, {211, 0}};
    EXPECT_EQ(open(), "20 23 29 ");
    EXPECT_TRUE(store().IsChapterDesc(20));
    Merge({.Chapters = {{20, New<ProtoChapter>({.Id = 20, .Readed = true})}}});
    EXPECT_FALSE(store().IsChapterDesc(20));
    store().sectionSnapshot[211] = 1;
    EXPECT_EQ(open(), "20 21 23 29 ");
}

TEST_F(QueriesTest, PricesAreReadAndCompared) {
    Own(43000001, 250);
    auto price = DataTool::Parser("43000001*300|431*2|432*0");
    EXPECT_EQ(price, DataTool::Parser("43000001*300|431*2|432*0"));
    EXPECT_EQ(DataTool::Parser(""), nullptr);
    EXPECT_EQ(price->Coins, 300);
    EXPECT_EQ(price->Items, (OrderedMap<int, int>{{431, 2}}));
    int code = 0;
    EXPECT_FALSE(DataTool::IsEnough(*price, code));
    EXPECT_EQ(code, ErrorCode::LackCoins);
    Own(43000001, 300);
    Own(431, 1);
    EXPECT_FALSE(DataTool::IsEnough(*price, code));
    EXPECT_EQ(code, ErrorCode::ItemNotEnough);
    Own(431, 2);
    EXPECT_TRUE(DataTool::IsEnough(*price, code));
    EXPECT_EQ(code, ErrorCode::OK);
}

TEST_F(QueriesTest, ValuesAreShown) {
    EXPECT_EQ(DataTool::StringToSingle("50|2.5", 3), 55);
    EXPECT_EQ(DataTool::StringToSingle("7", 10), 7);
    EXPECT_EQ(DataTool::StringToSingle("", 10), 0);
    EXPECT_EQ(DataTool::ToInt32String(-1.5f), "-2");
    struct Case {
        P id;
        float value;
        const char* text;
    } cases[] = {{P::HP, 1234.9f, "1234"},     {P::SHIELD, 12.7f, "12"},       {P::CRITCHANCE, 0.155f, "15.5%"},
                 {P::CRITCHANCE, 0.1f, "10%"}, {P::CRITCHANCE, 0.0004f, "0%"}, {P::HURTDEF, -0.125f, "-12.5%"}};
    for (auto& one : cases) EXPECT_EQ(DataTool::GetPropPCT(one.id, one.value), one.text);
    std::vector<EquipInfo> pieces(4);
    std::vector<const EquipInfo*> list;
    const float values[] = {0, 0.5f, 0.2f, 0};
    for (size_t i = 0; i < 4; ++i) {
        pieces[i].property1 = {int(P::HURTMIN), values[i]};
        pieces[i].levelPlus = 1;
        list.push_back(&pieces[i]);
    }
    EXPECT_EQ(DataTool::GetPROPERTYValue_Min(list, P::HURTMIN), 0.2f);
    pieces[0].property1.second = -1;
    EXPECT_EQ(DataTool::GetPROPERTYValue_Min(list, P::HURTMIN), -1);
}

TEST_F(QueriesTest, NoticesNameWhoGotWhat) {
    Table("Word__en", R"([{"id": 1, "cn": "{0} got {1} from {2}"}, {"id": 2, "cn": "a box"}])");
    Table("Item", R"([{"id": 431, "nameId": 2, "quality": 1}])");
    auto told = [](ProtoMsg message) { return DataTool::ToNoticeString(New(message)); };
    EXPECT_EQ(told({.Type = 1, .I320 = 1, .I321 = 431, .I322 = 431, .S0 = "Ann"}),
              "<color=#00ffea>Ann</color> got <color=#00c0ff>[a box]</color> from a box");
    EXPECT_EQ(told({.Type = 4, .S0 = "Hello"}), "Hello");
    EXPECT_EQ(told({.Type = 2, .S0 = "Hello"}), "");
    EXPECT_EQ(told({.Type = 1, .I320 = 1, .I322 = 7, .S0 = "Ann"}), ""); // a thing, and a word, of a newer server
    EXPECT_EQ(told({.Type = 1, .I320 = 7, .I322 = 431, .S0 = "Ann"}), "");
}

TEST_F(QueriesTest, WhoHasNoPortraitShowsTheUsualOne) {
    Table("Headicon", R"([{"id": 941, "icon1": "usual"}, {"id": 942, "icon1": "own"}])");
    Table("Sysconf", R"([{"id": 94000006, "value": "941"}])");
    EXPECT_EQ(BaseMono::GetHeadIconName(942), "own");
    EXPECT_EQ(BaseMono::GetHeadIconName(7), "usual");
    EXPECT_EQ(store().HeadData()->icon1, "usual");
    store().User->HeadIcon = 942;
    EXPECT_EQ(store().HeadData()->icon1, "own");
}

TEST_F(QueriesTest, CiphersBringTheirVector) {
    const std::string key = "0123456789abcdef";
    std::string cipher, plain, again;
    ASSERT_TRUE(DataTool::EncryptUnSafe(key, "a script", cipher));
    DataTool::EncryptUnSafe(key, "a script", again);
    EXPECT_NE(cipher, again);
    EXPECT_TRUE(DataTool::DecryptUnSafe(key, cipher, plain));
    EXPECT_EQ(plain, "a script");
    engine::LogCapture log;
    EXPECT_FALSE(DataTool::DecryptUnSafe(key, cipher.substr(0, 16), plain));
    EXPECT_FALSE(DataTool::EncryptUnSafe("short", "a script", cipher));
    EXPECT_TRUE(log.Contains(" EncryptUnSafe: false : "));
    EXPECT_EQ(DataTool::ToUInt64(std::string_view("\0\1\2\0\0\0\0\0\0", 9), 1), 0x201u);
}

} // namespace
