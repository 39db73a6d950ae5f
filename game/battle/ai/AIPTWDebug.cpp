#include "game/battle/ai/AIPTWDebug.h"

#include "engine/input/BoxCollider2D.h"
#include "engine/input/Input.h"
#include "engine/io/Preferences.h"
#include "engine/picture/Camera.h"
#include "engine/text/Text.h"
#include "game/battle/ai/AIUnit.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/BattleCenter.h"
#include "game/battle/view/RoleMono.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/Constants.h"

CLASS(AIPTWDebug, Base<Component>, KEEPS(AIPTWDebug, m_ShowWeight), Member<&AIPTWDebug::fontSize>,
      Call<&AIPTWDebug::SetShow>, Call<&AIPTWDebug::ShowPTW>);

namespace {
constexpr const char* Switch = ConfigConst::Editor_ShowAIWeight;
constexpr Color Cyan{0, 1, 1, 1}, Green{0, 1, 0, 1};

AIUnit* AgentOf(const RoleNews* unit) {
    return unit && unit->m_roleMono ? unit->m_roleMono->Owner().GetInChildren<AIUnit>() : nullptr;
}
} // namespace

void AIPTWDebug::Init() {
    HOOK(this);
    Tol::inst().AddNotifyListener(NotifyConst::DebugShowPTW,
                                  Tol::NotifyDelegate::Of<&AIPTWDebug::OnDebugShowPTW>(this));
}

void AIPTWDebug::OnDestroy() {
    HOOK(this);
    Tol::inst().RemoveNotifyListener(NotifyConst::DebugShowPTW,
                                     Tol::NotifyDelegate::Of<&AIPTWDebug::OnDebugShowPTW>(this));
    MonoSingleton::OnDestroy();
}

bool AIPTWDebug::showAIWeight() {
    HOOK_RETURN();
    return engine::Preferences::GetInt(Switch) == 1;
}

void AIPTWDebug::SetshowAIWeight(bool value) {
    HOOK(value);
    engine::Preferences::SetInt(Switch, value);
}

bool AIPTWDebug::MayShow() {
    auto& director = Tol::inst().battleManager;
    const RoleNews* unit = director ? director->currentRole() : nullptr;
    return showAIWeight() && unit && unit->m_roleMono && unit->group() == director->actGroup();
}

void AIPTWDebug::OnDebugShowPTW(const Value::List& _param) {
    HOOK(this, _param);
    using ByCell = PositionTargetManager::ByCell;
    const Value::Shared* given = _param.empty() ? nullptr : _param[0].AsShared();
    m_ptw = given && *given->type == typeid(ByCell) ? _param[0].To<ByCell>() : ByCell();
    SetShow(showAIWeight());
}

bool AIPTWDebug::Show() const {
    HOOK_RETURN(this);
    return LabelsShown();
}

void AIPTWDebug::SetShow(bool value) {
    HOOK(this, value);
    if (!value) return DestroyLabels();
    if (!MapRoot) BuildLabels("AIPTWDebug", fontSize, Cyan);
    SetShowWeight(true);
}

void AIPTWDebug::SetShowWeight(bool value) {
    HOOK(this, value);
    m_ShowWeight = value;
    if (!value) m_ptw.clear();
    const PositionTargetIndex* best = nullptr;
    for (auto& [place, label] : m_MapDic) {
        const PositionTargetIndex* weighed = m_ptw.contains(place) ? m_ptw.at(place).get() : nullptr;
        label->SetColor(Cyan);
        label->SetText(weighed ? engine::ToText(weighed->Weight) : "");
        if (weighed && (!best || weighed->Weight >= best->Weight)) best = weighed;
    }
    if (best) m_MapDic.at(best->Pos)->SetColor(Green);
}

void AIPTWDebug::ShowPTW(RoleNews* unit) {
    HOOK(this, unit);
    if (AIUnit* agent = AgentOf(unit); MayShow() && agent && agent->isValid()) agent->CalNewAIATKInfo();
}

void AIPTWDebug::LateUpdate() {
    HOOK(this);
    FollowCells();
    auto& scene = Tol::inst().battleCenter;
    if (!scene || !scene->mainCamera || !engine::Input::PressedNow(engine::PointerButton::Secondary) || !MayShow())
        return;
    const AIUnit* agent = AgentOf(Tol::inst().battleManager->currentRole());
    for (auto& hit : engine::CastRay2D(scene->mainCamera->ScreenRay(engine::Input::Position())))
        if (auto* cell = hit.collider->Owner().Get<TerrainNews>(); cell && agent)
            return agent->m_Final_ptm.LogPos(cell->m_place());
}
