// Weapons: which one a hero uses, new ones, and their skills.
#include "game/config/TextList.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/GameServer.h"
#include "server/Goods.h"
#include "server/web/OwnAccounts.h"

namespace server {

OPERATION(SwitchWeapon) {
    auto& row = server.world.tables.TryGet<WeaponData>(request.Int32_0);
    if (!row || !player.state.Weapons.contains(row->id)) return ErrorCode::WeaponNotExists;
    auto* hero = Find(player.state.Heros, row->user);
    if (!hero) return ErrorCode::HeroNotExists;
    (*hero)->Weapon = row->id;
    Deal{server, player, answer}.Tell(row->user);
    return ErrorCode::OK;
}

OPERATION(WeaponForge) {
    auto& row = server.world.tables.TryGet<WeaponData>(request.Int32_0);
    if (!row || row->cost.empty() || !InEditionOf(player, row->versionOpen)) return ErrorCode::WeaponNotExists;
    if (player.state.Weapons.contains(row->id)) return ErrorCode::AlreadyOwned;
    Deal deal{server, player, answer};
    if (int refusal = deal.Pay(Amounts::Of(row->cost))) return refusal;
    deal.Give({{row->id, 1}}, OriginType::None);
    return ErrorCode::OK;
}

// The price of the step from this skill level to the next.
static Amounts SkillPrice(const DataManager& tables, const WeaponData& row, int level) {
    auto& box = tables.TryGet<ItemboxData>(Lenient::Part<int>(row.skillCost, level - 1));
    return box ? Amounts::Of(box->itemId) : Amounts();
}

OPERATION(WeaponUpgrade) {
    auto& tables = server.world.tables;
    auto& row = tables.TryGet<WeaponData>(request.Int32_0);
    auto* weapon = Find(player.state.Weapons, request.Int32_0);
    if (!row || !weapon) return ErrorCode::WeaponNotExists;
    int& level = (*weapon)->SkillLevel;
    if (Lenient::Part(row->MaxWeaponSkillLevel, level).empty()) return ErrorCode::RenovationHighest;
    if ((*weapon)->Level < Lenient::Part<int>(row->MaxWeaponSkillLevel, level - 1)) return ErrorCode::NotReached;
    Deal deal{server, player, answer};
    if (int refusal = deal.Pay(SkillPrice(tables, *row, level))) return refusal;
    ++level;
    answer.Weapons[row->id] = *weapon;
    return ErrorCode::OK;
}

// Resets the skill to its first level, and gives back what the others have cost.
OPERATION(WeaponReset) {
    auto& tables = server.world.tables;
    auto& row = tables.TryGet<WeaponData>(request.Int32_0);
    auto* weapon = Find(player.state.Weapons, request.Int32_0);
    if (!row || !weapon) return ErrorCode::WeaponNotExists;
    int& level = (*weapon)->SkillLevel;
    if (level <= 1) return ErrorCode::Unmodified;
    Deal deal{server, player, answer};
    if (int refusal = deal.Pay({{items::Hourglass, level - 1}})) return refusal;
    Amounts back;
    for (; level > 1; --level) back.Add(SkillPrice(tables, *row, level - 1));
    deal.Give(back, OriginType::None);
    answer.Weapons[row->id] = *weapon;
    return ErrorCode::OK;
}

} // namespace server
