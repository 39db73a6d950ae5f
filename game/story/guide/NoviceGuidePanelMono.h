// Shows the present step of the guide over whatever the player is looking at: the teacher with her words, and a ring on
// a widget or a hand on the board. When the player has done it, the next step follows. The panel opens with the first
// step and stays; between steps it only hides its layer "control". docs/story.md explains how to write steps.
#pragma once
#include "engine/tween/Tween.h"
#include "game/ui/kit/Screen.h"

class HighLightShowMono;

WIDGET_MAP(NoviceguidepanelNode, "NoviceGuidePanel", control, obj_back_ray, click, ui_eff_rookie, terrainActionTip,
           spr_hand, spr_end, spr_guide_arrow, endPoint, posControl, secord, spinePlayer, spine_parent, scaleControl,
           doTween_1, lbl_talking, lbl_guideDesc, pos_dic_1, pos_dic_2, pos_dic_3, pos_dic_4, pos_dic_5, pos_dic_6,
           pos_dic_7, spinePos_dic_1, spinePos_dic_2, spinePos_dic_3, spinePos_dic_4, spinePos_dic_5, spinePos_dic_6,
           spinePos_dic_7, RawImage, wordSort, Camera, spr_darkness);

class NoviceGuidePanelMono : public Screen<NoviceGuidePanelMono, NoviceguidepanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "NoviceGuidePanel", .layer = GUILayerType::Guide};

    bool isCheckTopShow() const override;
    bool ManualClose() const override;
    std::vector<std::string> PreloadAssets() const override;
    void RegisterCallBack() override;
    void PreloadAssetComplete() override;
    void OnShowing() override;

    // ---- from step to step
    void SetGuide(const Value::List& param);
    void NextGuide(const Value::List& param);
    void GuideSkip(const Value::List& param);
    void GuideGoon(const Value::List& param);
    void SaveGuideNoviceBack(Ptr<Tolvan::W5::Net::Request> request); // for scripts to replace
    void GetShowUI(bool goon);                                       // a step that waits shows only with `goon`
    void GuideEnd();

    // ---- a step on a screen
    Routine HighLightShow();
    Routine WaitActive(Ref<HighLightShowMono> marker);
    void ResetScrollRect();

    // ---- a step on the board
    void ShowBattleGuide();
    void PlayBattleGuideAni(Vector3 start, Vector3 end, float delay);
    Vector2 StrToVector2(const std::string& text) const; // "3*1"

    // ---- the teacher
    Routine ShowControl();
    void ShowPlayer();
    void HideControl();

    Ref<SceneObject> m_currentUI; // the screen of the step
    int currentInstanceID = 0;    // of that screen, while its widget is being looked for
    RoutineHandle HighLightCoroutine;
    Ref<SceneObject> m_spine;
    engine::Tween guideDescAnimation, talkDoTween, doTween_1;

private:
    static Ptr<GuidenoviceData> m_guide();
    static void LogStep(const char* what);
    static void StopVoice();
    void OnRequestRefused();
    Routine FindWidget(Ptr<GuidenoviceData> step); // into `found_`
    void StopScrolling();
    void CoverWidget(const GuidenoviceData& step, SceneObject& widget);
    void StayDark();
    void GiveUp();
    void Fail(const std::exception& error);
    void HideBoardSigns();
    void PlaceTeacher(int slot);
    void PlayIdle();

    int mark_ = 0;        // how far the highlight has come, for error messages
    int refusedStep_ = 0; // the step whose screen the server refused last
    Ref<SceneObject> found_;
    std::vector<Ref<engine::ScrollView>> stopped_; // lists whose scrolling is switched off
    RoutineHandle showing_;                        // waits for the widget, or for the voice
};
