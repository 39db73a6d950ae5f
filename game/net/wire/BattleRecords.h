// A battle's outcome, which is sent to the server, and the state of the running battle, which never leaves the client.
#pragma once
#include "game/net/wire/Record.h"

namespace Tolvan::W5::Common {

struct ProtoBattleResult {
    bool State = false;               // won
    std::vector<int> ChallengeIdList; // star challenges met for the first time
    OrderedMap<int, int> DestoryInfo; // boss part row, and how many of them were broken
    int RoundCount = 0;               // of all waves
    int AutoType = 0; // how auto play was last switched. 0: never; the first time: 2 on, 1 off; later: 3 on, 4 off

    struct Wire;
};
struct ProtoBattleResult::Wire : Fields<Tag<1, &ProtoBattleResult::State>, Tag<2, &ProtoBattleResult::ChallengeIdList>,
                                        Tag<3, &ProtoBattleResult::DestoryInfo>, Tag<4, &ProtoBattleResult::RoundCount>,
                                        Tag<5, &ProtoBattleResult::AutoType>> {};

struct BuffInfo {
    int Id = 0;
    float StartRound = 0, Duration = 0;
    int Overlying = 0;
    int RaiderId = 0, RaiderType = 0;
    int Group = 0;
    bool IsBuff = false;
    int UseNum = 0;
    int X = 0, Y = 0;

    struct Wire;
};
struct BuffInfo::Wire
    : MEMBERS(BuffInfo, Id, StartRound, Duration, Overlying, RaiderId, RaiderType, Group, IsBuff, UseNum, X, Y) {};

// A unit on the board. Rounds are half rounds.
struct FightUnit {
    int Id = 0;
    int HeroId = 0;
    int Type = 0;
    int ActorId1 = 0, ActorId2 = 0;
    int Weapon1 = 0, Weapon2 = 0;
    std::vector<Ptr<BuffInfo>> BuffList;
    int Lv = 0;
    int X = 0, Y = 0;
    float StartRound = 0, Duration = 0;
    int RandomPlus = 0; // its own position in the table of random numbers
    int Group = 0;      // 0 is the player's side
    int CdTime = 0;
    int ActionTimes = 0;
    int FashionId = 0;
    int ShieldValue = 0;
    int Hp = 0;
    int ExtraMaxHp = 0, ExtraAtk = 0, ExtraPdef = 0, ExtraMdef = 0;
    bool CurrentToRight = false;
    int KillerNewsId = 0;
    bool IsLive = false;
    int FirstHpZero = 0;
    int LastRaider = 0;

    struct Wire;
};
struct FightUnit::Wire
    : Fields<Tag<1, &FightUnit::Id>, Field<&FightUnit::HeroId>, Tag<2, &FightUnit::Type>, Tag<11, &FightUnit::ActorId1>,
             Tag<12, &FightUnit::ActorId2>, Tag<13, &FightUnit::Weapon1>, Tag<14, &FightUnit::Weapon2>,
             Tag<20, &FightUnit::BuffList>, Field<&FightUnit::Lv>, Field<&FightUnit::X>, Field<&FightUnit::Y>,
             Field<&FightUnit::StartRound>, Field<&FightUnit::Duration>, Field<&FightUnit::RandomPlus>,
             Field<&FightUnit::Group>, Field<&FightUnit::CdTime>, Field<&FightUnit::ActionTimes>,
             Field<&FightUnit::FashionId>, Field<&FightUnit::ShieldValue>, Field<&FightUnit::Hp>,
             Field<&FightUnit::ExtraMaxHp>, Field<&FightUnit::ExtraAtk>, Field<&FightUnit::ExtraPdef>,
             Field<&FightUnit::ExtraMdef>, Field<&FightUnit::CurrentToRight>, Field<&FightUnit::KillerNewsId>,
             Field<&FightUnit::IsLive>, Field<&FightUnit::FirstHpZero>, Field<&FightUnit::LastRaider>> {};

struct LandInfo {
    int Id = 0, Id2 = 0;
    float StartRound = 0, Duration = 0;
    int X = 0, Y = 0;
    int RandomPlus = 0;
    int Group = 0;

    struct Wire;
};
struct LandInfo::Wire : MEMBERS(LandInfo, Id, Id2, StartRound, Duration, X, Y, RandomPlus, Group) {};

struct PropInfo {
    int Id = 0;
    float StartRound = 0;
    float Duration = 0; // 0 when created: as long as its row says
    int X = 0, Y = 0;
    int RandomPlus = 0;
    int Group = 0;

    struct Wire;
};
struct PropInfo::Wire : MEMBERS(PropInfo, Id, StartRound, Duration, X, Y, RandomPlus, Group) {};

// The running battle.
struct ProtoCampaign {
    int Id = 0;
    std::vector<Ptr<FightUnit>> FightUnitList; // every unit created, living or dead
    std::vector<Ptr<LandInfo>> LandList;
    std::vector<Ptr<PropInfo>> propList;
    float Round = 0;
    int MissionId = 0;
    float Wave = 0;
    int ChaosId = 0;
    int RandomPlus = 0; // the battle's position in the table of random numbers
    int NextNewsId = 0; // the last id given out
    int MonitorId = 0;

    struct Wire;
};
struct ProtoCampaign::Wire
    : Fields<Field<&ProtoCampaign::Id>, Tag<1, &ProtoCampaign::FightUnitList>, Field<&ProtoCampaign::LandList>,
             Field<&ProtoCampaign::propList>, Field<&ProtoCampaign::Round>, Field<&ProtoCampaign::MissionId>,
             Field<&ProtoCampaign::Wave>, Field<&ProtoCampaign::ChaosId>, Field<&ProtoCampaign::RandomPlus>,
             Field<&ProtoCampaign::NextNewsId>, Field<&ProtoCampaign::MonitorId>> {};

struct ProtoActionInfo {
    int Id = 0; // of the unit
    int X = 0, Y = 0;
    int Skill = 0;
    int RandomId = 0;

    struct Wire;
};
struct ProtoActionInfo::Wire
    : Fields<Tag<1, &ProtoActionInfo::Id>, Tag<2, &ProtoActionInfo::X>, Tag<3, &ProtoActionInfo::Y>,
             Tag<4, &ProtoActionInfo::Skill>, Tag<5, &ProtoActionInfo::RandomId>> {};

struct ProtoBattlefield {};

} // namespace Tolvan::W5::Common
