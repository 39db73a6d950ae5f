// The screen after a defeat, with up to four ways to grow stronger. Each leads straight to where that can be done.
#include "game/config/rows/MissionRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/facade/NotifyConst.h"
#include "game/screens/campaign/BattleResult.h"
#include "game/screens/campaign/DefeatAdvice.h"
#include "game/ui/kit/Screen.h"
#include "game/ui/stack/GUIScreenManager.h"

WIDGET_MAP(BattleendfailpanelNode, "BattleEndFailPanel", btn_mask, ui_eff_lose_parent, obj_other, pointObj,
           lbl_userAddPoint, lbl_beforeAdvice, BattleFailItemGrid, obj_comfort, lbl_comfort);
WIDGET_MAP(BattlefailitemNode, "BattleFailItem", spr_failTips, obj_head, spr_head, lbl_showTips, lbl_reason);

using battle_result::Settlement;

static constexpr int DefeatTune = 86001003;
static constexpr int BeforeAdvice = 80970011, Comfort = 80999001, OutOfRounds = 80970018;
static constexpr size_t MostAdvice = 4;

class BattleEndFailPanelMono : public Screen<BattleEndFailPanelMono, BattleendfailpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "BattleEndFailPanel"};

    std::vector<Ptr<DefeattipsData>> m_defeatList; // for the player's level, the most urgent first
    Ref<SceneObject> btnGroup, uiEffText;

    void Start() override {
        HOOK(this);
        n.btn_mask.hide();
        n.pointObj.hide();
        for (auto& [label, word] : {std::pair(n.lbl_beforeAdvice, BeforeAdvice), {n.lbl_comfort, Comfort}}) {
            if (battle_result::RanOutOfRounds())
                label.text(OutOfRounds, Tol::inst().Word(word));
            else
                label.text(word);
        }
        if (battle_result::Kind() != Settlement::Exploration) ShowFail();
        battle_result::AddButtons(Owner(), {this, [this](SceneObject& group) {
                                                btnGroup = &group;
                                                group.SetActive(titleDone_);
                                            }});
        battle_result::PlayTitle("ui_eff_lose__cn", n.ui_eff_lose_parent.SceneObject().get(), DefeatTune, "",
                                 {this, [this](SceneObject& title) { uiEffText = &title; }},
                                 Action<>::Of<&BattleEndFailPanelMono::AnimationState_Complete>(this));
    }

    void AnimationState_Complete() {
        HOOK(this);
        titleDone_ = true;
        n.btn_mask.show();
        n.obj_other.show(battle_result::Kind() != Settlement::Exploration);
        n.obj_comfort.show(battle_result::Kind() == Settlement::Exploration);
        n.pointObj.show(battle_result::Kind() == Settlement::Exam);
        n.lbl_userAddPoint.text("+" + GetAddDataStr(Tolvan::W5::Common::VaryType::PvCScore));
        if (btnGroup) btnGroup->SetActive(true);
    }

    std::string GetAddDataStr(int varyType) const {
        HOOK_RETURN(this, varyType);
        return std::to_string(battle_result::Gained(varyType));
    }

    // ---- advice

    void ShowFail() {
        HOOK(this);
        m_defeatList.clear();
        if (const auto all = Tol::inst().GetExcelDic<DefeattipsData>())
            for (auto& [id, row] : *all)
                if (row->level == 0 || row->level > DataCenter::Instance()->User->Level) m_defeatList.push_back(row);
        std::ranges::stable_sort(m_defeatList, {}, [](auto& row) { return row->priority; });

        std::vector<std::pair<Ptr<DefeattipsData>, int>> shown;
        for (auto& row : m_defeatList)
            if (const auto hero = defeat_advice::For(row->id); hero && shown.size() < MostAdvice)
                shown.emplace_back(row, *hero);
        each<BattlefailitemNode>(n.BattleFailItemGrid.show(), shown, [this](BattlefailitemNode& cell, auto& entry) {
            const auto [advice, hero] = entry;
            cell.Owner().SetName(std::to_string(advice->id));
            cell.obj_head.show(hero != 0);
            if (hero) cell.spr_head.sprite(battle_result::Portrait(hero));
            cell.lbl_showTips.text(advice->NameByWord());
            cell.lbl_reason.text(advice->describeId ? advice->DescribeByWord() : "");
            cell.spr_failTips.sprite(advice->icon);
            UINode(cell.Owner()).click([this, id = advice->id, hero] { Follow(id, hero); });
        });
    }

    void OnClickUp(int heroId) {
        HOOK(this, heroId);
        LeaveFor("HeroPanel", heroId, Format("{0}*3", heroId));
    }
    void OnClickEquip(int heroId) {
        HOOK(this, heroId);
        LeaveFor("HeroPanel", heroId);
    }
    void OnClickStigmataChange(int heroId) {
        HOOK(this, heroId);
        LeaveFor("HeroPanel", heroId, Format("{0}*2", heroId));
    }
    void OnClickWeaponBreak(int heroId) {
        HOOK(this, heroId);
        LeaveFor("WeaponPanel", heroId);
    }
    void OnClickEquipDev() {
        HOOK(this);
        LeaveFor("EquipDevPanel");
    }
    void OnClickShop() {
        HOOK(this);
        LeaveFor("BoxShopPanel");
    }
    void OnClickEquipUp() {
        HOOK(this);
        LeaveFor("WarehousePanel", 0, "4");
    }

    // ---- leaving. Unless `isNormal`, the caller opens the next screen.

    void Close(bool isNormal) {
        HOOK(this, isNormal);
        battle_result::Leave();
        if (isNormal) battle_result::GoBack();
    }
    void OnClickCloseThis() {
        HOOK(this);
        Close(true);
    }

private:
    void Follow(int advice, int heroId) {
        switch (advice) {
        case defeat_advice::Level: return OnClickUp(heroId);
        case defeat_advice::Equipment: return OnClickEquip(heroId);
        case defeat_advice::Marks: return OnClickStigmataChange(heroId);
        case defeat_advice::WeaponSkill: return OnClickWeaponBreak(heroId);
        case defeat_advice::Forge: return OnClickEquipDev();
        case defeat_advice::Draw: return OnClickShop();
        case defeat_advice::Warehouse: return OnClickEquipUp();
        }
    }

    // Forgets this battle's way back, or the next battle would use it.
    void LeaveFor(const std::string& screen, int heroId = 0, const std::string& param = "") {
        DataCache& session = *Tol::inst().dataCache;
        if (heroId) session.m_currentHeroId = heroId;
        session.m_battleBackGUI.clear();
        session.m_backAction = {};
        Close(false);
        GUIScreenManager::ShowScreen(screen, [param](Ref<GUIScreen> next) {
            next->Opened = [](Ref<GUIScreen>) { Notify(NotifyConst::LOADING_HIDE); };
            if (!param.empty()) next->DemandOpen(param);
        });
    }

    bool titleDone_ = false;
};
SCREEN(BattleEndFailPanelMono, KEEPS(BattleEndFailPanelMono, m_defeatList, btnGroup, uiEffText),
       Call<&BattleEndFailPanelMono::Close>, Call<&BattleEndFailPanelMono::OnClickCloseThis>);
