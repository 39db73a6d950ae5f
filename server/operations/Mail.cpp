// Letters and gift codes.
#include "server/Mail.h"

#include "game/config/rows/ItemRows.h"
#include "game/config/rows/TextRows.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OperationCode.h"
#include "server/Doings.h"
#include "server/GameServer.h"
#include "server/web/OwnAccounts.h"

namespace server {
using namespace Tolvan::W5::Common;

static constexpr size_t KeptLetters = 200; // letters that are claimed, and as many that are overdue
static constexpr int DaysKept = 30;        // for which a letter waits; the word 80240002 tells the player
static constexpr int GiftText = 73000002;

struct PostBook {
    int letters = 0;                 // ever sent, to number them
    std::vector<int> rewards, codes; // the rows that the player has had
    engine::DateTime since;          // the player's first request
    std::vector<std::string> lapsed; // the last letters that nobody claimed in time
    using Wire = MEMBERS(PostBook, letters, rewards, codes, since, lapsed);
};

engine::DateTime FirstSeen(const Player& player) { return player.Kept<PostBook>().since; }

static void TellCount(Player& player, OpInfo& told) {
    told.DictI32[VaryType::Mails] = player.state.DictI32[VaryType::Mails] = int(player.state.Mails.size());
}

// An empty text sets no limit.
static bool IsBetween(engine::DateTime time, const std::string& first, const std::string& last) {
    engine::DateTime begin = time, end = time;
    engine::DateTime::Parse(first, begin);
    engine::DateTime::Parse(last, end);
    return begin <= time && time <= end;
}

static Ptr<ProtoMail> Gone(const std::string& id) {
    return engine::New<ProtoMail>({.Id = id, .Status = ObjectStatus::Deleted});
}

void TellLapsedMail(const Player& player, OpInfo& told) {
    for (auto& id : player.Kept<PostBook>().lapsed) told.Mails[id] = Gone(id);
}

void DropOldMail(const World& world, Player& player, OpInfo& told) {
    const auto& visits = player.Kept<QuestCalendar>();
    std::vector<std::string> lapsed;
    for (auto& [id, mail] : player.state.Mails) { // in the order in which they came
        const bool crowded = player.state.Mails.size() - lapsed.size() > KeptLetters;
        const int day = crowded ? world.clock.Today() : std::min(visits.day, visits.dayBefore);
        const engine::DateTime oldest{(day - DaysKept) * engine::DateTime::TicksPerDay};
        if (IsBetween(oldest, "", mail->CreateAt.value_or(""))) break;
        lapsed.push_back(id);
    }
    if (lapsed.empty()) return;
    auto& kept = player.Kept<PostBook>().lapsed;
    for (auto& id : lapsed) {
        player.state.Mails.erase(id);
        told.Mails[id] = Gone(id);
        kept.push_back(id);
    }
    if (kept.size() > KeptLetters) kept.erase(kept.begin(), kept.end() - KeptLetters);
    TellCount(player, told);
}

void SendMail(World& world, Player& player, int text, const Amounts& goods, OpInfo& told) {
    DropOldMail(world, player, told); // even for a player who never comes back
    for (auto& [item, count] : goods) {
        const std::string id = std::to_string(++player.Kept<PostBook>().letters);
        told.Mails[id] = player.state.Mails[id] = engine::New<ProtoMail>(
            {.Id = id, .TemplateId = text, .ItemId = item, .Count = int(count), .CreateAt = world.clock.Now().Text()});
    }
    TellCount(player, told);
}

void SendMailForAll(World& world, Player& player, OpInfo& told) {
    const auto rows = world.tables.TryGetAll<GlobalrewardData>();
    if (!rows) return;
    auto& book = player.Kept<PostBook>();
    if (book.since.ticks == 0) book.since = world.clock.Now();
    for (auto& [id, row] : *rows) {
        if (std::ranges::count(book.rewards, id) || !InEditionOf(player, row->versionOpen)) continue;
        if (!IsBetween(world.clock.Now(), row->beginTime, row->endTime)) continue;
        if (!IsBetween(book.since, row->accountStart, row->accountEnd)) continue;
        book.rewards.push_back(id);
        SendMail(world, player, row->mailTempId, Amounts::Of(row->reward), told);
    }
}

int Redeem(World& world, Player& player, const std::string& code, OpInfo& told) {
    const std::string wanted = engine::Trim(code);
    auto* row =
        FirstRow<GiftcodeData>(world.tables, [&](auto& one) { return engine::EqualNoCase(one.distinguish, wanted); });
    if (!row || wanted.empty()) return ErrorCode::ActivationCodeNone;
    auto& had = player.Kept<PostBook>().codes;
    if (!InEditionOf(player, row->channel)) return ErrorCode::DoesNotMatch;
    if (std::ranges::count(had, row->id) > std::max(row->repeat, 0)) return ErrorCode::ActivationCodeUsed;
    for (int id : had)
        if (auto& used = world.tables.TryGet<GiftcodeData>(id); used && id != row->id)
            if (row->group != 0 && used->group == row->group) return ErrorCode::UsedTheSameType;
    had.push_back(row->id);
    SendMail(world, player, GiftText, Amounts::Of(row->itemId), told);
    return ErrorCode::OK;
}

OPERATION(GetGiftByCode) { return Redeem(server.world, player, request.S_0.value_or(""), answer); }

OPERATION(GetMails) {
    answer.Mails = player.state.Mails;
    TellCount(player, answer);
    return ErrorCode::OK;
}

OPERATION(GetMailOlds) {
    answer.Olds = player.state.Olds;
    return ErrorCode::OK;
}

OPERATION(MailGetReward) {
    const std::string wanted = request.S_0.value_or("");
    auto& olds = player.state.Olds;
    Amounts goods;
    for (auto& [id, mail] : player.state.Mails) {
        if (!wanted.empty() && id != wanted) continue;
        goods[mail->ItemId] += mail->Count;
        answer.Mails[id] = Gone(id);
        olds[engine::ToInt(id)] = engine::New<ProtoMailOld>({.Id = engine::ToInt(id),
                                                             .TemplateId = mail->TemplateId,
                                                             .ItemId = mail->ItemId,
                                                             .Count = mail->Count,
                                                             .CreateAt = server.world.clock.Now()});
    }
    if (answer.Mails.empty())
        return olds.contains(engine::ToInt(wanted)) ? ErrorCode::RewardIsReceived : ErrorCode::NotExist;
    for (auto& [id, gone] : answer.Mails) player.state.Mails.erase(id);
    while (olds.size() > KeptLetters) olds.erase(int(olds.begin()->first));
    Deal{server, player, answer}.Give(goods, OriginType::Mail);
    TellCount(player, answer);
    return ErrorCode::OK;
}

} // namespace server
