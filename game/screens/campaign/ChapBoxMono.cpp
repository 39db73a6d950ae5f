#include "game/screens/campaign/ChapBoxMono.h"

#include "game/config/rows/ItemRows.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/wire/OperationCode.h"
#include "game/ui/kit/ShowScreen.h"
#include "game/ui/kit/UIEventListener.h"

SCREEN(ChapBoxMono, KEEPS(ChapBoxMono, chpdata, protochp, rewardlist));

static constexpr int StarBox = 80110059, CollectStars = 80110060;

void ChapBoxMono::Open(Ptr<ChapterData> chapter) {
    ::ShowScreen<ChapBoxMono>([chapter](auto& popup) { popup.TransferChapterData(chapter); });
}

void ChapBoxMono::TransferChapterData(Ptr<ChapterData> chapter) {
    HOOK(this, chapter);
    chpdata = chapter;
    if (!chapter) return;
    protochp = chapters::Record(chpdata->id);
    rewardlist = chapters::Boxes(*chpdata, *protochp);
}

void ChapBoxMono::Start() {
    HOOK(this);
    ReplaceMultilanguage(Owner());
    ConfigChboxWidget();
    n.btn_closechapbox.click([this] { ClickCloseCB(); });
    reply(OperationCode::GetChapterBoxReward, [this](auto request) { GetRewardBoxBack(request); });
}

void ChapBoxMono::ConfigChboxWidget() {
    HOOK(this);
    each<ChapboxrwditemNode>(n.obj_boxgrid, std::views::iota(0, int(rewardlist.size())),
                             [this](auto& cell, int index) { LayBoxItem(cell, index); });
}

void ChapBoxMono::LayBoxItem(ChapboxrwditemNode& cell, int index) {
    HOOK(this, cell, index);
    auto& tol = Tol::inst();
    const chapters::Box box = rewardlist.at(size_t(index));
    cell.lbl_taskTitle.text(StarBox);
    cell.lbl_content.text(CollectStars, box.stars);
    if (box.claimed || box.reached)
        cell.lbl_progress.text("<color={0}>{1}</color>", "#01ffae", tol.Word(words::SoManyOf, box.stars, box.stars));
    else
        cell.lbl_progress.text(words::SoManyOf, protochp->Progress, box.stars);

    cell.btn_action.show(box.Claimable());
    cell.obj_nobtn.show(!box.Claimable());
    if (box.Claimable()) {
        cell.lbl_action.text(words::Collect);
        cell.btn_action.sprite("btn_active_2").click([this, index] { ClickGetReward(index); });
    } else {
        cell.lbl_nobtn.text(box.claimed ? tol.ColorWord("d4d4d4", words::Collected)
                                        : tol.ColorWord("76ff80", words::UnderWay));
        cell.spr_nobtn.sprite(box.claimed ? "task_07" : "task_06");
    }

    SceneObject& grid = *cell.rewardGrid.show().SceneObject();
    int place = 0;
    if (auto& content = tol.GetExcelData<ItemboxData>(box.itemBox))
        for (auto& [id, count] : BaseData::SplitToInt32Dict(content->itemId, '|', '*'))
            AddItemEnd(grid, place++, id, count, box.claimed);
    while (place < grid.ChildCount()) grid.Child(place++).SetActive(false);
}

void ChapBoxMono::AddItemEnd(SceneObject& grid, int place, int itemId, int count, bool received) {
    HOOK(this, grid, place, itemId, count, received);
    EquipItemShow(&grid, itemId, count, true, false, {}, received, place);
}

void ChapBoxMono::ClickGetReward(int index) {
    HOOK(this, UIEventListener::Clicked(), index);
    send::GetChapterBoxReward(chpdata->id, index);
}

void ChapBoxMono::GetRewardBoxBack(Ptr<Tolvan::W5::Net::Request> request) {
    HOOK(this, request);
    TransferChapterData(chpdata);
    Tol::inst().ShowReward(request, false);
    ConfigChboxWidget();
}

void ChapBoxMono::ClickCloseCB() {
    HOOK(this, UIEventListener::Clicked());
    Notify(NotifyConst::UI_CHAPTERBOX_BACK);
    GUIScreenManager::CloseScreen(this);
}

void ChapBoxMono::CloseThis() {
    HOOK(this);
    ClickCloseCB();
}
