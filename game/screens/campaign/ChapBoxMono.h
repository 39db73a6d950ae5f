// The boxes that a chapter gives for its medals, and the buttons that claim them. It sends "ui_chapterbox_back" when it
// closes, so that the screen below can refresh them.
#pragma once
#include "game/screens/campaign/Chapters.h"
#include "game/ui/kit/Screen.h"

WIDGET_MAP(ChapboxrwdpanelNode, "ChapBoxRwdPanel", btn_closechapbox, obj_boxgrid, ScrollView);
WIDGET_MAP(ChapboxrwditemNode, "ChapBoxRwdItem", lbl_taskTitle, lbl_content, lbl_progress, btn_action, lbl_action,
           obj_nobtn, lbl_nobtn, spr_nobtn, rewardGrid, spr_taskType);

class ChapBoxMono : public Screen<ChapBoxMono, ChapboxrwdpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "ChapBoxRwdPanel", .layer = GUILayerType::Popup};
    static void Open(Ptr<ChapterData> chapter); // on top of whatever is open

    void TransferChapterData(Ptr<ChapterData> chapter); // called before the first frame
    void Start() override;
    void ConfigChboxWidget();
    void LayBoxItem(ChapboxrwditemNode& cell, int index);
    void AddItemEnd(SceneObject& grid, int place, int itemId, int count, bool received);
    void ClickGetReward(int index);
    void GetRewardBoxBack(Ptr<Tolvan::W5::Net::Request> request);
    void ClickCloseCB();
    void CloseThis() override; // the back key calls it, too
    using Screen::CloseThis;

    Ptr<ChapterData> chpdata;
    Ptr<chapters::ProtoChapter> protochp;
    std::vector<chapters::Box> rewardlist;
};
