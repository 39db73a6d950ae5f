// What the player owns, as the game server reports it.
#pragma once
#include "game/net/wire/Record.h"

namespace Tolvan::W5::Common {

// The player's account.
struct ProtoUser {
    int64_t Id = 0;
    ObjectStatus Status = ObjectStatus::Default;
    int Level = 0, Exp = 0;
    int VIPLevel = 0, VIPExp = 0;
    int HeadIcon = 0;
    std::optional<std::string> Name, SId;
    int StigmataTimes = 0, MetaphysicsTimes = 0;
    int SignInDays = 0;
    int SignInRewardDay = 0; // the last day whose reward was taken
    int FCTimes = 0;
    int StepId = 0;
    int Belt = 0; // a BeltRank

    struct Wire;
};
struct ProtoUser::Wire : Fields<Tag<1, &ProtoUser::Id>, Tag<2, &ProtoUser::Status>, Tag<3, &ProtoUser::Level>,
                                Tag<4, &ProtoUser::Exp>, Tag<5, &ProtoUser::VIPLevel>, Tag<6, &ProtoUser::VIPExp>,
                                Tag<7, &ProtoUser::HeadIcon>, Tag<14, &ProtoUser::Name>, Tag<15, &ProtoUser::SId>,
                                Tag<17, &ProtoUser::StigmataTimes>, Tag<19, &ProtoUser::MetaphysicsTimes>,
                                Tag<20, &ProtoUser::SignInDays>, Tag<21, &ProtoUser::SignInRewardDay>,
                                Tag<22, &ProtoUser::FCTimes>, Tag<23, &ProtoUser::StepId>, Tag<24, &ProtoUser::Belt>> {
};

struct ProtoHero {
    int Id = 0; // its actor row
    ObjectStatus Status = ObjectStatus::Default;
    int Level = 0, Exp = 0, Star = 0;
    int Weapon = 0;                                 // a weapon row
    std::optional<std::string> Armor, Belt, Emblem; // ids of the pieces it wears
    int Talent = 0, Suit = 0;
    int FashionId = 0;
    int Strategy = 0; // its plans, packed as in OpInfo::AIStrategy
    int Hole1StigmataId = 0, Hole2StigmataId = 0, Hole3StigmataId = 0;
    int Hole4StigmataId = 0, Hole5StigmataId = 0, Hole6StigmataId = 0;

    struct Wire;
};
struct ProtoHero::Wire
    : Fields<Tag<1, &ProtoHero::Id>, Tag<2, &ProtoHero::Status>, Tag<3, &ProtoHero::Level>, Tag<4, &ProtoHero::Exp>,
             Tag<5, &ProtoHero::Star>, Tag<8, &ProtoHero::Weapon>, Tag<9, &ProtoHero::Armor>, Tag<10, &ProtoHero::Belt>,
             Tag<11, &ProtoHero::Emblem>, Tag<12, &ProtoHero::Talent>, Tag<13, &ProtoHero::Suit>,
             Tag<14, &ProtoHero::FashionId>, Tag<15, &ProtoHero::Strategy>, Tag<21, &ProtoHero::Hole1StigmataId>,
             Tag<22, &ProtoHero::Hole2StigmataId>, Tag<23, &ProtoHero::Hole3StigmataId>,
             Tag<24, &ProtoHero::Hole4StigmataId>, Tag<25, &ProtoHero::Hole5StigmataId>,
             Tag<26, &ProtoHero::Hole6StigmataId>> {};

// A stack of equal things. A count of 0 means that the stack is gone.
struct ProtoItem {
    int Id = 0; // a row of the item, stigmata or head icon table
    ObjectStatus Status = ObjectStatus::Default;
    int Count = 0;

    struct Wire;
};
struct ProtoItem::Wire : Fields<Tag<1, &ProtoItem::Id>, Tag<2, &ProtoItem::Status>, Tag<3, &ProtoItem::Count>> {};

struct ProtoWeapon {
    int Id = 0; // its row: a player has at most one of each
    ObjectStatus Status = ObjectStatus::Default;
    int Level = 0, Exp = 0, SkillLevel = 0;

    struct Wire;
};
struct ProtoWeapon::Wire : Fields<Tag<1, &ProtoWeapon::Id>, Tag<2, &ProtoWeapon::Status>, Tag<3, &ProtoWeapon::Level>,
                                  Tag<4, &ProtoWeapon::Exp>, Tag<5, &ProtoWeapon::SkillLevel>> {};

struct ProtoEquipment {
    std::optional<std::string> Id; // this particular piece's
    ObjectStatus Status = ObjectStatus::Default;
    int EquipmentId = 0; // its row
    int HeroId = 0;      // who wears it
    int State = 0;       // an EquipState
    int Level = 0;

    struct Wire;
};
struct ProtoEquipment::Wire
    : Fields<Tag<1, &ProtoEquipment::Id>, Tag<2, &ProtoEquipment::Status>, Tag<3, &ProtoEquipment::EquipmentId>,
             Tag<4, &ProtoEquipment::HeroId>, Tag<5, &ProtoEquipment::State>, Tag<6, &ProtoEquipment::Level>> {};

struct ProtoFashion {
    int Id = 0;
    ObjectStatus Status = ObjectStatus::Default;

    struct Wire;
};
struct ProtoFashion::Wire : Fields<Tag<1, &ProtoFashion::Id>, Tag<2, &ProtoFashion::Status>> {};

struct ProtoTeam {
    int Id = 0;
    ObjectStatus Status = ObjectStatus::Default;
    int Hero1 = 0, Hero2 = 0, Hero3 = 0, Hero4 = 0; // 0 means an empty place

    struct Wire;
};
struct ProtoTeam::Wire : Fields<Tag<1, &ProtoTeam::Id>, Tag<2, &ProtoTeam::Status>, Tag<3, &ProtoTeam::Hero1>,
                                Tag<4, &ProtoTeam::Hero2>, Tag<5, &ProtoTeam::Hero3>, Tag<6, &ProtoTeam::Hero4>> {};

// One thing that the player just received, for the reward screens.
struct ProtoViewItem {
    int Id = 0; // any row that can be received
    ObjectStatus Status = ObjectStatus::Default;
    int Count = 0;
    OriginType Origin = OriginType::None;
    std::optional<std::string> S_0; // a piece of equipment's own id; missing for all other things
    int OriginID = 0;               // the box that it came from

    struct Wire;
};
struct ProtoViewItem::Wire
    : Fields<Tag<1, &ProtoViewItem::Id>, Tag<2, &ProtoViewItem::Status>, Tag<3, &ProtoViewItem::Count>,
             Tag<4, &ProtoViewItem::Origin>, Tag<5, &ProtoViewItem::S_0>, Tag<6, &ProtoViewItem::OriginID>> {};

// Not used in any message yet.
struct ProtoTalent {
    int Id = 0;
    ObjectStatus Status = ObjectStatus::Default;
    TalentState State = TalentState::Locked;
    int Level = 0;

    struct Wire;
};
struct ProtoTalent::Wire : MEMBERS(ProtoTalent, Id, Status, State, Level) {};

} // namespace Tolvan::W5::Common
