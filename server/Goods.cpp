#include "server/Goods.h"

#include "game/config/Settings.h"
#include "game/config/TextList.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/TextRows.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/GameServer.h"

#include <algorithm>

namespace server {
using namespace Tolvan::W5::Common;

bool IsPlainText(std::string_view text) {
    constexpr char32_t unreadable = 0xfffd; // what broken bytes are read as; a text may also hold the character itself
    for (size_t at = 0; at < text.size();) {
        const size_t from = at;
        const char32_t letter = engine::NextCharacter(text, at);
        const bool controls = letter < 0x20 || (letter >= 0x7f && letter < 0xa0);
        const bool breaksLine = letter == 0x2028 || letter == 0x2029;
        const bool broken = letter == unreadable && !text.substr(from).starts_with("\uFFFD");
        if (controls || breaksLine || broken) return false;
    }
    return true;
}

Amounts Amounts::Of(std::string_view text, int64_t times) {
    Amounts amounts;
    for (auto& pair : engine::Split(text, "|"))
        if (const int count = Lenient::Part<int>(pair, 1, '*'); count > 0)
            amounts[Lenient::Part<int>(pair, 0, '*')] += count * times; // items named twice add up
    return amounts;
}

void Amounts::Add(const Amounts& more) {
    for (auto& [id, count] : more) (*this)[id] += count;
}

std::string Setting(const DataManager& tables, int id) {
    auto& row = tables.TryGet<SysconfData>(id);
    return row ? row->value : "";
}

int64_t Owned(const Player& player, int item) {
    auto* stack = Find(player.state.Items, item);
    return stack ? (*stack)->Count : 0;
}

void Change(Player& player, int item, int64_t by, OpInfo* answer) {
    auto& stack = player.state.Items[item];
    if (!stack) stack = engine::New<ProtoItem>({.Id = item});
    stack->Count = int(std::clamp<int64_t>(stack->Count + by, 0, std::numeric_limits<int>::max()));
    if (answer) answer->Items.insert_or_assign(item, stack);
    if (stack->Count == 0) player.state.Items.erase(item);
}

// A hero's portrait is the one that has the hero's name.
static int PortraitOf(const DataManager& tables, const ActorData& actor) {
    auto* row = FirstRow<HeadiconData>(tables, [&](auto& one) { return one.nameId == actor.nameId; });
    return row ? row->id : 0;
}

static int FirstWeapon(const ActorData& actor) { return Lenient::Part<int>(actor.weaponId, 0, '*'); }

int WeaponOf(const DataManager& tables, const ProtoHero& hero) {
    auto& actor = tables.TryGet<ActorData>(hero.Id);
    return !actor || tables.TryGet<WeaponData>(hero.Weapon) ? hero.Weapon : FirstWeapon(*actor);
}

static void TakeFirstWeapon(Player& player, const ActorData& actor) {
    const int weapon = FirstWeapon(actor);
    auto& own = player.state.Weapons[weapon];
    if (!own)
        own = engine::New<ProtoWeapon>({.Id = weapon,
                                        .Level = Lenient::Part<int>(actor.weaponId, 1, '*'),
                                        .SkillLevel = Lenient::Part<int>(actor.weaponId, 2, '*')});
}

void ArmHeroes(Player& player, const DataManager& tables) {
    for (auto& [id, hero] : player.state.Heros)
        if (auto& actor = tables.TryGet<ActorData>(id); actor && tables.TryGet<WeaponData>(FirstWeapon(*actor)))
            TakeFirstWeapon(player, *actor);
}

void Enlist(Player& player, const DataManager& tables, const ActorData& actor) {
    if (const int portrait = PortraitOf(tables, actor); portrait && !Owned(player, portrait))
        Change(player, portrait, 1);
    auto& show = tables.TryGet<ActorshowData>(actor.actorShowId);
    player.state.Heros[actor.id] =
        engine::New<ProtoHero>({.Id = actor.id,
                                .Level = std::max(1, Lenient::Part<int>(actor.initial, 1, '*')),
                                .Star = Lenient::Part<int>(actor.initial, 0, '*'),
                                .Weapon = FirstWeapon(actor),
                                .FashionId = show ? show->fashionID : 0});
    TakeFirstWeapon(player, actor);
}

// Ids are numbers in base 94, with digits from "!" on. The client also sends them as plain numbers.
std::string AddPiece(Player& player, int equipment) {
    std::string id;
    for (int number = ++player.pieces; number > 0; number /= 94) id.insert(id.begin(), char('!' + number % 94));
    player.state.Equiments[id] = engine::New<ProtoEquipment>({.Id = id, .EquipmentId = equipment});
    return id;
}

const ActorbreachData* StarRow(const DataManager& tables, int hero, int star) {
    return FirstRow<ActorbreachData>(tables, [=](auto& row) { return row.actorId == hero && row.showLevel == star; });
}

int NextStar(const DataManager& tables, const ActorData& hero, int star) {
    if (star == 0) return Lenient::Part<int>(hero.initial, 0, '*');
    return StarRow(tables, hero.id, star + 1) ? star + 1 : star;
}

int HighestLevel(const DataManager& tables, int hero, int star) {
    const int cap = engine::ToInt(Setting(tables, settings::HighestHeroLevel));
    auto* row = StarRow(tables, hero, star);
    return row ? std::min(cap, row->maxLevel) : cap;
}

// Levels beyond the table use its last row, as on the client's screens.
static const LeveleffectData* LevelRow(const DataManager& tables, int level) {
    const LeveleffectData* last = nullptr;
    if (auto rows = tables.TryGetAll<LeveleffectData>())
        for (auto& [id, row] : *rows)
            if (row->level <= level) last = row.get();
    return last;
}

int EnergyRoom(const Player& player, const DataManager& tables) {
    auto* row = LevelRow(tables, player.state.User->Level);
    return row ? row->maxSpirit : 0;
}

static int LackOf(int item) {
    switch (item) {
    case GoldId: return ErrorCode::LackCoins;
    case CrystalID: return ErrorCode::LackCrystals;
    case EnergyId: return ErrorCode::LackEnergy;
    case HonourId: return ErrorCode::LackHonor;
    default: return ErrorCode::ItemNotEnough;
    }
}

int Deal::Pay(const Amounts& price) {
    for (auto& [id, count] : price)
        if (Owned(player, id) < count) return LackOf(id);
    for (auto& [id, count] : price) Change(player, id, -count, &answer);
    return ErrorCode::OK;
}

bool Deal::Call(const ActorData& actor) {
    auto& tables = server.world.tables;
    if (auto* hero = Find(player.state.Heros, actor.id); !hero) {
        Enlist(player, tables, actor);
        if (const int portrait = PortraitOf(tables, actor)) Change(player, portrait, 0, &answer);
    } else if (const int next = NextStar(tables, actor, (*hero)->Star); next > (*hero)->Star) {
        (*hero)->Star = next;
    } else {
        return false;
    }
    Tell(actor.id);
    answer.ViewItems.push_back(engine::New<ProtoViewItem>(
        {.Id = actor.id, .Count = player.state.Heros.at(actor.id)->Star, .Origin = OriginType::HeroStarUp}));
    return true;
}

struct Owed {
    OrderedMap<int, int64_t> goods;
    using Wire = MEMBERS(Owed, goods);
};

void Deal::GiveOwed() {
    for (auto& [id, count] : std::exchange(player.Kept<Owed>().goods, {})) Give({{id, count}}, OriginType::None);
}

bool IsThere(const DataManager& tables, int goods) {
    auto& weapon = tables.TryGet<WeaponData>(goods);
    return weapon && weapon->user ? bool(tables.TryGet<ActorData>(weapon->user)) : tables.DataCache.contains(goods);
}

void Deal::Give(const Amounts& goods, OriginType origin, int box) {
    auto& tables = server.world.tables;
    for (auto& [id, count] : goods) {
        if (!IsThere(tables, id)) {
            player.Kept<Owed>().goods[id] += count;
            continue;
        }
        auto* row = Find(tables.DataCache, id);
        auto show = [&, id = id](int64_t number, std::string piece = "") {
            ProtoViewItem item{.Id = id, .Count = int(number), .Origin = origin, .OriginID = box};
            if (!piece.empty()) item.S_0 = piece;
            answer.ViewItems.push_back(engine::New(item));
        };
        switch ((*row)->baseDataType) {
        case DataEnum::Actor:
            for (int64_t i = 0; i < count; ++i) {
                auto& actor = static_cast<ActorData&>(**row);
                show(1);
                auto& weapon = tables.TryGet<WeaponData>(FirstWeapon(actor));
                if (!Call(actor) && weapon) Give(Amounts::Of(weapon->cost), origin);
            }
            break;
        case DataEnum::Weapon:
            for (int64_t i = 0; i < count; ++i) {
                auto& weapon = static_cast<WeaponData&>(**row);
                auto& actor = tables.TryGet<ActorData>(weapon.user);
                const bool isNew = !player.state.Weapons.contains(id);
                show(1);
                const bool called = actor && Call(*actor);
                auto& own = player.state.Weapons[id];
                if (!own) own = engine::New<ProtoWeapon>({.Id = id, .Level = 1, .SkillLevel = 1});
                answer.Weapons[id] = own;
                if (!isNew && !called) Give(Amounts::Of(weapon.cost), origin);
            }
            break;
        case DataEnum::Fashion:
            answer.Fashions[id] = player.state.Fashions[id] = engine::New<ProtoFashion>({.Id = id});
            show(1);
            break;
        case DataEnum::Equipment:
            for (int64_t i = 0; i < count; ++i) {
                const std::string piece = AddPiece(player, id);
                answer.Equiments[piece] = player.state.Equiments[piece];
                show(1, piece);
            }
            break;
        default: Change(player, id, count, &answer); show(count);
        }
    }
}

void Deal::Learn(int experience) {
    auto& user = *player.state.User;
    user.Exp += experience;
    const int before = user.Level;
    const auto rowOf = [&](int level) {
        return FirstRow<ExpData>(server.world.tables, [&](const ExpData& row) { return row.level == level; });
    };
    while (const ExpData* row = rowOf(user.Level)) {
        if (row->userExp <= 0 || user.Exp < row->userExp) break;
        if (!rowOf(user.Level + 1)) { // at the last level the bar stays full
            user.Exp = row->userExp;
            break;
        }
        user.Exp -= row->userExp;
        ++user.Level;
    }
    answer.DictI32[VaryType::Exp] = user.Exp;
    if (user.Level == before) return;
    answer.DictI32[VaryType::Level] = user.Level;
    answer.DictI32[VaryType::PlayerLevelChange] = user.Level - before;
    for (int level = before; level < user.Level; ++level)
        if (auto* row = LevelRow(server.world.tables, level)) Change(player, EnergyId, row->upgradeSpirit, &answer);
}

// Rises as many levels as the experience allows, and returns what is left over at the highest one.
static int64_t Rise(int& level, int& exp, int64_t gained, int cap, const DataManager& tables, auto neededOf) {
    auto rows = tables.TryGetAll<ExpData>();
    if (!rows || level >= cap) return gained;
    for (gained += exp; level < cap; ++level) {
        auto row = std::ranges::find_if(*rows, [&](auto& entry) { return entry.second->level == level; });
        const int needed = row == rows->end() ? 0 : neededOf(*row->second);
        if (needed < 1 || gained < needed) break;
        gained -= needed;
    }
    exp = level < cap ? int(std::min<int64_t>(gained, std::numeric_limits<int>::max())) : 0;
    return level < cap ? 0 : gained;
}

int64_t Deal::Train(int hero, int64_t experience, int64_t ofWeapon) {
    auto& tables = server.world.tables;
    auto& record = *player.state.Heros.at(hero);
    const int64_t spare = Rise(record.Level, record.Exp, experience, HighestLevel(tables, hero, record.Star), tables,
                               [](const ExpData& row) { return row.heroExp; });
    const int held = WeaponOf(tables, record);
    auto* weapon = Find(player.state.Weapons, held);
    if (auto& kind = tables.TryGet<WeaponData>(held); weapon && kind)
        Rise((*weapon)->Level, (*weapon)->Exp, ofWeapon, engine::ToInt(Setting(tables, settings::HighestWeaponLevel)),
             tables, [&](const ExpData& row) { return Lenient::Part<int>(row.weaponExp, kind->quality); });
    Tell(hero);
    return spare;
}

// A new account record makes the client forget these counts, so they are sent along.
void Deal::TellUser() {
    answer.User = player.state.User;
    for (int count : {VaryType::ExamTimes, VaryType::EquipMax, VaryType::ChargeTotalPerMonth, VaryType::ChargeTips})
        answer.DictI32[count] = player.state.DictI32[count];
}

void Deal::Tell(int hero) {
    auto& record = player.state.Heros.at(hero);
    answer.Heros.insert_or_assign(hero, record);
    const int held = WeaponOf(server.world.tables, *record);
    if (auto* weapon = Find(player.state.Weapons, held)) answer.Weapons.insert_or_assign(held, *weapon);
}

} // namespace server
