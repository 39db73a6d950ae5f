// What appears over a mission's show: bubbles above those who talk, captions, and the button that skips it. The
// director adds it to the template, and destroys both when the show ends.
#pragma once
#include "engine/tween/Tween.h"
#include "game/ui/kit/Screen.h"

#include <optional>

WIDGET_MAP(DialogstorypanelNode, "DialogStoryPanel", canvasSort, btn_skip, pos, spr_base_text, spr_base_text2,
           lbl_contentSize1, lbl_contentSize2, lbl_contentShow, lbl_contentShow2, lbl_showTalk);

class DialogStoryMono : public ScreenPart<DialogStoryMono, DialogstorypanelNode> {
public:
    void OnCreate() override;
    void ShowSkip();
    void OnClickSkip();

    // `param` holds a text, the actor, a place in the world and a direction. The text is a word for a bubble, "story|"
    // and a word for a caption, or "stop".
    void TalkEvent(const Value::List& param);
    Routine ShowTalk(Value::List param);
    void UpdatePosition(Vector3 worldPosition);

    void Update() override;
    void OnDestroyBefore() override;

    std::optional<Vector3> Worldposition; // where the bubble points
    bool m_isSkip = false;

private:
    void Type(const UINode& label, int word);

    engine::Tween typing_;
    std::string show_; // the name of the show, whose object is destroyed before this one
    int talks_ = 0;
};
