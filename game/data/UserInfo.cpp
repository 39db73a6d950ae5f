#include "game/data/UserInfo.h"

#include "game/data/DataCenter.h"
#include "game/facade/Tol.h"
#include "game/net/wire/PlayerRecords.h"

using namespace Tolvan::W5::Common;

// Copies every member that has the same name in both records.
template <class From, class To> static void CopyShared(const From& from, To& to) {
    From::Wire::Each([&](auto source) {
        To::Members::Each([&](auto target) {
            if constexpr (source.name == target.name) {
                auto& value = from.*source.member;
                if constexpr (requires { value.value_or(""); })
                    to.*target.member = value.value_or("");
                else
                    to.*target.member = value;
            }
        });
    });
}

UserInfo::UserInfo(const ProtoUser& info) { CopyShared(info, *this); }

int UserInfo::Coins() const {
    HOOK_RETURN(this);
    return Owned(Tol::GoldId);
}
int UserInfo::Crystals() const {
    HOOK_RETURN(this);
    return Owned(Tol::CrystalID);
}
int UserInfo::Energy() const {
    HOOK_RETURN(this);
    return Owned(Tol::EnergyId);
}

void UserInfo::MergeVaryData(const OrderedMap<int, int>& dict) {
    HOOK(this, dict);
    static constexpr std::pair<int, int UserInfo::*> Fields[] = {
        {VaryType::StigmataTimes, &UserInfo::StigmataTimes},
        {VaryType::MetaphysicsTimes, &UserInfo::MetaphysicsTimes},
        {VaryType::Exp, &UserInfo::Exp},
        {VaryType::Level, &UserInfo::Level},
        {VaryType::FCTimes, &UserInfo::FCTimes},
        {VaryType::SignInDays, &UserInfo::SignInDays},
        {VaryType::SignInRewardDay, &UserInfo::SignInRewardDay},
        {VaryType::StepId, &UserInfo::StepId},
        {VaryType::ExamTimes, &UserInfo::ExamTimes},
        {VaryType::EquipMax, &UserInfo::EquipMax},
        {VaryType::ChargeTotalPerMonth, &UserInfo::ChargeTotalPerMonth},
        {VaryType::ChargeTips, &UserInfo::Age},
    };
    for (auto& [key, field] : Fields)
        if (auto told = dict.find(key); told != dict.end()) this->*field = told->second;
}
