// What the body plays, and the unit's movement over the board.
#include "engine/skeleton/FigureRenderer.h"
#include "engine/tween/Tween.h"
#include "game/battle/ai/AIManager.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/effects/EFFECT.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/EffInfo.h"
#include "game/battle/view/EffLiveMono.h"
#include "game/battle/view/RoleMono.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/Constants.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/framework/extensions/ColorExtensions.h"

#include <cmath>

using engine::Ease;
using engine::Tween;

static constexpr int AfterImage = 33800004;
static constexpr float StepTime = 0.2f, HalfSpinTime = 0.1f, RunInTime = 1.5f, BossPartsTime = 1.5f;

// An animation that is missing is logged: the rules that asked for it go on.
void RoleMono::RoleAni(int track, const std::string& name, bool loop, AniType next) {
    HOOK(this, track, name, loop, next);
    m_nextAniType = next;
    try {
        if (skeletonAnimation) {
            TolvanExtensions::SetAnimationEx(*skeletonAnimation, track, name, loop);
            return;
        }
    } catch (const std::runtime_error& error) { engine::LogError("{0}", error.what()); }
    if (name == AniConst::SHOW) StartRoutineSafeExt(BossShowTime()); // which removes the boss's name from the screen
}

void RoleMono::PlayType(AniType type, bool loop, AniType next) {
    const std::string name = news->GetAniName(type);
    auto present = skeletonAnimation ? AnimationState()->Present(0) : nullptr;
    if (!(loop && present && present->loop && present->name == name)) RoleAni(0, name, loop, next);
}

void RoleMono::Ani_Idle() {
    HOOK(this);
    const BattleCache& state = BattleCache::Inst();
    const bool itsTurn = state.m_halfRound >= 1 && Group() == state.actGroup();
    PlayType(news->IsHaveEffect(EFFECT::PALSY) ? AniType::WEAK1 : itsTurn ? AniType::IDLE2 : AniType::IDLE1, true);
}

void RoleMono::Ani_Weak() {
    HOOK(this);
    PlayType(AniType::WEAK1, true);
}

void RoleMono::Ani_Run() {
    HOOK(this);
    PlayType(AniType::RUN1, true);
}

void RoleMono::Ani_Down() {
    HOOK(this);
    PlayType(AniType::DOWN1, false, AniType::IDLE1);
}

float RoleMono::Ani_ReadyFight() {
    HOOK_RETURN(this);
    if (news->IsHaveEffect(EFFECT::PALSY) || !skeletonAnimation) return 0;
    PlayType(AniType::READY, false);
    return news->GetAniDuration(AniType::READY);
}

void RoleMono::Ani_hurt() {
    HOOK(this);
    PlayType(AniType::HURT1, false);
}

void RoleMono::Ani_partHurt(int partNum) {
    HOOK(this, partNum);
    const ActorshowData& show = *news->actorShow;
    const std::pair<int, const std::string&> animations[] = {{1, show.partDestroy1},   {2, show.partDestroy2},
                                                             {3, show.partDestroy3},   {12, show.partDestroy12},
                                                             {13, show.partDestroy13}, {23, show.partDestroy23}};
    for (auto& [parts, name] : animations)
        if (parts == partNum && !name.empty()) return RoleAni(0, name, false, AniType::NONE);
    Ani_hurt();
}

void RoleMono::Ani_Dead(Action<> backAct) {
    HOOK(this, backAct);
    news->Leave();
    DestroyLoopEff();
    if (news->actor->IsHero() && news->fashion && news->fashion->deathAudio > 0) SoundPlay(news->fashion->deathAudio);
    PlayType(AniType::DEAD1, false);
    StartRoutineSafeExt(Dead_Destroy(std::move(backAct), skeletonAnimation ? news->GetAniDuration(AniType::DEAD1) : 0));
}

Routine RoleMono::Dead_Destroy(Action<> backAct, float waitTime) {
    HOOK_ROUTINE(this, backAct, waitTime);
    if (auto& director = Tol::inst().battleManager; director && news == director->currentRole())
        director->HideCurrentChoose();
    news->HideForeShow();
    co_await Seconds(waitTime);
    ListenToBody(false);
    GetTransform().SetParent(nullptr);
    Owner().SetActive(false); // this routine still runs to its end
    backAct();
    Notify(NotifyConst::BATTLE_ROLE_DEAD, {news});
}

float RoleMono::Ani_ChangeBack() {
    HOOK_RETURN(this);
    const std::string& change = news->actorShow->changeAni;
    if (change.empty() || !skeletonAnimation) {
        CreateBody();
        return 0;
    }
    RoleAni(0, change, false, AniType::IDLE2);
    const float duration = news->GetAniDuration(change);
    Invoke(Action<>::Of<&RoleMono::CreateBody>(this), duration);
    return duration;
}

float RoleMono::Ani_Win() {
    HOOK_RETURN(this);
    ActionTip(false);
    PlayType(AniType::WIN1, false, AniType::IDLE1WIN);
    return skeletonAnimation ? news->GetAniDuration(AniType::WIN1) : 0;
}

void RoleMono::Ani_Lose() {
    HOOK(this);
    ActionTip(false);
    PlayType(AniType::LOSE1, false, AniType::IDLE1LOSE);
}

Routine RoleMono::BossShowTime() {
    HOOK_ROUTINE(this);
    ShowDestroyHp(true);
    co_await Seconds(BossPartsTime);
    ShowDestroyHp(false);
    if (const AniType next = std::exchange(m_nextAniType, AniType::NONE); next != AniType::NONE) PlayType(next, true);
    Notify(NotifyConst::BATTLE_BOSS_NAME, {false});
}

void RoleMono::PlaySpeed(float speed) {
    HOOK(this, speed);
    if (auto* tracks = AnimationState()) tracks->speed = speed;
}

void RoleMono::SpineTimeScale(float scale) {
    HOOK(this, scale);
    PlaySpeed(scale);
}

// ---- after-images, and the end of effects

void RoleMono::GhostAndPlay(const std::string& aniName, const std::string& color) {
    HOOK(this, aniName, color);
    if (!skeletonAnimation || m_ghostPassive.empty()) return;
    EffInfo* image = NewEff(AfterImage);
    if (!image->m_effData) return;
    SceneObject& copy = body->Copy(effControl.get());
    copy.SetName(body->Name());
    copy.GetTransform().SetPosition(body->GetTransform().Position());
    copy.SetActive(true);
    copy.Get<engine::FigureRenderer>()->GetPose().SetColor(TolvanEngine::Extensions::HexToColor(color));
    image->m_inst = &copy;
    auto& life = copy.GetOrAdd<EffLiveMono>();
    life.SetEffInfo(image);
    life.m_aniName = aniName;
    image->Order();
}

Routine RoleMono::WaitDestroy(std::string key, float seconds) {
    HOOK_ROUTINE(this, key, seconds);
    const Ref<SceneObject> clone = cloneBodyDic[key];
    co_await Seconds(seconds);
    // A newer clone may have the same key by now.
    if (cloneBodyDic.contains(key) && cloneBodyDic[key] == clone) cloneBodyDic.erase(key);
    DestroyEnhance(clone.get());
}

void RoleMono::DestroyLoopEff() {
    HOOK(this);
    news->DestroyBuffEffInfo();
    while (!loopEffList.empty()) {
        loopEffList.back()->End();
        loopEffList.pop_back();
    }
}

void RoleMono::WinDestoryEff() {
    HOOK(this);
    DestroyLoopEff();
    DestroyAllChild(effControl.get());
}

// ---- over the board

void RoleMono::MoveTo(bool smoothMove, float moveTime) {
    HOOK(this, smoothMove, moveTime);
    SetParentZero(&Owner(), BattleCache::Inst().GetTerrain(Place()), smoothMove, moveTime);
    OrderNormalBody();
}

void RoleMono::MoveToRunAni(std::vector<Vector2> points, Vector2 start) {
    HOOK(this, points, start);
    BattleCache::Inst().SetisActing(true);
    Tol::inst().battleManager->HideCurrentChoose();
    ActionTip(false);
    Tween::Complete(GetTransform()); // steps are measured from its cell, to which it may still be sliding
    GoToRun(std::move(points), start);
}

void RoleMono::GoToRun(std::vector<Vector2> points, Vector2 current) {
    HOOK(this, points, current);
    if (!points.empty()) {
        Ani_Run();
        const Vector2 next = points.front(), step = (next - current) * Tol::Dir;
        points.erase(points.begin());
        auto arrived = [this, points, next] {
            SetBodyOrder(Tol::PlaceOrder(next.x, next.y));
            GoToRun(points, next);
        };
        Tween::LocalPosition(GetTransform(), GetTransform().LocalPosition() + Vector3{step.x, step.y, 0}, StepTime)
            .Ease(Ease::Linear)
            .OnComplete({this, arrived});
        if (step.x != 0) news->TurnAround(step.x > 0);
        return;
    }

    BattleManager& director = *Tol::inst().battleManager;
    news->PlaceTo(current);
    MoveTo(false, 0);
    BattleCache::Inst().SetisActing(false);
    m_isMoveComplete = true;
    Ani_ReadyFight();
    const bool playersOwn = Group() == RoleNews::PlayerSide && BattleCache::Inst().actGroup() == Group();
    if (playersOwn) {
        ActionTip(true);
        director.HideCurrentChoose();
    }
    news->ai_move_back();
    if (playersOwn) director.AIManager().ResumeAutoPlay();
}

void RoleMono::TurnAround() {
    HOOK(this);
    if (body) body->GetTransform().SetLocalEuler({0, news->currentToRight() ? 0.0f : 180.0f, 0});
    PlaceBars();
    if (effControl && effControl->ChildCount() > 0)
        for (auto* effect : effControl->GetAllInChildren<EffLiveMono>(true)) effect->TurnAround();
}

void RoleMono::Rotate() {
    HOOK(this);
    if (!flyRotate) return;
    auto turn = [this](float degrees) { flyRotate->GetTransform().SetLocalEuler({0, 0, degrees}); };
    Tween::Number(flyRotate->GetTransform(), 0, 360, 2 * HalfSpinTime, {this, turn}).Ease(Ease::Linear).Loop();
}

void RoleMono::StopRotate() {
    HOOK(this);
    if (!flyRotate) return;
    Tween::Kill(*flyRotate);
    flyRotate->GetTransform().SetLocalEuler({0, 0, 0});
}

void RoleMono::ReadyRunInBattle() {
    HOOK(this);
    SetParentZero(&Owner(), BattleCache::Inst().GetTerrain(Place()));
    GetTransform().SetLocalPosition({-10, 0, 0});
    ActionTip(false);
    Owner().SetActive(false);
}

void RoleMono::StartRunInBattle(float delay) {
    HOOK(this, delay);
    Owner().SetActive(true);
    Ani_Run();
    Tween::LocalX(GetTransform(), 0, RunInTime)
        .Delay(delay)
        .Ease(Ease::Linear)
        .OnComplete(Action<>::Of<&RoleMono::Ani_Idle>(this));
}

std::array<Vector3, 4> RoleMono::getCurveSplines(Vector3 start, Vector3 end, float offset_height_diff_factor,
                                                 float offset_height) const {
    HOOK_RETURN(this, start, end, offset_height_diff_factor, offset_height);
    const float side = end.x > start.x ? 1.0f : end.x < start.x ? -1.0f : 0.0f;
    const Vector3 first = start + Vector3{StartPos_Offset.x * side, StartPos_Offset.y, 0}, way = end - first;
    const float flat = std::hypot(way.x, way.y), length = std::hypot(flat, way.z);
    const float upwards = flat > 0 ? std::abs(way.x) / flat : 0; // y of the upward normal to `way`
    const Vector3 lift{0, upwards * length * offset_height_diff_factor + offset_height, 0};
    return {first, first + way * (1 / 3.0f) + lift, first + way * (2 / 3.0f) + lift, end};
}

void RoleMono::CreateCurveLine(Vector3 start, Vector3 end) { HOOK(this, start, end); }

void RoleMono::CurveDestroy() { HOOK(this); }
