#include "game/battle/director/BattleHost.h"

#include "engine/object/Scene.h"
#include "game/data/DataCache.h"
#include "game/facade/NotifyConst.h"
#include "game/facade/Tol.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/web/ProtocolGame_HttpRequest.h"
#include "game/net/web/ServerConst.h"
#include "game/story/sound/SoundManager.h"
#include "game/ui/stack/GUIScreenManager.h"

static PerGame<BattleHost*> entered;

BattleHost& BattleHost::Inst() {
    static BattleHost game;
    return *entered ? **entered : game;
}

void BattleHost::Enter(BattleHost* host) { *entered = host; }

static void Leave() {
    if (auto sounds = Tol::inst().soundManager) sounds->StopAllAudio();
    GUIScreenManager::CloseAllScreen();
    Tol::inst().Notify(NotifyConst::LOADING_SHOW);
}

bool BattleHost::HasDialogues() { return true; }
bool BattleHost::HasShows() { return true; }

void BattleHost::ReportHeroes(const OrderedMap<std::string, std::string>& form) {
    if (!ServerConst::GetURL(ServerConst::API_SaveProps).empty()) ProtocolGame_HttpRequest::PostSaveProp(form);
}

bool BattleHost::CloseBattle(const Ptr<Tolvan::W5::Common::ProtoBattleResult>& result) {
    return bool(Tolvan::W5::Net::ProtocolGame_SendRequest::CloseBattle(result));
}

void BattleHost::ShowResult(bool won) {
    GUIScreenManager::ShowScreen(won ? "BattleEndWinPanel" : "BattleEndFailPanel", {}, nullptr, true);
}

void BattleHost::EndTrial() {
    Leave();
    Tol::inst().LoginEnd();
}

void BattleHost::GoHome() {
    Leave();
    engine::Scene::Load(Tol::inst().dataCache->battleEnter);
    Tol::inst().Notify(NotifyConst::UI_ACTIVEMANUAL, {true});
    GUIScreenManager::ShowScreen("HomePanel");
}
