// The HUD: a card for one of the player's units and one for a foe, the wave and the round, the banner that opens each
// turn, and the buttons by which the player commands. It reads the units and never changes them; its commands go
// through the director and the notifications.
#pragma once
#include "game/framework/base/BaseMono.h"

class BattlemainpanelNode;
class PartNews;
class RoleNews;

class BattleMainMono : public BaseMono {
public:
    void Start() override;
    void BtnInit(); // binds or hides the buttons that depend on the kind of battle, and hides the HUD

    // ---- the cards. A unit stays on its card after its death, until another takes its place.
    RoleNews* currentSelf() const;
    RoleNews* currentEnemy() const;
    void ClickRole(const Value::List& args); // the unit
    void RefreshMyHead();
    void RefreshEnemyHead();
    void RefreshArrow();
    void RefreshHP(const Value::List& args);     // takes the unit's id
    void RefreshShield(const Value::List& args); // takes the unit's id
    void RefreshBreak(const Value::List& args);  // takes the unit's id
    void PlayMyBigHp();
    void PlayEnemyBigHp();
    void PlayMyShield();
    void PlayEnemyShield();
    void RefreshBreakValue(bool tween);
    static int PartSort(PartNews* first, PartNews* second); // below 0 if the first comes first
    void RefreshBuffUI(RoleNews* unit);
    void RefreshBuff(RoleNews* unit, SceneObject* grid);
    void SetBuffItem(SceneObject& icon);
    void OnClickBuff(SceneObject& icon);

    // ---- wave, round and turn
    void RefreshWaveNum(); // also clears both cards
    void RefreshRound();
    void RoundZero();
    void OnTurnRound(const Value::List& args); // the acting side and the round
    Routine PlayTurnAni(int group, int round);
    void MaskManage(bool on); // while on, the HUD takes no touches

    // ---- commands
    void OnClickAction();
    void RefreshActionBtn();
    void OnClickTurnTo();
    void OnClickAuto();
    void AutoExecute(bool on);
    void OnClickSpeed();
    void SpeedUpState(); // applies the chosen speed and shows it
    void OnClickMenu();
    void OnClickChallenge();
    void OnClickAISetting();
    void OnClickRoleSelf();
    void OnClickRoleEnemy();

    // ---- the rune skill of the unit on the player's card
    void RefreshSkillCD();
    void RefreshSkillState();
    void OnClickSkill();
    void OnClickSkillCancel();
    void PowerOpen();             // aiming begins
    void PowerClose(bool cancel); // aiming ends; a cancel selects the unit again
    void CheckUniqueSkillBtnState();
    void OnClickFire();
    void FireComplete();

    Ref<BattlemainpanelNode> p_node;
    int currentSelfNewsId = 0, currentEnemyNewsId = 0; // 0: none
    bool m_isCanFire = false;
    std::array<Ref<engine::Image>, 3> spr_breakValues, spr_breakTypes, spr_breakBgs;
    bool m_isExam = false;

private:
    BattlemainpanelNode& Node();
};
