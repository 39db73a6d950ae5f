// Other players, and the modes that are played against them or with their help.
#pragma once
#include "game/net/wire/Record.h"

namespace Tolvan::W5::Common {

struct ProtoEquipment;
struct ProtoHero;
struct ProtoWeapon;

struct ProtoFriend {
    int64_t Id = 0;
    ObjectStatus Status = ObjectStatus::Default;
    std::optional<std::string> Name;
    int64_t LoginAt = 0; // ticks of a DateTime
    int Times = 0;
    FriendState State = FriendState::Temp;
    int HeadIcon = 0;
    int Level = 0;
    int HeroID = 0, HeroStar = 0, HeroFashion = 0; // shown on the friend's card

    engine::DateTime LastLoginTime() const;

    struct Wire;
};
struct ProtoFriend::Wire
    : Fields<Tag<1, &ProtoFriend::Id>, Tag<2, &ProtoFriend::Status>, Tag<3, &ProtoFriend::Name>,
             Tag<4, &ProtoFriend::LoginAt>, Tag<5, &ProtoFriend::Times>, Tag<6, &ProtoFriend::State>,
             Tag<7, &ProtoFriend::HeadIcon>, Tag<8, &ProtoFriend::Level>, Tag<10, &ProtoFriend::HeroID>,
             Tag<11, &ProtoFriend::HeroStar>, Tag<12, &ProtoFriend::HeroFashion>> {};

struct ProtoRank {
    int64_t PlayerId = 0;
    std::optional<std::string> Name;
    int Level = 0;
    int Belt = 0; // a BeltRank
    int Score = 0;
    int Rank = 0;
    int HeadIcon = 0;
    int WinningStreak = 0;
    int MaxRank = 0, MaxBelt = 0; // the best so far
    int ExamTimes = 0;            // attempts left
    int NameId = 0;               // a word to show instead of the name

    struct Wire;
};
struct ProtoRank::Wire
    : Fields<Tag<1, &ProtoRank::PlayerId>, Tag<2, &ProtoRank::Name>, Tag<3, &ProtoRank::Level>,
             Tag<4, &ProtoRank::Belt>, Tag<5, &ProtoRank::Score>, Tag<6, &ProtoRank::Rank>,
             Tag<7, &ProtoRank::HeadIcon>, Tag<8, &ProtoRank::WinningStreak>, Tag<9, &ProtoRank::MaxRank>,
             Tag<10, &ProtoRank::MaxBelt>, Tag<11, &ProtoRank::ExamTimes>, Tag<12, &ProtoRank::NameId>> {};

struct ProtoRival {
    int64_t Id = 0;
    int Level = 0;
    int HeadIcon = 0;
    std::optional<std::string> Name;
    std::vector<int> HeroLocs; // heroes at the four positions, 0 for an empty one
    int NameId = 0;            // a word to show instead of the name
    OrderedMap<int, Ptr<ProtoHero>> Heros;
    OrderedMap<int, Ptr<ProtoWeapon>> Weapons;
    OrderedMap<std::string, Ptr<ProtoEquipment>> Equips;

    struct Wire;
};
struct ProtoRival::Wire
    : Fields<Tag<1, &ProtoRival::Id>, Tag<2, &ProtoRival::Level>, Tag<3, &ProtoRival::HeadIcon>,
             Tag<4, &ProtoRival::Name>, Tag<5, &ProtoRival::HeroLocs>, Tag<6, &ProtoRival::NameId>,
             Tag<10, &ProtoRival::Heros>, Tag<11, &ProtoRival::Weapons>, Tag<13, &ProtoRival::Equips>> {};

// A mission in which friends help each other.
struct ProtoCarnival {
    int Id = 0;
    ObjectStatus Status = ObjectStatus::Default;
    CarnivalState State = CarnivalState::Emergency;
    int SectionId = 0;
    engine::DateTime Time; // when help was asked for
    int64_t Level = 0;
    int Belt = 0;
    int64_t FriendId = 0;
    std::optional<std::string> FriendName;
    int HeadIcon = 0;

    struct Wire;
};
struct ProtoCarnival::Wire
    : Fields<Tag<1, &ProtoCarnival::Id>, Tag<2, &ProtoCarnival::Status>, Tag<3, &ProtoCarnival::State>,
             Tag<4, &ProtoCarnival::SectionId>, Tag<5, &ProtoCarnival::Time>, Tag<6, &ProtoCarnival::Level>,
             Tag<7, &ProtoCarnival::Belt>, Tag<10, &ProtoCarnival::FriendId>, Tag<11, &ProtoCarnival::FriendName>,
             Tag<12, &ProtoCarnival::HeadIcon>> {};

struct ProtoFC {
    int64_t Id = 0;
    ObjectStatus Status = ObjectStatus::Default;
    std::optional<std::string> Position;
    int Progress = 0;
    bool IsReceived = false;                       // the reward for clearing all missions was taken
    OrderedMap<int, Ptr<ProtoCarnival>> Carnivals; // the player's own
    std::vector<Ptr<ProtoCarnival>> AllyList;      // those of friends who ask for help

    struct Wire;
};
struct ProtoFC::Wire
    : Fields<Tag<1, &ProtoFC::Id>, Tag<2, &ProtoFC::Status>, Tag<3, &ProtoFC::Position>, Tag<4, &ProtoFC::Progress>,
             Tag<5, &ProtoFC::IsReceived>, Tag<10, &ProtoFC::Carnivals>, Tag<11, &ProtoFC::AllyList>> {};

struct ProtoExploreFloorOption {
    int ID = 0;
    int Index = 0;
    int HeroID = 0;
    int OptionID = 0;

    struct Wire;
};
struct ProtoExploreFloorOption::Wire
    : Fields<Tag<1, &ProtoExploreFloorOption::ID>, Tag<2, &ProtoExploreFloorOption::Index>,
             Tag<3, &ProtoExploreFloorOption::HeroID>, Tag<4, &ProtoExploreFloorOption::OptionID>> {};

struct ProtoExploreFloorHero {
    int HeroID = 0;
    int Index = 0;
    int WeaponID = 0;
    int ActiveSkillID = 0; // replaces the hero's unique skill
    std::vector<int> PassiveSkillIDList;

    struct Wire;
};
struct ProtoExploreFloorHero::Wire
    : Fields<Tag<1, &ProtoExploreFloorHero::HeroID>, Tag<2, &ProtoExploreFloorHero::Index>,
             Tag<3, &ProtoExploreFloorHero::WeaponID>, Tag<4, &ProtoExploreFloorHero::ActiveSkillID>,
             Tag<5, &ProtoExploreFloorHero::PassiveSkillIDList>> {};

// The exploration, floor by floor.
struct ProtoExploreFloor {
    int64_t PlayerID = 0;
    int Status = 0; // an ExploreFloorState
    int Floor = 0;
    std::vector<Ptr<ProtoExploreFloorOption>> Options;
    int SectionID = 0;
    OrderedMap<int, Ptr<ProtoExploreFloorHero>> Heros; // by position
    int MaxFloor = 0;
    int Times = 0; // free runs left
    int ConfID = 0;
    int RefreshTimes = 0;

    struct Wire;
};
struct ProtoExploreFloor::Wire : Fields<Tag<1, &ProtoExploreFloor::PlayerID>, Tag<2, &ProtoExploreFloor::Status>,
                                        Tag<3, &ProtoExploreFloor::Floor>, Tag<4, &ProtoExploreFloor::Options>,
                                        Tag<5, &ProtoExploreFloor::SectionID>, Tag<6, &ProtoExploreFloor::Heros>,
                                        Tag<7, &ProtoExploreFloor::MaxFloor>, Tag<8, &ProtoExploreFloor::Times>,
                                        Tag<9, &ProtoExploreFloor::ConfID>, Tag<10, &ProtoExploreFloor::RefreshTimes>> {
};

// Players who fight together. Not used in any message yet.
struct ProtoCar {
    CarGearState State = CarGearState::Default;
    ObjectStatus Status = ObjectStatus::Default;
    int64_t DriverId = 0;
    std::optional<std::string> DriverName;
    int DriverHeroId = 0;
    int64_t SiteId1 = 0;
    std::optional<std::string> SiteName1;
    int SiteHeroId1 = 0;
    int64_t SiteId2 = 0;
    std::optional<std::string> SiteName2;
    int SiteHeroId2 = 0;
    int64_t SiteId3 = 0;
    std::optional<std::string> SiteName3;
    int SiteHeroId3 = 0;

    struct Wire;
};
struct ProtoCar::Wire
    : Fields<Tag<1, &ProtoCar::State>, Tag<2, &ProtoCar::Status>, Tag<3, &ProtoCar::DriverId>,
             Tag<4, &ProtoCar::DriverName>, Tag<5, &ProtoCar::DriverHeroId>, Tag<6, &ProtoCar::SiteId1>,
             Tag<7, &ProtoCar::SiteName1>, Tag<8, &ProtoCar::SiteHeroId1>, Tag<9, &ProtoCar::SiteId2>,
             Tag<10, &ProtoCar::SiteName2>, Tag<11, &ProtoCar::SiteHeroId2>, Tag<12, &ProtoCar::SiteId3>,
             Tag<13, &ProtoCar::SiteName3>, Tag<14, &ProtoCar::SiteHeroId3>> {};

} // namespace Tolvan::W5::Common
