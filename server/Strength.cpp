#include "server/Strength.h"

#include "game/config/TextList.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/Goods.h"

#include <algorithm>
#include <cmath>

namespace server {
using Tolvan::W5::Common::PROPERTY, Tolvan::W5::Common::ProtoHero;

namespace {

struct Values : OrderedMap<int, double> {
    double operator()(PROPERTY property) const {
        const auto found = find(int(property));
        return found == end() ? 0 : found->second;
    }
    void Add(PROPERTY property, double value) { (*this)[int(property)] += value; }
    void Add(std::string_view list, double factor = 1) { // "property*value|..."
        for (auto [property, value] : Lenient::Pairs<int, float>(list)) (*this)[property] += value * factor;
    }
};

constexpr std::pair<PROPERTY, std::string ActorData::*> Growing[] = {
    {PROPERTY::HP, &ActorData::hp},
    {PROPERTY::ATK, &ActorData::atk},
    {PROPERTY::DEF, &ActorData::def},
    {PROPERTY::MAGICDEF, &ActorData::magicDef},
    {PROPERTY::CRITCHANCE, &ActorData::critchance},
    {PROPERTY::CRITCOEFFICIENT, &ActorData::critcoefficient},
    {PROPERTY::HURTPLUS, &ActorData::hurtplus},
    {PROPERTY::HURTDEF, &ActorData::hurtdef},
};

Values Born(const ActorData& actor, int level) {
    Values values;
    for (auto [property, column] : Growing)
        values.Add(property,
                   Lenient::Part<float>(actor.*column, 0) + Lenient::Part<float>(actor.*column, 1) * float(level - 1));
    return values;
}

Values ValuesOf(const World& world, const Player& player, const ActorData& actor, const ProtoHero& hero) {
    auto& tables = world.tables;
    Values values = Born(actor, hero.Level);
    if (auto* stars = StarRow(tables, hero.Id, hero.Star)) {
        values.Add(PROPERTY::HP, stars->hp);
        values.Add(PROPERTY::ATK, stars->atk);
        values.Add(PROPERTY::DEF, stars->def);
        values.Add(PROPERTY::MAGICDEF, stars->magicDef);
        values.Add(PROPERTY::HURTPLUS, stars->hurtplus);
        values.Add(PROPERTY::HURTDEF, stars->hurtdef);
    }
    const int held = WeaponOf(tables, hero);
    for (auto& [id, weapon] : player.state.Weapons) {
        auto& row = tables.TryGet<WeaponData>(id);
        if (!row) continue;
        if (id == held) values.Add(PROPERTY::ATK, row->attack + row->attack_g * float(weapon->Level - 1));
        if (row->IsLinkedTo(hero.Id)) values.Add(row->unlockAttr);
    }
    for (auto& worn : {hero.Armor, hero.Belt, hero.Emblem}) {
        auto* piece = Find(player.state.Equiments, worn.value_or(""));
        auto& kind = tables.TryGet<EquipmentData>(piece ? (*piece)->EquipmentId : 0);
        if (!kind) continue;
        const double factor = Lenient::Part<float>(kind->strengthenValue, (*piece)->Level, '|', 1);
        for (auto* list : {&kind->attribute1, &kind->attribute2, &kind->attribute3, &kind->attribute4})
            values.Add(*list, factor);
    }
    for (int mark : {hero.Hole1StigmataId, hero.Hole2StigmataId, hero.Hole3StigmataId, hero.Hole4StigmataId,
                     hero.Hole5StigmataId, hero.Hole6StigmataId})
        if (auto& row = tables.TryGet<StigmataData>(mark)) values.Add(PROPERTY(row->attribute), row->value);
    return values;
}

// Dealing twice the damage counts as much as withstanding twice the damage.
class Side {
public:
    void Join(const Values& values, bool hasToFall = true) {
        const double attack = values(PROPERTY::ATK) * (1 + values(PROPERTY::ATKPCT));
        const double defence = (values(PROPERTY::DEF) + values(PROPERTY::MAGICDEF)) / 2;
        const double passes = attack > 0 ? std::max(1 - defence / attack, 0.15) : 1; // of an equal attack
        strikes_ += attack * (1 + values(PROPERTY::HURTPLUS)) *
                    (1 + values(PROPERTY::CRITCHANCE) * (0.5 + values(PROPERTY::CRITCOEFFICIENT)));
        if (!hasToFall) return;
        bears_ += values(PROPERTY::HP) * (1 + values(PROPERTY::HPPCT)) /
                  (passes * std::max(1 - values(PROPERTY::HURTDEF), 0.25));
    }
    double Strength() const { return std::max(std::sqrt(strikes_ * bears_), 1.0); }

private:
    double strikes_ = 0, bears_ = 0;
};

} // namespace

std::vector<int> TeamFor(const World& world, const Player& player, int chapter) {
    auto& row = world.tables.TryGet<ChapterData>(chapter);
    std::vector<int> heroes;
    const auto isThere = [&](int hero) { // an update may have taken it away
        return player.state.Heros.contains(hero) && world.tables.TryGet<ActorData>(hero);
    };
    if (auto* team = Find(player.state.Teams, row ? row->team : 0))
        heroes = {(*team)->Hero1, (*team)->Hero2, (*team)->Hero3, (*team)->Hero4};
    for (int& hero : heroes)
        if (!isThere(hero)) hero = 0;
    if (std::ranges::all_of(heroes, std::logical_not())) {
        heroes.clear();
        for (auto& [id, hero] : player.state.Heros)
            if (isThere(id)) heroes.push_back(id);
    }
    heroes.resize(4);
    return heroes;
}

double StrengthOf(const World& world, const Player& player, const std::vector<int>& heroes) {
    Side side;
    for (int id : heroes)
        if (auto* hero = Find(player.state.Heros, id))
            if (auto& actor = world.tables.TryGet<ActorData>(id)) side.Join(ValuesOf(world, player, *actor, **hero));
    return side.Strength();
}

double StrengthOfFoes(const World& world, const MissionData& mission) {
    double strongest = 0;
    for (int wave : Lenient::Numbers(mission.tollgateId)) {
        auto& row = world.tables.TryGet<TollgateData>(wave);
        Side side;
        for (auto& foe : engine::Split(row ? row->monsterPosition : "", "|", true)) {
            auto& actor = world.tables.TryGet<ActorData>(Lenient::Part<int>(foe, 0, '*'));
            if (!actor) continue;
            Values values = Born(*actor, mission.monsterLevel);
            for (int place = 0; auto property : {PROPERTY::HP, PROPERTY::ATK, PROPERTY::DEF, PROPERTY::MAGICDEF})
                values[int(property)] *= Lenient::Part<float>(mission.monsterAttrPro, place++, '|', 1);
            const int kind = actor->location;
            side.Join(values, kind != ActorData::Bystander && kind != ActorData::Monitor && kind != ActorData::Scenery);
        }
        strongest = std::max(strongest, side.Strength());
    }
    return strongest;
}

} // namespace server
