// What stands above a unit: its bars, the rounds until its unique skill is ready, and the tip that it can still act.
#include "engine/picture/SpriteRenderer.h"
#include "engine/skeleton/FigureRenderer.h"
#include "engine/tween/Tween.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/hud/BattleMainMono.h"
#include "game/battle/hud/BattlePanelMono.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/BattleCenter.h"
#include "game/battle/view/EffInfo.h"
#include "game/battle/view/EffManager.h"
#include "game/battle/view/RoleMono.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/framework/base/TolvanExtensions.h"

#include <cmath>

using engine::SpriteRenderer;
using engine::Tween;

namespace {

constexpr int Aiming = 33010028, SkillGetsReady = 33060031, SkillIsReady = 33060033;
constexpr float FullBarTime = 0.5f, TrailLag = 0.75f;

void Fill(SpriteRenderer& bar, float from, float to, bool animate) {
    Tween::Complete(bar.Owner());
    if (animate)
        Tween::ScaleX(bar.GetTransform(), to, std::abs(to - from) * FullBarTime);
    else
        bar.GetTransform().SetLocalScale({to, 1, 1});
}

void ShowDigit(SpriteRenderer& place, int digit) { // hidden if below 0
    TolvanExtensions::SetActiveCheck(&place.Owner(), digit >= 0);
    if (digit >= 0) TolvanExtensions::SetSprite(place, Format("cd{0}", digit));
}

} // namespace

void RoleMono::InitHp() {
    HOOK(this);
    hpPosition = GetSelfChild("hpPosition");
    if (!hpPosition) return;
    const bool players = Group() == RoleNews::PlayerSide;
    const std::string side = players ? "left" : "right";
    TolvanExtensions::SetActiveCheck(hpPosition->FindInTree(players ? "right" : "left"), false);
    hp = hpPosition->FindInTree(side);
    auto part = [&](const std::string& name) {
        return GetChildComponentByName<SpriteRenderer>(*hp, name + "_" + side);
    };
    spr_race = part("spr_race");
    hp_bg = part("hp_bg");
    spr_hp = part("spr_hp");
    spr_hp_down = part("spr_hp_down");
    spr_shield = part("spr_shield");
    spr_cd_1 = part("spr_cd_1");
    spr_cd_2 = part("spr_cd_2");
    TolvanExtensions::SetSprite(*spr_race, Format("race{0}", news->actor->race));
    const Vector3 tens = spr_cd_2->GetTransform().LocalPosition();
    oneCDPos = tens + Vector3{cd1Dir, 0, 0};
    twoCDPos = tens + Vector3{cd2Dir, 0, 0};

    hp->SetActive(true);
    RefreshCD();
    PlayHpBar(false);
    PlayShieldBar(false);
}

// A figure that is much larger or smaller than a student has a bone "bars" that marks where they belong.
void RoleMono::PlaceBars() {
    if (!hp) return;
    Vector3 offset;
    if (const int bone = skeletonAnimation ? skeletonAnimation->skeleton->FindBone("bars") : -1; bone >= 0) {
        const Vector2 joint = skeletonAnimation->skeleton->bones[size_t(bone)].joint;
        offset = hpPosition->GetTransform().ToLocal(body->GetTransform().ToWorld({joint.x, joint.y, 0}));
    }
    hp->GetTransform().SetLocalPosition({offset.x, offset.y, 0});
}

void RoleMono::PlayHpBar(bool animate) {
    HOOK(this, animate);
    const float now = news->HPPercent();
    if (!spr_hp || now == hpPercent) return;
    Fill(*spr_hp, std::exchange(hpPercent, now), now, animate);
    Transform& trail = spr_hp_down->GetTransform();
    Tween::Kill(trail);
    if (animate)
        Tween::ScaleX(trail, now, std::abs(now - trail.LocalScale().x) * FullBarTime + TrailLag);
    else
        trail.SetLocalScale({now, 1, 1}); // or it would show a blow that never happened
}

void RoleMono::PlayShieldBar(bool animate) {
    HOOK(this, animate);
    if (!spr_shield) return;
    const float now = std::min(float(news->ShieldValue()) / float(std::max(news->HpMax(), 1)), 1.0f);
    if (now != shieldPercent) Fill(*spr_shield, std::exchange(shieldPercent, now), now, animate);
    PlayShildEff();
}

void RoleMono::PlayShildEff() {
    HOOK(this);
    auto shown = std::ranges::find(loopEffList, m_shieldEffID, [](EffInfo* effect) { return effect->m_effData->id; });
    const bool shielded = news->ShieldValue() > 0;
    if (shielded && shown == loopEffList.end()) {
        EffInfo* effect = NewEff(m_shieldEffID);
        if (effect->m_effData && effect->m_effData->loop == 1) loopEffList.push_back(effect);
        Tol::inst().effManager->PlayEff(effect);
    } else if (!shielded && shown != loopEffList.end()) {
        (*shown)->End();
        loopEffList.erase(shown);
    }
}

void RoleMono::RefreshCD() {
    HOOK(this);
    if (!spr_cd_1) return;
    const int missing = news->uniqueSkill ? news->uniqueSkill->CD - news->cdTime() : 0;
    const bool ready = news->uniqueSkill && missing <= 0;
    if (!ready && uniqueTimeInfo) std::exchange(uniqueTimeInfo, nullptr)->End();

    const int shown = std::clamp(missing, 0, 99);
    ShowDigit(*spr_cd_1, news->uniqueSkill ? shown % 10 : -1);
    ShowDigit(*spr_cd_2, shown >= 10 ? shown / 10 : -1);
    spr_cd_1->GetTransform().SetLocalPosition(shown >= 10 ? twoCDPos : oneCDPos);

    if (ready && !isBodyNull()) {
        if (missing == 0) Tol::inst().effManager->PlayEff(NewEff(SkillGetsReady));
        if (news->actor->IsHero() && !uniqueTimeInfo) {
            uniqueTimeInfo = NewEff(SkillIsReady);
            Tol::inst().effManager->PlayEff(uniqueTimeInfo);
        }
    }
    if (!news->uniqueSkill || !BattleCache::Inst().IsHaveMainUI()) return;
    BattleMainMono& hud = *Tol::inst().battleCenter->m_battlePanelMono->battleMainMono;
    if (news == hud.currentSelf()) hud.RefreshSkillCD();
}

void RoleMono::ActionTip(bool isActive) {
    HOOK(this, isActive);
    constexpr int player = RoleNews::PlayerSide;
    const bool byHand =
        Group() == player && !Tol::inst().isAIEnable(player) && BattleCache::Inst().actGroup() == player;
    TolvanExtensions::SetActiveCheck(actionTip, byHand && isActive);
    if (!byHand || !actionTip_spr || !std::exchange(isFirstPlay, false)) return;
    actionTip_spr->color = {1, 1, 1, 1};
    Tween::Color(*actionTip_spr, {1, 1, 1, 0.2f}, 0.5f).BackAndForth();
}

void RoleMono::PowerOpen() {
    HOOK(this);
    if (!powerEffInfo) {
        powerEffInfo = NewEff(Aiming);
        Tol::inst().effManager->PlayEff(powerEffInfo);
    }
    news->isReadyForUseSkill = true;
}

void RoleMono::PowerClose() {
    HOOK(this);
    if (powerEffInfo) std::exchange(powerEffInfo, nullptr)->End();
    news->isReadyForUseSkill = false;
}

void RoleMono::RefreshMoveState(const Value::List& args) {
    HOOK(this, args);
    auto& cells = news->RoundMoveRange;
    if (std::ranges::find(cells, args.at(0).To<Vector2>()) != cells.end()) news->path().CheckTerrainState();
}
