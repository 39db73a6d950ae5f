// The player's account: who they are, how far they have got, and the counts that the server keeps.
#pragma once
#include "game/Common.h"

namespace Tolvan::W5::Common {
struct ProtoUser;
}

class UserInfo {
public:
    UserInfo() = default;
    explicit UserInfo(const Tolvan::W5::Common::ProtoUser& info); // members that `info` lacks are 0

    int64_t Id = 0;
    std::string Name, SId;
    int Level = 0, Exp = 0;
    int VIPLevel = 0, VIPExp = 0;
    int HeadIcon = 0;
    int StigmataTimes = 0, MetaphysicsTimes = 0;
    int SignInDays = 0, SignInRewardDay = 0; // check-ins in this round; the last one whose reward was taken
    int FCTimes = 0, StepId = 0, ExamTimes = 0;
    int EquipMax = 0; // how often the storeroom was enlarged
    int Belt = 0;     // a BeltRank
    int ChargeTotalPerMonth = 0;
    int Age = 0; // as the player told the shop

    // How many of these items the player owns.
    int Coins() const;
    int Crystals() const;
    int Energy() const;

    void MergeVaryData(const OrderedMap<int, int>& dict); // new values by VaryType

    struct Members;
};
struct UserInfo::Members
    : MEMBERS(UserInfo, Id, Name, SId, Level, Exp, VIPLevel, VIPExp, HeadIcon, StigmataTimes, MetaphysicsTimes,
              SignInDays, SignInRewardDay, FCTimes, StepId, ExamTimes, EquipMax, Belt, ChargeTotalPerMonth, Age) {};
