// The buttons at the end of a victory or a defeat. Each group is a child of that screen, and leaves the battle by
// sending it "Close".
#pragma once
#include "game/ui/kit/Screen.h"

WIDGET_MAP(BattleendnormalbtngroupNode, "BattleEndnormalBtnGroup", btn_backMission, btn_restart, btn_restart_no,
           btn_nextMission, btn_nextMission_no, btn_backHome);
WIDGET_MAP(BattleendtwobtngroupNode, "BattleEndTwoBtnGroup", btn_left, lbl_left, btn_right, lbl_right);

// After a mission of the campaign.
class BattleEndNormalBtnGroupMono : public ScreenPart<BattleEndNormalBtnGroupMono, BattleendnormalbtngroupNode> {
public:
    void OnCreate() override;
    void OnClickMission();
    void OnClickRestart();
    void OnClickNextMission();
    void OnClickBackHome();

    Ptr<MissionData> m_nextMission; // null if none is open
};

// After an exam, a floor of the exploration, a call for help or a duel.
class BattleEndTwoBtnGroupMono : public ScreenPart<BattleEndTwoBtnGroupMono, BattleendtwobtngroupNode> {
public:
    void OnCreate() override;
    void OnClickBackHome();
    void OnClickBackExplore();
    void OnClickBackSupport();
    void OnClickBackFriend();
    void OnClickNextExam();
    void OnClickBackExam(); // first requests the exam's standing
    void GetExamBack(Ptr<Tolvan::W5::Net::Request> request);
};
