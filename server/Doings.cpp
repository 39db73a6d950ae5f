#include "server/Doings.h"

#include "game/config/Settings.h"
#include "game/net/wire/BattleRecords.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/Events.h"
#include "server/Exam.h"
#include "server/Friends.h"
#include "server/GameServer.h"
#include "server/Goods.h"
#include "server/Mail.h"
#include "server/Purchases.h"
#include "server/Quests.h"

namespace server {
using namespace Tolvan::W5::Common;

// The levels of all heroes together. The first level doesn't count, so that a new hero isn't taken for a raised one.
static int HeroLevels(const Player& player) {
    int levels = 0;
    for (auto& [id, hero] : player.state.Heros) levels += hero->Level - 1;
    return levels;
}

static bool AllAreAtTheTop(const DataManager& tables, const Player& player) {
    const int highest = engine::ToInt(Setting(tables, settings::HighestHeroLevel));
    return std::ranges::all_of(player.state.Heros, [=](auto& entry) { return entry.second->Level >= highest; });
}

Doings::Doings(GameServer& server, Player& player, const OpInfo& request)
    : server_(server), player_(player), request_(request) {
    TurnExamDay(server, player);
    auto& visits = player.Kept<QuestCalendar>();
    PauseSales(server.world, player, visits.day);
    const int last = visits.Turn(server.world.clock);
    OpInfo news;
    OpenActivities(server.world, player, &news);
    OpenQuests(server.world, player, last, news);
    DropOldMail(server.world, player, news);
    SendMailForAll(server.world, player, news);
    if (request.OpCode == OperationCode::Login) { // its answer holds everything
        Arrive(server, player);
    } else if (!news.Activities.empty() || !news.Quests.empty() || !news.Mails.empty()) {
        if (!news.Activities.empty()) news.DictI32[VaryType::SyncActivity] = 1;
        server.Push(player, std::move(news));
    }
    mission_ = player.fighting;
    heroLevels_ = HeroLevels(player);
    level_ = player.state.User->Level;
    friends_ = CountFriends(player, FriendState::Friend);
}

std::vector<Done> Doings::Deeds(const OpInfo& answer) const {
    std::vector<Done> deeds;
    if (const int levels = HeroLevels(player_) - heroLevels_; levels > 0) deeds.push_back({Deed::RaiseHero, levels});
    if (CountFriends(player_, FriendState::Friend) > friends_) deeds.push_back({Deed::MakeFriend});
    switch (request_.OpCode) {
    case OperationCode::CloseBattle:
        if (!answer.BattleReslut || !answer.BattleReslut->State) break;
        deeds.push_back({Deed::WinBattle, 1, mission_});
        // Quests for what can no longer be done count victories instead.
        if (AllAreAtTheTop(server_.world.tables, player_)) deeds.push_back({Deed::RaiseHero});
        if (!CanMakeAFriend(server_.world, player_)) deeds.push_back({Deed::MakeFriend});
        break;
    case OperationCode::ChargeEnergy:
        if (request_.Int32_0 != 0) deeds.push_back({Deed::EatForEnergy});
        break;
    case OperationCode::WeaponUpgrade:
    case OperationCode::EquipUpgrade: deeds.push_back({Deed::Strengthen}); break;
    case OperationCode::StigmataCompound: deeds.push_back({Deed::MakeMark}); break;
    default: break;
    }
    return deeds;
}

void Doings::Count(OpInfo& answer) {
    CountDeeds(server_.world, player_, Deeds(answer), answer);
    // A client that was away only for the night still has the records that were deleted since.
    if (request_.OpCode == OperationCode::Login) {
        TellPartings(player_, answer);
        TellLapsedMail(player_, answer);
    }
    const bool looksDifferent = request_.OpCode == OperationCode::SetNickName ||
                                request_.OpCode == OperationCode::SetHeadIcon || player_.state.User->Level != level_;
    if (looksDifferent) server_.LooksDifferent(player_);
}

void CountDeeds(World& world, Player& player, const std::vector<Done>& deeds, OpInfo& told) {
    MoveQuests(world, player, deeds, told);
    MoveActivities(world, player, deeds, told);
}

} // namespace server
