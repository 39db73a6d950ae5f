// Edits the team in DataCache::m_protoTeam: four places above, all of the player's heroes below. However the player
// leaves, a changed team is saved. Back leads to the screen that DataCache::SaveBackGUI names for "LineUpPanel".
#include "engine/picture/Renderer.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataTool.h"
#include "game/facade/CommonWords.h"
#include "game/framework/base/AniType.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/campaign/Teams.h"
#include "game/screens/hero/DownheroitemNode.h"
#include "game/ui/kit/FigureShelf.h"
#include "game/ui/kit/Numbered.h"
#include "game/ui/kit/Screen.h"
#include "game/ui/kit/SkillSigns.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/stack/GUIScreenManager.h"

WIDGET_MAP(LineuppanelNode, "LineUpPanel", lineUpGrid, DownHeroItemGrid, DownHeroScrollView);
WIDGET_MAP(LineupitemNode, "LineUpItem", btn_spine, spineParent, haveRole, noRole, addTips, spr_roleDown,
           ui_eff_frisbee, eff_frisbee_loop, spr_race, lbl_name, lbl_lv, lbl_propertyName_3, lbl_propertyName_4,
           lbl_propertyName_5, lbl_propertyName_6, lbl_propertyValue_3, lbl_propertyValue_4, lbl_propertyValue_5,
           lbl_propertyValue_6);

static constexpr int LineUp = 80110017;
static constexpr int Slots = 4;

class LineUpPanelMono : public Screen<LineUpPanelMono, LineuppanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "LineUpPanel", .title = LineUp, .background = "uibg_heromainbg"};

    Ptr<teams::ProtoTeam> p_team;
    OrderedMap<int, Ref<LineupitemNode>> m_lineUpItemDic; // by place
    OrderedMap<int, Ref<DownheroitemNode>> m_headDic;     // by hero
    int m_currentHeroId = 0;                              // the hero whose screen opens next; 0 goes back

    // The copy that is edited.
    Ptr<teams::ProtoTeam> m_team() {
        HOOK_RETURN(this);
        const auto& given = Tol::inst().dataCache->m_protoTeam;
        if (!p_team) p_team = engine::New(given ? *given : teams::ProtoTeam());
        return p_team;
    }

    std::vector<std::string> PreloadAssets() const override {
        HOOK_RETURN(this);
        return {LineupitemNode::Asset, DownheroitemNode::Asset};
    }
    void RegisterCallBack() override {
        HOOK(this);
        Screen::RegisterCallBack();
        reply(OperationCode::SaveTeam, [this](auto request) { SaveTeamBack(request); });
    }
    void PreloadAssetComplete() override {
        HOOK(this);
        Screen::PreloadAssetComplete();
        RefreshDownHero();
    }

    void RefreshDownHero() {
        HOOK(this);
        for (int slot = 0; slot < Slots; ++slot) {
            m_lineUpItemDic[slot] = &AddCell<LineupitemNode>(n.lineUpGrid, Format("slot_{0}", slot));
            LineUpInit(slot, false);
        }
        std::vector<Ptr<HeroInfo>> roster;
        for (auto& [id, hero] : DataCenter::Instance()->Heros)
            if (hero->State == HeroInfo::HeroState::Opened) roster.push_back(hero);
        std::ranges::sort(roster, {}, [](auto& hero) { return std::tuple(-hero->Level, -hero->Star, hero->Id); });
        for (auto& hero : roster) {
            m_headDic[hero->Id] = &AddCell<DownheroitemNode>(n.DownHeroItemGrid, std::to_string(hero->Id));
            SetDetails(*m_headDic[hero->Id], hero);
        }
    }

    // ---- the four places. With `show` the hero drops into its place.

    void LineUpInit(int slot, bool show) {
        HOOK(this, slot, show);
        LineupitemNode& cell = *m_lineUpItemDic.at(slot);
        const int id = teams::Place(*m_team(), slot);
        const auto hero = id ? GetHeroInfo(id) : nullptr;
        for (auto property : {PROPERTY::HPSHOW, PROPERTY::ATKSHOW, PROPERTY::DEFSHOW, PROPERTY::MAGICDEFSHOW}) {
            Numbered(cell, "lbl_propertyName_{0}", int(property)).text(words::FirstProperty + int(property));
            Numbered(cell, "lbl_propertyValue_{0}", int(property))
                .text(hero ? DataTool::ToInt32String((*hero)[property]) : "--");
        }
        for (auto* filled : {&cell.haveRole, &cell.ui_eff_frisbee}) filled->show(bool(hero));
        for (auto* empty : {&cell.noRole, &cell.addTips, &cell.spr_roleDown}) empty->show(!hero);
        FigureShelf& shelf = FigureShelf::Of(cell.spineParent);
        if (!hero) {
            shelf.Clear();
            return UIEventListener::Remove(*cell.btn_spine.SceneObject());
        }

        if (auto* ring = cell.eff_frisbee_loop.SceneObject()->Get<engine::Renderer>())
            ring->order = TolvanExtensions::GetCanvaOrder(Owner()) + 12;
        cell.btn_spine.click([this, slot] { OnClickModel(slot); }).hold([this, slot] { OnLongClickModel(slot); });
        cell.spr_race.sprite(Format("race{0}", hero->Prototype->race));
        cell.lbl_name.text(hero->Prototype->NameByWord());
        cell.lbl_lv.text("{0}{1}", Tol::inst().Word(words::Level), hero->Level);
        const std::string idle = TolvanExtensions::GetActorAniName(id, AniType::IDLE2);
        shelf.onShown = [=](SceneObject& model) {
            if (show) PlaySkeletonAni(&model, 0, TolvanExtensions::GetActorAniName(id, AniType::DOWN1), false, idle);
        };
        shelf.Show(FigureShelf::ModelOf(*hero), {.order = TolvanExtensions::GetCanvaOrder(Owner()) + 10, .idle = idle});
    }

    void OnClickModel(int slot) {
        HOOK(this, UIEventListener::Clicked(), slot);
        if (const int hero = teams::Place(*m_team(), slot)) OnClickHead(hero);
    }

    void OnLongClickModel(int slot) {
        HOOK(this, slot);
        m_currentHeroId = teams::Place(*m_team(), slot);
        if (m_currentHeroId) SaveTeam({});
    }

    // ---- the heroes

    void SetDetails(DownheroitemNode& cell, Ptr<HeroInfo> hero) {
        HOOK(this, cell, hero);
        auto& tol = Tol::inst();
        UINode(cell.Owner()).click([this, id = hero->Id] { OnClickHead(id); });
        if (auto& outfit = tol.GetExcelData<FashionData>(hero->FashionId)) cell.spr_headTx.freshSprite(outfit->figure);
        auto& weapon = tol.GetExcelData<WeaponData>(hero->Weapon);
        const auto effect = weapon ? TolvanExtensions::Skill(*weapon, hero.get()) : nullptr;
        const bool joined = hero->State != HeroInfo::HeroState::Locked;
        cell.spr_baseFrame.sprite("mark_15");
        cell.lbl_lv.show(joined).text(words::LevelInList, hero->Level);
        cell.spr_destroypart.show(joined).freshSprite(skill_signs::Break(effect ? effect->breakType : 0));
        cell.spr_race.show(joined).sprite(Format("race{0}", hero->Prototype->race));
        TolvanExtensions::ShowStar(cell, hero->Star);
        RefreshHeadState(hero->Id);
    }

    void RefreshHeadState(int heroId = 0) { // without an id, of all heroes
        HOOK(this, heroId);
        for (auto& [id, cell] : m_headDic) {
            if (heroId && id != heroId) continue;
            const int place = IsRoleReady(id);
            cell->obj_ready.show(place > 0);
            cell->obj_choosed.show(place > 0);
            if (place > 0) cell->spr_ready.freshSprite(Format("ready_{0}", place));
        }
    }

    // The hero's place in the team, from 1; 0 if they aren't in it. Id 0 finds the first empty place. A hero whom an
    // update has removed leaves an empty place.
    int IsRoleReady(int heroId) {
        HOOK_RETURN(this, heroId);
        for (int slot = 0; slot < Slots; ++slot) {
            const int there = teams::Place(*m_team(), slot);
            if ((DataCenter::Instance()->Heros.contains(there) ? there : 0) == heroId) return slot + 1;
        }
        return 0;
    }

    // Removes the hero from the team, or puts them into its first empty place.
    void OnClickHead(int heroId) {
        HOOK(this, UIEventListener::Clicked(), heroId);
        const bool joins = !IsRoleReady(heroId);
        const int slot = IsRoleReady(joins ? 0 : heroId) - 1;
        if (slot < 0) return;
        teams::Place(*m_team(), slot) = joins ? heroId : 0;
        LineUpInit(slot, joins);
        RefreshHeadState(heroId);
    }

    // ---- leaving. An empty team is never saved.

    void SaveTeam(Action<> action) {
        HOOK(this, action);
        if (SendIfChanged()) return;
        if (action)
            action();
        else
            ClosePanel();
    }

    // The bar's other buttons, such as Home, close the screen without asking it.
    void OnClosing() override {
        HOOK(this);
        SendIfChanged();
        Screen::OnClosing();
    }

    void SaveTeamBack(Ptr<Tolvan::W5::Net::Request> request) {
        HOOK(this, request);
        if (const auto saved = teams::Saved(m_team()->Id)) Tol::inst().dataCache->m_protoTeam = saved;
        ClosePanel();
    }

    void OnClickClose() override {
        HOOK(this);
        Screen::OnClickClose();
        m_currentHeroId = 0;
        SaveTeam(Action<>::Of<&LineUpPanelMono::ClosePanel>(this));
    }

    void ClosePanel() {
        HOOK(this);
        if (std::string back; m_currentHeroId < 1)
            GUIScreenManager::ShowScreen(Tol::inst().dataCache->HaveBackGUI(Info.asset, back) ? back : "HomePanel", {},
                                         this);
        else
            TurnToHeroPanel();
        Screen::OnClickClose();
    }

    void TurnToHeroPanel() {
        HOOK(this);
        SaveBackResName("HeroPanel", false);
        GUIScreenManager::ShowScreen(
            "HeroPanel", [hero = m_currentHeroId](Ref<GUIScreen> screen) { screen->DemandOpen(std::to_string(hero)); },
            this);
    }

private:
    bool SendIfChanged() {
        const teams::Heroes heroes = teams::Of(m_team());
        const auto saved = teams::Saved(m_team()->Id);
        if ((saved && teams::Of(saved) == heroes) || heroes == teams::Heroes{}) return false;
        send::SaveTeam(m_team()->Id, heroes[0], heroes[1], heroes[2], heroes[3]);
        return true;
    }

    template <class Map> static Map& AddCell(const UINode& grid, std::string name) {
        SceneObject& cell = *AddChildSync(Map::Asset, grid.SceneObject().get());
        cell.SetName(std::move(name));
        return BaseNode::Of<Map>(cell);
    }
};
SCREEN(LineUpPanelMono, KEEPS(LineUpPanelMono, p_team, m_lineUpItemDic, m_headDic, m_currentHeroId));
