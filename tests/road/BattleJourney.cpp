#include "tests/road/BattleJourney.h"

#include "engine/object/Scene.h"
#include "engine/picture/Camera.h"
#include "game/battle/hud/BattleMainMono.h"
#include "game/battle/hud/BattlePanelMono.h"
#include "game/battle/view/BattleCenter.h"
#include "game/config/rows/MissionRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/ui/stack/GUIScreenManager.h"

void BattleJourney::Enter(int mission) {
    DataCache& session = *Tol::inst().dataCache;
    session.missionID = mission;
    auto hero = DataCenter::Instance()->Heros.begin();
    for (auto& slot : session.m_myTeam) slot = hero->second, ++hero;
    auto& team = session.m_myTeam;
    session.m_protoTeam = engine::New<Tolvan::W5::Common::ProtoTeam>(
        {.Hero1 = team[0]->Id, .Hero2 = team[1]->Id, .Hero3 = team[2]->Id, .Hero4 = team[3]->Id});
    Tolvan::W5::Net::ProtocolGame_SendRequest::CreateBattle(Tol::inst().GetExcelData<MissionData>(mission)->chapter,
                                                            mission);
    Rest();
    const auto loaded = [](Ref<GUIScreen> panel) {
        panel->Opening = [](Ref<GUIScreen>) {
            Tol::inst().Notify("loading_show");
            Tol::inst().Notify("ui_activemanual", {false}); // the menu bar
            engine::Scene::Load(Tol::BattleSence);
        };
    };
    GUIScreenManager::ShowScreen("battlePanel", loaded, nullptr, true);
    Until([] { return bool(Tol::inst().battleManager); });
}

bool BattleJourney::UntilTurn() {
    Until(
        [&] {
            return State().m_checkBattleEndResult ? Director().isFinalWave() || Team().empty()
                                                  : player.Reachable("btn_action") && !State().IsSkillTime;
        },
        120);
    return !State().m_checkBattleEndResult;
}

BattleMainMono& BattleJourney::Hud() { return *Tol::inst().battleCenter->m_battlePanelMono->battleMainMono; }

Vector2 BattleJourney::OnScreen(Vector2 cell) {
    const Vector3 first = State().GetTerrain({0, 0})->GetTransform().Position();
    return Tol::inst().battleCenter->mainCamera->WorldToScreen(first + Vector3(cell * Tol::Dir)).XY();
}

void BattleJourney::TapCell(Vector2 cell, float seconds) {
    player.TapAt(OnScreen(cell), seconds);
    Wait(0.1f);
}

void BattleJourney::DragUnit(const RoleNews& unit, Vector2 cell) {
    player.DragAlong({OnScreen(unit.m_place), OnScreen(cell)});
    Wait(0.3f);
}
