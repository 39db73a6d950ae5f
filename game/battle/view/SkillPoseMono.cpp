#include "game/battle/view/SkillPoseMono.h"

#include "engine/picture/Renderer.h"
#include "engine/picture/Sprite.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "game/battle/hud/BattlePanelMono.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/BattleCenter.h"
#include "game/battle/view/RoleMono.h"
#include "game/config/TextList.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/Constants.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/framework/extensions/ImageExtensions.h"

using engine::Tween;

CLASS(SkillPoseMono, Base<BaseMono>, KEEPS(SkillPoseMono, p_node, m_roleNews, m_fashion, m_poseAni),
      Member<&SkillPoseMono::time1>);

SkillposeNode& SkillPoseMono::m_node() {
    HOOK_RETURN(this);
    if (!p_node) p_node = &BaseNode::Of<SkillposeNode>(Owner());
    return *p_node;
}

void SkillPoseMono::Start() {
    HOOK(this);
    AddNotifyListener(NotifyConst::SKILL_POSE_SHOW, Tol::NotifyDelegate::Of<&SkillPoseMono::SkillPoseSet>(this));
}

void SkillPoseMono::SkillPoseSet(const Value::List& param) {
    HOOK(this, param);
    m_roleNews = param.at(0).To<RoleNews*>();
    m_fashion = param.at(1).To<Ptr<FashionData>>();
    auto& n = m_node();
    n.pose_forward.show().Transform()->SetLocalScale({m_roleNews->currentToRight() ? 1.0f : -1.0f, 1, 1});
    n.spr_poseAll.show(m_fashion->skillSpineID == 0);
    if (m_fashion->skillSpineID < 1)
        ShowStill();
    else
        ShowFigure();
}

void SkillPoseMono::ShowStill() {
    engine::Image& image = *m_node().spr_poseAll.Image();
    UIRect& rect = *image.Owner().Rect();
    Tween::Kill(image.Owner()); // the last one goes on growing after it is hidden
    image.SetColor({1, 1, 1, 1});
    TolvanExtensions::SetSprite(image, m_fashion->skillShow, {}, 1);
    rect.SetPivot({0, 1});
    rect.SetLocalScale({1, 1, 1});
    const Vector2 rest = Lenient::Point(m_fashion->HeroFigure).XY();
    rect.SetAnchoredPosition({rest.x - rect.Size().x, rest.y});
    Tween::AnchoredX(rect, rest.x, 0.3f);
    TolvanEngine::Extensions::UIImageSetNativeAsceptRadio(image);
    StartRoutineSafeExt(Goon());
}

Routine SkillPoseMono::Goon() {
    HOOK_ROUTINE(this);
    co_await Seconds(0.6f);
    const UINode& still = m_node().spr_poseAll;
    Ref<UIRect> rect = still.UIRect();
    const Vector2 size = rect->Size(); // the pivot moves from the corner to the middle, but the picture stays in place
    rect->SetPivot({0.5f, 0.5f});
    rect->SetAnchoredPosition(rect->AnchoredPosition() + Vector2{size.x / 2, -size.y / 2});
    Tween::Color(*still.Image(), {1, 1, 1, 0}, time1);
    Tween::Scale(*rect, {3, 3, 3}, time1);
    co_await Seconds(time1 * 0.5f);
    m_node().spr_poseAll.hide();
    EndPose();
}

void SkillPoseMono::ShowFigure() {
    auto& row = Tol::inst().GetExcelData<EffData>(m_fashion->skillSpineID);
    if (!row) return EndPose();
    StartRoutineSafeExt(PlayPoseAniEnd(row->time));

    if (m_poseAni && m_poseAni->Name() != row->effModel) DestroyEnhance(std::exchange(m_poseAni, nullptr).get());
    if (!m_poseAni) m_poseAni = AddChildSync(row->effModel, m_node().pose_forward.SceneObject().get());
    if (!m_poseAni) return;
    m_poseAni->SetName(row->effModel);
    const Vector2 place = Lenient::Point(row->position).XY();
    const float scale = row->scale > 0 ? row->scale : 1;
    m_poseAni->GetTransform().SetLocalPosition({place.x, place.y, 0});
    m_poseAni->GetTransform().SetLocalScale({scale, scale, 1});
    Setlayer(*m_poseAni, LayerConst::SkillShow);
    if (auto* renderer = m_poseAni->Get<engine::Renderer>())
        renderer->order = Tol::inst().battleCenter->m_battlePanelMono->LayerSortingOrder() + 1;
    PlaySkeletonAni(m_poseAni.get(), 0, row->effAni, false);
}

Routine SkillPoseMono::PlayPoseAniEnd(float waitSec) {
    HOOK_ROUTINE(this, waitSec);
    co_await Seconds(waitSec);
    DestroyEnhance(std::exchange(m_poseAni, nullptr).get());
    EndPose();
}

void SkillPoseMono::EndPose() {
    if (TolvanExtensions::IsHaveMono(m_roleNews.get())) m_roleNews->m_roleMono->SpineTimeScale(1);
    m_node().pose_forward.hide();
}
