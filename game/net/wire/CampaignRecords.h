// The player's progress and what is on offer: chapters, quests, activities, shops and mails.
#pragma once
#include "game/net/wire/Record.h"

namespace Tolvan::W5::Common {

struct ProtoChapter {
    int Id = 0;
    ObjectStatus Status = ObjectStatus::Default;
    int Progress = 0; // medals earned
    BoxState BoxStatus = BoxState::None;
    std::optional<std::string> URL1;
    std::optional<std::string> URL2; // a picture for the section screen
    engine::DateTime OpeningTime, Timeout;
    bool Readed = false; // its description has been read

    bool IsBoxReceived(int state) const; // a bit of BoxState

    struct Wire;
};
struct ProtoChapter::Wire
    : Fields<Tag<1, &ProtoChapter::Id>, Tag<2, &ProtoChapter::Status>, Tag<3, &ProtoChapter::Progress>,
             Tag<4, &ProtoChapter::BoxStatus>, Tag<5, &ProtoChapter::URL1>, Tag<6, &ProtoChapter::URL2>,
             Tag<9, &ProtoChapter::OpeningTime>, Tag<10, &ProtoChapter::Timeout>, Tag<11, &ProtoChapter::Readed>> {};

struct ProtoSection {
    int Id = 0; // its mission row
    ObjectStatus Status = ObjectStatus::Default;
    bool IsSweepingEnable = false;
    StarState StarStatus = StarState::None;
    engine::DateTime SweepingTimeout;

    bool IsStarTwinkling(int state) const; // a bit of StarState

    struct Wire;
};
struct ProtoSection::Wire
    : Fields<Tag<1, &ProtoSection::Id>, Tag<2, &ProtoSection::Status>, Tag<3, &ProtoSection::IsSweepingEnable>,
             Tag<4, &ProtoSection::StarStatus>, Tag<5, &ProtoSection::SweepingTimeout>> {};

struct ProtoQuest {
    int Id = 0;
    ObjectStatus Status = ObjectStatus::Default;
    int Process = 0;
    QuestState State = QuestState::InProcess;

    struct Wire;
};
struct ProtoQuest::Wire : Fields<Tag<1, &ProtoQuest::Id>, Tag<2, &ProtoQuest::Status>, Tag<3, &ProtoQuest::Process>,
                                 Tag<4, &ProtoQuest::State>> {};

struct ProtoActivitySub {
    int Id = 0;
    int State = 0; // a SignInHolidayType
    int64_t Process = 0;

    struct Wire;
};
struct ProtoActivitySub::Wire
    : Fields<Tag<1, &ProtoActivitySub::Id>, Tag<2, &ProtoActivitySub::State>, Tag<3, &ProtoActivitySub::Process>> {};

struct ProtoActivity {
    int Id = 0;
    ObjectStatus Status = ObjectStatus::Default;
    engine::DateTime OpenTime, CloseTime, PreOpenTime, PreCloseTime, Expire;
    int64_t I640 = 0; // its progress
    OrderedMap<int, Ptr<ProtoActivitySub>> Data;
    int I320 = 0; // the entry on offer now

    OrderedMap<int, int> ToDictonary() const; // the state of each entry

    struct Wire;
};
struct ProtoActivity::Wire
    : Fields<Tag<1, &ProtoActivity::Id>, Tag<2, &ProtoActivity::Status>, Tag<3, &ProtoActivity::OpenTime>,
             Tag<4, &ProtoActivity::CloseTime>, Tag<5, &ProtoActivity::PreOpenTime>,
             Tag<6, &ProtoActivity::PreCloseTime>, Tag<7, &ProtoActivity::Expire>, Tag<8, &ProtoActivity::I640>,
             Tag<9, &ProtoActivity::Data>, Tag<10, &ProtoActivity::I320>> {};

struct ProtoShop {
    int Id = 0;
    ObjectStatus Status = ObjectStatus::Default;
    bool IsTimeLimited = false;
    engine::DateTime OpeningDate;
    engine::DateTime ClosingDate; // when it closes or its goods change; not set means never
    OrderedMap<int, int> Records; // commodity row, and how many were bought
    int Times = 0;                // refreshes bought

    struct Wire;
};
struct ProtoShop::Wire : Fields<Tag<1, &ProtoShop::Id>, Tag<2, &ProtoShop::Status>, Tag<3, &ProtoShop::IsTimeLimited>,
                                Tag<4, &ProtoShop::OpeningDate>, Tag<5, &ProtoShop::ClosingDate>,
                                Tag<6, &ProtoShop::Records>, Tag<7, &ProtoShop::Times>> {};

struct ProtoCharge {
    int Id = 0;
    ObjectStatus Status = ObjectStatus::Default;
    int Times = 0;            // how often it was bought
    engine::DateTime Timeout; // when a bought offer expires

    bool IsFirst() const;

    struct Wire;
};
struct ProtoCharge::Wire : Fields<Tag<1, &ProtoCharge::Id>, Tag<2, &ProtoCharge::Status>, Tag<4, &ProtoCharge::Times>,
                                  Tag<5, &ProtoCharge::Timeout>> {};

struct ProtoMail {
    std::optional<std::string> Id;
    ObjectStatus Status = ObjectStatus::Default;
    int TemplateId = 0;
    int ItemId = 0, Count = 0;
    std::optional<std::string> CreateAt;

    struct Wire;
};
struct ProtoMail::Wire : Fields<Tag<1, &ProtoMail::Id>, Tag<2, &ProtoMail::Status>, Tag<3, &ProtoMail::TemplateId>,
                                Tag<4, &ProtoMail::ItemId>, Tag<5, &ProtoMail::Count>, Tag<6, &ProtoMail::CreateAt>> {};

// A mail that has been dealt with.
struct ProtoMailOld {
    int Id = 0;
    ObjectStatus Status = ObjectStatus::Default;
    int TemplateId = 0;
    int ItemId = 0, Count = 0;
    engine::DateTime CreateAt;

    struct Wire;
};
struct ProtoMailOld::Wire
    : Fields<Tag<1, &ProtoMailOld::Id>, Tag<2, &ProtoMailOld::Status>, Tag<3, &ProtoMailOld::TemplateId>,
             Tag<4, &ProtoMailOld::ItemId>, Tag<5, &ProtoMailOld::Count>, Tag<6, &ProtoMailOld::CreateAt>> {};

// A notice or a line of chat.
struct ProtoMsg {
    enum Kind { Notice = 1, PlainNotice = 4 }; // a Notice has placeholders to fill

    int Type = 0;           // a Kind; all others are chat
    int I320 = 0;           // the notice's word id
    int I321 = 0, I322 = 0; // rows whose names it shows
    int64_t I640 = 0;
    std::optional<std::string> S0, W5;
    engine::DateTime Time; // of arrival; never sent

    struct Wire;
};
struct ProtoMsg::Wire
    : Fields<Tag<1, &ProtoMsg::Type>, Tag<2, &ProtoMsg::I320>, Tag<3, &ProtoMsg::I321>, Tag<4, &ProtoMsg::I322>,
             Tag<5, &ProtoMsg::I640>, Tag<6, &ProtoMsg::S0>, Tag<7, &ProtoMsg::W5>, Field<&ProtoMsg::Time>> {};

// What something costs. It is never sent.
struct Requirement {
    int Coins = 0, Honors = 0, Energy = 0, Crystals = 0, Honours = 0;
    int Contributions = 0, Friendship = 0, StigmataPoints = 0;
    OrderedMap<int, int> Items;

    struct Wire;
};
struct Requirement::Wire
    : MEMBERS(Requirement, Coins, Honors, Energy, Crystals, Honours, Contributions, Friendship, StigmataPoints, Items) {
};

} // namespace Tolvan::W5::Common
