#include "game/battle/hud/BattleHitNum.h"

#include "engine/object/Layers.h"
#include "engine/picture/Display.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/effects/EFFECT.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/BattleCenter.h"
#include "game/battle/view/BoneFollowerExt.h"
#include "game/battle/view/RoleMono.h"
#include "game/config/rows/SkillRows.h"
#include "game/framework/base/Constants.h"
#include "game/framework/utils/TemplatePools.h"
#include "game/platform/GameSetting.h"
#include "game/ui/kit/BaseNode.h"

#include <cmath>

using engine::Ease;
using engine::Tween;

WIDGET_MAP(HitnumNode, "HitNum", obj_control, lbl_efflabel, lbl_buff, spr_buff, lbl_debuff, spr_debuff, obj_value,
           valueGrid, spr_value0, spr_value1, spr_value2, spr_value3, spr_value4, spr_value5, spr_value6, spr_value7,
           spr_value8, spr_value9, spr_valueType, spr_crit, obj_value2, valueGrid2, spr_value2_0, spr_value2_1,
           spr_value2_2, spr_value2_3, spr_value2_4, spr_value2_5, spr_value2_6, spr_value2_7, spr_value2_8,
           spr_value2_9, spr_valueType2, spr_crit2);

CLASS(BattleHitNum, Base<BaseMono>,
      KEEPS(BattleHitNum, m_firstScale, m_normalScale, m_critScale, numJoinPart, m_valueType, duration, m_fixPos,
            m_waitEnd, m_waitTime, m_anim, m_anim2, m_current_num, m_current_num2, m_firstColor, m_moveTime, m_moveDir,
            m_isFixPos),
      Member<&BattleHitNum::m_totalValue>, Member<&BattleHitNum::m_totalAbsorbValue>, Call<&BattleHitNum::HitEnd>);

namespace {

enum { CritSound = 86965005, DodgeSound = 86965006, ShieldSound = 86965007 };
constexpr int DebuffMarker = 2;
constexpr const char *ShieldDigits = "1011", *WoundDigits = "1006", *HealingDigits = "1008";

const char* DigitsOf(EFFECT effect) {
    switch (effect) {
    case EFFECT::MAGICDAMAGE: return "1002";
    case EFFECT::TRUEDAMAGE:
    case EFFECT::FORCEHURT: return "1005";
    case EFFECT::DOT: return WoundDigits;
    case EFFECT::HELPONE:
    case EFFECT::HELPBIG:
    case EFFECT::HOT: return HealingDigits;
    default: return "1001";
    }
}

bool IsNumber(VALUETYPE kind) { return kind >= VALUETYPE::NORMAL && kind <= VALUETYPE::HELP2; }

bool IsOnTheScreen(const engine::UIRect& rect) {
    const Vector2 at = engine::Canvas::WorldToScreen(rect, rect.Position()), screen = engine::Display::Size();
    return at.x >= 0 && at.y >= 0 && at.x <= screen.x && at.y <= screen.y;
}

void WriteDigits(SceneObject& grid, const std::string& set, int value) {
    const std::string digits = std::to_string(std::abs(int64_t(value)));
    for (int i = 0; i < grid.ChildCount(); ++i) {
        const bool used = size_t(i) < digits.size();
        grid.Child(i).SetActive(used);
        BaseMono::SetSprite(&grid.Child(i), Format("num_{0}_{1}", set, used ? digits[size_t(i)] - '0' : 0));
    }
}

} // namespace

HitnumNode& BattleHitNum::Node() { return BaseNode::Of<HitnumNode>(Owner()); }

void BattleHitNum::Init(VALUETYPE valueType, RoleNews* target, EFFECT effect, const std::string& boneName) {
    HOOK(this, valueType, target, effect, boneName);
    if (BattleCache::Inst().IsHaveMainUI()) {
        GetTransform().SetParent(&Tol::inst().battleCenter->hitCan->GetTransform(), false);
        GetTransform().SetLocalPosition({0, 0, 0});
        GetTransform().SetLocalScale({1, 1, 1});
    }
    auto& n = Node();
    n.obj_control.Transform()->SetLocalPosition({0, 0, 0});
    for (auto* row : {&n.obj_value, &n.obj_value2}) row->Transform()->SetLocalScale(m_firstScale);
    for (auto* part : {&n.lbl_buff, &n.lbl_debuff, &n.lbl_efflabel, &n.obj_value, &n.obj_value2}) part->hide();
    numJoinPart = DigitsOf(effect);
    m_totalValue = m_totalAbsorbValue = m_current_num = m_current_num2 = 0;
    m_waitTime = 2;
    m_valueType = valueType;
    ending_ = false;
    place_.reset();
    view_ = target->m_roleMono;
    whenEnded = {};
    UpdateHitFloat(0);
    m_waitEnd = StartRoutineSafeExt(GetHitNumPos(target, boneName));
}

// Puts the number above the unit's present place, and ends it if the caller never does.
Routine BattleHitNum::GetHitNumPos(Ref<RoleNews> target, std::string boneName) {
    HOOK_ROUTINE(this, target, boneName);
    Vector3 place;
    if (target->m_roleMono && !boneName.empty() && target->m_roleMono->IsHaveBone(boneName)) {
        Node().obj_control.hide();
        m_isFixPos = true;
        if (!m_fixPos) m_fixPos = &SceneObject::Make("HitNumFix");
        target->m_roleMono->AddBoneFollower(m_fixPos.get(), boneName);
        co_await EndOfFrame();
        if (m_fixPos) {
            place = m_fixPos->GetTransform().Position();
            if (auto* follower = m_fixPos->Get<BoneFollowerExt>()) follower->ResetBoneFollower();
        }
    } else if (target->m_roleMono)
        place = target->m_roleMono->GetTransform().Position();
    else if (SceneObject* cell = BattleCache::Inst().GetTerrain(target->m_place))
        place = cell->GetTransform().Position();

    // News of a buff appears below the number of the blow that brought it.
    place.y += m_valueType == VALUETYPE::BUFF || m_valueType == VALUETYPE::SKILLINVALID ? 0.7f : 1.0f;
    place_ = place;
    m_isFixPos = false;
    LateUpdate();
    for (; m_waitTime > 0; m_waitTime -= 1) co_await Seconds(1);
    HitEnd();
}

void BattleHitNum::LateUpdate() {
    HOOK(this);
    if (!place_) return;
    bool hidden = false; // a show may hide the unit, or leave it out of sight
    if (auto& center = Tol::inst().battleCenter) {
        GetTransform().SetPosition(center->WorldToUIPosition(*place_));
        hidden = center->isShowTime && view_ && view_->Owner().Layer() == engine::LayerOf(LayerConst::hide);
    }
    Node().obj_control.show(!hidden && IsOnTheScreen(*Node().obj_control.UIRect()));
}

void BattleHitNum::ShowHitNum(int singleValue, int absorbValue, const SkillbuffData* skillShow) {
    HOOK(this, singleValue, absorbValue, skillShow);
    if (m_valueType == VALUETYPE::CRIT && m_totalValue == 0 && m_totalAbsorbValue == 0) SoundPlay(CritSound);
    if (m_valueType == VALUETYPE::DODGE) SoundPlay(DodgeSound);
    if (absorbValue != 0 && m_totalAbsorbValue == 0) SoundPlay(ShieldSound);
    m_totalValue += singleValue;
    m_totalAbsorbValue += absorbValue;
    m_waitTime += 1;

    auto& n = Node();
    if (m_totalValue != 0 || m_totalAbsorbValue != 0 || IsNumber(m_valueType)) {
        for (auto* label : {&n.lbl_buff, &n.lbl_debuff, &n.lbl_efflabel}) label->hide();
        return PlayHitFloat();
    }
    n.obj_value.hide();
    n.obj_value2.hide();
    if (m_valueType == VALUETYPE::BEHEADED)
        n.lbl_efflabel.show().text("<color=#00dbef>{0}</color>", Tol::inst().Word(int(m_valueType)));
    else if (m_valueType != VALUETYPE::BUFF)
        n.lbl_efflabel.show().text(int(m_valueType));
    else if (skillShow && !skillShow->buffIcon.empty()) {
        const bool harms = skillShow->buffMarker == DebuffMarker;
        (harms ? n.spr_debuff : n.spr_buff).freshSprite(skillShow->buffIcon);
        (harms ? n.lbl_debuff : n.lbl_buff).text(skillShow->Describe1ByWord()).show();
    }
}

// ---- the two rows

// The first number appears at once; from there it rolls on to each new sum.
void BattleHitNum::PlayHitFloat() {
    HOOK(this);
    m_anim.Complete();
    m_anim2.Complete();
    const auto roll = [this](int shown, int total, Action<int> step) {
        if (shown == 0 || total == 0) step(total);
        return shown == 0 || total == 0 || shown == total ? Tween() : Tween::Count(*this, shown, total, duration, step);
    };
    m_anim = roll(m_current_num, m_totalValue, [this](int value) {
        m_current_num = value;
        UpdateHitFloat(value);
    });
    FadeIn();
    m_anim2 = roll(m_current_num2, m_totalAbsorbValue, [this](int value) {
        m_current_num2 = value;
        UpdateAbsorbShow(value);
    });
    FadeIn2();
}

void BattleHitNum::UpdateHitFloat(int value) {
    HOOK(this, value);
    auto& n = Node();
    WriteDigits(*n.valueGrid.SceneObject(), numJoinPart, value);
    const bool crit = m_valueType == VALUETYPE::CRIT && m_totalAbsorbValue == 0;
    n.spr_crit.show(crit);
    if (crit) n.spr_crit.sprite(Format("num_{0}_crit__cn", numJoinPart), 1);
    const bool marked = numJoinPart == HealingDigits || numJoinPart == WoundDigits;
    n.spr_valueType.show(marked);
    if (marked) n.spr_valueType.sprite(Format("num_{0}__cn", numJoinPart), 1);
    n.obj_value.show(m_totalValue != 0);
    if (m_totalValue == 0) n.obj_value2.Transform()->SetLocalPosition({0, 0, 0});
}

void BattleHitNum::UpdateAbsorbShow(int value) {
    HOOK(this, value);
    auto& n = Node();
    WriteDigits(*n.valueGrid2.SceneObject(), ShieldDigits, value);
    n.spr_valueType2.sprite("num_1011__cn", 1);
    n.spr_crit2.show(m_valueType == VALUETYPE::CRIT);
    if (m_valueType == VALUETYPE::CRIT) n.spr_crit2.sprite("num_1011_crit__cn", 1);
    n.obj_value2.show(m_totalAbsorbValue != 0);
}

void BattleHitNum::FixValue2Pos() {
    HOOK(this);
    auto& n = Node();
    const float above = m_valueType == VALUETYPE::CRIT ? 128 : 78;
    n.obj_value2.Transform()->SetLocalPosition({0, n.obj_value.SceneObject()->Active() ? above : 0, 0});
}

void BattleHitNum::FadeIn() {
    HOOK(this);
    auto& n = Node();
    Pop(*n.obj_value.SceneObject(), *n.valueGrid.SceneObject(), *n.spr_valueType.SceneObject());
}

void BattleHitNum::FadeIn2() {
    HOOK(this);
    auto& n = Node();
    Pop(*n.obj_value2.SceneObject(), *n.valueGrid2.SceneObject(), *n.spr_valueType2.SceneObject());
}

// The configured curves end where they began, so the next blow can pop the row again.
void BattleHitNum::Pop(SceneObject& row, SceneObject& grid, SceneObject& mark) {
    Transform& place = row.GetTransform();
    if (!row.Active() || Tween::Playing(place) || std::abs(place.LocalScale().x - m_firstScale.x) > 1e-4f) return;
    FixValue2Pos();
    const GameSetting& settings = *GameSetting::Instance();
    const bool crit = m_valueType == VALUETYPE::CRIT;
    Tween::Scale(place, crit ? m_critScale : m_normalScale, settings.CRIT_ScaleTime)
        .Ease(crit ? settings.HitAnimationCure : settings.NormalAnimationCure);

    const auto fadeIn = [&](SceneObject& picture) {
        if (!picture.Active()) return;
        auto& image = *picture.Get<engine::Image>();
        image.SetColor(m_firstColor);
        Tween::Color(image, {1, 1, 1, 1}, settings.CRIT_ScaleTime);
    };
    for (int i = 0; i < grid.ChildCount(); ++i) fadeIn(grid.Child(i));
    fadeIn(mark);
}

// ---- the end

void BattleHitNum::HitEnd() {
    HOOK(this);
    if (std::exchange(ending_, true)) return;
    std::exchange(whenEnded, {})();
    Owner().SetActive(true);
    StartRoutineSafeExt(WaitFixPos());
}

Routine BattleHitNum::WaitFixPos() {
    HOOK_ROUTINE(this);
    for (float waited = 0; m_isFixPos || waited < duration; waited += 0.1f) co_await Seconds(0.1f);
    m_waitEnd.Stop();
    const bool buff = m_valueType == VALUETYPE::BUFF;
    while (!buff && (Tween::Playing(*Node().obj_value.Transform()) || Tween::Playing(*Node().obj_value2.Transform())))
        co_await NextFrame();

    Tween::LocalY(*Node().obj_control.Transform(), buff ? Buff_MoveYOffset : m_moveDir,
                  buff ? Buff_MoveYTime : m_moveTime)
        .Ease(buff ? Buff_MoveYEase : Ease::InOutQuad)
        .OnComplete({this, [this] { BattleCache::Inst().ReturnBattleHitNum(this); }});
}

void BattleHitNum::OnDestroyAfter() {
    HOOK(this);
    m_anim = m_anim2 = {};
    Destroy(m_fixPos.get());
    if (auto* pooled = Owner().Get<SG::PoolObject>(); pooled && !pooled->isPooled) pooled->OnDestory();
}
