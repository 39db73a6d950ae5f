// Creates and queues the requests to the game server, one method per operation. They return null without a session, or
// while a request with the same code is waiting. Nothing is checked here: the server refuses what it must.
#pragma once
#include "engine/base/OrderedMap.h"
#include "game/net/Request.h"

#include <string_view>
#include <vector>

namespace Tolvan::W5::Common {
struct ProtoBattleResult;
}

namespace Tolvan::W5::Net {

class NetworkCenter;

class ProtocolGame_SendRequest {
public:
    using Result = Ptr<Request>;
    using Counts = engine::OrderedMap<int, int>;

    // ---- the player
    static Result SetNickName(const std::string& name);
    static Result SetHeadIcon(int icon);
    static Result SaveGuideNovice(const std::vector<int>& groups); // these guides are done
    static Result ChargeEnergy(int purchase);
    static Result AutoSignIn();
    static Result GetTotalReward(int checkin);
    static Result SignInHolidays(int activityDetail);
    static Result GetMails();
    static Result GetMailOlds();
    static Result MailGetReward(const std::string& mail);
    static Result CodeExchange(const std::string& giftCode);
    static Result QuestGetReward(int quest);
    static Result GetActivities();
    static Result GetActivitySubReward(int activityDetail);

    // ---- heroes and their plans
    static Result UnlockHero(int hero);
    static Result LevelUpHero(int hero, const Counts& items); // books of experience and how many of each
    static Result StarUpHero(int hero);
    static Result WearFashion(int outfit);
    static Result UnlockFashion(int outfit);
    static Result HeroSaveAIStrategy(int actor, int team, int attack, int defence, int uniqueSkill);
    static Result GetTeam();
    static Result SaveTeam(int team, int hero1, int hero2, int hero3, int hero4);

    // ---- what they wear
    static Result SwitchWeapon(int weapon);
    static Result WeaponForge(int weapon);
    static Result UpgradeWeapon(int weapon);
    static Result WeaponReset(int weapon);
    static Result Equip(int hero, const std::vector<std::string>& pieces); // at most three
    static Result ForgeEquip(int equipment);
    static Result EquipUpgrade(const std::string& piece);
    static Result RaiseEquip(const std::string& piece);
    static Result EquipLockUnlock(const std::string& piece);
    static Result EquipSplit(const std::string& piece);
    static Result EquipBatchSplit(const Counts& pieces); // the keys are the pieces' ids as numbers, the values 0
    static Result EquipExpand();
    static Result StigmaLoadAndUnload(int hero, const Counts& marks); // marks by hole (1, 2, 4, 8...); 0 empties it
    static Result UpgradeStigma(int hero, int hole);
    static Result StigmataCompound(int item, int count);
    static Result StigmataSplit(int item, int count);

    // ---- the campaign
    static Result GetSections(int chapter);
    static Result ChapterRead(int chapter);
    static Result GetChapterBoxReward(int chapter, int box);
    static Result SweepBattle(int section);
    static Result CreateBattle(int chapter, int section);
    static Result CloseBattle(Ptr<Common::ProtoBattleResult> result);

    // ---- shops
    static Result GetShops();
    static Result GetShop4Box();
    static Result Shopping(int shop, int position, int count);
    static Result ShopRefresh(int shop);
    static Result OpenMisBox(int box, int count);
    static Result CostAKey(int key);
    static Result DestroyKey(int key);
    static Result GetRecharges();
    static Result CreateChargeOrder(int recharge);
    static Result AgreeCharge(int level);

    // ---- friends, by their player id
    static Result GetFriends();
    static Result FriendFind(const std::string& typed);
    static Result FriendRequest(int64_t player);
    static Result FriendAgree(int64_t player);
    static Result FriendReject(int64_t player);
    static Result FriendDelete(int64_t player);
    static Result FriendRecommend(int64_t self);
    static Result FriendChallenge(int64_t player);
    static Result CreateBatle4Friend(int64_t player);

    // ---- missions with a friend's support. The friend and the place were chosen on the previous screen.
    static Result CreateBattle4FC();
    static Result SpaceBaseGet();
    static Result SpaceBaseRefresh();
    static Result SpaceBaseGetReward();
    static Result CreateBattle4SpaceBase();

    // ---- the ranked exam
    static Result GetExam(int64_t player);
    static Result GetExamMyGroupRank();
    static Result GetExamTotalRank();
    static Result GetExamFriendRank();
    static Result CreateBatle4Exam();

    // ---- the exploration
    static Result ExploreFloorGet();
    static Result ExploreFloorEnter();
    static Result ExploreFloorChoose(int option);
    static Result ExploreFloorSwapLocation(int from, int to);
    static Result ExploreFloorRefresh();
    static Result ExploreFloorReward();
    static Result CreateBattle4ExploreFloor();

    // The session queues these two by itself.
    static Result Login(NetworkCenter& session);
    static Result Ping(NetworkCenter& session);

    // "1.2.3" as one number, a byte for the first part and one for the second; 0 if the text isn't a version.
    static int VersionToInt32(std::string_view version);
};

} // namespace Tolvan::W5::Net
