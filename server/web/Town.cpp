// What some screens of the lobby ask the web API for: the texts of letters, gift codes, and the teams of a world cup.
#include "game/config/rows/ActivityRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/TextRows.h"
#include "game/net/web/Responses.h"
#include "server/Events.h"
#include "server/GameServer.h"
#include "server/Mail.h"
#include "server/Words.h"
#include "server/web/WebCall.h"

namespace server {

// The player whose token the call carries, or null. It never makes a new one.
static const Player* Caller(const World& world, const WebCall& call) {
    const std::string token = call.Field("token");
    auto* player = world.Refusal(token) == Commands::CmdNOP ? Find(world.Players(), world.KeyOf(token)) : nullptr;
    return player ? player->get() : nullptr;
}

WEB_CALL(MAIL_DESC) {
    std::vector<int> wanted;
    if (!engine::FromJson(call.Field("a"), wanted)) return Refusal(ErrorCode::Input);
    Response_GetMailDesc reply;
    for (int id : wanted) {
        auto& row = server.world.tables.TryGet<MailtemplateData>(id);
        if (!row || std::ranges::count(reply.KList, id)) continue;
        const std::string text = WordIn(server.world, call.Language(), row->describeId);
        reply.KList.push_back(id);
        reply.VList.push_back(text.empty() ? row->cn : text);
    }
    return engine::ToJson(reply);
}

WEB_CALL(API_GIFT) {
    const Player* caller = Caller(server.world, call);
    if (!caller) return Refusal(ErrorCode::NoUser);
    OpInfo push;
    if (int refusal = Redeem(server.world, server.world.Change(*caller), call.Field("s0"), push))
        return Refusal(refusal);
    server.Push(*caller, std::move(push));
    return Refusal(ErrorCode::OK);
}

// Empty if the activity isn't a world cup.
static std::vector<int> TeamsOf(const World& world, int activity) {
    auto& row = world.tables.TryGet<ActivitymainData>(activity);
    std::vector<int> teams;
    if (auto results = world.tables.TryGetAll<ResultData>();
        results && row && row->showType == ActivitymainData::WorldCupPage)
        for (auto& [id, result] : *results)
            if (!std::ranges::count(teams, result->sign)) teams.push_back(result->sign);
    return teams;
}

WEB_CALL(WorldCup_Teams) {
    const Response_WorldCupTeams reply{.Teams = TeamsOf(server.world, engine::ToInt(call.Field("activity")))};
    return reply.Teams.empty() ? Refusal(ErrorCode::ActivityEnds) : engine::ToJson(reply);
}

WEB_CALL(WorldCup_Mine) {
    const Player* caller = Caller(server.world, call);
    if (!caller) return Refusal(ErrorCode::NoUser);
    const int activity = engine::ToInt(call.Field("activity"));
    const int* team = Find(caller->Kept<BackedTeams>().teams, activity);
    return engine::ToJson(Response_WorldCupMine{.ActivityId = activity, .Team = team ? *team : 0});
}

// The same choice may come again, if its answer was lost.
static int Back(GameServer& server, const Player* caller, int activity, int team) {
    if (!caller) return ErrorCode::NoUser;
    if (!std::ranges::count(TeamsOf(server.world, activity), team)) return ErrorCode::NotExist;
    if (const int* chosen = Find(caller->Kept<BackedTeams>().teams, activity))
        return *chosen == team ? ErrorCode::OK : ErrorCode::CannotRepeat;
    Player& player = server.world.Change(*caller);
    player.Kept<BackedTeams>().teams[activity] = team;
    OpInfo push;
    OpenActivities(server.world, player, &push);
    server.Push(player, std::move(push));
    return ErrorCode::OK;
}

WEB_CALL(WorldCup_Fan) {
    const Player* caller = Caller(server.world, call);
    return std::to_string(
        Back(server, caller, engine::ToInt(call.Field("activity")), engine::ToInt(call.Field("team"))));
}

} // namespace server
