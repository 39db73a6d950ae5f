// The message box of the whole client. It is always open and shows one message at a time. A new one replaces the
// current one, and callers rely on that: a failed purchase is reported in general, then with its reason. Only a message
// that insists stays, and the last one that came meanwhile follows it. A question covered by news of a lost connection
// is asked again if the player is still on the same screen. Tol::TipsText shows a message, as do `tips` and `ask` of
// screens.
#pragma once
#include "game/ui/kit/Screen.h"

WIDGET_MAP(TipstextpanelNode, "TipsTextPanel", panel, mask, lbl_title, lbl_content, btn_ok, lbl_ok, btn_cancel,
           lbl_cancel, obj_conditionGrid, obj_condition_0, obj_condition_1, obj_condition_2, obj_condition_3,
           lbl_condition_desc_0, lbl_condition_desc_1, lbl_condition_desc_2, lbl_condition_desc_3,
           spr_condition_judge_0, spr_condition_judge_1, spr_condition_judge_2, spr_condition_judge_3);

class TipsTextPanelMono : public Screen<TipsTextPanelMono, TipstextpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "TipsTextPanel"};
    GUILayerType LayerType() const override;
    bool ManualClose() const override;
    bool isCheckTopShow() const override;
    bool IsShow() const override;

    int TipsID() const; // the word shown; 0 for a text that isn't one
    void TipsHide();
    // Keeps the message just shown until its button is pressed: the back key doesn't close it, and it covers
    // everything, even the sign of a wait that can't end without it.
    static void Insist();
    bool Insists() const;

    // ---- the notifications it listens to
    void TipsShow(const Value::List& args);      // word, title, OK, cancel, action, and what goes into the word
    void CustomText(const Value::List& args);    // texts for content, OK, cancel and title; "" keeps the present one
    void SetFontSize(const Value::List& args);   // of the content, from now on
    void ConditionShow(const Value::List& args); // what opens this chapter or mission
    void HideAllOther(const Value::List& names); // hides the box if `names` is empty or lists it

    void OnClickOK();
    void OnClickCancel();
    void RegisterCallBack() override;

    Action<> m_action; // what OK does
    int m_TipsID = 0;
    GUILayerType m_currentLayerType = GUILayerType::Notification;
    bool m_TipsShow = false;

private:
    struct Said { // a notification that it has received
        void (TipsTextPanelMono::*heard)(const Value::List&);
        Value::List args;
    };
    std::vector<Said> said_;     // the message on show
    std::vector<Said> next_;     // what was said while a message insisted
    std::vector<Said> question_; // covered by news of a lost connection
    Ref<GUIScreen> questionOn_;  // the screen that asked it

    bool Asks() const; // true if the message has a cancel button
    void AskAgainLater();
    void AskAgain(const Value::List&);
    void InsistNow(const Value::List&);
    bool ComesNext(const Said& said);
    void Repeat(const std::vector<Said>& all);
    void ShowBox(int title, int ok, int cancel, bool conditions);
    void ShowOnLayer();
    void ShowCondition(int index, const std::string& text, bool met);
    void ShowMissionCondition(int index, int word, int missionId);
};
