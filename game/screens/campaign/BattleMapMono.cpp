// The way into the campaign: the chapters that the server has listed, on up to four tabs.
#include "engine/cutscene/MotionStates.h"
#include "game/config/Settings.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/facade/BaseExtensions.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/screens/campaign/ChapBoxMono.h"
#include "game/ui/kit/Numbered.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/stack/GUIScreenManager.h"

WIDGET_MAP(BattlechapterpanelNode, "BattleChapterPanel", obj_chapterwig, btn_grouping_1, btn_grouping_2, btn_grouping_3,
           btn_grouping_4, lbl_grouping_1, lbl_grouping_2, lbl_grouping_3, lbl_grouping_4, btnWait_1, btnWait_2,
           btnWait_3, btnWait_4, spr_leftdown, spr_bgColor, ani_chapcsroll, obj_hidegroup);
WIDGET_MAP(BattlechapteritemNode, "BattleChapterItem", lbl_chptitle, lbl_chpname, spr_chpicon, spr_chpiconFrame,
           spr_unable, lbl_chprocess, btn_boxReward, intowaring_parent, obj_nextTime, lbl_nextTime, obj_able,
           ui_eff_reward);

static constexpr int WhereTo = 80110005;
static constexpr int Tabs = 4, EventGrouping = 3;
static constexpr Color Ink = engine::Color32{0x4a, 0x2f, 0x3a, 0xff}, Paper = engine::Color32{0xff, 0xf6, 0xe4, 0xff};
static constexpr const char* TaskEffect = "ui_eff_intowaring__cn";

// A chapter of this group, to name a tab for which the server has listed none.
static Ptr<ChapterData> AnyChapterOf(int grouping) {
    if (const auto all = Tol::inst().GetExcelDic<ChapterData>())
        for (auto& [id, row] : *all)
            if (row->grouping == grouping) return row;
    return nullptr;
}

class BattleMapMono : public Screen<BattleMapMono, BattlechapterpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "BattleChapterPanel", .title = WhereTo, .music = Tol::SYS_bgm_other};

    int m_grouping = 0; // the current tab; 0 before one is selected
    OrderedMap<int, std::vector<Ptr<ChapterData>>> m_chapterDic;
    Ptr<ChapterData> clickchpter;

    std::string BackgroundName() const override {
        HOOK_RETURN(this);
        return Tol::GetBackgroundName(m_grouping);
    }
    std::vector<std::string> PreloadAssets() const override {
        HOOK_RETURN(this);
        return {TolvanExtensions::ResNameByLanguage(TaskEffect)};
    }
    void DemandOpen(const std::string& text) override {
        HOOK(this, text);
        Screen::DemandOpen(text);
        if (!engine::TryParse(text, m_grouping)) m_grouping = 0;
    }
    void RegisterCallBack() override {
        HOOK(this);
        Screen::RegisterCallBack();
        on(NotifyConst::UI_CHAPTERBOX_BACK, [this](auto& args) { RefreshBoxBack(args); });
    }
    void PreloadAssetComplete() override {
        HOOK(this);
        Screen::PreloadAssetComplete();
        InitChapters();
    }
    void OnOpening() override {
        HOOK(this);
        Screen::OnOpening();
        ShowGridAnimation(Cells());
    }
    void OnDestroy() override {
        HOOK(this);
        Screen::OnDestroy();
        StopRoutines();
    }

    // ---- tabs

    void InitChapters() {
        HOOK(this);
        auto& tol = Tol::inst();
        auto& listed = DataCenter::Instance()->Chapters;
        std::vector<Ptr<ChapterData>> rows;
        if (const auto all = tol.GetExcelDic<ChapterData>())
            for (auto& [id, row] : *all)
                if (listed.contains(id)) rows.push_back(row);
        std::ranges::stable_sort(rows, {}, [](auto& row) { return row->sorting; });
        m_chapterDic.clear();
        for (auto& row : rows) m_chapterDic[row->grouping].push_back(row);

        for (int tab = 1; tab <= Tabs; ++tab) {
            Part("btn_grouping_{0}", tab).show(m_chapterDic.contains(tab));
            if (const auto first = m_chapterDic.contains(tab) ? m_chapterDic.at(tab).front() : AnyChapterOf(tab))
                Part("lbl_grouping_{0}", tab).text(first->groupingName);
        }
        n.btn_grouping_1.click(settings::StoryTabSwitch, [this] { ClickTypeBtn(1); });
        n.btn_grouping_2.click(settings::PracticeTabSwitch, [this] { ClickTypeBtn(2); });
        n.btn_grouping_4.click(settings::SpecialTabSwitch, [this] { ClickTypeBtn(4); });
        if (m_chapterDic.contains(EventGrouping)) n.btn_grouping_3.click([this] { ClickTypeBtn(EventGrouping); });

        if (int& last = tol.dataCache->LastChapter; m_grouping == 0 && last > 0 && listed.contains(last))
            if (auto& row = tol.GetExcelData<ChapterData>(std::exchange(last, 0)); row) m_grouping = row->grouping;
        if (m_grouping)
            ShowChapter();
        else
            ClickTypeBtn(1);
    }

    void ClickTypeBtn(int tab) {
        HOOK(this, UIEventListener::Clicked(), tab);
        if (std::exchange(m_grouping, tab) != tab) ShowChapter();
    }

    void ShowChapter() {
        HOOK(this);
        for (int tab = 1; tab <= Tabs; ++tab) {
            Part("btnWait_{0}", tab).show(tab != m_grouping);
            Part("lbl_grouping_{0}", tab).color(tab == m_grouping ? Ink : Paper);
        }
        const bool hasArt = m_grouping >= 1 && m_grouping <= Tabs;
        if (hasArt) n.spr_leftdown.spriteNow(Format("chapter_leftdown_{0}", m_grouping));
        n.spr_bgColor.spriteNow(m_grouping == 1   ? "chapter_color_1"
                                : m_grouping == 4 ? "chapter_color_4"
                                                  : "chapter_color_23");
        RefreshUI();
        SetBackGround();
    }

    void RefreshUI() {
        HOOK(this);
        ConfigChapterWidget();
        ShowGridAnimation(Cells());
    }

    // ---- cells

    void ConfigChapterWidget() {
        HOOK(this);
        const auto list =
            m_chapterDic.contains(m_grouping) ? m_chapterDic.at(m_grouping) : std::vector<Ptr<ChapterData>>();
        const int layout = ++layouts_, count = int(list.size()), had = Cells().ChildCount();
        for (int surplus = had - 1; surplus >= count; --surplus) DestroyEnhance(&Cells().Child(surplus));
        for (int i = 0; i < count; ++i) {
            const auto chapter = list[size_t(i)];
            if (i < had) {
                LayChapterItem(Cells().Child(i), chapter);
                continue;
            }
            AddChild(BattlechapteritemNode::Asset, &Cells(),
                     {this, [this, chapter, layout](Ref<SceneObject> cell, auto&) {
                          if (layout != layouts_) return DestroyEnhance(cell.get());
                          NewChapterItems(*cell, chapter);
                      }});
        }
    }

    void NewChapterItems(SceneObject& cell, Ptr<ChapterData> chapter) {
        HOOK(this, cell, chapter);
        LayChapterItem(cell, chapter);
    }

    void LayChapterItem(SceneObject& object, Ptr<ChapterData> chapter) {
        HOOK(this, object, chapter);
        static constexpr const char* colours[] = {"#ff8d00", "#00fff0", "#ff00bc", "#ff1a68"};
        const int tab = std::clamp(m_grouping, 1, Tabs);
        auto& cell = BaseNode::Of<BattlechapteritemNode>(object);
        object.SetName(std::to_string(chapter->id));
        object.SetActive(true);
        UINode(object).click([this, chapter] { ClickChapterItem(chapter); });
        cell.lbl_chptitle.text("<color={0}>{1}</color>", colours[tab % Tabs], chapter->Describe1ByWord());
        cell.lbl_chpname.text(chapter->NameByWord());
        cell.spr_chpicon.freshSprite(chapter->icon);
        cell.spr_unable.freshSprite(chapter->icon);
        cell.spr_chpiconFrame.sprite(Format("chapter_frame_{0}", tab));
        chapters::ShowTaskMark(*cell.intowaring_parent.SceneObject(),
                               DataCenter::Instance()->IsTaskChapter(chapter->id), TaskEffect);

        const auto record = chapters::Record(chapter->id);
        const bool open = BaseExtensions::IsOpenChapter(chapter->id);
        cell.lbl_chprocess.text("{0}/{1}", open ? record->Progress : 0, GetChapterStars(chapter->id));
        cell.btn_boxReward
            .show(open && std::ranges::any_of(chapters::Boxes(*chapter, *record), &chapters::Box::Claimable))
            .click([this, chapter] { OpenChapBoxPanel(chapter); });

        // If the server names an opening time, that alone decides the look.
        const int days = chapters::DaysToOpening(*record);
        cell.spr_unable.show(record->OpeningTime == engine::DateTime() ? !open : days > 0);
        cell.obj_nextTime.show(days > 0);
        if (days > 0) cell.lbl_nextTime.text(chapters::OpensInDays, days);
    }

    int GetChapterStars(int chapterId) const {
        HOOK_RETURN(this, chapterId);
        return chapters::Stars(chapters::Missions(chapterId));
    }

    // ---- what the player does

    void ClickChapterItem(Ptr<ChapterData> chapter) {
        HOOK(this, UIEventListener::Clicked(), chapter);
        clickchpter = chapter;
        Tol::inst().m_extensions().OpenSection(chapter->id, Action<>::Of<&BattleMapMono::ClickThis>(this));
    }
    void OnClickConditionTips(Ptr<ChapterData> chapter) {
        HOOK(this, UIEventListener::Clicked(), chapter);
        clickchpter = chapter;
        Notify(NotifyConst::TIPS_CONDITION, {chapter->id});
    }
    void OpenChapBoxPanel(Ptr<ChapterData> chapter) {
        HOOK(this, UIEventListener::Clicked(), chapter);
        ChapBoxMono::Open(chapter);
    }
    void RefreshBoxBack(const Value::List& args) {
        HOOK(this, args);
        ConfigChapterWidget();
    }
    void BattleChapterHide(const Value::List& args) { HOOK(this, args); }

    void ClickThis() {
        HOOK(this);
        GUIScreenManager::CloseScreen(this);
        Screen::OnClickClose();
    }
    void OnClickClose() override {
        HOOK(this);
        GUIScreenManager::ShowScreen("HomePanel", {}, this);
        Screen::OnClickClose();
    }

private:
    SceneObject& Cells() { return *n.obj_chapterwig.SceneObject(); }
    const UINode& Part(std::string_view name, int tab) {
        return Numbered(*GetNode<BattlechapterpanelNode>(), name, tab);
    }

    int layouts_ = 0; // counts them, so that a cell that loads late knows whether it is still needed
};
SCREEN(BattleMapMono, KEEPS(BattleMapMono, m_grouping, m_chapterDic, clickchpter));

// Stops the map's entrance animation once its state "truetest" is over, so that the player can use the list.
class BattleMapAniBehaviour : public Component {
public:
    void Start() override {
        HOOK(this);
        if (auto* motion = Owner().Get<engine::MotionStates>())
            motion->left.Add(Action<std::string>::Of<&BattleMapAniBehaviour::OnStateExit>(this));
    }
    void OnStateExit(std::string state) {
        HOOK(this, state);
        if (state == "truetest") Owner().Get<engine::MotionStates>()->SetEnabled(false);
    }
};
CLASS(BattleMapAniBehaviour, Base<Component>);
