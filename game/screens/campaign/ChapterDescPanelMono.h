// A chapter's foreword, shown once: a lamp is lit, the title appears, the text is typed out, and a tap goes on to the
// screen below.
#pragma once
#include "game/ui/kit/Screen.h"

struct ChapterData;

WIDGET_MAP(ChapterdescpanelNode, "ChapterDescPanel", lbl_title, lbl_desc, nextTween, ui_eff_foreword);

class ChapterDescPanelMono : public Screen<ChapterDescPanelMono, ChapterdescpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "ChapterDescPanel", .layer = GUILayerType::Second};

    void DemandByChapterID(int chapterID); // called before it opens
    void Start() override;
    void OnOpening() override;
    void Init();
    void StartPlay();
    Routine PlayAni();
    void OnClickSkip(SceneObject& target); // does nothing until all of the text is there
    void CloseThis() override;             // if the back key cuts it short, it is shown again next time

    Ptr<ChapterData> m_chapter;
    int chapterID = 0;
    bool m_isPlayEnd = false;
    Color m_hideColor{1, 1, 1, 0}, m_showColor{1, 1, 1, 1};
};
