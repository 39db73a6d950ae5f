#include "game/battle/hud/BattleWords.h"

#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/data/DataCache.h"
#include "game/screens/campaign/BattleResult.h"

#include <cmath>

enum {
    Intruder = 80110036,
    GiveUpQuestion = 80140015,
    EndVisitQuestion = 80140065,
    GiveUp = 80140007,
    Stay = 80140016
};

std::string BattleWords::Wave(const MissionData& mission) {
    const float wave = Tol::inst().dataCache->m_wave;
    if (wave != std::floor(wave)) return Tol::inst().Word(Intruder);
    return Format("{0}/{1}", int(std::abs(wave)), BattleCache::Inst().GetBattleWave(mission));
}

void BattleWords::AskToGiveUp() {
    BattleManager* director = Tol::inst().battleManager.get();
    if (!director) return;
    const bool visit = battle_result::Kind() == battle_result::Settlement::Exploration;
    BaseMono::TextTips(visit ? EndVisitQuestion : GiveUpQuestion, GiveUp,
                       Action<>::Of<&BattleManager::GiveUp>(director), Stay);
}
