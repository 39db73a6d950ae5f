// What the events of the body's animations do. docs/art.md lists them for those who draw figures.
#include "engine/base/Strings.h"
#include "engine/skeleton/FigureRenderer.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/effects/BaseSkillEff.h"
#include "game/battle/effects/EFFECT.h"
#include "game/battle/hud/BattleHitNum.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/BattleCenter.h"
#include "game/battle/view/EffInfo.h"
#include "game/battle/view/EffManager.h"
#include "game/battle/view/RoleMono.h"
#include "game/config/rows/SkillRows.h"
#include "game/framework/base/Constants.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/framework/extensions/SkeletonAnimExtensions.h"
#include "game/ui/widgets/Followers.h"

namespace {

bool Contains(const std::string& name, const std::string& part) { return name.find(part) != std::string::npos; }

struct Pieces { // of an event's name, between its underscores; one that is missing is empty
    explicit Pieces(const std::string& name) : all(engine::Split(name, "_")) {}
    std::string operator[](size_t i) const { return i < all.size() ? all[i] : ""; }
    float Shade(size_t i) const { return engine::ToFloat((*this)[i]) / 255; }
    std::vector<std::string> all;
};

} // namespace

void RoleMono::ListenToBody(bool listens) {
    auto* tracks = AnimationState();
    if (!tracks) return;
    tracks->completed.RemoveOwner(this);
    tracks->happened.RemoveOwner(this);
    if (!listens) return;
    tracks->completed.Add(Action<Entry>::Of<&RoleMono::HandleComplete>(this));
    tracks->happened.Add(Action<Entry, std::string>::Of<&RoleMono::HandleEvent>(this));
}

void RoleMono::AniAtkEventCheck() {
    HOOK(this);
    aniHitNum.clear();
    aniEffDic.clear();
    if (!skeletonAnimation) return;
    news->CheckSkillAni(*skeletonAnimation);
    for (auto& animation : SkeletonAnimExtensions::GetAnimations(*skeletonAnimation)) {
        news->AniDurationSave(animation.name, animation.duration);
        for (auto& event : animation.events) {
            if (event.name == "atk" || event.name == "atkend") ++aniHitNum[animation.name];
            if (!Contains(event.name, "addeff")) continue;
            auto& models = aniEffDic[animation.name];
            if (auto& row = Tol::inst().GetExcelData<EffData>(engine::ToInt(Pieces(event.name)[1])))
                models.push_back(row->effModel);
        }
    }
}

int RoleMono::GetHitNum(const std::string& aniName) const {
    HOOK_RETURN(this, aniName);
    auto found = aniHitNum.find(aniName);
    return found == aniHitNum.end() ? 0 : found->second;
}

std::vector<std::string> RoleMono::GetAniEffModel(const std::string& aniName) const {
    HOOK_RETURN(this, aniName);
    auto found = aniEffDic.find(aniName);
    return found == aniEffDic.end() ? std::vector<std::string>{} : found->second;
}

void RoleMono::HandleComplete(Entry entry) {
    HOOK(this, entry);
    if (entry->name == AniConst::SHOW)
        StartRoutineSafeExt(BossShowTime());
    else if (m_nextAniType != AniType::NONE)
        PlayType(std::exchange(m_nextAniType, AniType::NONE), true);
    else if (!entry->loop && entry->name != news->GetAniName(AniType::DEAD1)) // defeated units don't get up again
        Ani_Idle();
}

void RoleMono::HandleEvent(Entry entry, std::string name) {
    HOOK(this, entry, name);
    const Pieces piece(name);
    if (Contains(name, "skin_"))
        OnSkinEvent(piece[1]);
    else if (Contains(name, "addeff"))
        OnEffectEvent(entry, engine::ToInt(piece[1]), piece[2]);
    else if (Contains(name, "add_ghost"))
        OnGhostEvent(piece.all.back());
    else if (Contains(name, "soundplay_")) {
        if (int sound = 0; engine::TryParse(piece[1], sound)) SoundPlay(sound);
    } else if (Contains(name, "play_"))
        OnPlayEvent(entry, piece[1], piece[2]);
    else if (Contains(name, "targetspeed_"))
        for (RoleMono* target : TargetViews()) target->PlaySpeed(engine::ToFloat(piece[1]));
    else if (Contains(name, "targetcolor_"))
        for (RoleMono* target : TargetViews()) target->PlayBodyColor(piece.Shade(1), piece.Shade(2), piece.Shade(3));
    else if (Contains(name, "color_"))
        PlayBodyColor(piece.Shade(1), piece.Shade(2), piece.Shade(3));
    else if (Contains(name, "shadow_"))
        TolvanExtensions::SetActiveCheck(bodyShadow, engine::ToInt(piece[1]) == 1);
    else
        OnPlainEvent(name);
}

std::vector<RoleMono*> RoleMono::TargetViews() const {
    std::vector<RoleMono*> views;
    if (BaseSkillEff* effect = m_seInfo())
        for (auto& target : effect->m_targetList)
            if (TolvanExtensions::IsHaveMono(target.role)) views.push_back(target.role->m_roleMono.get());
    return views;
}

void RoleMono::OnSkinEvent(const std::string& skin) {
    SetSkinExt(skin);
    if (m_currentBreakBone.empty()) return;
    Ref<BattleHitNum> label = BattleCache::Inst().GetBattleHitNum();
    if (!label) return;
    label->Init(VALUETYPE::BREAKPART, news.get(), EFFECT::NONE, std::exchange(m_currentBreakBone, ""));
    label->ShowHitNum(0, 0, nullptr);
    label->HitEnd();
}

void RoleMono::OnEffectEvent(const Entry& entry, int id, const std::string& bone) {
    const bool ofPart = Contains(entry->name, "part") || Contains(entry->name, "broken");
    auto isSame = [&](EffInfo* one) {
        return one->m_effData->id == id &&
               (one->m_inst ? Contains(one->m_inst->Name(), bone) : one->m_boneName == bone);
    };
    if (ofPart && std::ranges::any_of(loopEffList, isSame)) return;

    EffInfo* effect = NewEff(id, [bone](EffInfo* made) { made->m_inst->SetName(made->m_inst->Name() + bone); });
    if (!effect->m_effData) return;
    effect->m_effType = ofPart ? 1 : 0;
    if (!bone.empty()) effect->m_boneName = bone;
    if (effect->m_effData->loop == 1) loopEffList.push_back(effect); // even while it loads, so that it can be ended
    Tol::inst().effManager->PlayEff(effect);
}

void RoleMono::OnGhostEvent(const std::string& key) {
    if (auto& waiting = cloneBodyDic[key]; waiting && !waiting->Active()) DestroyEnhance(waiting.get());
    SceneObject& clone = body->Copy(roleControl.get());
    cloneBodyDic[key] = &clone;
    auto& figure = *clone.Get<engine::FigureRenderer>();
    figure.GetPose().SetColor({1, 1, 1, engine::ToFloat(key)});
    figure.order = NowOrder() - 1;
    clone.SetActive(false);
}

void RoleMono::OnPlayEvent(const Entry& entry, const std::string& aniName, const std::string& key) {
    auto clone = cloneBodyDic.find(key);
    if (clone == cloneBodyDic.end()) return;
    StartRoutineSafeExt(WaitDestroy(key, news->GetAniDuration(aniName)));
    PlaySkeletonAni(clone->second.get(), entry->track, aniName, false);
}

void RoleMono::OnPlainEvent(const std::string& name) {
    BattleCenter& center = *Tol::inst().battleCenter;
    BaseSkillEff* effect = m_seInfo();
    auto standWith = [&](RoleNews* unit) {
        SetParentZero(&Owner(), BattleCache::Inst().GetTerrain(unit->m_place));
        if (effect && effect->m_skillShow()) center.SkillCamera(unit, 10 * effect->m_skillShow()->specialEff);
    };
    if (name == "go") {
        if (effect && !effect->m_targetList.empty() && effect->m_targetList[0].role)
            standWith(effect->m_targetList[0].role);
    } else if (name == "back")
        standWith(news.get());
    else if (name == "show_other" || name == "hide_other") {
        if (effect)
            Tol::inst().battleManager->ShowTime(name == "show_other" ? &effect->m_targetList : nullptr, news.get(),
                                                false, true);
    } else if (name == "effShow" || name == "effHide")
        ShowEffLayer(name == "effShow");
    else if (name == "flash")
        center.FlashPlay();
    else if (name == "shake")
        center.CamShakeEffect();
}

void RoleMono::ShowEffLayer(bool shown) {
    if (effControl) {
        auto move = [shown](SceneObject& object) {
            auto& control = object.GetOrAdd<LayerControl>();
            if (shown)
                control.ShowLayer(LayerConst::AI);
            else
                control.HideLayer(LayerConst::hide);
        };
        move(*effControl);
        for (int i = 0; i < effControl->ChildCount(); ++i) move(effControl->Child(i));
    }
    if (shown) OrderNormalBody();
}
