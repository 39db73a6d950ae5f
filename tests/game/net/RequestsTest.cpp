// Which slots the requests fill, and that each has a code of its own.
#include "game/data/DataCache.h"
#include "game/facade/Tol.h"
#include "game/net/CSBehaviour.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/wire/OpInfo.h"

#include "engine/object/Game.h"
#include "game/net/wire/OperationCode.h"

#include <gtest/gtest.h>

using Builder = Tolvan::W5::Net::ProtocolGame_SendRequest;
using Tolvan::W5::Common::OpInfo;

namespace {

std::string Slots(const OpInfo& record) {
    std::string text(engine::NameOfValue(record.OpCode));
    for (int number : {record.Int32_0, record.Int32_1, record.Int32_2, record.Int32_3, record.Int32_4})
        text += " " + std::to_string(number);
    if (record.Int64_0) text += " long " + std::to_string(record.Int64_0);
    for (auto* slot : {&record.S_0, &record.S_1, &record.S_2})
        if (*slot) text += " " + **slot;
    for (auto& [key, value] : record.DictI32) text += " " + std::to_string(key) + ":" + std::to_string(value);
    return text;
}

TEST(Requests, FillTheSlotsThatTheServerReads) {
    engine::Game game;
    EXPECT_EQ(Builder::GetTeam(), nullptr); // without a session
    CSBehaviour::Instance()->Connect("127.0.0.1", 9, "token", true);
    auto& session = *Tol::inst().dataCache;
    session.m_supportIndex = 3;
    session.m_currentFriendId = 1LL << 40;
    session.missionID = 210;
    std::pair<Tolvan::W5::Net::Request*, const char*> cases[] = {
        {Builder::GetTeam().get(), "GetTeams 0 0 0 0 0"},
        {Builder::HeroSaveAIStrategy(1, 2, 3, 4, 5).get(), "HeroSaveAIStrategy 1 2 3 4 5"},
        {Builder::LevelUpHero(101, {{43, 2}}).get(), "HeroLevelUp 101 0 0 0 0 43:2"},
        {Builder::EquipBatchSplit({{7, 0}}).get(), "EquipBatchSplit 0 0 0 0 0 7:0"},
        {Builder::CodeExchange("gift").get(), "GetGiftByCode 0 0 0 0 0 gift"},
        {Builder::FriendAgree(1LL << 40).get(), "FriendAgree 0 0 0 0 0 long 1099511627776"},
        {Builder::Equip(5, {"a", "b", "c", "d"}).get(), "Equip 5 0 0 0 0 a b c"},
        {Builder::SaveGuideNovice({8, 9, 8}).get(), "SaveGuideNovice 0 0 0 0 0 8:1 9:1"},
        {Builder::AgreeCharge(2).get(), "SaveStepId -37 2 0 0 0"},
        {Builder::CreateBattle4FC().get(), "CreateBattle4FC 3 0 0 0 0 long 1099511627776"},
        {Builder::CreateBattle4SpaceBase().get(), "CreateBattle4SpaceBase 210 0 0 0 0 long 1099511627776"},
    };
    for (auto& [request, slots] : cases) {
        ASSERT_TRUE(request) << slots;
        EXPECT_EQ(Slots(*request->Req), slots);
    }
    EXPECT_EQ(Builder::FriendAgree(5), nullptr); // one waits already
    EXPECT_TRUE(CSBehaviour::Instance()->isRequesting());
    CSBehaviour::Instance()->Connect("127.0.0.1", 9, "token", true);
    EXPECT_NE(Builder::FriendAgree(5), nullptr); // the new session's queue is empty
}

} // namespace
