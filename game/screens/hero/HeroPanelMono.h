// The heroes, one at a time: the figure and its level at the left, six tabs at the right, and the strip of all heads
// below. The hero shown is DataCache::m_currentHeroId, so a caller can choose one beforehand.
#pragma once
#include "game/ui/kit/Screen.h"

class BaseHeroPart;
class BtnImageState;
class FigureShelf;
class HeroBreakMono;
struct ActorData;

WIDGET_MAP(HeropanelNode, "HeroPanel", left, spr_race, lbl_roleName, starListParent, starList, obj_unlock, spr_exp_pre,
           spr_exp, lbl_exp, lbl_lv, obj_lock, ScrollView, lbl_lockDesc, spine_role, spine_roleEff, btn_playRoleAni,
           btn_ai_setting, btn_detail, right, btnGroup, btn_equip, btn_skill, btn_mark, btn_level, btn_fashion,
           btn_property, DownHeroPartParent);

class HeroPanelMono : public Screen<HeroPanelMono, HeropanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "HeroPanel", .title = 80130009, .background = "uibg_homebackground1"};
    enum Tab { Equip, Skill, Mark, Up, Fashion, Property, Tabs };

    // An index into the hero list or a hero's id, optionally with a tab: "10000001*3".
    void DemandOpen(const std::string& param) override;
    engine::Color BackgroundColorMask() const override;
    std::vector<std::string> PreloadAssets() const override;
    void PreloadAssetComplete() override;
    void RegisterCallBack() override;
    void OnClickClose() override;

    // ---- the hero and the tab
    void ChooseHero();
    void ShowDetail();
    void CheckBtnClick(int tag, bool click);
    void RefreshBtnState();
    void ShowCurrentModel();
    void ChooseModelAni();
    void ClearSpines();

    // ---- for the tabs
    void ChangeRoleModel(const std::string& actormodel);
    void PlayFashionAni();
    void PlayLevelUpEff();
    void ShowCurrentExp();
    void ShowExpBar(int lv, int exp, bool pre); // with `pre`, a preview of what the hero would reach
    void Leave(const std::string& screen);      // opens a screen that returns to this tab
    void ShowBreakBoard();                      // where the hero's next star is bought

    Ptr<HeroInfo> m_heroInfo() const; // null if there is none
    SceneObject* spineRole() const;   // null while it is loading

    Ptr<ActorData> m_actorData;
    Ptr<ActorshowData> m_actorshowData;
    std::array<Ref<BtnImageState>, Tabs> btnImgs;
    // Each is null until its tab is first selected.
    Ref<BaseHeroPart> m_partEquip, m_partSkill, m_partMark, m_partUp, m_partFashion, m_partProperty;
    Ref<SceneObject> m_levelUpEff;
    Ref<HeroBreakMono> m_breakBoard; // may be null

private:
    Ref<BaseHeroPart>& Part(int tab);
    FigureShelf& m_spines() const;
    void PlayOnce(const std::string& animation);
    void DrawExp(const UINode& bar, int level, int exp);
    void OnClickAISetting();
};
