// A short text in a bar that opens, stays a moment and closes. A new one replaces the current one.
//
//   BaseMono::FeedBackTips(words::AllSet);
#pragma once
#include "engine/tween/Tween.h"
#include "game/ui/kit/Screen.h"

WIDGET_MAP(UifeedbackpanelNode, "UIFeedBackPanel", obj_sizer, obj_fbwig, lbl_fbtex);

class UIFeedBackMono : public Screen<UIFeedBackMono, UifeedbackpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "UIFeedBackPanel", .layer = GUILayerType::Top};
    bool ManualClose() const override;
    bool isCheckTopShow() const override;

    void Start() override;
    void FeedBackShow(const Value::List& args); // the word

    std::vector<engine::Tween> fblist; // of the text being shown

private:
    Routine Show();
    Routine Hide(float hold);
};
