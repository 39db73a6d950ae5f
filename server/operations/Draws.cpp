// Boxes that the player owns, and draws for a key. Boxes that are bought are in Shops.cpp.
#include "server/Draws.h"

#include "game/config/TextList.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/ShopRows.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/GameServer.h"

namespace server {
using namespace Tolvan::W5::Common;

struct UndecidedDraw {
    Draw draw;
    int64_t session = 0; // when the client's session that shows it began, in ticks
    using Wire = MEMBERS(UndecidedDraw, draw, session);
};

namespace {
struct Line { // one line of the chances that the shop shows
    float below;
    std::vector<int> ids;
    int count;
};

std::vector<Line> LinesOf(const DataManager& tables, int box, auto wanted) {
    constexpr int fromChanceToAmount = 1000000; // from the id of a chance's row to that of its amount
    auto& row = tables.TryGet<ItemData>(box);
    const auto chances = tables.TryGetAll<DrawpreviewData>();
    if (!row || !chances) return {};
    std::vector<Line> lines;
    float whole = 0;
    const auto groups = Lenient::Numbers(row->itemPackageId);
    for (auto& [id, chance] : *chances) {
        auto ids = Lenient::Numbers(chance->articleID);
        std::erase_if(ids, [&](int thing) { return !IsThere(tables, thing) || !wanted(thing); });
        if (!std::ranges::count(groups, chance->group) || ids.empty() || !(chance->probability > 0)) continue;
        auto& amount = tables.TryGet<DrawData>(id + fromChanceToAmount);
        whole += chance->probability;
        lines.push_back({whole, ids, amount ? std::max(amount->limit, 1) : 1});
    }
    return lines;
}

Draw::Thing DrawnFrom(const std::vector<Line>& lines, World& world) {
    const float luck = world.random.Float(0, lines.back().below);
    auto& line = *std::find_if(lines.begin(), lines.end() - 1, [=](auto& one) { return luck < one.below; });
    return {line.ids[size_t(world.random.Int(0, int(line.ids.size())))], line.count};
}
} // namespace

Draw Draw::From(World& world, int box, int64_t boxes, const Player* newcomer) {
    const auto lines = LinesOf(world.tables, box, [](int) { return true; });
    std::vector<Line> meetings;
    if (newcomer)
        meetings = LinesOf(world.tables, box, [&](int thing) {
            auto& weapon = world.tables.TryGet<WeaponData>(thing);
            return weapon && !newcomer->state.Heros.contains(weapon->user);
        });
    Draw draw;
    for (int64_t i = 0; i < boxes && !lines.empty(); ++i)
        draw.things.push_back(DrawnFrom(i == 0 && !meetings.empty() ? meetings : lines, world));
    return draw;
}

void Draw::Give(Deal& deal, OriginType origin, int box) const {
    for (auto& thing : things) deal.Give({{thing.id, thing.count}}, origin, box);
}

OPERATION(OpenBox) {
    const int box = request.Int32_0, count = request.Int32_1;
    if (count != 1 && count != 5) return ErrorCode::OpFault;
    const Draw draw = Draw::From(server.world, box, count);
    if (draw.things.empty()) return ErrorCode::NotExist;
    Deal deal{server, player, answer};
    if (int refusal = deal.Pay({{box, count}})) return refusal;
    draw.Give(deal, OriginType::Box); // without the box's id, or the client would show its opening a second time
    return ErrorCode::OK;
}

// ---- a key shows a draw, and each further key replaces it with another, until the player keeps one

// Sends the stars that the draw's heroes will have if the player keeps it, since the client already shows them.
static void TellOfStars(const Draw& draw, const DataManager& tables, const Player& player, OpInfo& answer) {
    OrderedMap<int, int> stars;
    for (auto& [id, count] : draw.things) {
        auto& weapon = tables.TryGet<WeaponData>(id);
        auto& hero = tables.TryGet<ActorData>(weapon ? weapon->user : id);
        if (!hero) continue;
        auto* own = Find(player.state.Heros, hero->id);
        int& star = stars.try_emplace(hero->id, own ? (*own)->Star : 0).first->second;
        for (int i = 0; i < count; ++i) {
            star = NextStar(tables, *hero, star);
            answer.ViewItems.push_back(
                engine::New<ProtoViewItem>({.Id = hero->id, .Count = star, .Origin = OriginType::HeroStarUp}));
        }
    }
}

OPERATION(CostAKey) {
    auto& tables = server.world.tables;
    auto* article = FirstRow<ShopcommodityData>(tables, [&](auto& row) {
        auto& box = tables.TryGet<ItemData>(row.itemId);
        return row.costId == request.Int32_0 && box && ItemType(box->type) == ItemType::KeyBox;
    });
    const Draw draw = article ? Draw::From(server.world, article->itemId, article->itemNum) : Draw();
    if (draw.things.empty()) return ErrorCode::NotExist;
    if (int refusal = Deal{server, player, answer}.Pay({{article->costId, 1}})) return refusal;
    player.Kept<UndecidedDraw>() = {draw, request.Time.ticks};
    for (auto& [id, count] : draw.things)
        answer.ViewItems.push_back(engine::New<ProtoViewItem>(
            {.Id = id, .Count = count, .Origin = OriginType::LuckyDraw, .OriginID = article->itemId}));
    TellOfStars(draw, tables, player, answer);
    return ErrorCode::OK;
}

bool StillDecides(const Player& player, const OpInfo& login) {
    return player.Kept<UndecidedDraw>().session == login.Time.ticks;
}

bool GrantUndecidedDraw(Deal& deal) {
    const Draw draw = std::exchange(deal.player.Kept<UndecidedDraw>().draw, {});
    draw.Give(deal, OriginType::LuckyDraw);
    return !draw.things.empty();
}

OPERATION(DestroyKey) {
    Deal deal{server, player, answer};
    return GrantUndecidedDraw(deal) ? ErrorCode::OK : ErrorCode::NothingHappened;
}

} // namespace server
