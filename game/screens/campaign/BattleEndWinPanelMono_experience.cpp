// The experience of the heroes and their weapons: the bars, and the popups for new levels.
#include "game/screens/campaign/BattleEndWinPanelMono.h"

#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/units/RoleNews.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/data/HeroInfo.h"
#include "game/screens/campaign/BattleResult.h"
#include "game/ui/kit/LevelUpPopup.h"
#include "game/ui/kit/Numbered.h"
#include "game/ui/stack/GUIScreenManager.h"

using engine::Tween;

namespace {
constexpr int LevelSound = 86970003;
constexpr size_t MostRows = 4;

// Level and experience of a hero, or of its weapon, before the battle and now.
struct Growth {
    int lastLevel = 0, lastExp = 0, level = 0, exp = 0;
    std::optional<int> quality; // only weapons have one

    Growth(int heroId, bool ofWeapon) {
        const auto hero = BaseMono::GetHeroInfo(heroId);
        const auto take = [this](auto& of) {
            lastLevel = of.LastLevel;
            lastExp = of.LastExp;
            level = of.Level;
            exp = of.Exp;
        };
        if (hero && !ofWeapon) take(*hero);
        if (!hero || !ofWeapon || !hero->WeaponInfomation) return;
        take(*hero->WeaponInfomation);
        quality = hero->WeaponInfomation->Prototype->quality;
    }

    int Needed(int toPass) const { // 0 for a level without a row
        Ptr<ExpData> row;
        if (!BaseMono::GetLvExpdata(toPass, row)) return 0;
        if (!quality) return row->heroExp;
        const auto byQuality = BaseData::SplitToInt32List(row->weaponExp, '|');
        return byQuality.contains(*quality) ? byQuality.at(*quality) : 0;
    }
    float Part(int have, int at) const { return Needed(at) > 0 ? std::min(float(have) / float(Needed(at)), 1.0f) : 0; }
    int Gained() const {
        int sum = exp - lastExp;
        for (int passed = lastLevel; passed < level && Needed(passed) > 0; ++passed) sum += Needed(passed);
        return sum;
    }
};
} // namespace

void BattleEndWinPanelMono::GoonShowRole() {
    HOOK(this);
    n.expShow.show();
    std::vector<int> heroes;
    if (const auto director = Tol::inst().battleManager)
        for (RoleNews* unit : director->FightHeroes())
            if (heroes.size() < MostRows) heroes.push_back(unit->m_HeroInfo->Id);
    waitCount = int(heroes.size());
    if (heroes.empty()) return NextShowLvUp();

    for (size_t i = 0; i < heroes.size(); ++i) {
        const UINode& place = Numbered(*GetNode<BattleendwinpanelNode>(), "expParent_dic_{0}", int(i) + 1).show();
        AddChild(BattleendexpitemNode::Asset, place.SceneObject().get(),
                 {this, [this, hero = heroes[i]](Ref<SceneObject> row, auto&) { PlayExpItem(*row, hero); }}, {},
                 {this, [this] { StartRoutineSafeExt(ReadyPlayExpUp()); }});
    }
}

void BattleEndWinPanelMono::PlayExpItem(SceneObject& object, int heroId) {
    HOOK(this, object, heroId);
    auto& row = BaseNode::Of<BattleendexpitemNode>(object);
    expItemList.push_back({&row, heroId});
    const Growth own(heroId, false), weapon(heroId, true);
    row.spr_headRole.freshSprite(battle_result::Portrait(heroId));
    row.lbl_lv.text(std::to_string(own.lastLevel));
    row.lbl_expUpValue.text("+{0}", GetRoleUpExp(heroId));
    row.spr_roleExpProgress.fill(own.Part(own.lastExp, own.lastLevel));
    row.lbl_lv_weapon.text(std::to_string(weapon.lastLevel));
    row.lbl_expUpValue_weapon.text("+{0}", GetWeaponUpExp(heroId));
    row.spr_weaponExpProgress.fill(weapon.Part(weapon.lastExp, weapon.lastLevel));
    if (const auto hero = GetHeroInfo(heroId)) EquipItemShow(row.equipItemParent.SceneObject().get(), hero->Weapon, 1);
    StartRoutineSafeExt(ReadyPlayExpUp());
}

int BattleEndWinPanelMono::GetRoleUpExp(int heroId) const {
    HOOK_RETURN(this, heroId);
    return Growth(heroId, false).Gained();
}

int BattleEndWinPanelMono::GetWeaponUpExp(int heroId) const {
    HOOK_RETURN(this, heroId);
    return Growth(heroId, true).Gained();
}

// Each row calls it when it is ready. The last call starts the bars of all rows.
Routine BattleEndWinPanelMono::ReadyPlayExpUp() {
    HOOK_ROUTINE(this);
    if (++m_expInitCompleteCount != waitCount) co_return;
    while (!IsOpen()) co_await EndOfFrame();
    co_await Seconds(0.5f);
    waitCount = int(expItemList.size());
    if (expItemList.empty()) NextShowLvUp();
    for (const Row& row : expItemList) StartRoutineSafeExt(FillBar(row, false));
}

Routine BattleEndWinPanelMono::FillBar(Row row, bool ofWeapon) {
    const Growth growth(row.heroId, ofWeapon);
    const UINode bar = ofWeapon ? row.widgets->spr_weaponExpProgress : row.widgets->spr_roleExpProgress;
    const UINode label = ofWeapon ? row.widgets->lbl_lv_weapon : row.widgets->lbl_lv;
    if (growth.lastLevel < growth.level) (ofWeapon ? showWeaponLevelUpList : showLevelUpList).push_back(row.heroId);
    for (int level = growth.lastLevel + 1; level <= growth.level; ++level) {
        co_await Tween::Fill(*bar.SceneObject(), 1, 1 - bar.Image()->fill);
        PlayUISkeletonAni(row.widgets->ui_eff_experienceup.SceneObject().get(), 0, "in", false);
        SoundPlay(LevelSound);
        label.text(std::to_string(level));
        bar.fill(0);
    }
    if (const float part = growth.Part(growth.exp, growth.level);
        growth.Needed(growth.level) > 0 && part != bar.Image()->fill)
        co_await Tween::Fill(*bar.SceneObject(), part, std::max(part - bar.Image()->fill, 0.0f));
    if (ofWeapon)
        WeaponExpUpComplete();
    else
        RoleExpUpComplete();
}

void BattleEndWinPanelMono::RoleExpUpComplete() {
    HOOK(this);
    if (--waitCount == 0) StartRoutineSafeExt(WeaponExpPlay());
}

// Portrait and weapon change places.
Routine BattleEndWinPanelMono::WeaponExpPlay() {
    HOOK_ROUTINE(this);
    co_await Seconds(0.5f);
    waitCount = int(expItemList.size());
    for (const Row& row : expItemList) {
        BattleendexpitemNode& its = *row.widgets;
        its.expShow.hide();
        its.expShow1.show();
        its.roleObj.color({0.6f, 0.6f, 0.6f, 1}).Transform()->SetSiblingIndex(0);
        Tween::LocalPosition(*its.roleObj.SceneObject(), backPos, 0.5f);
        its.obj_headMask.show();
        its.obj_weaponMask.hide();
        its.weaponObj.Transform()->SetAsLast();
        auto fillBar = [this, row] { StartRoutineSafeExt(FillBar(row, true)); };
        Tween::LocalPosition(*its.weaponObj.SceneObject(), {0, 0, 0}, 0.5f).OnComplete({this, fillBar});
    }
}

void BattleEndWinPanelMono::WeaponExpUpComplete() {
    HOOK(this);
    if (--waitCount == 0) NextShowLvUp();
}

void BattleEndWinPanelMono::NextShowLvUp() {
    HOOK(this);
    auto& shown = showLevelUpList.empty() ? showWeaponLevelUpList : showLevelUpList;
    if (!std::exchange(m_firstShow, false) && !shown.empty()) shown.erase(shown.begin());

    const auto director = Tol::inst().battleManager;
    if (!showLevelUpList.empty())
        StartRoutineSafeExt(Celebrate("RoleLvUpPanel", showLevelUpList.front()));
    else if (!showWeaponLevelUpList.empty())
        StartRoutineSafeExt(Celebrate("WeaponLvUpPanel", showWeaponLevelUpList.front()));
    else if (director && !director->challengeSucc.empty())
        WaitForTap(Action<>::Of<&BattleEndWinPanelMono::ChallengeShow>(this));
    else
        WaitForTap(Action<>::Of<&BattleEndWinPanelMono::RewardShow>(this));
}

// The sequence goes on when the popup says so, but also if it can't be opened or closes without saying so.
Routine BattleEndWinPanelMono::Celebrate(std::string popup, int heroId) {
    const auto passed = std::make_shared<bool>();
    const Action<> next{this, [this, passed] {
                            if (!std::exchange(*passed, true)) NextShowLvUp();
                        }};
    GUIScreenManager::ShowScreen(popup, [heroId, next](Ref<GUIScreen> screen) {
        if (auto* party = dynamic_cast<LevelUpPopup*>(screen.get())) party->Init(heroId, next);
    });
    auto isComingOrOpen = [&popup] {
        return GUIScreenManager::Instance()->HasPrep() || GUIScreenManager::GetScreenFromName(popup);
    };
    co_await NextFrame();
    while (!*passed && isComingOrOpen()) co_await NextFrame();
    next();
}
