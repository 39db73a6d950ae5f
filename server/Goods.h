// What a player pays and receives. Everything that changes goes into the answer as well.
//
//   Deal deal{server, player, answer};
//   if (int refusal = deal.Pay(Amounts::Of(row->cost))) return refusal;
//   deal.Give({{row->id, 1}}, OriginType::Shop);
#pragma once
#include "game/config/KnownIds.h"
#include "game/config/TextList.h"
#include "server/Operation.h"

struct ActorbreachData;
struct ActorData;

namespace server {
using Tolvan::W5::Common::OriginType;

constexpr int GoldId = items::Gold, CrystalID = items::Crystals, EnergyId = items::Energy, HonourId = items::Honour;

// Ids and how many of each.
struct Amounts : OrderedMap<int, int64_t> {
    using OrderedMap::OrderedMap;
    static Amounts Of(std::string_view text, int64_t times = 1); // "item*count|item*count"
    void Add(const Amounts& more);
};

struct Deal {
    GameServer& server;
    Player& player;
    OpInfo& answer;

    int Pay(const Amounts& price); // takes all and returns OK, or takes nothing and returns what is missing
    // A weapon brings its hero: a new one joins, any other gains a star. Once the hero has every star, the player gets
    // what forging the weapon costs. `box` is the draw box that the goods came out of. Goods that an update has removed
    // are owed until another update brings them back.
    void Give(const Amounts& goods, OriginType origin, int box = 0);
    void GiveOwed();
    bool Call(const ActorData& hero); // joins or gains a star; false if it has every star
    void Learn(int experience);       // the player's own; levels bring energy
    int64_t Train(int hero, int64_t experience, int64_t ofWeapon = 0); // returns what the hero has no use for

    // Put the new state of the account or of a hero into the answer.
    void TellUser();
    void Tell(int hero);
};

bool IsPlainText(std::string_view text); // UTF-8 without control characters: what others may be shown

int64_t Owned(const Player& player, int item);
void Change(Player& player, int item, int64_t by, OpInfo* answer = nullptr);
// The hero joins with its first weapon and its portrait.
void Enlist(Player& player, const DataManager& tables, const ActorData& actor);
std::string AddPiece(Player& player, int equipment); // a new piece of that kind; returns its id
// Whether the tables have it and, for a weapon, its hero: a weapon must not come alone.
bool IsThere(const DataManager& tables, int goods);
// The weapon that a hero fights with: its first one if the tables lack the one in its hand, as in the client.
int WeaponOf(const DataManager& tables, const Tolvan::W5::Common::ProtoHero& hero);
// Gives all heroes their first weapons, which an update may have changed.
void ArmHeroes(Player& player, const DataManager& tables);
// The row that a hero's screen shows: it names the highest level and the price of the next star.
const ActorbreachData* StarRow(const DataManager& tables, int hero, int star);
// The star after this one: the hero's first for a `star` of 0, and the same again if it is the last.
int NextStar(const DataManager& tables, const ActorData& hero, int star);
int HighestLevel(const DataManager& tables, int hero, int star);
int EnergyRoom(const Player& player, const DataManager& tables); // the most that comes back by itself
std::string Setting(const DataManager& tables, int id);          // a system setting; "" if there is none

// The first row of a table that `fits`, or null.
template <class Row> const Row* FirstRow(const DataManager& tables, auto fits) {
    if (auto rows = tables.TryGetAll<Row>())
        for (auto& [id, row] : *rows)
            if (fits(*row)) return row.get();
    return nullptr;
}

// Deals until something new comes, for players who have paid for a change. Gives up after 20 tries.
void DealAnew(auto deal, auto isNew) {
    for (int time = 0; time < 20; ++time)
        if (deal(); isNew()) return;
}

// A pointer to the value of a key, or null.
template <class M> auto* Find(M& map, const typename M::key_type& key) {
    auto at = map.find(key);
    return at == map.end() ? nullptr : &at->second;
}

} // namespace server
