// The client's copy of everything that the game server reports about the player. Each message is merged into it before
// any screen gets the answer. Screens read its members, and ask it for all that follows from them and the tables.
//
//   DataCenter::Instance()->User->Level
//   DataCenter::Instance()->GetXCount(43000001, false)
#pragma once
#include "engine/base/DateTime.h"
#include "game/config/DataEnum.h"
#include "game/data/HeroInfo.h"
#include "game/framework/core/SingletonBehaviour.h"

#include <queue>

class UserInfo;
struct CostData;
struct HeadiconData;
struct TaskData;

namespace Tolvan::W5::Common {
struct OpInfo;
struct ProtoActivity;
struct ProtoChapter;
struct ProtoCharge;
struct ProtoEquipment;
struct ProtoExploreFloor;
struct ProtoFashion;
struct ProtoFC;
struct ProtoFriend;
struct ProtoItem;
struct ProtoMail;
struct ProtoMsg;
struct ProtoQuest;
struct ProtoSection;
struct ProtoShop;
struct ProtoTeam;
struct ProtoWeapon;
} // namespace Tolvan::W5::Common
namespace Tolvan::W5::Net {
class Request;
}

class DataCenter : public SingletonBehaviour<DataCenter> {
public:
    using OpInfo = Tolvan::W5::Common::OpInfo;
    using ItemGroup = Tolvan::W5::Common::ItemGroup;
    using ProtoActivity = Tolvan::W5::Common::ProtoActivity;
    using ProtoChapter = Tolvan::W5::Common::ProtoChapter;
    using ProtoCharge = Tolvan::W5::Common::ProtoCharge;
    using ProtoEquipment = Tolvan::W5::Common::ProtoEquipment;
    using ProtoExploreFloor = Tolvan::W5::Common::ProtoExploreFloor;
    using ProtoFashion = Tolvan::W5::Common::ProtoFashion;
    using ProtoFC = Tolvan::W5::Common::ProtoFC;
    using ProtoFriend = Tolvan::W5::Common::ProtoFriend;
    using ProtoItem = Tolvan::W5::Common::ProtoItem;
    using ProtoMail = Tolvan::W5::Common::ProtoMail;
    using ProtoMsg = Tolvan::W5::Common::ProtoMsg;
    using ProtoQuest = Tolvan::W5::Common::ProtoQuest;
    using ProtoSection = Tolvan::W5::Common::ProtoSection;
    using ProtoShop = Tolvan::W5::Common::ProtoShop;
    using ProtoTeam = Tolvan::W5::Common::ProtoTeam;
    using ProtoWeapon = Tolvan::W5::Common::ProtoWeapon;
    using Request = Tolvan::W5::Net::Request;

    // Both are defined in the source file, although they are the defaults: otherwise every source that uses the
    // instance would compile them, which took 0.4 seconds each.
    DataCenter();
    ~DataCenter() override;

    // ---- what the player owns and has reached
    Ptr<UserInfo> User;                   // null before the login
    OrderedMap<int, Ptr<HeroInfo>> Heros; // all that exist, including locked ones; none are added after the start
    EquipDic Equips;
    WeaponDic Weapons; // including the first one of each hero, which may be locked
    OrderedMap<int, Ptr<ProtoChapter>> Chapters;
    OrderedMap<int, Ptr<ProtoSection>> Sections; // by mission
    OrderedMap<int, Ptr<ProtoTeam>> Teams;
    OrderedMap<int, Ptr<ProtoFashion>> Fashions;
    OrderedMap<int, Ptr<ProtoShop>> Shops;
    OrderedMap<int, Ptr<ProtoCharge>> Recharges;
    OrderedMap<ItemGroup, OrderedMap<int, Ptr<ProtoItem>>> ItemCache; // never with a count of 0
    OrderedMap<int, Ptr<ProtoQuest>> Quest;
    OrderedMap<std::string, Ptr<ProtoMail>> Mails;
    OrderedMap<int, int> sectionSnapshot; // the missions that are open: 1 for a cleared one
    OrderedMap<int64_t, Ptr<ProtoFriend>> friendDic;
    OrderedMap<int, int> GuideNoviceCache; // what the server knows about the guide's steps
    OrderedMap<int, Ptr<ProtoActivity>> Activities;
    OrderedMap<int, std::vector<Ptr<ProtoMsg>>> Msgs; // by type
    OrderedMap<int, int> VaryDic;                     // -27: how many mails are waiting
    OrderedMap<int, OrderedMap<int, int>> AIStrategy; // team, hero, and its plans in one number
    std::vector<std::pair<int, int>> HeroStateQueue;  // heroes and the stars they have just reached
    std::vector<int> RequestedSections;               // chapters whose sections are known
    std::vector<Ptr<ProtoItem>> boxlist;              // see RefreshBoxList
    std::vector<Ptr<ProtoCharge>> rechargelist;       // see RefreshRechargeList
    Ptr<ProtoExploreFloor> exploreFloor;              // null without a run
    Ptr<ProtoFC> FC;                                  // null until the server has sent it
    OrderedMap<int, int> TaskMissionDic;              // missions that a running quest asks for, and the quest
    engine::DateTime LocalServerTime;                 // the server's clock
    engine::DateTime EnergyNextTime;                  // when the next point of energy comes
    OrderedSet<int> CallHeroIDs;                      // heroes who are new

    // Called for every finished request, once its answer has been merged. Only tests listen to all of them: the game
    // waits for one code, with the method of the same name in BaseMono.
    Signal<Ptr<Request>> OnProccessRequestFinish;
    static void RegisterDataProccessCallBack(Action<Ptr<Request>> callback);
    static void UnRegisterDataProccessCallBack(const Action<Ptr<Request>>& callback);

    static int64_t UserId(); // 0 before the login
    void InitDataCenter();   // adds what everybody has before the login: locked heroes, their weapons, free outfits
    void ClearAll();         // forgets the player; the next one starts with an empty store

    // ---- merging. An error in a listener is logged, and stops nothing.
    void ProccessRequestRes(Ptr<OpInfo> info);
    void RequestCallback(Ptr<Request> req);
    static void MergeWeapon(WeaponDic& weapons, const OrderedMap<int, Ptr<ProtoWeapon>>& source);
    static Ptr<WeaponInfo> MergeWeapon(WeaponDic& weapons, const ProtoWeapon& record); // null without a row
    static void MergeEquip(EquipDic& equips, const OrderedMap<std::string, Ptr<ProtoEquipment>>& source);
    void MergeItem(const OrderedMap<int, Ptr<ProtoItem>>& source);
    void MergeSections(OrderedMap<int, Ptr<ProtoSection>>& sections, const OrderedMap<int, Ptr<ProtoSection>>& source);
    static bool MergeSectionSnapShot(OrderedMap<int, int>& snapshot, const OrderedMap<int, int>& source);
    // Recomputes the values of the heroes that the message concerns, and of those in `alsoAffected`.
    void UpdateHeroInfo(const OpInfo& info, const OrderedSet<int>& alsoAffected = {});
    void ConfirmCallHero(const OrderedSet<int>& heroes);
    static int HeroCallSort(std::pair<int, int> a, std::pair<int, int> b); // -1, 0 or 1: by hero, then by star

    // ---- counts
    int GetXCount(int id, bool total) const; // of anything that has a row; `total` counts marks in holes too
    template <class T> int GetCountByType() const { return CountOfTable(T::Kind); }
    std::pair<int, int> GetMaxHeroIDAndStart() const; // the strongest hero and its stars
    int GetHeroIntimacy(int heroId) const;

    // ---- room for equipment, which grows in steps
    std::vector<Ptr<CostData>> EquipMaxList();
    Ptr<CostData> CurrentEquipMax(); // null if the tables have no steps
    Ptr<CostData> NextEquipMax();    // the last one if there is no further step; null without steps
    bool EquipMaxHaveNext();
    int EquipMax();

    // ---- quests and missions
    bool IsHaveTaskMission() const;
    bool IsTaskMission(int missionId) const;
    bool IsTaskChapter(int chapterId) const;
    int OfferTaskId(int missionId) const; // the quest that leads to it; requires IsTaskMission
    bool CheckTaskState(const Ptr<TaskData>& task, int qs, bool checkShow) const; // qs: a QuestState
    bool CheckTaskStateByID(int taskID, int qs, bool checkShow) const;
    bool QuestHaveFinished(std::string_view displayPanels) const; // on one of these tabs: "1|2"
    bool IsSectionClear(int missionId) const;
    bool IsSectionOpening(int missionId) const;
    bool IsChapterDesc(int chapterID) const; // its introduction hasn't been read yet

    bool WeaponUnlock(int weaponId) const;
    int WeaponSkillLevel(int weaponId) const;
    Ptr<HeadiconData> HeadData() const;                // the player's portrait
    static Ptr<HeadiconData> HeadDataOf(int headIcon); // the default portrait if there is no row

    // ---- activities and messages
    bool IsActivityOpening(int activityID) const;
    bool IsActivityTypeOpening(int activityType) const;
    bool IsActivityOver() const;
    std::vector<Ptr<ProtoMsg>>* GetMsgsByType(int type); // null before the first one

    // ---- rebuilding lists
    void RefreshBoxList();
    int BoxSupplyTotalCount();
    void RefreshRechargeList(); // in the order of the shop

    // ---- plans of the computer player: attack, defence, unique skill
    OrderedMap<int, int> AIPlanDetailDic();
    static std::array<int, 3> GetDefaultAIPlan(int actorID);
    int GetHeroAIStrategy(int heroId, int team, int index);
    static int Array2AIStrategy(int a, int b, int c);

    void OnEnable() override;
    void OnDisable() override;

private:
    bool MergeVary(const Ptr<OpInfo>& info);
    void MergeViewItems(OpInfo& info);
    void RebuildTaskMissions();
    int CountOfTable(DataEnum kind) const;
    Routine StIenum(); // advances the server's clock

    static constexpr engine::Pause WaitOneSecond{engine::Pause::RealTime, 1};
    RoutineHandle serverienum;
    std::vector<Ptr<CostData>> p_equipMaxList;
    OrderedMap<int, int> p_AIPlanDetailDic;

public:
    using Private = MEMBERS(DataCenter, serverienum, p_equipMaxList, p_AIPlanDetailDic);
};

// How many the player has of anything that has a row. Marks only count while they are in the bag.
int Owned(int id);
