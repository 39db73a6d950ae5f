// The screen after a victory, with the answer in DataCache::m_battleEndReq. It only ever moves forward:
//
//   title > heroes' experience > their weapons' > level-up popups > tap > new medals > tap > drops > buttons
//
// Battles outside the campaign go from the title to the drops. A missing row or popup never keeps it from its buttons.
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

    // ---- experience of heroes and weapons
    void GoonShowRole();
    void PlayExpItem(SceneObject& row, int heroId);
    int GetRoleUpExp(int heroId) const;
    int GetWeaponUpExp(int heroId) const;
    Routine ReadyPlayExpUp();
    void RoleExpUpComplete();
    Routine WeaponExpPlay();
    void WeaponExpUpComplete();
    void NextShowLvUp(); // each popup calls it, too, when it closes

    // ---- new medals
    void ChallengeShow();
    void PlayChallenge(int challengeId, int place, int following);
    void ChallengePlayComplete();

    // ---- the player's gains
    void RewardShow();
    Routine PlayExpUp(int upLevel); // `upLevel`: the levels still to gain
    void ShowWinNum();
    void ShowPage(int page);
    void OnClickLeft();
    void OnClickRight();
    std::string GetAddDataStr(int varyType) const;

    void Close(bool isNormal);

    Vector3 backPos{17, -20, 0}; // where a portrait moves to make room for its weapon
    int m_expInitCompleteCount = 0;
    int waitCount = 0; // rows whose bar is still moving
    std::vector<Row> expItemList;
    std::vector<int> showLevelUpList, showWeaponLevelUpList; // heroes, in the order in which they levelled up
    std::vector<Ref<SceneObject>> textList;
    int m_page = 1, m_singlePageMax = 10, m_totalPage = 0;
    Ref<SceneObject> btnGroup, uiEffText;
    bool m_firstShow = true;
    std::vector<int> list_revese; // indexes of the drops already turned over

private:
    Routine FillBar(Row row, bool ofWeapon);
    Routine Celebrate(std::string popup, int heroId);
    void WaitForTap(Action<> next); // null removes the tap
    void ShowButtons();
    void ShowTeam();

    bool buttonsDue_ = false;
};
