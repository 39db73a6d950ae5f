// The missions of the chapter in DataCache::LastChapter, beside its picture and its three boxes.
#include "engine/picture/Sprite.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutGroup.h"
#include "game/assets/files/WWWRequest.h"
#include "game/config/rows/ActivityRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/net/wire/Enumerations.h"
#include "game/net/wire/ErrorCode.h"
#include "game/screens/campaign/ChapBoxMono.h"
#include "game/screens/equip/WeaponPanelMono.h"
#include "game/ui/kit/Numbered.h"
#include "game/ui/kit/ShowScreen.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/stack/GUIScreenManager.h"

using Tolvan::W5::Common::ErrorCode;

WIDGET_MAP(BattlesectionpanelNode, "BattleSectionPanel", obj_sectionwig, lbl_chaptername, obj_chapterrewardwidget,
           spr_chapterbust, lbl_chapterDesc, spr_staypic, obj_stageboxwig, lbl_boxprocess, spr_boxbg_0, spr_boxbg_1,
           spr_boxbg_2, spr_boximg_0, spr_boximg_1, spr_boximg_2, lbl_starlab_0, lbl_starlab_1, lbl_starlab_2,
           ui_eff_starboxlight_0, ui_eff_starboxlight_1, ui_eff_starboxlight_2, spr_boxline1, spr_boxline2, box0, box1,
           box2, ScrollView, Viewport);
WIDGET_MAP(BattlesectionitemNode, "BattleSectionItem", spr_sectionBg, lbl_sectionname, obj_challengeGrid, challenge_0,
           challenge_1, challenge_2, challenge_3, challenge_4, challenge_5, spr_progress, spr_progressValue,
           btn_turnWeapon, lbl_sectioncost, spr_headMask, spr_missionHead, ui_eff_disorderlyhead_parent,
           ui_eff_disorderlylight_parent, obj_sectionlock);

static constexpr int ChapterTitle = 80110050;
static constexpr int ShownBoxes = 3, ShownMedals = 6;
static constexpr float ViewHeight = 560;
static constexpr Vector2 FragmentBar{260, 16};
static constexpr const char* TaskEffect = "ui_eff_disorderlyhead__cn";

// The running activity that opens this chapter, or null.
static Ptr<DataCenter::ProtoActivity> ActivityOf(int chapterId) {
    constexpr int opensChapters = 1;
    auto& running = DataCenter::Instance()->Activities;
    if (const auto entries = Tol::inst().GetExcelDic<ActivitydetailsData>())
        for (auto& [id, entry] : *entries) {
            auto& activity = Tol::inst().dataManager.TryGet<ActivitymainData>(entry->parentId);
            if (!activity || activity->type != opensChapters || !running.contains(entry->parentId)) continue;
            if (int opened = 0; engine::TryParse(entry->activityData, opened) && opened == chapterId)
                return running.at(entry->parentId);
        }
    return nullptr;
}

class BattleSectionMono : public Screen<BattleSectionMono, BattlesectionpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "BattleSectionPanel", .title = ChapterTitle, .music = Tol::SYS_bgm_other};

    Ptr<ChapterData> currentchp;
    Ptr<chapters::ProtoChapter> protochp;
    std::vector<Ptr<MissionData>> sectionlist;
    Ptr<MissionData> clickmission;

    std::string BackgroundName() const override {
        HOOK_RETURN(this);
        // While the player goes back, the map of chapters has already reset LastChapter.
        const auto last = LastChapter(), chapter = last ? last : currentchp;
        if (chapter) return Tol::GetBackgroundName(chapter->grouping);
        engine::LogError("ChapterData null, Tol.inst.dataCache.LastChapter :{0}", Tol::inst().dataCache->LastChapter);
        return Screen::BackgroundName();
    }
    Color BackgroundColorMask() const override {
        HOOK_RETURN(this);
        return TolvanExtensions::HalfAlpha;
    }
    std::vector<std::string> PreloadAssets() const override {
        HOOK_RETURN(this);
        return {BattlesectionitemNode::Asset, TolvanExtensions::ResNameByLanguage(TaskEffect)};
    }
    void PreloadAssetComplete() override {
        HOOK(this);
        Screen::PreloadAssetComplete();
        InitOther();
    }
    void OnOpening() override {
        HOOK(this);
        Screen::OnOpening();
        Notify(NotifyConst::LOADING_HIDE);
    }

    void TransferSectionList(Ptr<ChapterData> chapter) {
        HOOK(this, chapter);
        currentchp = chapter;
        protochp = chapters::Record(chapter->id);
        sectionlist = chapters::Missions(chapter->id);
    }

    void InitOther() {
        HOOK(this);
        if (!currentchp && LastChapter()) TransferSectionList(LastChapter());
        n.obj_stageboxwig.show(currentchp && !currentchp->chapterReward.empty());
        if (!currentchp) return;
        ConfigSectionsWidget();
        n.lbl_chaptername.text("{0}   {1}", currentchp->Describe1ByWord(), currentchp->NameByWord());
        ShowPicture();
        n.lbl_boxprocess.text("{0}/{1}", protochp->Progress, GetChapterStars());
        SetStageBoxAndBar();
        UIEventListener::Get(*n.obj_stageboxwig.SceneObject(), false).onClick = {this,
                                                                                 [this](auto&) { OpenChapBoxPanel(); }};
        on(NotifyConst::UI_CHAPTERBOX_BACK, [this](auto& args) { RefreshBoxBack(args); });
    }

    // ---- the chapter

    void ShowPicture() {
        HOOK(this);
        const bool described = !currentchp->weaponIcon.empty();
        n.obj_chapterrewardwidget.show(described);
        n.spr_staypic.show(!described);
        if (described) {
            n.spr_chapterbust.freshSprite(currentchp->weaponIcon);
            n.lbl_chapterDesc.text(Description());
        } else if (const std::string address = protochp->URL2.value_or(""); address.empty())
            n.spr_staypic.freshSprite(currentchp->bust);
        else
            WWWRequest::Make(address, true)
                .OnComplete.Add(Action<WWWRequest&>::Of<&BattleSectionMono::PictureBack>(this));
    }

    void PictureBack(WWWRequest& request) {
        HOOK(this, request);
        request.OnComplete.Remove(Action<WWWRequest&>::Of<&BattleSectionMono::PictureBack>(this));
        if (request.status != WWWRequest::Status::SUCCESS || !request.www) return;
        if (const auto picture = engine::Texture::Decode(request.www->Reply()))
            n.spr_staypic.Image()->SetSprite(engine::Sprite::Whole(picture, request.url));
    }

    std::string Description() const {
        HOOK_RETURN(this);
        if (!currentchp->Is(Tolvan::W5::Common::ChapterType::Activity)) return currentchp->DescribeByWord();
        const auto activity = ActivityOf(currentchp->id);
        if (!activity) return Tol::inst().Word(ErrorCode::TheEventIsOver);
        const engine::DateTime from = activity->OpenTime, to = activity->CloseTime;
        return Tol::inst().Word(currentchp->describeId, from.Year(), from.Month(), from.Day(), to.Year(), to.Month(),
                                to.Day());
    }

    int GetChapterStars() const {
        HOOK_RETURN(this);
        return chapters::Stars(sectionlist);
    }

    void SetStageBoxAndBar() {
        HOOK(this);
        const auto boxes = chapters::Boxes(*currentchp, *protochp);
        for (int i = 0; i < ShownBoxes; ++i) {
            const auto part = [&](std::string_view name) -> const UINode& {
                return Numbered(*GetNode<BattlesectionpanelNode>(), name, i);
            };
            const bool there = i < int(boxes.size());
            part("box{0}").show(there);
            if (i > 0) part("spr_boxline{0}").show(there);
            if (!there) continue;
            const chapters::Box& box = boxes[size_t(i)];
            part("lbl_starlab_{0}").text(std::to_string(box.stars));
            part("spr_boximg_{0}")
                .sprite(box.claimed   ? "common_spr_boxopen"
                        : box.reached ? "common_spr_boxable"
                                      : "common_spr_boxclose");
            part("spr_boxbg_{0}").sprite(box.Claimable() ? "common_spr_bgon" : "common_spr_bgoff");
            part("ui_eff_starboxlight_{0}").show(box.Claimable());
            if (i > 0)
                part("spr_boxline{0}").sprite(box.reached ? "common_spr_weaponlvupbar" : "common_spr_weaponlvupempty");
        }
    }

    // ---- its missions

    void ConfigSectionsWidget() {
        HOOK(this);
        const int count = int(sectionlist.size());
        for (int surplus = Cells().ChildCount() - 1; surplus >= count; --surplus)
            DestroyEnhance(&Cells().Child(surplus));
        for (int i = 0; i < count; ++i) {
            const Ref<SceneObject> cell =
                i < Cells().ChildCount() ? &Cells().Child(i) : AddChildSync(BattlesectionitemNode::Asset, &Cells());
            if (cell) LaySectionItem(*cell, sectionlist[size_t(i)]);
        }
    }

    void LaySectionItem(SceneObject& object, Ptr<MissionData> mission) {
        HOOK(this, object, mission);
        auto& player = *DataCenter::Instance();
        auto& cell = BaseNode::Of<BattlesectionitemNode>(object);
        const bool task = player.IsTaskMission(mission->id);
        object.SetName(std::to_string(mission->id));
        UINode(object).click([this, mission] { ClickSectionItem(mission); });
        cell.lbl_sectionname.text(chapters::Title(*mission, "   "));
        cell.lbl_sectioncost.text(std::to_string(task ? 0 : mission->consume));
        cell.spr_missionHead.freshSprite(mission->ShowAvatar);
        cell.obj_sectionlock.show(!IsSectionOpening(mission->id));
        chapters::ShowTaskMark(*cell.ui_eff_disorderlyhead_parent.SceneObject(), task, TaskEffect);

        const bool fragments = mission->weaponShow >= 1 && !player.WeaponUnlock(mission->weaponShow);
        const std::string ground = fragments ? "battleMap_type_weapon" : Format("battleMap_type_{0}", mission->type);
        TolvanExtensions::SetSprite(
            *cell.spr_sectionBg.Image(), ground,
            {this, [this, shown = cell.spr_sectionBg.SceneObject()](auto, auto&) { SetRectSize(*shown); }}, 1);
        cell.obj_sectionlock.sprite(ground, 1);
        cell.spr_headMask.sprite(fragments ? "battleMap_7" : "battleMap_6", 1);
        cell.obj_challengeGrid.show(!fragments);
        cell.spr_progress.show(fragments);
        cell.btn_turnWeapon.hide();
        if (fragments) return ShowFragments(cell, mission->weaponShow);
        for (int i = 0; i < ShownMedals; ++i)
            Numbered(cell, "challenge_{0}", i)
                .show(i < chapters::Stars(*mission))
                .sprite(chapters::Medal(mission->id, i));
    }

    void ShowFragments(BattlesectionitemNode& cell, int weaponId) {
        HOOK(this, cell, weaponId);
        SceneObject* light = cell.ui_eff_disorderlylight_parent.SceneObject().get();
        DestroyAllChild(light);
        AddChild("ui_eff_disorderlylight", light, [](Ref<SceneObject> effect, auto&) { chapters::Loop(*effect); });

        auto& weapon = Tol::inst().GetExcelData<WeaponData>(weaponId);
        const auto cost = BaseData::SplitToInt32Dict(weapon ? weapon->cost : "", '|', '*');
        float part = 0;
        if (!cost.empty()) {
            const auto [item, needed] = *cost.begin();
            const int have = DataCenter::Instance()->GetXCount(item, false);
            part = have < needed ? float(have) / float(needed) : 1;
        }
        cell.spr_progressValue.UIRect()->SetSizeDelta({part * FragmentBar.x, FragmentBar.y});
        cell.btn_turnWeapon.show(part >= 1).click([this, weaponId] { OnClickDev(weaponId); });
    }

    void SetRectSize(SceneObject& ground) {
        HOOK(this, ground);
        ground.Parent()->Rect()->SetSizeDelta(ground.Rect()->SizeDelta());
        OnChangeSizeDelta();
    }

    // Scrolls the list until the last open mission is visible.
    void OnChangeSizeDelta() {
        HOOK(this);
        if (Cells().ChildCount() != int(sectionlist.size())) return;
        if (auto* layout = Cells().Get<engine::VerticalLayout>()) {
            layout->SetEnabled(false);
            layout->SetEnabled(true);
        }
        float height = 0;
        for (size_t i = 0; i < sectionlist.size() && IsSectionOpening(sectionlist[i]->id); ++i)
            height += Cells().Child(int(i)).Rect()->SizeDelta().y + 1;
        Transform& list = Cells().GetTransform();
        list.SetLocalPosition({list.LocalPosition().x, std::max(height - ViewHeight, 0.0f), 0});
    }

    // ---- what the player does

    void ClickSectionItem(Ptr<MissionData> mission) {
        HOOK(this, UIEventListener::Clicked(), mission);
        clickmission = mission;
        OpenReadyPanel(*mission);
    }
    void OnClickDev(int weaponId) {
        HOOK(this, UIEventListener::Clicked(), weaponId);
        ::ShowScreen<WeaponPanelMono>([weaponId](auto& rack) { rack.DemandByID(weaponId); }, this);
    }
    void OpenChapBoxPanel() {
        HOOK(this, UIEventListener::Clicked());
        ChapBoxMono::Open(currentchp);
    }
    void RefreshBoxBack(const Value::List& args) {
        HOOK(this, args);
        protochp = chapters::Record(currentchp->id);
        SetStageBoxAndBar();
    }
    void OnClickClose() override {
        HOOK(this);
        GUIScreenManager::ShowScreen("BattleChapterPanel", {}, this);
        Screen::OnClickClose();
    }

private:
    SceneObject& Cells() { return *n.obj_sectionwig.SceneObject(); }
    static Ptr<ChapterData> LastChapter() {
        return Tol::inst().dataManager.TryGet<ChapterData>(Tol::inst().dataCache->LastChapter);
    }
};
SCREEN(BattleSectionMono, KEEPS(BattleSectionMono, currentchp, protochp, sectionlist, clickmission));
