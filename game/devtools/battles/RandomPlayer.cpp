#include "game/devtools/battles/RandomPlayer.h"

#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/units/RoleNews.h"
#include "game/config/rows/SkillRows.h"
#include "game/facade/NotifyConst.h"

Routine RandomPlayer::PlayTurn(int side) {
    const BattleCache& state = BattleCache::Inst();
    const Ref<BattleManager> director = Tol::inst().battleManager;
    auto isBusy = [&state] { return (state.isActing() || state.IsSkillTime) && !state.m_checkBattleEndResult; };
    co_await NextFrame();

    auto units = director->GetGroupRoleNews(side);
    while (!units.empty()) {
        const auto next = units.begin() + dice_.Int(0, int(units.size()));
        RoleNews* unit = *next;
        units.erase(next);
        if (!unit->isLive() || !unit->m_roleMono) continue;
        if (!OneIn(5)) Move(*unit);
        co_await While(isBusy);
        if (state.m_checkBattleEndResult) co_return;
        if (OneIn(4) && unit->IsCanMove()) unit->TurnAround(!unit->currentToRight());
        if (!OneIn(4)) Cast(*unit);
        if (side == RoleNews::PlayerSide && OneIn(400) &&
            !state.m_checkBattleEndResult) { // even in the middle of a cast
            gaveUp = true;
            director->GiveUp();
        }
        co_await While(isBusy);
        if (state.m_checkBattleEndResult) co_return;
    }
    Tol::inst().Notify(NotifyConst::ROUND_CLEAR);
}

void RandomPlayer::Move(RoleNews& unit) {
    if (!unit.IsCanMove()) return;
    auto places = Tol::inst().battleManager->GetCanGoto(&unit);
    std::erase_if(places, [&](Vector2 place) { return place == unit.m_place || !unit.IsCanMoveTo(place); });
    if (places.empty()) return;
    const Vector2 place = places[size_t(dice_.Int(0, int(places.size())))];
    const bool walks = OneIn(2); // or slides there, as after a tap
    unit.MoveTo(place, walks, !walks);
}

void RandomPlayer::Cast(RoleNews& unit) {
    if (unit.isLive() && unit.IsCanSkill() && unit.IsCanUseSkill(unit.uniqueSkill->id))
        Tol::inst().battleManager->ActionNet(unit.newsID(), unit.m_place.x, unit.m_place.y, 1);
}
