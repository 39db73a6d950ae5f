// The three doors of a floor, and the floor's rewards.
#include "game/screens/explore/ExploreMainPanelMono.h"

#include "game/config/rows/ActivityRows.h"
#include "game/config/rows/ModeRows.h"
#include "game/data/DataCenter.h"
#include "game/data/HeroInfo.h"
#include "game/data/WeaponInfo.h"
#include "game/net/wire/SocialRecords.h"
#include "game/screens/items/EquipItemMono.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/widgets/UIData.h"

using enum ExplorerandomData::Type;
using Tolvan::W5::Common::ExploreFloorState;

static constexpr int FloorNumber = 80432127;
static constexpr const char* Card = "obj_option_{0}";

static Value OwnWeapon(int id) {
    auto& weapons = DataCenter::Instance()->Weapons;
    return weapons.contains(id) && !weapons.at(id)->IsLocked ? Value(weapons.at(id)) : Value();
}

void ExploreMainPanelMono::ShowChoose() {
    HOOK(this);
    RefreshBtnRefreshState();
    ResetChoosetOption();
    for (int card = 0; card < Cards; ++card) {
        Numbered(Card, card).hide();
        if (card < int(Run().Options.size())) ShowOption(card, *Run().Options[card]);
    }
    WaitPlay(true);
}

void ExploreMainPanelMono::ShowOption(int card, const ProtoExploreFloorOption& option) {
    SceneObject& area = *Numbered("spr_click_{0}", card).SceneObject();
    GetUIData(area).m_int_1 = card;
    UIEventListener::Get(area, false).onClick = Action<SceneObject&>::Of<&ExploreMainPanelMono::OnClickOption>(this);

    auto& row = Tol::inst().GetExcelData<ExplorerandomData>(option.ID);
    if (!row) return;
    Numbered("lbl_title_{0}", card).text(row->nameId);
    Numbered("lbl_desc_{0}", card).text(row->describeId);
    Numbered("spr_title_{0}", card).sprite(row->icon);
    const UINode& badge = Numbered("spr_terrainIcon_{0}", card).show(row->type == Recruit);
    if (row->type < Recruit || row->type > PassiveSkill) return;

    SceneObject* gift = Numbered("equipItemParent_{0}_0", card).SceneObject().get();
    SceneObject* receiver = Numbered("equipItemParent_{0}_1", card).SceneObject().get();
    const bool weapon = row->type == Weapon;
    const auto hero = GetInitedHero(option.HeroID);
    const auto icon = EquipItemShow(gift, row->optionId, 0, true, false, weapon ? OwnWeapon(row->optionId) : Value());
    if (weapon && icon) icon->SetCurrentHeroInfo(hero);
    if (row->type == Recruit) badge.sprite(Format("explore_s{0}", m_nextTeamIndex + 1));
    if (row->type == Recruit || option.HeroID < 1) return DestroyAllChild(receiver);
    EquipItemShow(receiver, option.HeroID, weapon ? 1 : 0, true, false, hero ? Value(hero) : Value());
}

void ExploreMainPanelMono::RefreshPreReward() {
    HOOK(this);
    n.Pre_explore_actTips.show(DataCenter::Instance()->IsActivityTypeOpening(ActivitymainData::Exploration));
    n.lbl_floorNum.text(FloorNumber, std::to_string(Run().Floor));
    const auto floor = Run().ConfID > 0 ? Tol::inst().GetExcelData<ExplorefloorData>(Run().ConfID) : nullptr;
    n.PreRewardShow.show(bool(floor));
    if (!floor) return;
    int place = 0;
    for (auto& [item, count] : BaseData::SplitToInt32Dict(floor->reward, '|', '*'))
        EquipItemShow(n.preItemGrid.SceneObject().get(), item, count, true, false, {}, false, place++);
}

// ---- the selection

void ExploreMainPanelMono::OnClickOption(SceneObject& object) {
    HOOK(this, object);
    if (auto* card = object.GetTransform().Parent()) n.spr_choose.show().Transform()->SetPosition(card->Position());
    const size_t place = size_t(GetUIData(object).m_int_1);
    if (place >= Run().Options.size()) return;
    const auto& option = *Run().Options[place];
    currentIndex = option.Index;

    int slot = m_nextTeamIndex;
    if (TypeOf(option) == Recruit) {
        m_playHeroID = option.OptionID;
    } else {
        const auto hero = GetInitedHero(option.HeroID);
        if (!hero) return;
        slot = int(std::ranges::find(m_myTeam, hero) - m_myTeam.begin());
        m_playHeroID = option.HeroID;
    }
    if (slot < 0) return;
    m_showChooseCoroutine.Stop();
    m_showChooseCoroutine = StartRoutineSafeExt(ShowChoose(slot));
}

void ExploreMainPanelMono::ResetChoosetOption() {
    HOOK(this);
    currentIndex = -1;
    m_playHeroID = 0;
    n.spr_choose.hide();
    HideChooseEffs();
}

// ---- coming and going

Routine ExploreMainPanelMono::Wait(int card, bool show, float delay) {
    HOOK_ROUTINE(this, card, show, delay);
    if (delay > 0) co_await Seconds(delay);
    PlayUISkeletonAni(Numbered("ui_eff_explorechoice_{0}", card).SceneObject().get(), 0, "in4", false);
    co_await Seconds(0.2f);
    Numbered(Card, card).show(show);
    if (show || card + 1 != currentIndex) co_return;
    m_chooseEff->SetActive(false);
    n.spr_choose.hide();
}

void ExploreMainPanelMono::PlayShowOptionEff() {
    HOOK(this);
    if (Run().Status == ExploreFloorState::Selection) StartRoutineSafeExt(PlayShowOptionEff_Play());
}

Routine ExploreMainPanelMono::PlayShowOptionEff_Play() {
    HOOK_ROUTINE(this);
    co_await Seconds(0.3f);
    for (int card = 0; card < std::min(Cards, int(Run().Options.size())); ++card)
        StartRoutineSafeExt(Wait(card, true, 0.15f * float(card)));
    co_await Seconds(0.7f);
    WaitPlay(false);
}
