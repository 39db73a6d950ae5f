// The view's start and end, its body, and the order in which it is drawn.
#include "game/battle/view/RoleMono.h"

#include "engine/object/Layers.h"
#include "engine/picture/SpriteRenderer.h"
#include "engine/skeleton/FigureRenderer.h"
#include "game/assets/loading/AssetHolder.h"
#include "game/assets/loading/LoadEvent.h"
#include "game/assets/loading/ResManager.h"
#include "game/battle/Battle.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/effects/BaseSkillEff.h"
#include "game/battle/effects/SkillEffPlay.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/BoneFollowerExt.h"
#include "game/battle/view/EffInfo.h"
#include "game/battle/view/EffLiveMono.h"
#include "game/battle/view/TerrainMono.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/Constants.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/framework/extensions/ColorExtensions.h"
#include "game/framework/extensions/SkeletonAnimExtensions.h"
#include "game/platform/GameSetting.h"

CLASS(RoleMono, Base<BaseMono>,
      KEEPS(RoleMono, m_ghostPassive, hp, m_shieldEffID, news, skeletonAnimation, effControl, roleControl, AIControl,
            bodyShadow, body, skeletonInstID, lastModel, effSignDic, effSign, effSignData, uniqueTimeInfo, loopEffList,
            aniHitNum, aniEffDic, isAIInit, isBodyInit, cloneBodyDic, m_nextAniType, hpPosition, actionTip, spr_race,
            spr_hp, spr_shield, spr_hp_down, spr_cd_1, spr_cd_2, actionTip_spr, shieldPercent, hpPercent, cd2Dir,
            cd1Dir, oneCDPos, twoCDPos, flyRotate, roleInstParent, m_isMoveComplete, preLoadDic, m_currentBreakBone,
            powerEffInfo, StartPos_Offset, isFirstPlay, cacheColor, dic_breakPartShow),
      Call<&RoleMono::RoleAni>, Call<&RoleMono::Ani_Idle>, Call<&RoleMono::SetSkinExt>, Call<&RoleMono::HideOrShowBody>,
      Call<&RoleMono::OrderNormalBody>, Call<&RoleMono::RefreshCD>, Call<&RoleMono::PlayHpBar>,
      Call<&RoleMono::ActionTip>);

static constexpr int TargetSign = 33060001;
// A body's order is its cell's + BodyOrder. FrontOrder replaces the cell's for a unit in front of all others.
static constexpr int BodyOrder = 50, FrontOrder = 6900;

void RoleMono::OnCreate() {
    HOOK(this);
    flyRotate = GetSelfChild("flyRotate");
    roleInstParent = GetSelfChild("roleInstParent");
    effControl = GetSelfChild("effControl");
    roleControl = GetSelfChild("roleControl");
    AIControl = GetSelfChild("AIControl");
    bodyShadow = GetSelfChild("bodyShadow");
    actionTip = GetSelfChild("actionTip");
    if (actionTip) actionTip_spr = actionTip->Get<engine::SpriteRenderer>();
    SetSprite(actionTip.get(), "actionTip");
}

void RoleMono::Start() {
    HOOK(this);
    news->m_roleMono = this;
    AddNotifyListener(NotifyConst::REFRESH_MOVE_STATE, Tol::NotifyDelegate::Of<&RoleMono::RefreshMoveState>(this));
    const std::string tree = news->isBoss() ? "AI_Unit_BT_Boss" : "AI_Unit_BT_Normal";
    auto arrived = [this, tree](Ref<SceneObject>, const Value::List&) {
        Tol::inst().Log(tree + " " + news->actor->NameByWord());
        isAIInit = true;
    };
    AddChild(tree, AIControl.get(), {this, arrived});
    if (news->modelName.empty())
        news->SetModel(news->actor->id, nullptr); // which builds the body
    else
        CreateBody();
}

void RoleMono::OnDestroy() {
    HOOK(this);
    if (news && news->m_roleMono == this) news->m_roleMono = nullptr;
    Tol& tol = Tol::inst();
    if (tol.resManager && tol.TolvanKing && tol.TolvanKing->Active())
        for (auto& [_, holder] : preLoadDic) holder->RefDown(this);
    BaseMono::OnDestroy();
}

void RoleMono::OnDestroyBefore() {
    HOOK(this);
    BaseMono::OnDestroyBefore();
    if (skeletonInstID >= 1) Notify(NotifyConst::BONEFOLLOWE_RREFRESH, {skeletonInstID, nullptr});
}

int RoleMono::Group() const {
    HOOK_RETURN(this);
    return news->group();
}

Vector2 RoleMono::Place() const {
    HOOK_RETURN(this);
    return news->m_place;
}

bool RoleMono::isBodyNull() const {
    HOOK_RETURN(this);
    return !body || !isAIInit;
}

BaseSkillEff* RoleMono::m_seInfo() const {
    HOOK_RETURN(this);
    auto& director = Tol::inst().battleManager;
    return director && director->m_currentPlay ? director->m_currentPlay->m_seInfo : nullptr;
}

engine::Tracks* RoleMono::AnimationState() const {
    return skeletonAnimation ? &skeletonAnimation->GetTracks() : nullptr;
}

Ref<TerrainMono> RoleMono::GetTerrain(float x, float y) {
    HOOK_RETURN(x, y);
    return BattleCache::Inst().GetTerrainMono({x, y});
}

EffInfo* RoleMono::NewEff(int id, Action<EffInfo*> arrived) {
    return battle.New<EffInfo>(id, effControl, news, news, std::move(arrived));
}

// ---- the body

void RoleMono::CreateBody() {
    HOOK(this);
    isBodyInit = false;
    const int load = ++bodyLoads_;
    Tol::inst().battleManager->m_newRoleNewsIDs.insert(news->newsID());
    DestroySigns();
    if (!lastModel.empty() && lastModel == news->modelName) return InitBodyData();

    Tol::inst().Log(
        Format("actor ID: {0}>>>weapon ID: {1}>>>>{2}", news->actor->id, news->weapon->id, news->modelName));
    const Value::List param{load, news->modelName};
    Tol::inst().AddChild(news->modelName, roleInstParent.get(), Tol::LoadDelegate::Of<&RoleMono::AddBodyEnd>(this),
                         param, {this, [this, param] { AddBodyEnd(nullptr, param); }});
}

void RoleMono::AddBodyEnd(Ref<SceneObject> inst, const Value::List& param) {
    HOOK(this, inst, param);
    if (param.at(0).To<int>() != bodyLoads_ || !Tol::inst().battleManager) return DestroyEnhance(inst.get());
    const int oldID = skeletonInstID;
    ListenToBody(false);
    DestroyEnhance(body.get());
    BreakLongEff(false);
    lastModel = param.at(1).To<std::string>();
    cacheColor.reset();

    body = inst ? inst.get() : &SceneObject::Make("", roleInstParent.get()); // without a body the unit fights unseen
    Setlayer(*body, std::string(engine::LayerName(Owner().Layer())));
    body->SetName(Format("{0}_(aid:_{1}_wid_{2})", lastModel, news->actor->id, news->weapon->id));
    body->SetActive(true);
    skeletonAnimation = body->Get<engine::FigureRenderer>();
    if (skeletonAnimation && !skeletonAnimation->Ready()) skeletonAnimation = nullptr;
    skeletonInstID = skeletonAnimation ? skeletonAnimation->InstanceId() : 0;
    ListenToBody(true);

    AniAtkEventCheck();
    InitBodyData();
    MoveTo(false, 0);
    if (oldID != 0) Notify(NotifyConst::BONEFOLLOWE_RREFRESH, {oldID, skeletonAnimation});
    if (news->isHavePart()) Ani_BreakPart({});
    if (news->actor->location == ActorData::Monitor)
        HideOrShowBody(false);
    else
        Notify(NotifyConst::AI_Battle_Unit_Change, {news});
}

void RoleMono::InitBodyData() {
    HOOK(this);
    const ActorshowData& show = *news->actorShow;
    InitHp();
    const float size = show.battleModelSize > 0 ? show.battleModelSize : 1;
    body->GetTransform().SetLocalScale({size, size, 1});
    TolvanExtensions::SetActiveCheck(bodyShadow, show.formRange.empty());
    TurnAround();

    const BattleCache& state = BattleCache::Inst();
    const AniType next = Group() == state.actGroup() && state.m_halfRound != 0.5f ? AniType::IDLE2 : AniType::IDLE1;
    if (!news->m_enterAni.empty())
        RoleAni(0, std::exchange(news->m_enterAni, ""), false, next);
    else if (!show.startAni.empty())
        RoleAni(0, show.startAni, false, next);
    else
        Ani_Idle();

    news->ai_shapeshift_back();
    OrderNormalBody();
    news->ShowSkillShowEff();
    Tol::inst().battleManager->RoleMonoInitEnd(this);
    if (!effSign) {
        effSignData = Tol::inst().GetExcelData<EffData>(TargetSign);
        if (effSignData)
            AddChild(effSignData->effModel, effControl.get(), Tol::LoadDelegate::Of<&RoleMono::AddSignEnd>(this));
    }
    isBodyInit = true;
}

bool RoleMono::IsBody(const SceneObject* object) const {
    HOOK_RETURN(this, object);
    return body && body == object;
}

void RoleMono::HideOrShowBody(bool active) {
    HOOK(this, active);
    const int hide = engine::LayerOf(LayerConst::hide), usual = engine::LayerOf(LayerConst::AI);
    for (SceneObject* object : Owner().Tree()) {
        if (active)
            ResetLayer(*object);
        else
            Setlayer(*object, LayerConst::hide);
        // Objects added while the unit was hidden have no other layer to return to.
        if (active && object->Layer() == hide) object->SetLayer(usual);
    }
}

void RoleMono::PerLoadRes(const std::string& resName) {
    HOOK(this, resName);
    if (preLoadDic.contains(resName)) return;
    auto arrived = [this](Ptr<LoadEvent> event) {
        auto& holder = event->m_AssetHolder;
        if (!AssetHolder::IsEmpty(holder.get()) && preLoadDic.try_emplace(holder->AssetName, holder).second)
            holder->RefUp(this);
    };
    auto event = engine::New<LoadEvent>();
    event->ParamSet({this, arrived}, nullptr);
    Tol::inst().resManager->LoadRes(resName, event, LoadingPriority::MIDDLE);
}

bool RoleMono::IsHaveBone(const std::string& bone) const {
    HOOK_RETURN(this, bone);
    return skeletonAnimation && skeletonAnimation->HasBone(bone);
}

void RoleMono::AddBoneFollower(SceneObject* inst, const std::string& bone) {
    HOOK(this, inst, bone);
    if (inst && skeletonAnimation) inst->GetOrAdd<BoneFollowerExt>().SetBoneFollower(skeletonAnimation, bone);
}

// ---- skins and colours

bool RoleMono::CanSetSkin() const {
    HOOK_RETURN(this);
    return isBodyInit && skeletonAnimation && body->ActiveInHierarchy();
}

void RoleMono::SetSkinExt(const std::string& skinName) {
    HOOK(this, skinName);
    if (CanSetSkin())
        SkeletonAnimExtensions::SetSkinMergeOld(skeletonAnimation->GetPose(), skinName);
    else
        StartRoutineSafeExt(WaitNextSkin(skinName), true);
}

Routine RoleMono::WaitNextSkin(std::string skinName) {
    HOOK_ROUTINE(this, skinName);
    co_await EndOfFrame();
    while (!CanSetSkin()) co_await EndOfFrame();
    co_await EndOfFrame();
    SetSkinExt(skinName);
}

void RoleMono::BodyAlpha(float alpha) {
    HOOK(this, alpha);
    if (!skeletonAnimation) return;
    engine::Pose& pose = skeletonAnimation->GetPose();
    pose.SetColor(pose.GetColor().WithAlpha(alpha));
    if (cacheColor) cacheColor->a = alpha; // or the end of the darkening would undo it
}

void RoleMono::PlayBodyColor(float r, float g, float b) {
    HOOK(this, r, g, b);
    if (!skeletonAnimation) return;
    engine::Pose& pose = skeletonAnimation->GetPose();
    pose.SetColor({r, g, b, pose.GetColor().a});
}

void RoleMono::ColorDarker(bool isDark) {
    HOOK(this, isDark);
    if (!skeletonAnimation || (!isDark && !cacheColor)) return;
    engine::Pose& pose = skeletonAnimation->GetPose();
    if (!cacheColor) cacheColor = pose.GetColor();
    pose.SetColor(isDark ? TolvanEngine::Extensions::Darker(*cacheColor, GameSetting::Instance()->DarkColor)
                         : *std::exchange(cacheColor, std::nullopt));
}

// ---- who is drawn in front of whom

void RoleMono::SetBodyOrder(int order) {
    if (skeletonAnimation) skeletonAnimation->order = order;
    OrderEff();
}

void RoleMono::OrderNormalBody() {
    HOOK(this);
    try {
        const int cell = Tol::PlaceOrder(Place().x, Place().y);
        SetBodyOrder(cell + BodyOrder);
        HpOrder(cell, 0);
    } catch (const std::exception& error) {
        engine::LogError("{0}----{1}=={2}", news->actor->NameByWord(), error.what(), Group());
    }
}

void RoleMono::OrderActBody() {
    HOOK(this);
    SetBodyOrder(Tol::ActOrder(Place().x, Place().y));
}

void RoleMono::OrderFirst() {
    HOOK(this);
    ActionTip(false);
    SetBodyOrder(FrontOrder + BodyOrder);
    HpOrder(FrontOrder, 0);
}

void RoleMono::OrderBreak() {
    HOOK(this);
    SetBodyOrder(FrontOrder + BodyOrder);
}

int RoleMono::NowOrder() const {
    HOOK_RETURN(this);
    return skeletonAnimation ? skeletonAnimation->order : Tol::PlaceOrder(Place().x, Place().y) + BodyOrder;
}

void RoleMono::OrderOther(SceneObject* inst, int orderIndex) {
    HOOK(this, inst, orderIndex);
    if (auto* renderer = inst ? inst->Get<engine::Renderer>() : nullptr) renderer->order = NowOrder() + orderIndex;
}

void RoleMono::OrderEff() {
    HOOK(this);
    if (effControl && effControl->ChildCount() > 0)
        for (auto* effect : effControl->GetAllInChildren<EffLiveMono>())
            if (effect->m_effInfo) effect->m_effInfo->Order();
    if (powerEffInfo) powerEffInfo->Order();
    if (uniqueTimeInfo && uniqueTimeInfo->m_effData) {
        OrderOther(uniqueTimeInfo->m_inst.get(), uniqueTimeInfo->m_effData->order);
        uniqueTimeInfo->Order();
    }
    if (!effSignData) return;
    OrderOther(effSign.get(), effSignData->order);
    for (auto& [_, sign] : effSignDic) OrderOther(sign.get(), effSignData->order);
}

void RoleMono::HpOrder(int l_order, int l_addOrder) {
    HOOK(this, l_order, l_addOrder);
    const std::pair<Ref<engine::SpriteRenderer>, int> parts[] = {
        {hp_bg, 56}, {spr_hp_down, 57}, {spr_hp, 58}, {spr_shield, 59}, {spr_race, 60}, {spr_cd_1, 61}, {spr_cd_2, 61}};
    for (auto& [part, order] : parts)
        if (part) part->order = l_order + l_addOrder + order;
}
