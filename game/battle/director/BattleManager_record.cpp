// The record of the battle, and the occasional report of the heroes' values.
#include "game/battle/director/BattleManager_steps.h"

#include "engine/base/Random.h"
#include "engine/script/HookKept.h"
#include "game/battle/director/BattleHost.h"
#include "game/battle/director/BattleValueTools.h"
#include "game/data/DataCenter.h"
#include "game/net/wire/BattleRecords.h"

using namespace director;
using namespace Tolvan::W5::Common;

template <class T> static void AddOnce(std::vector<Ptr<T>>& records, const Ptr<T>& record) {
    if (!std::ranges::count(records, record.get(), &Ptr<T>::get)) records.push_back(record);
}

ProtoCampaign& BattleManager::m_protoCampaign() {
    HOOK_RETURN_SHARED(ProtoCampaign, this);
    if (!protoCampaign)
        protoCampaign =
            engine::New<ProtoCampaign>({.RandomPlus = engine::ruleRandom.Int(1, Tol::inst().m_randomCount)});
    return *protoCampaign;
}

void BattleManager::Setm_protoCampaign(Ptr<ProtoCampaign> record) {
    HOOK(this, record);
    protoCampaign = std::move(record);
}

void BattleManager::SetFightUnit(const Ptr<FightUnit>& unit) {
    HOOK(this, unit);
    AddOnce(m_protoCampaign().FightUnitList, unit);
}

void BattleManager::SetPropInfo(const Ptr<PropInfo>& prop) {
    HOOK(this, prop);
    AddOnce(m_protoCampaign().propList, prop);
}

void BattleManager::SetLandInfo(const Ptr<LandInfo>& land) {
    HOOK(this, land);
    AddOnce(m_protoCampaign().LandList, land);
}

void BattleManager::ProtoCampaignNext() {
    HOOK(this);
    m_protoCampaign().LandList.clear();
    m_protoCampaign().propList.clear();
}

void BattleManager::GetBattleData() {
    HOOK(this);
    m_protoCampaign().FightUnitList.clear();
}

// At most once a day, with a chance of one in ten per half-round.
void BattleManager::SendNewsToServer() {
    HOOK(this);
    const int today = DataCenter::Instance()->LocalServerTime.Day();
    if (today == State().lastSendDay() || engine::effectRandom.Float(0, 1) <= 0.9f) return;
    State().SetlastSendDay(today);

    OrderedMap<std::string, std::string> form{{"mid", std::to_string(Session().missionID)}};
    int number = 0;
    for (RoleNews* unit : GetGroupRoleNews(PlayerSide)) {
        if (!unit->m_HeroInfo) continue;
        std::vector<std::string> entries;
        for (auto& [key, value] : BattleValueTools::Add(*unit)) entries.push_back(key + "*" + value);
        form[Format("h{0}", number++)] = engine::Join(entries, "|");
    }
    BattleHost::Inst().ReportHeroes(form);
}
