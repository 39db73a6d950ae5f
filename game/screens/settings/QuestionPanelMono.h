// Sends a question or the report of a fault to those who run the game.
#pragma once
#include "game/framework/base/Constants.h"
#include "game/ui/kit/Screen.h"

WIDGET_MAP(QuestionpanelNode, "QuestionPanel", inp_regid, btn_ok, btn_close, mask, panel, Placeholder);

class QuestionPanelMono : public Screen<QuestionPanelMono, QuestionpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "QuestionPanel", .layer = GUILayerType::Popup};
    static constexpr const char* TimeKey =
        SystemConst::QuestionTime; // a preference: when the last one was accepted, in ticks

    void Start() override;
    void OnClickSubmit();
    void QuestionSubmitBack(Ptr<TolvanEngine::Net::HttpRequest> request);

    Ref<engine::InputField> m_input;
};
