// Ends a battle that was won, with the answer in DataCache::m_battleEndReq. It only ever moves forward:
//
//   title > bars of the heroes > of their weapons > popups of who rose > tap > new stars > tap > drops > buttons
//
// Battles outside the campaign go from the title to the drops. No missing row or popup keeps it from its buttons.
#pragma once
#include "game/ui/kit/Screen.h"

WIDGET_MAP(BattleendwinpanelNode, "BattleEndWinPanel", btn_mask, ui_eff_winer_parent, expShow, expParent_dic_1,
           expParent_dic_2, expParent_dic_3, expParent_dic_4, challengeShow, win_challenge, lbl_challengeWin,
           challengeGold, ui_eff_dareshow1, rewardShow, expObj, spr_expBar, lbl_userAddExp, goldObj, lbl_userAddGold,
           pointObj, duelObj, lbl_userAddPoint, ui_eff_winninglight, lbl_winNum, rewardGrid, btn_left_reward,
           btn_right_reward);
WIDGET_MAP(BattleendexpitemNode, "BattleEndExpItem", roleObj, spr_headRole, obj_headMask, expShow, spr_roleExpProgress,
           lbl_lv, lbl_expUpValue, weaponObj, equipItemParent, obj_weaponMask, expShow1, spr_weaponExpProgress,
           lbl_lv_weapon, lbl_expUpValue_weapon, ui_eff_experienceup);

class BattleEndWinPanelMono : public Screen<BattleEndWinPanelMono, BattleendwinpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "BattleEndWinPanel"};
    struct Row {
        Ref<BattleendexpitemNode> widgets;
        int heroId = 0;
        using Members = MEMBERS(Row, widgets, heroId);
    };

    void Start() override;
    void WinnerAnimationState_Complete();

    // ---- what heroes and weapons have learned
    void GoonShowRole();
    void PlayExpItem(SceneObject& row, int heroId);
    int GetRoleUpExp(int heroId) const;
    int GetWeaponUpExp(int heroId) const;
    Routine ReadyPlayExpUp();
    void RoleExpUpComplete();
    Routine WeaponExpPlay();
    void WeaponExpUpComplete();
    void NextShowLvUp(); // also what each popup calls when it is closed

    // ---- stars that are new
    void ChallengeShow();
    void PlayChallenge(int challengeId, int place, int following);
    void ChallengePlayComplete();

    // ---- the player's gains
    void RewardShow();
    Routine PlayExpUp(int upLevel); // with so many levels still to cross
    void ShowWinNum();
    void ShowPage(int page);
    void OnClickLeft();
    void OnClickRight();
    std::string GetAddDataStr(int varyType) const;

    void Close(bool isNormal);

    Vector3 backPos{17, -20, 0}; // where a portrait steps back to for its weapon
    int m_expInitCompleteCount = 0;
    int waitCount = 0; // rows whose bar still moves
    std::vector<Row> expItemList;
    std::vector<int> showLevelUpList, showWeaponLevelUpList; // heroes, in the order in which they rose
    std::vector<Ref<SceneObject>> textList;
    int m_page = 1, m_singlePageMax = 10, m_totalPage = 0;
    Ref<SceneObject> btnGroup, uiEffText;
    bool m_firstShow = true;
    std::vector<int> list_revese; // places of the drops that have been turned over

private:
    Routine FillBar(Row row, bool ofWeapon);
    Routine Celebrate(std::string popup, int heroId);
    void WaitForTap(Action<> next); // none takes the tap off
    void ShowButtons();
    void ShowTeam();

    bool buttonsDue_ = false;
};
