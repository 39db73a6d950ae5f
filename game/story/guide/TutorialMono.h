// Pages of help: a picture with its caption, or a text alone. Opened by the help button, it can be closed at once; by a
// link or from a battle, only once the last page has been shown.
#pragma once
#include "game/ui/kit/Screen.h"

struct GuideData;

WIDGET_MAP(TutorialpanelNode, "TutorialPanel", btn_close, btn_nextguide, btn_prevguide, spr_tuspr, lbl_tutext,
           lbl_tufulltext, obj_tutorpt, pt, spr_point_active);

class TutorialMono : public Screen<TutorialMono, TutorialpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "TutorialPanel", .layer = GUILayerType::Popup};

    void Start() override;
    void DemandOpen(const std::string& param) override;
    void TransGuideId(int guideid, bool isFirst);
    void SetCloseAct(Action<> act);
    void ClickNext();
    void ClickPrev();
    void CloseThis() override;
    using GUIScreenBaseMono::CloseThis;

    int guideId = 0;
    Ptr<GuideData> m_guide;
    std::vector<std::string> m_picNames, m_textIds;
    int m_count = 0, currentindex = 0;
    Action<> m_endAct;

private:
    void MakeDots();
    void ShowPage();
};
