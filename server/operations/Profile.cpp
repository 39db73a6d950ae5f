// The player: name, portrait, check-in, energy, and what the guide has shown.
#include "engine/text/Characters.h"
#include "game/config/PlayerName.h"
#include "game/config/Settings.h"
#include "game/config/TextList.h"
#include "game/config/rows/ActivityRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/StoryRows.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "server/GameServer.h"
#include "server/Goods.h"
#include "server/Mail.h"
#include "server/Townsfolk.h"

namespace server {
using namespace Tolvan::W5::Common;

// Whether another player has the name, whatever blanks and capitals it has: "Bert" and " bert" look the same. Players
// may change those in their own name, and keep one that an earlier version accepted.
static bool IsTaken(const World& world, const Player& player, const std::string& name) {
    const std::string letters = engine::BareLetters(name);
    for (auto& [key, other] : world.Players()) {
        const std::string taken = other->state.User->Name.value_or("");
        if (taken == name || (other.get() != &player && engine::BareLetters(taken) == letters)) return true;
    }
    return IsMadeUpName(world, name);
}

OPERATION(SetNickName) {
    const std::string name = request.S_0.value_or("");
    auto& user = *player.state.User;
    // Invisible letters have no width, so the width alone would allow thousands of them.
    if (engine::BareLetters(name).empty() || !IsPlainText(name) || engine::WithoutInvisible(name) != name)
        return ErrorCode::NickNameIsInvaild;
    if (engine::Columns(name) > WidestName) return ErrorCode::NicknameLength;
    if (IsTaken(server.world, player, name)) return ErrorCode::NickNameExists;
    Deal deal{server, player, answer};
    const bool first = !user.Name || user.Name->empty();
    const Amounts cost = Owned(player, items::NamePlate) > 0
                             ? Amounts{{items::NamePlate, 1}}
                             : Amounts{{CrystalID, engine::ToInt(Setting(server.world.tables, settings::RenamePrice))}};
    if (int refusal = first ? 0 : deal.Pay(cost)) return refusal;
    user.Name = name;
    deal.TellUser();
    return ErrorCode::OK;
}

OPERATION(SetHeadIcon) {
    if (!server.world.tables.TryGet<HeadiconData>(request.Int32_0) || !Owned(player, request.Int32_0))
        return ErrorCode::AvatarIsLock;
    player.state.User->HeadIcon = request.Int32_0;
    Deal{server, player, answer}.TellUser();
    return ErrorCode::OK;
}

OPERATION(SaveGuideNovice) {
    for (auto& [group, done] : request.DictI32)
        if (server.world.tables.TryGet<GuidenoviceData>(group))
            answer.DictI32[group] = player.state.DictI32[group] = done;
    return ErrorCode::OK;
}

OPERATION(SaveStepId) { // saves the age that the player told the shop
    if (request.Int32_0 != AgeStep) return ErrorCode::UnSupported;
    answer.DictI32[VaryType::ChargeTips] = player.state.DictI32[VaryType::ChargeTips] = request.Int32_1;
    return ErrorCode::OK;
}

// ---- energy, for crystals or for an item that holds some

OPERATION(ChargeEnergy) {
    auto& tables = server.world.tables;
    Deal deal{server, player, answer};
    if (request.Int32_0 == 0) {
        const std::string price = Setting(tables, settings::EnergyOffer);
        if (int refusal = deal.Pay({{CrystalID, Lenient::Part<int>(price, 0, '*')}})) return refusal;
        Change(player, EnergyId, Lenient::Part<int>(price, 1, '*'), &answer);
        return ErrorCode::OK;
    }
    auto& item = tables.TryGet<ItemData>(request.Int32_0);
    if (!item || item->id != engine::ToInt(Setting(tables, settings::EnergyItem))) return ErrorCode::NotExist;
    if (int refusal = deal.Pay({{item->id, 1}})) return refusal;
    Change(player, EnergyId, item->parameter, &answer);
    return ErrorCode::OK;
}

// ---- check-in: one reward a day, round by round

static const CheckinData* CheckinDay(const DataManager& tables, int day) {
    return FirstRow<CheckinData>(tables, [=](auto& row) { return row.days == day; });
}

// Checking in happens by itself, so a new round begins before the player can claim what the old one has left.
static void MailOpenMilestones(World& world, Player& player, OpInfo& told) {
    constexpr int leftAtTheDesk = 73000003;
    const auto rows = world.tables.TryGetAll<CheckinData>();
    if (!rows) return;
    const auto& user = *player.state.User;
    Amounts goods;
    for (auto& [id, row] : *rows)
        if (row->days > user.SignInRewardDay && row->days <= user.SignInDays) goods.Add(Amounts::Of(row->grandTotal));
    if (!goods.empty()) SendMail(world, player, leftAtTheDesk, goods, told);
}

OPERATION(SignIn) {
    auto& tables = server.world.tables;
    auto& user = *player.state.User;
    const int today = server.world.clock.Today();
    // Done already, on another device or before the clock was put back. The client asks until it hears that.
    if (player.signedInOn >= today) {
        answer.DictI32[VaryType::SignInDays] = user.SignInDays;
        return ErrorCode::OK;
    }
    const CheckinData* row = CheckinDay(tables, user.SignInDays + 1);
    if (!row) { // a new round
        row = CheckinDay(tables, 1);
        MailOpenMilestones(server.world, player, answer);
        user.SignInDays = user.SignInRewardDay = 0;
    }
    if (!row) return ErrorCode::MissConfig;
    player.signedInOn = today;
    Deal{server, player, answer}.Give(Amounts::Of(row->signedAwards), OriginType::SignIn);
    answer.DictI32[VaryType::SignInDays] = ++user.SignInDays;
    answer.DictI32[VaryType::SignInRewardDay] = user.SignInRewardDay;
    return ErrorCode::OK;
}

OPERATION(GetSignInReward) {
    auto& row = server.world.tables.TryGet<CheckinData>(request.Int32_0);
    auto& user = *player.state.User;
    if (!row || row->grandTotal.empty()) return ErrorCode::RewardNotExists;
    if (row->days > user.SignInDays) return ErrorCode::NotReached;
    if (row->days <= user.SignInRewardDay) return ErrorCode::RewardIsReceived;
    Deal{server, player, answer}.Give(Amounts::Of(row->grandTotal), OriginType::SignIn);
    answer.DictI32[VaryType::SignInRewardDay] = user.SignInRewardDay = row->days;
    return ErrorCode::OK;
}

} // namespace server
