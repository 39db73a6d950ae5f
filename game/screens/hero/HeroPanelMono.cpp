#include "game/screens/hero/HeroPanelMono.h"

#include "game/battle/ai/AISettingPanelMono.h"
#include "game/config/Settings.h"
#include "game/config/TextList.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/data/DataCache.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/Constants.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/screens/hero/BaseHeroPart.h"
#include "game/screens/hero/HeroBreakMono.h"
#include "game/screens/hero/HeroRules.h"
#include "game/ui/kit/FigureShelf.h"
#include "game/ui/kit/MenuPanelMono.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "game/ui/widgets/ButtonStates.h"
#include "game/ui/widgets/UIData.h"

// A roster of cards, and a page for levelling up a hero. No screen shows them.
WIDGET_MAP(HeromainpanelNode, "HeroMainPanel", wig_mainpanel, ScrollView, Viewport, obj_charhbgrid);
WIDGET_MAP(HeromainitemNode, "HeroMainItem", obj_isgray, spr_herocard, obj_open, spr_heroexpbar, group_property,
           lbl_herolevel, obj_herostar, obj_close, lbl_herogetdesc, spr_herorace, lbl_heroname);
WIDGET_MAP(HerouppanelNode, "HeroUpPanel", btn_ok, lbl_ok, btn_turnTo, obj_grid, left, spr_race, lbl_roleName, starList,
           lbl_lv, spr_exp, lbl_exp, group_property, spine_role, btn_playRoleAni, btn_right, btn_left);

SCREEN(HeroPanelMono,
       KEEPS(HeroPanelMono, m_actorData, m_actorshowData, btnImgs, m_partEquip, m_partSkill, m_partMark, m_partUp,
             m_partFashion, m_partProperty, m_levelUpEff),
       Call<&HeroPanelMono::CheckBtnClick>, Call<&HeroPanelMono::ChangeRoleModel>);

namespace {
constexpr Vector3 FigureAt{0, 0, -30}, LightAt{0, 150, -30};

// By tab. Each template has its class on it.
constexpr const char* PartAssets[] = {"Hero_EquipPart", "Hero_SkillPart",   "Hero_MarkPart",
                                      "Hero_UpPart",    "Hero_FashionPart", "Hero_PropertyPart"};

bool NeedsJoinedHero(int tab) { return tab == HeroPanelMono::Mark || tab == HeroPanelMono::Up; }
} // namespace

void HeroPanelMono::DemandOpen(const std::string& param) {
    HOOK(this, param);
    Screen::DemandOpen(param);
    if (!heroes::Choose(Lenient::Part(param, 0, '*'))) return;
    const int tab = Lenient::Part<int>(param, 1, '*', Equip);
    m_currentTag = tab >= 0 && tab < Tabs ? tab : Equip;
}

engine::Color HeroPanelMono::BackgroundColorMask() const {
    HOOK_RETURN(this);
    return TolvanExtensions::HalfAlpha;
}

std::vector<std::string> HeroPanelMono::PreloadAssets() const {
    HOOK_RETURN(this);
    return {"Hero_EquipPart",    "Hero_SkillPart",   "DownHeroPart",  "DownHeroItem",
            "ChangeFashionItem", "Hero_FashionPart", "Hero_MarkPart", "Hero_PropertyPart",
            "Hero_UpPart",       "eff_herolight",    "HeroBreak"};
}

void HeroPanelMono::PreloadAssetComplete() {
    HOOK(this);
    Screen::PreloadAssetComplete();
    AddChildSync("DownHeroPart", n.DownHeroPartParent.SceneObject().get());
    m_levelUpEff = AddChildSync("eff_herolight", n.spine_roleEff.SceneObject().get());
    if (!m_levelUpEff) return;
    FigureShelf::Place(*m_levelUpEff, {.at = LightAt, .order = LayerSortingOrder() + 2});
    m_levelUpEff->SetActive(false);
}

void HeroPanelMono::RegisterCallBack() {
    HOOK(this);
    Screen::RegisterCallBack();
    Tol::inst().OrderHeroList(); // heroes also join and level up while no strip is listening
    // The guide can't level up a hero who hasn't joined.
    const bool chosen =
        Session().m_currentHeroId != 0 && (!Session().GuideProgressId() || heroes::Joined(m_heroInfo()));
    if (!chosen && !Session().m_HeroList().empty()) Session().m_currentHeroId = Session().m_HeroList().front()->Id;

    const UINode buttons[] = {n.btn_equip, n.btn_skill, n.btn_mark, n.btn_level, n.btn_fashion, n.btn_property};
    for (int tab = 0; tab < Tabs; ++tab) {
        const Action<> choose = [this, tab] { CheckBtnClick(tab, true); };
        if (tab == Mark || tab == Fashion)
            buttons[tab].click(tab == Mark ? settings::MarksSwitch : settings::OutfitsSwitch, choose);
        else
            buttons[tab].click(choose);
        GetUIData(*buttons[tab].SceneObject()).m_int_1 = tab;
        btnImgs[size_t(tab)] = &buttons[tab].SceneObject()->GetOrAdd<BtnImageState>();
    }
    n.btn_playRoleAni.click([this] {
        if (m_actorshowData) Tol::inst().PlayClickHeroAnimation(*m_actorshowData, spineRole());
    });
    n.btn_ai_setting.click(settings::PlansSwitch, [this] { OnClickAISetting(); });
    n.btn_detail.click([this] { Leave("HeroDetailPanel"); });
    m_spines().onShown = {this, [this](SceneObject&) { ChooseModelAni(); }};
    on(NotifyConst::DOWN_CHOOSE_HERO, [this](auto&) { ChooseHero(); });
    on(NotifyConst::UI_HEROINFO_REFRESH, [this](auto&) { ShowScreen(); });
    on(NotifyConst::UI_HEROINFO_SPINE, [this](auto&) { // the board for stars is closed
        n.spine_role.show();
        ChooseHero();
    });
}

void HeroPanelMono::OnClickClose() {
    HOOK(this);
    if (m_breakBoard) return m_breakBoard->CloseHeroBreak();
    BackLastResName();
    Screen::OnClickClose();
}

void HeroPanelMono::Leave(const std::string& screen) {
    SaveBackResName(screen, true);
    GUIScreenManager::ShowScreen(screen, {}, this);
}

// The figure is drawn above the board, and stays away until the board is closed.
void HeroPanelMono::ShowBreakBoard() {
    HOOK(this);
    const auto hero = m_heroInfo();
    const auto board = hero && !m_breakBoard ? AddChildSync("HeroBreak", &Owner()) : nullptr;
    if (!board) return;
    m_breakBoard = &HeroBreakMono::Of(*board);
    m_breakBoard->TransHeroStarUp(hero);
    n.spine_role.hide();
}

void HeroPanelMono::OnClickAISetting() {
    if (!heroes::Joined(m_heroInfo())) return;
    GUIScreenManager::ShowScreen("AISettingPanel", [id = Session().m_currentHeroId](Ref<GUIScreen> screen) {
        if (auto* plans = dynamic_cast<AISettingPanelMono*>(screen.get())) plans->DemandOpen(id, 0, 0);
    });
}

// ---- the hero and the tab

Ptr<HeroInfo> HeroPanelMono::m_heroInfo() const {
    HOOK_RETURN(this);
    return GetHeroInfo(Session().m_currentHeroId);
}

void HeroPanelMono::ChooseHero() {
    HOOK(this);
    if (!m_heroInfo()) return;
    ShowDetail();
    if (m_currentTag == Equip && m_defaultTag() > 0) {
        m_currentTag = m_defaultTag();
        RemoveDeaultTag();
    }
    CheckBtnClick(m_currentTag, false);
}

void HeroPanelMono::ShowDetail() {
    HOOK(this);
    const auto hero = m_heroInfo();
    const bool joined = heroes::Joined(hero);
    n.btn_ai_setting.show(joined);
    n.obj_unlock.show(joined);
    n.obj_lock.show(!joined);
    m_actorData = hero->Prototype;
    m_actorshowData = Tol::inst().GetExcelData<ActorshowData>(m_actorData->actorShowId);
    Ptr<ActorbreachData> star;
    GetActorBreachData(hero->Id, hero->Star, n.starList.SceneObject().get(), star);
    n.lbl_roleName.text(m_actorData->NameByWord());
    n.spr_race.sprite(Format("race{0}", m_actorData->race));
    ShowCurrentModel();
    if (joined)
        ShowCurrentExp();
    else
        n.lbl_lockDesc.text(m_actorData->describe1Id ? m_actorData->describe1Id : heroes::NotJoinedWord);
    Tol::inst().Refresh_SysBtnConfig();
    if (!joined) n.btn_ai_setting.hide(); // even if the feature is open
}

void HeroPanelMono::CheckBtnClick(int tag, bool click) {
    HOOK(this, tag, click);
    if (!m_heroInfo()) return;
    const bool refused = NeedsJoinedHero(tag) && !heroes::Joined(m_heroInfo());
    if (refused && click) return tips(heroes::NotJoinedWord);
    m_currentTag = refused || tag < 0 || tag >= Tabs ? Equip : tag;
    RefreshBtnState();
    ShowExpBar(0, 0, false); // ends the preview of another tab or hero
    ShowCurrentExp();
    if (m_currentTag != Fashion) ShowCurrentModel();

    auto& part = Part(m_currentTag);
    if (!part) {
        const auto made = AddChildSync(PartAssets[m_currentTag], n.right.SceneObject().get());
        part = made ? GetSafeComponent<BaseHeroPart>(*made) : nullptr;
        if (!part) return;
        part->heroPanelMono = this;
    }
    part->RefreshShow(Session().m_currentHeroId);
}

Ref<BaseHeroPart>& HeroPanelMono::Part(int tab) {
    return *std::array{&m_partEquip, &m_partSkill, &m_partMark, &m_partUp, &m_partFashion, &m_partProperty}.at(
        size_t(tab));
}

void HeroPanelMono::RefreshBtnState() {
    HOOK(this);
    for (int tab = 0; tab < Tabs; ++tab) {
        if (NeedsJoinedHero(tab) && !heroes::Joined(m_heroInfo()))
            btnImgs[size_t(tab)]->Lock();
        else
            btnImgs[size_t(tab)]->ActiveShow(tab == m_currentTag);
        if (auto& part = Part(tab)) part->Owner().SetActive(tab == m_currentTag);
    }
    auto* menu = MenuPanel();
    if (!menu) return;
    if (m_currentTag == Fashion)
        menu->SetMenuShow(Tol::EnergyId, Tol::GoldId, Tol::FashionGoldID);
    else
        menu->SetDefaultCoinShow();
}

// ---- the figure

FigureShelf& HeroPanelMono::m_spines() const { return FigureShelf::Of(n.spine_role); }

SceneObject* HeroPanelMono::spineRole() const { return m_spines().Shown(); }

void HeroPanelMono::ShowCurrentModel() {
    HOOK(this);
    const std::string model = FigureShelf::ModelOf(*m_heroInfo());
    m_spines().Want(model);
    ClearSpines();
    ChangeRoleModel(model);
}

void HeroPanelMono::ClearSpines() {
    HOOK(this);
    m_spines().Prune();
}

void HeroPanelMono::ChangeRoleModel(const std::string& actormodel) {
    HOOK(this, actormodel);
    m_spines().Show(actormodel, FigureShelf::LookOf(m_actorshowData.get(), FigureAt, LayerSortingOrder() + 1));
}

// The figure has changed, so taps start with the first animation again.
void HeroPanelMono::ChooseModelAni() {
    HOOK(this);
    Session().m_aniIndex = 0;
}

void HeroPanelMono::PlayOnce(const std::string& animation) {
    if (!animation.empty())
        PlaySkeletonAni(spineRole(), 0, animation, false, FigureShelf::LookOf(m_actorshowData.get(), {}, 0).idle);
}

void HeroPanelMono::PlayFashionAni() {
    HOOK(this);
    if (m_actorshowData) PlayOnce(m_actorshowData->dressupAni);
}

void HeroPanelMono::PlayLevelUpEff() {
    HOOK(this);
    PlayOnce("show");
    if (!m_levelUpEff) return;
    FigureShelf::Place(*m_levelUpEff, FigureShelf::LookOf(m_actorshowData.get(), LightAt, LayerSortingOrder() + 2));
    PlaySkeletonAni(m_levelUpEff.get(), 0, "in", false);
}

// ---- experience

void HeroPanelMono::ShowCurrentExp() {
    HOOK(this);
    const auto hero = m_heroInfo();
    n.lbl_lv.text(words::LevelIs, hero->Level);
    DrawExp(n.spr_exp.show(), hero->Level, hero->Exp);
}

void HeroPanelMono::ShowExpBar(int lv, int exp, bool pre) {
    HOOK(this, lv, exp, pre);
    if (lv > 0) n.lbl_lv.text(words::LevelIs, lv);
    n.spr_exp_pre.show(pre && exp > 0);
    n.spr_exp.show(!pre || lv == m_heroInfo()->Level);
    if (pre && exp > 0) DrawExp(n.spr_exp_pre, lv, exp);
}

void HeroPanelMono::DrawExp(const UINode& bar, int level, int exp) {
    const auto hero = m_heroInfo();
    Ptr<ActorbreachData> star;
    Ptr<ExpData> row;
    const bool grows = GetActorBreachData(hero->Id, hero->Star, nullptr, star) && level < star->maxLevel &&
                       GetLvExpdata(level, row) && row->heroExp > 0;
    bar.fill(grows ? float(exp) / float(row->heroExp) : 0);
    n.lbl_exp.text(grows ? Format("{0}/{1}", exp, row->heroExp) : SystemConst::MAX_PROGRESS_DESC);
}
