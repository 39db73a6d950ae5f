// One message between client and game server, in either direction: a request, its answer, or a message that the server
// sends by itself. A request sets its code and the argument slots that its operation needs. An answer carries the
// serial number and the code of its request, and every record that changed, each complete and under its own id.
#pragma once
#include "game/net/wire/Record.h"

namespace Tolvan::W5::Common {

enum class OperationCode : int16_t; // in OperationCode.h

struct ProtoActivity;
struct ProtoBattleResult;
struct ProtoChapter;
struct ProtoCharge;
struct ProtoEquipment;
struct ProtoExploreFloor;
struct ProtoFashion;
struct ProtoFC;
struct ProtoFriend;
struct ProtoHero;
struct ProtoItem;
struct ProtoMail;
struct ProtoMailOld;
struct ProtoMsg;
struct ProtoQuest;
struct ProtoRank;
struct ProtoRival;
struct ProtoSection;
struct ProtoShop;
struct ProtoTeam;
struct ProtoUser;
struct ProtoViewItem;
struct ProtoWeapon;

struct OpInfo {
    uint32_t SerialNumber = 0; // 0 if the server sends it by itself
    OperationCode OpCode{};
    int ReturnCode = 0;    // an ErrorCode
    engine::DateTime Time; // in answers the server's clock
    std::optional<std::string> S_0, S_1, S_2;
    int Int32_0 = 0, Int32_1 = 0, Int32_2 = 0, Int32_3 = 0, Int32_4 = 0;
    int64_t Int64_0 = 0;
    OrderedMap<int, int> DictI32; // answer: a VaryType or the id of a table row, and its new value

    Ptr<ProtoBattleResult> BattleReslut;
    Ptr<ProtoFC> FC;
    Ptr<ProtoUser> User;
    OrderedMap<int, Ptr<ProtoHero>> Heros;
    OrderedMap<int, Ptr<ProtoItem>> Items;
    OrderedMap<int, Ptr<ProtoWeapon>> Weapons;
    OrderedMap<std::string, Ptr<ProtoEquipment>> Equiments;
    OrderedMap<std::string, Ptr<ProtoMail>> Mails;
    OrderedMap<int, Ptr<ProtoMailOld>> Olds;
    OrderedMap<int, Ptr<ProtoChapter>> Chapters;
    OrderedMap<int, Ptr<ProtoSection>> Sections;
    OrderedMap<int, Ptr<ProtoTeam>> Teams;
    std::vector<Ptr<ProtoViewItem>> ViewItems; // what the player just received, in order
    OrderedMap<int, Ptr<ProtoFashion>> Fashions;
    OrderedMap<int, Ptr<ProtoQuest>> Quests;
    OrderedMap<int, Ptr<ProtoShop>> Shops;
    OrderedMap<int, Ptr<ProtoCharge>> Charges;
    OrderedMap<int64_t, Ptr<ProtoFriend>> Friends;
    Ptr<ProtoRank> Exam; // the player's own rank
    Ptr<ProtoRival> Rival;
    OrderedMap<int64_t, Ptr<ProtoRank>> Ranks;
    OrderedMap<int, Ptr<ProtoActivity>> Activities;
    std::vector<Ptr<ProtoMsg>> Msgs;
    Ptr<ProtoExploreFloor> ExploreFloor;
    // Team, hero, and the hero's three plans for automatic play, a byte each: attack, defence, unique skill. 0 is the
    // hero's own plan.
    OrderedMap<int, OrderedMap<int, int>> AIStrategy;

    std::string ToString() const; // for the log

    struct Wire;
};
struct OpInfo::Wire
    : Fields<Tag<1, &OpInfo::SerialNumber>, Tag<2, &OpInfo::OpCode>, Tag<3, &OpInfo::ReturnCode>, Tag<4, &OpInfo::Time>,
             Tag<5, &OpInfo::S_0>, Tag<6, &OpInfo::Int32_0>, Tag<7, &OpInfo::Int32_1>, Tag<8, &OpInfo::Int32_2>,
             Tag<9, &OpInfo::Int32_3>, Tag<10, &OpInfo::Int32_4>, Tag<11, &OpInfo::Int64_0>, Tag<12, &OpInfo::S_1>,
             Tag<13, &OpInfo::S_2>, Tag<21, &OpInfo::DictI32>, Tag<30, &OpInfo::BattleReslut>, Tag<34, &OpInfo::FC>,
             Tag<35, &OpInfo::User>, Tag<37, &OpInfo::Heros>, Tag<38, &OpInfo::Items>, Tag<39, &OpInfo::Weapons>,
             Tag<40, &OpInfo::Equiments>, Tag<41, &OpInfo::Mails>, Tag<42, &OpInfo::Olds>, Tag<43, &OpInfo::Chapters>,
             Tag<44, &OpInfo::Sections>, Tag<45, &OpInfo::Teams>, Tag<46, &OpInfo::ViewItems>,
             Tag<48, &OpInfo::Fashions>, Tag<49, &OpInfo::Quests>, Tag<50, &OpInfo::Shops>, Tag<51, &OpInfo::Charges>,
             Tag<52, &OpInfo::Friends>, Tag<53, &OpInfo::Exam>, Tag<54, &OpInfo::Rival>, Tag<55, &OpInfo::Ranks>,
             Tag<56, &OpInfo::Activities>, Tag<57, &OpInfo::Msgs>, Tag<58, &OpInfo::ExploreFloor>,
             Tag<59, &OpInfo::AIStrategy>> {};

} // namespace Tolvan::W5::Common
