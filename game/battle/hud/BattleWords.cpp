#include "game/battle/hud/BattleWords.h"

#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/data/DataCache.h"

#include <cmath>

enum { Intruder = 80110036, GiveUpQuestion = 80140015, GiveUp = 80140007, Stay = 80140016 };

std::string BattleWords::Wave(const MissionData& mission) {
    const float wave = Tol::inst().dataCache->m_wave;
    if (wave != std::floor(wave)) return Tol::inst().Word(Intruder);
    return Format("{0}/{1}", int(std::abs(wave)), BattleCache::Inst().GetBattleWave(mission));
}

void BattleWords::AskToGiveUp() {
    if (BattleManager* director = Tol::inst().battleManager.get())
        BaseMono::TextTips(GiveUpQuestion, GiveUp, Action<>::Of<&BattleManager::GiveUp>(director), Stay);
}
