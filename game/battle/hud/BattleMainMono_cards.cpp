// The two cards: who is on them, their bars, a boss's parts and the rows of buffs.
#include "game/battle/hud/BattleMainMono.h"

#include "engine/text/TextMesh.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/effects/BaseBuff.h"
#include "game/battle/hud/BattlemainpanelNode.h"
#include "game/battle/units/PartNews.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/RoleMono.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/data/DataCache.h"
#include "game/facade/CommonWords.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/ui/kit/SkillSigns.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/widgets/ButtonStates.h"
#include "game/ui/widgets/UIData.h"

#include <algorithm>
#include <cmath>

using engine::Image;
using engine::Tween;

namespace {

struct Card { // the widgets that both cards have
    const UINode &whole, &race, &name, &level, &hp, &trail, &hpText, &shieldGround, &shield, &shieldText;
};

Card MyCard(const BattlemainpanelNode& n) {
    return {n.spr_battle_myBg, n.spr_race_my,  n.lbl_heroName,     n.lbl_lv_my,     n.spr_hp_my,
            n.spr_hp_down_my,  n.lbl_hpNum_my, n.spr_shield_bg_my, n.spr_Shield_my, n.lbl_ShieldNum_my};
}

Card EnemyCard(const BattlemainpanelNode& n) {
    return {n.enemyHead,         n.spr_race_enemy,  n.lbl_enemyName,       n.lbl_lv_enemy,     n.spr_hp_enemy,
            n.spr_hp_down_enemy, n.lbl_hpNum_enemy, n.spr_shield_bg_enemy, n.spr_Shield_enemy, n.lbl_ShieldNum_enemy};
}

RoleNews* UnitOf(int newsId) {
    auto& director = Tol::inst().battleManager;
    return newsId != 0 && director ? director->GetRoleNews(newsId) : nullptr;
}

void Show(const Card& card, Vector2 place, const RoleNews& unit) {
    card.whole.show().UIRect()->SetAnchoredPosition(place);
    card.race.sprite(Format("race{0}", unit.actor->race));
    card.name.text(unit.actor->NameByWord());
    card.level.text(words::LevelInList, unit.lv());

    const float health = unit.m_roleMono ? unit.m_roleMono->hpPercent : 0;
    card.hpText.text("{0}/{1}", unit.Hp(), unit.HpMax());
    card.hp.fill(health);
    Tween::Kill(*card.trail.Image());
    card.trail.fill(health);

    card.shieldGround.show(unit.ShieldValue() > 0);
    Tween::Kill(*card.shield.Image());
    card.shieldText.text("{0}", unit.ShieldValue());
    card.shield.fill(unit.m_roleMono ? unit.m_roleMono->shieldPercent : 0);
}

// The bar jumps and its trail follows. The card of a defeated unit disappears when the trail has arrived.
void PlayHp(const Card& card, RoleNews* unit) {
    if (!unit) return;
    const float target = float(unit->Hp()) / float(std::max(unit->HpMax(), 1));
    if (card.hp.Image()->fill == target) return;
    card.hp.fill(target);
    Image& trail = *card.trail.Image();
    Tween::Kill(trail);
    Tween::Fill(trail, target, std::abs(target - trail.fill) * 0.5f + 0.75f)
        .OnComplete({unit, [unit, whole = card.whole] {
                         if (!unit->isLive()) whole.hide();
                     }});
    card.hpText.text("{0}/{1}", unit->Hp(), unit->HpMax());
}

void PlayShield(const Card& card, RoleNews* unit) {
    if (!unit) return;
    Image& bar = *card.shield.Image();
    Tween::Complete(bar);
    card.shieldGround.show();
    card.shieldText.text("{0}", unit->ShieldValue());
    const float target = std::min(float(unit->ShieldValue()) / float(std::max(unit->HpMax(), 1)), 1.0f);
    const auto settle = [unit, ground = card.shieldGround] { ground.show(unit->ShieldValue() > 0); };
    if (bar.fill == target) return settle();
    Tween::Fill(bar, target, std::abs(target - bar.fill) * 0.5f).OnComplete({unit, settle});
}

} // namespace

RoleNews* BattleMainMono::currentSelf() const {
    HOOK_RETURN(this);
    return UnitOf(currentSelfNewsId);
}

RoleNews* BattleMainMono::currentEnemy() const {
    HOOK_RETURN(this);
    return UnitOf(currentEnemyNewsId);
}

void BattleMainMono::ClickRole(const Value::List& args) {
    HOOK(this, args);
    if (args.empty() || args[0].GetKind() != Value::Object) return;
    const auto* unit = dynamic_cast<RoleNews*>(args[0].To<engine::Object*>());
    if (!unit) return;
    if (unit->group() == RoleNews::PlayerSide) {
        currentSelfNewsId = unit->newsID();
        RefreshMyHead();
    } else {
        currentEnemyNewsId = unit->newsID();
        RefreshEnemyHead();
    }
}

void BattleMainMono::RefreshMyHead() {
    HOOK(this);
    RoleNews* unit = currentSelf();
    if (!unit) return;
    auto& n = Node();
    Show(MyCard(n), {474, 48}, *unit);
    const auto& first = Tol::inst().GetExcelData<ActorData>(unit->FirstActorID());
    const bool exam = BattleCache::Inst().IsCVC(Tol::inst().dataCache->missionID);
    n.btn_ai_setting.show(!exam && unit->m_HeroInfo && first && first->IsHero());
    RefreshArrow();

    n.spr_headIcon_my.freshSprite(unit->fashion ? unit->fashion->bust : unit->actorShow->icon + "_half", 1);
    TolvanEngine::UIGrayScaleHelper::SetDefaultUIGrayScale(*n.spr_headIcon_my.Image(), !unit->isLive());

    const auto blow = unit->weapon ? TolvanExtensions::Skill(*unit->weapon, unit->m_HeroInfo.get()) : nullptr;
    skill_signs::Show(blow.get(), n.spr_destroypart_my, n.spr_attackType_my);
    RefreshSkillCD();
    RefreshBuff(unit, n.buff_grid_my.SceneObject().get());
}

void BattleMainMono::RefreshEnemyHead() {
    HOOK(this);
    RoleNews* unit = currentEnemy();
    if (!unit) return;
    auto& n = Node();
    Show(EnemyCard(n), {-318, -58}, *unit);
    n.spr_headIcon_enemy.freshSprite(unit->actorShow->icon);
    RefreshBreakValue(false);
    RefreshBuff(unit, n.buff_grid_enemy.SceneObject().get());
}

void BattleMainMono::RefreshArrow() {
    HOOK(this);
    if (const RoleNews* unit = currentSelf())
        Node().spr_currentTurnTo.Transform()->SetLocalScale({unit->currentToRight() ? 1.0f : -1.0f, 1, 1});
}

// ---- health and shield

void BattleMainMono::RefreshHP(const Value::List& args) {
    HOOK(this, args);
    const int id = args.at(0).To<int>();
    if (id <= 0) return;
    if (id == currentEnemyNewsId)
        PlayEnemyBigHp();
    else if (id == currentSelfNewsId)
        PlayMyBigHp();
}

void BattleMainMono::PlayMyBigHp() {
    HOOK(this);
    PlayHp(MyCard(Node()), currentSelf());
}

void BattleMainMono::PlayEnemyBigHp() {
    HOOK(this);
    PlayHp(EnemyCard(Node()), currentEnemy());
}

void BattleMainMono::RefreshShield(const Value::List& args) {
    HOOK(this, args);
    const int id = args.at(0).To<int>();
    if (id <= 0) return;
    if (id == currentEnemyNewsId)
        PlayEnemyShield();
    else if (id == currentSelfNewsId)
        PlayMyShield();
}

void BattleMainMono::PlayMyShield() {
    HOOK(this);
    PlayShield(MyCard(Node()), currentSelf());
}

void BattleMainMono::PlayEnemyShield() {
    HOOK(this);
    PlayShield(EnemyCard(Node()), currentEnemy());
}

// ---- a boss's parts

void BattleMainMono::RefreshBreak(const Value::List& args) {
    HOOK(this, args);
    if (currentEnemyNewsId >= 1 && args.at(0).To<int>() == currentEnemyNewsId) RefreshBreakValue(true);
}

int BattleMainMono::PartSort(PartNews* first, PartNews* second) {
    HOOK_RETURN(first, second);
    const int a = first->m_bossPart->partSort, b = second->m_bossPart->partSort;
    return (b > a) - (b < a);
}

void BattleMainMono::RefreshBreakValue(bool tween) {
    HOOK(this, tween);
    const RoleNews* unit = currentEnemy();
    auto parts = unit && unit->HaveBreakPart() ? unit->GetPartNewsALL() : std::vector<PartNews*>();
    std::ranges::stable_sort(parts, [](PartNews* a, PartNews* b) { return PartSort(a, b) < 0; });

    auto& n = Node();
    const UINode* slots[] = {&n.breakValue_dic_0, &n.breakValue_dic_1, &n.breakValue_dic_2};
    for (size_t i = 0; i < std::size(slots); ++i) {
        slots[i]->show(i < parts.size());
        if (i >= parts.size()) continue;
        const int kind = parts[i]->m_bossPart->breakpart;
        Image& bar = *spr_breakValues[i];
        UINode(spr_breakTypes[i]->Owner()).freshSprite(skill_signs::Break(kind));
        UINode(bar.Owner()).spriteNow(Format("breakValue{0}", kind));
        UINode(spr_breakBgs[i]->Owner()).spriteNow(Format("breakValueBg{0}", kind));
        Tween::Complete(bar);
        const float target = float(parts[i]->m_breakValue) / float(std::max(parts[i]->m_maxBreakValue, 1));
        if (!tween)
            bar.SetFill(target);
        else if (bar.fill != target)
            Tween::Fill(bar, target, std::abs(bar.fill - target));
    }
}

// ---- buffs

void BattleMainMono::RefreshBuffUI(RoleNews* unit) {
    HOOK(this, unit);
    if (!unit) return;
    if (unit == currentSelf())
        RefreshBuff(unit, Node().buff_grid_my.SceneObject().get());
    else if (unit == currentEnemy())
        RefreshBuff(unit, Node().buff_grid_enemy.SceneObject().get());
}

// Icons that are left over are kept for the next time.
void BattleMainMono::RefreshBuff(RoleNews* unit, SceneObject* grid) {
    HOOK(this, unit, grid);
    if (!grid) return;
    const auto shown = unit->GetShowBuff();
    const int count = int(shown.size());
    for (int i = 0; i < count; ++i) {
        const Ref<SceneObject> icon = i < grid->ChildCount() ? &grid->Child(i) : AddChildSync("spr_buff_icon", grid);
        if (!icon) return;
        UIData& note = GetUIData(*icon);
        note.data = shown[size_t(i)];
        note.m_bool = unit->group() == RoleNews::PlayerSide;
        SetBuffItem(*icon);
    }
    for (int i = count; i < grid->ChildCount(); ++i) grid->Child(i).SetActive(false);
}

void BattleMainMono::SetBuffItem(SceneObject& icon) {
    HOOK(this, icon);
    const BaseBuff* buff = GetUIData(icon).data.To<BaseBuff*>();
    if (icon.ChildCount() == 0 || !buff) return;
    icon.SetActive(true);
    UINode(icon).freshSprite(buff->m_skillBuff->buffIcon);
    const int stacks = buff->m_overlying();
    TolvanExtensions::SetTextExt(*GetChildComponentByName<engine::TextMesh>(icon, "lbl_buff_round"),
                                 stacks > 1 ? std::to_string(stacks) : "");
    UIEventListener::Get(icon).onClick = Action<SceneObject&>::Of<&BattleMainMono::OnClickBuff>(this);
}

void BattleMainMono::OnClickBuff(SceneObject& icon) {
    HOOK(this, icon);
    if (GetUIData(icon).m_bool)
        OnClickRoleSelf();
    else if (currentEnemy())
        OnClickRoleEnemy();
}
