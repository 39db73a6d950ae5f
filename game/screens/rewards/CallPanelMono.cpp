#include "game/screens/rewards/CallPanelMono.h"

#include "engine/cutscene/MotionPlayer.h"
#include "engine/picture/Renderer.h"
#include "engine/tween/Tween.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/data/DataCenter.h"
#include "game/data/DataTool.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/Constants.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/screens/rewards/Reveal.h"
#include "game/ui/kit/Numbered.h"

SCREEN(CallPanelMono,
       KEEPS(CallPanelMono, m_playing, m_currentHero, m_actor, m_actorShow, m_fashion, m_weapon, m_modelFight),
       Call<&CallPanelMono::Demand>);

namespace {
enum { AnotherStar = 80190002, FirstStar = 80190027, Gained = 80190028, UpToLevel = 80190029, Holes = 80190030 };
enum { Bonus = 80190031 };
constexpr int CallSound = 86001030, Stars = 6;

void SetMoving(const UINode& group, bool moving) {
    if (auto* motion = group ? group.SceneObject()->Get<engine::MotionPlayer>() : nullptr) motion->SetEnabled(moving);
}

const ActorbreachData* BreakThrough(int hero, int level) {
    for (auto& [id, row] : *Tol::inst().GetExcelDic<ActorbreachData>())
        if (row->actorId == hero && row->breachLevel == level) return row.get();
    return nullptr;
}
} // namespace

int CallPanelMono::OwnStar(int heroId) {
    HOOK_RETURN(heroId);
    const auto hero = GetHeroInfo(heroId);
    return hero && hero->State == decltype(hero->State)::Opened ? hero->Star : 1;
}

void CallPanelMono::Demand(int weaponId) {
    HOOK(this, weaponId);
    auto& tol = Tol::inst();
    m_weapon = tol.GetExcelData<WeaponData>(weaponId);
    const int hero = m_weapon ? m_weapon->user : 0;
    auto& queue = DataCenter::Instance()->HeroStateQueue;
    if (auto pair = std::ranges::find(queue, hero, &std::pair<int, int>::first); pair != queue.end()) {
        m_currentHero = *pair;
        queue.erase(pair);
    } else {
        m_currentHero = {hero, OwnStar(hero)};
    }
    m_actor = tol.GetExcelData<ActorData>(hero);
    m_actorShow = m_actor ? tol.GetExcelData<ActorshowData>(m_actor->actorShowId) : nullptr;
    TolvanExtensions::GetFashionData(m_actor.get(), m_fashion);
}

std::string CallPanelMono::ModelName() const {
    if (!m_actorShow || !m_fashion || !m_weapon) return "";
    return Format("{0}_{1}_{2}", m_actorShow->roleBefore, m_fashion->resources, m_weapon->code);
}

Ptr<EffData> CallPanelMono::CallEffect() const {
    return m_fashion ? Tol::inst().GetExcelData<EffData>(m_fashion->callID) : nullptr;
}

std::vector<std::string> CallPanelMono::PreloadAssets() const {
    HOOK_RETURN(this);
    const auto effect = CallEffect();
    std::vector<std::string> names{ModelName(), m_fashion ? m_fashion->HeroBackground : "",
                                   effect ? effect->effModel : ""};
    std::erase(names, "");
    return names;
}

void CallPanelMono::PreloadAssetComplete() {
    HOOK(this);
    Screen::PreloadAssetComplete();
    if (n.CanvasSort) TolvanExtensions::CanvasSort(*n.CanvasSort.SceneObject(), LayerSortingOrder() + 2);
}

void CallPanelMono::RegisterCallBack() {
    HOOK(this);
    Screen::RegisterCallBack();
    reveal::Tap(n.btn_mask, [this] { OnClickSkip(); });
}

void CallPanelMono::OnOpened() {
    HOOK(this);
    Screen::OnOpened();
    SoundPlay(CallSound);
    SetUp();
}

void CallPanelMono::OnClickSkip() {
    HOOK(this);
    if (std::exchange(m_playing, true)) return;
    CloseThis();
    Notify(NotifyConst::NEXT_ITEM);
}

// ---- the stage

UINode CallPanelMono::Star(const char* pattern, int number) {
    return Numbered(*GetNode<CallpanelNode>(), pattern, number);
}

Ref<SceneObject> CallPanelMono::Place(const std::string& name, const UINode& parent, Vector3 at, float scale,
                                      int order) {
    const auto figure = name.empty() ? nullptr : AddChildSync(name, parent.SceneObject().get());
    if (!figure) return nullptr;
    figure->SetName(name);
    figure->GetTransform().SetLocalPosition(at);
    figure->GetTransform().SetLocalScale({scale, scale, 1});
    TolvanExtensions::SetChildLayer(*figure, LayerConst::UI);
    for (auto* renderer : figure->GetAllInChildren<engine::Renderer>(true))
        renderer->order = LayerSortingOrder() + order;
    figure->SetActive(false);
    return figure;
}

void CallPanelMono::SetUp() {
    HOOK(this);
    ShowScreen();
    m_playing = true;
    for (auto& old : {m_modelFight, m_callEffect}) DestroyEnhance(old.get());
    if (m_actor) {
        n.lbl_heroName.text(m_actor->NameByWord());
        n.lbl_desc.text(m_actor->DescribeByWord());
    }
    if (m_fashion) n.spr_hero_base.sprite(m_fashion->HeroBackground);
    m_modelFight = Place(ModelName(), n.fightModelParent, {0, 0, -30}, m_actorShow ? m_actorShow->modelSize : 1, 2);
    if (const auto effect = CallEffect()) {
        auto at = BaseData::SplitListToDict<float>(effect->position, '|');
        const float x = at[0], y = at[1];
        m_callEffect = Place(effect->effModel, n.callEffectPos, {x, y, 0}, effect->scale > 0 ? effect->scale : 1, 1);
    }

    for (auto* widget :
         {&n.spr_nextAni, &n.spr_hero_base, &n.ui_eff_herobreachcircle, &n.ui_eff_herobreach, &n.ui_eff_herobreach_1,
          &n.startGrid, &n.desc, &n.desc1, &n.desc2, &n.obj_title, &n.obj_heroName})
        widget->hide();
    SetMoving(n.obj_title, false);
    SetMoving(n.descGroup, false);
    for (int i = 1; i <= Stars; ++i) {
        Star("spr_start_{0}", i).sprite("common_star_10");
        Star("ui_eff_starup_{0}", i).hide();
    }

    using Me = CallPanelMono;
    for (auto part : {&Me::PlayModel, &Me::PlayCircle, &Me::PlayCallEffect, &Me::PlayBackground, &Me::PlayName,
                      &Me::PlayTitle, &Me::PlaySound})
        StartRoutineSafeExt((this->*part)());
    ShowTitles();
}

void CallPanelMono::ShowTitles() {
    HOOK(this);
    const auto [hero, star] = m_currentHero;
    n.lbl_title.text(star <= 1 ? FirstStar : AnotherStar);
    if (star <= 1) return;
    auto& tol = Tol::inst();
    if (auto *before = BreakThrough(hero, star - 1), *after = BreakThrough(hero, star); before && after) {
        if (after->maxLevel > before->maxLevel)
            n.lbl_breakDesc1.text(tol.Word(Gained) + tol.Word(UpToLevel, after->maxLevel));
        else if (after->stigmataNum > before->stigmataNum)
            n.lbl_breakDesc1.text(tol.Word(Gained) + tol.Word(Holes, after->stigmataNum));
    }
    for (auto& [property, value] : BaseData::SplitToSingleDict(m_weapon ? m_weapon->unlockAttr : "", '|', '*'))
        n.lbl_breakDesc2.text(tol.Word(Bonus) + tol.Word(words::Unlocked) + tol.Word(words::FirstProperty + property) +
                              " " + DataTool::GetPropPCT(PROPERTY(property), value));
}

// ---- what happens on it, all at the same time

Routine CallPanelMono::PlayModel() {
    HOOK_ROUTINE(this);
    co_await Seconds(0.12f);
    if (!m_modelFight) co_return;
    engine::Tween::LocalX(*m_modelFight, 417, 0.08f).From();
    reveal::Play(m_modelFight.get(), AniConst::CASTER,
                 m_actorShow->idle2Ani.empty() ? AniConst::IDLE2 : m_actorShow->idle2Ani);
}

Routine CallPanelMono::PlayCircle() {
    HOOK_ROUTINE(this);
    co_await Seconds(0.22f);
    reveal::FadeIn(n.ui_eff_herobreachcircle.show(), 0.12f);
}

Routine CallPanelMono::PlayCallEffect() {
    HOOK_ROUTINE(this);
    const auto effect = CallEffect();
    co_await Seconds(0.28f);
    if (!effect) co_return;
    if (effect->loop == 1)
        reveal::Play(m_callEffect.get(), "", effect->effAni);
    else
        reveal::Play(m_callEffect.get(), effect->effAni, effect->loopAni);
}

Routine CallPanelMono::PlayBackground() {
    HOOK_ROUTINE(this);
    co_await Seconds(0.36f);
    reveal::FadeIn(n.spr_hero_base.show(), 0.2f);
}

Routine CallPanelMono::PlayName() {
    HOOK_ROUTINE(this);
    constexpr float fade = 0.62f;
    co_await Seconds(0.54f);
    reveal::FadeIn(n.obj_heroName.show(), fade);
    reveal::FadeIn(n.lbl_heroName, fade);
    n.startGrid.show();
    for (int i = 1; i <= Stars; ++i) reveal::FadeIn(Star("spr_start_{0}", i), fade);
    co_await Seconds(fade);
    const int star = m_currentHero.second;
    for (int i = 1; i <= std::min(star, Stars); ++i)
        reveal::Play(Star("ui_eff_starup_{0}", i), i <= star - Stars ? "in1" : "in");
}

Routine CallPanelMono::PlayTitle() {
    HOOK_ROUTINE(this);
    co_await Seconds(1);
    n.lbl_title.show();
    SetMoving(n.obj_title.show(), true);
    reveal::Play(n.ui_eff_herobreach_1, "in1");
    co_await Seconds(0.6f);
    if (m_currentHero.second <= 1) co_return;
    n.desc1.show();
    n.desc2.show();
    SetMoving(n.descGroup.show(), true);
    reveal::Play(n.ui_eff_herobreach, "in2");
}

Routine CallPanelMono::PlaySound() {
    HOOK_ROUTINE(this);
    co_await Seconds(1.16f);
    n.desc.show();
    if (m_actorShow && m_actorShow->breakAudio > 0) SoundPlay(m_actorShow->breakAudio);
    co_await Seconds(1);
    n.spr_nextAni.show();
    m_playing = false;
}
