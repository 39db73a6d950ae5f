#include "game/net/ProtocolGame_SendRequest.h"

#include "engine/io/Device.h"
#include "engine/io/Preferences.h"
#include "engine/script/Hook.h"
#include "game/assets/bundles/AssetVersionManager.h"
#include "game/data/DataCache.h"
#include "game/facade/Tol.h"
#include "game/net/CSBehaviour.h"
#include "game/net/wire/BattleRecords.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"

#include <charconv>

namespace Tolvan::W5::Net {
using Common::OperationCode;
using Builder = ProtocolGame_SendRequest;

static Ptr<OpInfo> Operation(OperationCode code) {
    auto record = engine::New<OpInfo>();
    record->OpCode = code;
    return record;
}

// Each argument goes into the next free slot of its kind.
static Ptr<Request> Ask(OperationCode code, const auto&... arguments) {
    auto record = Operation(code);
    int* numbers[] = {&record->Int32_0, &record->Int32_1, &record->Int32_2, &record->Int32_3, &record->Int32_4};
    int number = 0;
    auto put = [&]<class T>(const T& argument) {
        if constexpr (std::is_same_v<T, int>)
            *numbers[number++] = argument;
        else if constexpr (std::is_same_v<T, int64_t>)
            record->Int64_0 = argument;
        else if constexpr (std::is_same_v<T, std::string>)
            record->S_0 = argument;
        else
            record->DictI32 = argument;
    };
    (put(arguments), ...);
    return CSBehaviour::Instance()->RequestOp(record);
}

#define REQUEST(Name, Code, Parameters, ...)                                                                           \
    Ptr<Request> Builder::Name Parameters {                                                                            \
        HOOK_RETURN(__VA_ARGS__);                                                                                      \
        return Ask(OperationCode::Code __VA_OPT__(, ) __VA_ARGS__);                                                    \
    }

REQUEST(SetNickName, SetNickName, (const std::string& name), name)
REQUEST(SetHeadIcon, SetHeadIcon, (int icon), icon)
REQUEST(ChargeEnergy, ChargeEnergy, (int purchase), purchase)
REQUEST(AutoSignIn, SignIn, ())
REQUEST(GetTotalReward, GetSignInReward, (int checkin), checkin)
REQUEST(SignInHolidays, SignInHolidays, (int activityDetail), activityDetail)
REQUEST(GetMails, GetMails, ())
REQUEST(GetMailOlds, GetMailOlds, ())
REQUEST(MailGetReward, MailGetReward, (const std::string& mail), mail)
REQUEST(CodeExchange, GetGiftByCode, (const std::string& giftCode), giftCode)
REQUEST(QuestGetReward, QuestGetReward, (int quest), quest)
REQUEST(GetActivities, GetActivities, ())
REQUEST(GetActivitySubReward, GetActivitySubReward, (int activityDetail), activityDetail)

REQUEST(UnlockHero, UnlockHero, (int hero), hero)
REQUEST(LevelUpHero, HeroLevelUp, (int hero, const Counts& items), hero, items)
REQUEST(StarUpHero, HeroStarUp, (int hero), hero)
REQUEST(WearFashion, EquipFashion, (int outfit), outfit)
REQUEST(UnlockFashion, UnlockFashion, (int outfit), outfit)
REQUEST(HeroSaveAIStrategy, HeroSaveAIStrategy, (int actor, int team, int attack, int defence, int uniqueSkill), actor,
        team, attack, defence, uniqueSkill)
REQUEST(GetTeam, GetTeams, ())
REQUEST(SaveTeam, SaveTeam, (int team, int hero1, int hero2, int hero3, int hero4), team, hero1, hero2, hero3, hero4)

REQUEST(SwitchWeapon, SwitchWeapon, (int weapon), weapon)
REQUEST(WeaponForge, WeaponForge, (int weapon), weapon)
REQUEST(UpgradeWeapon, WeaponUpgrade, (int weapon), weapon)
REQUEST(WeaponReset, WeaponReset, (int weapon), weapon)
REQUEST(ForgeEquip, EquipForge, (int equipment), equipment)
REQUEST(EquipUpgrade, EquipUpgrade, (const std::string& piece), piece)
REQUEST(RaiseEquip, EquipRefresh, (const std::string& piece), piece)
REQUEST(EquipLockUnlock, EquipLockUnlock, (const std::string& piece), piece)
REQUEST(EquipSplit, EquipSplit, (const std::string& piece), piece)
REQUEST(EquipBatchSplit, EquipBatchSplit, (const Counts& pieces), pieces)
REQUEST(EquipExpand, EquipExpand, ())
REQUEST(StigmaLoadAndUnload, StigmataLoadAndUnload, (int hero, const Counts& marks), hero, marks)
REQUEST(UpgradeStigma, StigmataUpgrade, (int hero, int hole), hero, hole)
REQUEST(StigmataCompound, StigmataCompound, (int item, int count), item, count)
REQUEST(StigmataSplit, StigmataSplit, (int item, int count), item, count)

REQUEST(GetSections, GetSections, (int chapter), chapter)
REQUEST(ChapterRead, ChapterRead, (int chapter), chapter)
REQUEST(GetChapterBoxReward, GetChapterBoxReward, (int chapter, int box), chapter, box)
REQUEST(SweepBattle, SweepBattle, (int section), section)
REQUEST(CreateBattle, CreateBattle, (int chapter, int section), chapter, section)

REQUEST(GetShops, GetShops, ())
REQUEST(GetShop4Box, GetShop4Box, ())
REQUEST(Shopping, Shopping, (int shop, int position, int count), shop, position, count)
REQUEST(ShopRefresh, ShopRefresh, (int shop), shop)
REQUEST(OpenMisBox, OpenBox, (int box, int count), box, count)
REQUEST(CostAKey, CostAKey, (int key), key)
REQUEST(DestroyKey, DestroyKey, (int key), key)
REQUEST(GetRecharges, GetCharges, ())
REQUEST(CreateChargeOrder, CreateOrder, (int recharge), recharge)

REQUEST(GetFriends, GetFriends, ())
REQUEST(FriendFind, FriendFind, (const std::string& typed), typed)
REQUEST(FriendRequest, FriendRequest, (int64_t player), player)
REQUEST(FriendAgree, FriendAgree, (int64_t player), player)
REQUEST(FriendReject, FriendReject, (int64_t player), player)
REQUEST(FriendDelete, FriendDelete, (int64_t player), player)
REQUEST(FriendRecommend, FriendRecommend, (int64_t self), self)
REQUEST(FriendChallenge, FriendChallenge, (int64_t player), player)
REQUEST(CreateBatle4Friend, CreateBattle4Friend, (int64_t player), player)

REQUEST(SpaceBaseGet, SpaceBaseGet, ())
REQUEST(SpaceBaseRefresh, SpaceBaseRefresh, ())
REQUEST(SpaceBaseGetReward, SpaceBaseGetReward, ())

REQUEST(GetExam, GetExam, (int64_t player), player)
REQUEST(GetExamMyGroupRank, GetExamMyGroupRank, ())
REQUEST(GetExamTotalRank, GetExamTotalRank, ())
REQUEST(GetExamFriendRank, GetExamFriendRank, ())
REQUEST(CreateBatle4Exam, CreateBatle4Exam, ())

REQUEST(ExploreFloorGet, ExploreFloorGet, ())
REQUEST(ExploreFloorEnter, ExploreFloorEnter, ())
REQUEST(ExploreFloorChoose, ExploreFloorChoose, (int option), option)
REQUEST(ExploreFloorSwapLocation, ExploreFloorSwapLocation, (int from, int to), from, to)
REQUEST(ExploreFloorRefresh, ExploreFloorRefresh, ())
REQUEST(ExploreFloorReward, ExploreFloorReward, ())
REQUEST(CreateBattle4ExploreFloor, CreateBattle4ExploreFloor, ())

Ptr<Request> Builder::AgreeCharge(int level) {
    HOOK_RETURN(level);
    return Ask(OperationCode::SaveStepId, Tolvan::W5::Common::AgeStep, level);
}

Ptr<Request> Builder::SaveGuideNovice(const std::vector<int>& groups) {
    HOOK_RETURN(groups);
    Counts done;
    for (int group : groups) done[group] = 1;
    return Ask(OperationCode::SaveGuideNovice, done);
}

Ptr<Request> Builder::CreateBattle4FC() {
    HOOK_RETURN();
    auto& chosen = *Tol::inst().dataCache;
    return Ask(OperationCode::CreateBattle4FC, chosen.m_supportIndex, chosen.m_currentFriendId);
}

Ptr<Request> Builder::CreateBattle4SpaceBase() {
    HOOK_RETURN();
    auto& chosen = *Tol::inst().dataCache;
    return Ask(OperationCode::CreateBattle4SpaceBase, chosen.missionID, chosen.m_currentFriendId);
}

Ptr<Request> Builder::Equip(int hero, const std::vector<std::string>& pieces) {
    HOOK_RETURN(hero, pieces);
    auto record = Operation(OperationCode::Equip);
    record->Int32_0 = hero;
    std::optional<std::string>* slots[] = {&record->S_0, &record->S_1, &record->S_2};
    for (size_t i = 0; i < std::min(pieces.size(), std::size(slots)); ++i) *slots[i] = pieces[i];
    return CSBehaviour::Instance()->RequestOp(record);
}

Ptr<Request> Builder::CloseBattle(Ptr<Common::ProtoBattleResult> result) {
    HOOK_RETURN(result);
    auto record = Operation(OperationCode::CloseBattle);
    record->BattleReslut = result;
    return CSBehaviour::Instance()->RequestOp(record);
}

Ptr<Request> Builder::Login(NetworkCenter& session) {
    HOOK_RETURN(&session);
    auto record = Operation(OperationCode::Login);
    record->S_0 = engine::ThisDevice().model;
    return session.Send(record);
}

Ptr<Request> Builder::Ping(NetworkCenter& session) {
    HOOK_RETURN(&session);
    auto record = Operation(OperationCode::Ping);
    record->Int32_0 = VersionToInt32(engine::ThisDevice().applicationVersion);
    record->Int32_1 = VersionToInt32(engine::Preferences::GetText(AssetVersionManager::SavedKey, "0.0.0.0"));
    return session.Send(record);
}

int Builder::VersionToInt32(std::string_view version) {
    HOOK_RETURN(version);
    int parts[4] = {0, 0, -1, -1}, count = 0;
    for (const char *at = version.data(), *end = at + version.size();;) {
        if (count == 4) return 0;
        auto [next, error] = std::from_chars(at, end, parts[count++]);
        if (error != std::errc() || parts[count - 1] < 0) return 0;
        if (next == end) break;
        if (*next != '.') return 0;
        at = next + 1;
    }
    if (count < 2) return 0;
    return int(uint32_t(parts[0]) * 0x1000000 + uint32_t(parts[1]) * 0x10000 + uint32_t(parts[2]));
}

} // namespace Tolvan::W5::Net
