// What a monkey finds: errors in the log, a game that stands still, and goods that differ from the server's.
#include "app/Monkey.h"

#include "engine/base/Strings.h"
#include "engine/input/Input.h"
#include "engine/picture/Display.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/units/RoleNews.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/net/CSBehaviour.h"
#include "game/net/NetworkCenter.h"
#include "game/net/wire/PlayerRecords.h"

namespace {

// Seconds of game time.
constexpr double StuckAfter = 60, CompareEvery = 2, GoodsSettleIn = 4;
constexpr double ErrorComesIn = 0.5, LongestDeed = 3;

// Part of each error that the client is meant to log when a call or a download finds no web server.
constexpr const char* NoServer = "Failed to connect";
// Logged when no content server has answered for as long as the client waits for one.
constexpr const char* ErrorsOfSilence[] = {"HttpPingManager RequestTimeout", "VersionCheckUpdate fail! 没有找到"};
constexpr double SilenceLasts = 10;
// For a purchase that can't be reported to the shop: from a channel, whose own words follow, and from a wallet.
constexpr const char* ErrorsOfUntoldPurchase[] = {"OnPurchaseProductFailed Code: 1 message: ",
                                                  "OnPurchaseProductFailed Code: 4000 message: Failed :"};
// For a purchase that was declined on the sheet of a channel or of a wallet.
constexpr const char* ErrorsOfDeclining[] = {"OnPurchaseProductFailed Code: -99 message: Canel :",
                                             "OnPurchaseProductFailed Code: 6001 message: Canel :"};
// For a wrong account, a wrong password, and too many attempts.
constexpr const char* ErrorsOfWrongLogin[] = {
    "Status : 80150042 desc :  ", "Status : 80150043 desc :  ", "Status : 80995001 desc :  "};
constexpr const char* ErrorOfTakenLogin = "Status : 80977002 desc :  "; // for a link to another player's account

// What a player owns, in words. The client's records and the server's use the same names for most of their members.
struct Goods : std::map<std::string, std::string> {
    void AddUser(const auto& user, const std::string& name) {
        (*this)["the player"] = Format("\"{0}\" of level {1} with {2} experience, portrait {3}, belt {4}", name,
                                       user.Level, user.Exp, user.HeadIcon, user.Belt);
    }
    void AddItems(const auto& items) {
        for (auto& [id, item] : items)
            if (item->Count != 0) (*this)["item " + std::to_string(id)] = std::to_string(item->Count);
    }
    void AddPiece(const std::string& id, const auto& piece, bool locked) {
        (*this)["piece " + id] = Format("{0} of level {1}, worn by {2}{3}", piece.EquipmentId, piece.Level,
                                        piece.HeroId, locked ? ", locked" : "");
    }
    void AddWeapon(const auto& weapon) {
        (*this)[Format("weapon {0}", weapon.Id)] =
            Format("level {0}, {1} experience, skill {2}", weapon.Level, weapon.Exp, weapon.SkillLevel);
    }
    void AddHero(const auto& hero, const std::vector<std::string>& pieces, const std::array<int, 6>& marks) {
        std::string& text = (*this)[Format("hero {0}", hero.Id)];
        text = Format("level {0}, {1} experience, {2} stars, weapon {3}, outfit {4}, wears {5}, marks", hero.Level,
                      hero.Exp, hero.Star, hero.Weapon, hero.FashionId, engine::Join(pieces, "/"));
        for (int mark : marks) text += " " + std::to_string(mark);
    }
    void AddOutfit(int id) { (*this)[Format("outfit {0}", id)] = "owned"; }
};

Goods GoodsOf(const DataCenter& data) {
    Goods goods;
    goods.AddUser(*data.User, data.User->Name);
    for (auto& [group, items] : data.ItemCache) goods.AddItems(items);
    for (auto& [id, piece] : data.Equips) goods.AddPiece(id, *piece, piece->IsLocked);
    for (auto& [id, weapon] : data.Weapons)
        if (weapon->noInit) goods.AddWeapon(*weapon);
    for (auto& [id, hero] : data.Heros)
        if (hero->noInit)
            goods.AddHero(*hero, {hero->Armor, hero->Belt, hero->Emblem}, hero->StigmataInfo.dic_stigmata);
    return goods;
}

Goods GoodsOf(const server::OpInfo& state) {
    Goods goods;
    goods.AddUser(*state.User, state.User->Name.value_or(""));
    goods.AddItems(state.Items);
    for (auto& [id, piece] : state.Equiments)
        goods.AddPiece(id, *piece, piece->State == Tolvan::W5::Common::EquipState::Locked);
    for (auto& [id, weapon] : state.Weapons) goods.AddWeapon(*weapon);
    for (auto& [id, hero] : state.Heros)
        goods.AddHero(*hero, {hero->Armor.value_or(""), hero->Belt.value_or(""), hero->Emblem.value_or("")},
                      {hero->Hole1StigmataId, hero->Hole2StigmataId, hero->Hole3StigmataId, hero->Hole4StigmataId,
                       hero->Hole5StigmataId, hero->Hole6StigmataId});
    for (auto& [id, outfit] : state.Fashions) goods.AddOutfit(id);
    return goods;
}

} // namespace

void Monkey::Heard(const std::string& error) {
    if (!IsDue(error)) report_("finding", "an error in the log: " + error);
}

// Whether the client should log this error, after a failure that the monkey has just caused.
bool Monkey::IsDue(const std::string& error) const {
    const bool afterSheet = Seconds() < sheetSeenAt_ + LongestDeed;
    const bool withoutServer = Seconds() < serverGoneAt_ + ErrorComesIn;
    const auto begins = [&](const char* start) { return error.starts_with(start); };
    if (std::ranges::any_of(ErrorsOfSilence, begins)) return Seconds() < serverGoneAt_ + SilenceLasts + ErrorComesIn;
    if (std::ranges::count(ErrorsOfDeclining, error) || error == ErrorOfTakenLogin) return afterSheet;
    if (std::ranges::any_of(ErrorsOfUntoldPurchase, begins)) return afterSheet && withoutServer;
    if (std::ranges::count(ErrorsOfWrongLogin, error)) return Seconds() < loginSeenAt_ + LongestDeed;
    return withoutServer && error.find(NoServer) != error.npos;
}

// Clocks tick and figures breathe even on a stuck screen, so only the screens, their widgets and the health of the
// fighters count.
void Monkey::CheckProgress() {
    const std::string screens = engine::Join(OpenScreens(), " ");
    size_t view = std::hash<std::string>()(screens);
    for (SceneObject* object : Listeners()) view = view * 31 + std::hash<std::string>()(object->Name());
    if (const auto& battle = Tol::inst().battleManager; battle && Tol::inst().isInBattle())
        for (const int side : {RoleNews::PlayerSide, RoleNews::EnemySide})
            for (auto& unit : battle->GetGroupRoleNews(side)) view = view * 31 + size_t(unit->Hp());
    if (std::exchange(view_, view) != view || mishap_ != Mishap::None) viewSince_ = Seconds();
    if (Seconds() - viewSince_ < StuckAfter) return;
    SceneObject* middle = engine::Input::Under(engine::Display::Size() * 0.5f);
    report_("finding", Format("for a minute no press has changed anything; open: {0}; in the middle: {1}", screens,
                              middle ? PathOf(*middle) : "nothing"));
    viewSince_ = Seconds();
    fightsItOut_ = false;
}

void Monkey::CheckGoods() {
    if (Seconds() < comparedAt_ + CompareEvery) return;
    comparedAt_ = Seconds();
    // A restarted server can't report a purchase until the client has sent something, at the latest a heartbeat.
    const bool known = Seconds() > serverGoneAt_ + Tolvan::W5::Net::NetworkCenter::HEARTBEAT;
    const bool quiet = mishap_ == Mishap::None && known && CSBehaviour::hasInstance() &&
                       CSBehaviour::Instance()->IsConnected() && !CSBehaviour::Instance()->isRequesting();
    const std::string difference = quiet ? GoodsThatDiffer() : "";
    if (std::exchange(difference_, difference) != difference) differenceSince_ = Seconds();
    if (!difference.empty() && Seconds() - differenceSince_ >= GoodsSettleIn)
        report_("finding", "the goods differ: " + difference);
}

// The first difference, or an empty text.
std::string Monkey::GoodsThatDiffer() {
    if (!DataCenter::hasInstance() || !DataCenter::Instance()->User) return "";
    const DataCenter& data = *DataCenter::Instance();
    Goods here = GoodsOf(data), there;
    client_.server.With([&](server::GameServer& game) {
        if (const server::Player* player = game.world.Find(DataCenter::UserId())) there = GoodsOf(player->state);
    });
    if (there.empty() && hand_.Visible("TipsTextPanel/btn_ok"))
        return "";                           // the client is just being told that the account is deleted
    for (auto& [id, outfit] : data.Fashions) // the client knows the free ones by itself
        if (there.contains(Format("outfit {0}", id))) here.AddOutfit(id);

    for (auto& [what, text] : there) here.try_emplace(what, "none");
    for (auto& [what, text] : here)
        if (const std::string& other = there.try_emplace(what, "none").first->second; text != other)
            return Format("{0}: {1} in the client, {2} on the server", what, text, other);
    return "";
}
