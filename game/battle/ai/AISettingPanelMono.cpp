#include "game/battle/ai/AISettingPanelMono.h"

#include "game/battle/director/BattleManager.h"
#include "game/battle/units/RoleNews.h"
#include "game/config/rows/ActorRows.h"
#include "game/data/DataCenter.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/wire/Enumerations.h"
#include "game/net/wire/OperationCode.h"

SCREEN(AISettingPanelMono,
       KEEPS(AISettingPanelMono, AI_atkPlanIndex, AI_defPlanIndex, AI_uniquePlanIndex, AI_atkPlanIndex_first,
             AI_defPlanIndex_first, AI_uniquePlanIndex_first, ActorID, NewsID, TeamID));

std::vector<AISettingPanelMono::Choice> AISettingPanelMono::Choices() {
    return {{n.btn_click_01, n.btn_active_01, AI_atkPlanIndex, 1},
            {n.btn_click_02, n.btn_active_02, AI_atkPlanIndex, 2},
            {n.btn_click_03, n.btn_active_03, AI_atkPlanIndex, 3},
            {n.btn_click_11, n.btn_active_11, AI_defPlanIndex, 1},
            {n.btn_click_12, n.btn_active_12, AI_defPlanIndex, 2},
            {n.btn_click_13, n.btn_active_13, AI_defPlanIndex, 3},
            {n.btn_click_21, n.btn_active_21, AI_uniquePlanIndex, 1},
            {n.btn_click_22, n.btn_active_22, AI_uniquePlanIndex, 2}};
}

void AISettingPanelMono::Start() {
    HOOK(this);
    for (const Choice& choice : Choices())
        choice.button.click([this, choice] {
            choice.plan = choice.value;
            Refresh();
        });
    n.btn_close.click([this] { OnClickClose(); });
    reply(OperationCode::HeroSaveAIStrategy, [this](auto request) { AIPlanCallBack(request); });
    Refresh();
}

void AISettingPanelMono::DemandOpen(int _actorID, int _newsID, int _teamID) {
    HOOK(this, _actorID, _newsID, _teamID);
    ActorID = _actorID;
    NewsID = _newsID;
    TeamID = _teamID;
    auto saved = [this](int index) { return DataCenter::Instance()->GetHeroAIStrategy(ActorID, TeamID, index); };
    AI_atkPlanIndex = AI_atkPlanIndex_first = saved(0);
    AI_defPlanIndex = AI_defPlanIndex_first = saved(1);
    AI_uniquePlanIndex = AI_uniquePlanIndex_first = saved(2);
    if (auto& hero = Tol::inst().GetExcelData<ActorData>(ActorID)) {
        n.lbl_hero.text(hero->NameByWord());
        n.spr_hero.sprite(hero->icon);
    }
    Refresh();
}

void AISettingPanelMono::Refresh() {
    HOOK(this);
    for (const Choice& choice : Choices()) {
        choice.button.show(choice.plan != choice.value);
        choice.marker.show(choice.plan == choice.value);
    }
}

void AISettingPanelMono::OnClickClose() {
    HOOK(this);
    if (!SendIfChanged()) CloseThis();
}

// The end of the battle closes the screen without OnClickClose.
void AISettingPanelMono::OnClosing() {
    HOOK(this);
    SendIfChanged();
    Screen::OnClosing();
}

bool AISettingPanelMono::SendIfChanged() {
    if (AI_atkPlanIndex == AI_atkPlanIndex_first && AI_defPlanIndex == AI_defPlanIndex_first &&
        AI_uniquePlanIndex == AI_uniquePlanIndex_first)
        return false;
    send::HeroSaveAIStrategy(ActorID, TeamID, AI_atkPlanIndex, AI_defPlanIndex, AI_uniquePlanIndex);
    return true;
}

void AISettingPanelMono::AIPlanCallBack(Ptr<Tolvan::W5::Net::Request> request) {
    HOOK(this, request);
    auto& director = Tol::inst().battleManager;
    if (RoleNews* unit = NewsID > 0 && director ? director->GetRoleNews(NewsID) : nullptr) unit->RefreshAIPlan();
    AI_atkPlanIndex_first = AI_atkPlanIndex;
    AI_defPlanIndex_first = AI_defPlanIndex;
    AI_uniquePlanIndex_first = AI_uniquePlanIndex;
    CloseThis();
}
