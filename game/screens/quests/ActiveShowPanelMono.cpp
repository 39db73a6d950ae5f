#include "game/screens/quests/ActiveShowPanelMono.h"

#include "engine/base/Sort.h"
#include "game/config/rows/ActivityRows.h"
#include "game/data/DataCenter.h"
#include "game/facade/BaseExtensions.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/web/ServerConst.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/quests/TaskHeadActivityMono.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/widgets/UIData.h"

SCREEN(ActiveShowPanelMono, KEEPS(ActiveShowPanelMono, m_firstId, m_totalActivityList, m_leftBtnGroup,
                                  m_currentActivitymainData, m_activityDetailId, GetActivitySubReward, m_signItemDic));

using Tolvan::W5::Common::QuestState;
using Tolvan::W5::Common::SignInHolidayType;
using enum ActivitymainData::Page;
using Hub = ActiveShowPanelMono;

namespace {
enum { FollowsLink = 0, SignsIn = 1 }; // the function of a button

bool HasReward(const ActivitymainData& row) {
    const auto record = Hub::Record(row.id);
    if (!record) return false;
    switch (row.showType) {
    case SignInPage:
    case ProgressPage:
        return std::ranges::any_of(record->Data,
                                   [](auto& one) { return one.second->State == SignInHolidayType::Ready; });
    case WorldCupPage: return Hub::StateOf(record, record->I320) == SignInHolidayType::Ready;
    case QuestPage:
        return std::ranges::any_of(Hub::Details(row.id), [](auto& detail) {
            auto& task = Tol::inst().dataManager.TryGet<TaskData>(engine::ToInt(detail->activityData));
            return DataCenter::Instance()->CheckTaskState(task, int(QuestState::Finished), true);
        });
    default: return false;
    }
}
} // namespace

Ptr<Hub::ProtoActivity> ActiveShowPanelMono::Record(int activity) {
    auto& records = DataCenter::Instance()->Activities;
    const auto found = records.find(activity);
    return found == records.end() ? nullptr : found->second;
}

std::vector<Ptr<ActivitydetailsData>> ActiveShowPanelMono::Details(int activity) {
    std::vector<Ptr<ActivitydetailsData>> details;
    if (auto rows = Tol::inst().GetExcelDic<ActivitydetailsData>())
        for (auto& [id, row] : *rows)
            if (row->parentId == activity) details.push_back(row);
    return details;
}

int ActiveShowPanelMono::StateOf(const Ptr<ProtoActivity>& record, int detail) {
    return record && record->Data.contains(detail) ? record->Data.at(detail)->State : 0;
}

bool ActiveShowPanelMono::Shows(int page) const {
    return m_currentActivitymainData && m_currentActivitymainData->showType == page;
}

// ---- opening

void ActiveShowPanelMono::DemandOpen(const std::string& activity) {
    HOOK(this, activity);
    m_firstId = engine::ToInt(activity);
}

void ActiveShowPanelMono::RegisterCallBack() {
    HOOK(this);
    reply(OperationCode::SignInHolidays, [this](auto request) { SignInBack(request); });
    reply(OperationCode::GetActivitySubReward, [this](auto request) { GetActivitySubRewardBack(request); });
    reply(OperationCode::QuestGetReward, [this](auto request) { NetGetQuestReward(request); });
    RegisterHttpRequestCallBack(ServerConst::WorldCup_Teams, [this](auto request) { WorldCupTeamsBack(request); });
    RegisterHttpRequestCallBack(ServerConst::WorldCup_Mine, [this](auto request) { WorldCupMineBack(request); });
    on(NotifyConst::UI_WORLDCUP_FLAG_REFRESH, [this](auto&) { RefreshWorldCupFlag(); });
    on(NotifyConst::REFRESH_TASK, [this](auto&) { RefreshTask(); });
    on(NotifyConst::TIPS_ACTIVITY_HOME, [this](auto&) { RefreshDay(); });
}

std::vector<std::string> ActiveShowPanelMono::PreloadAssets() const {
    HOOK_RETURN(this);
    OrderedSet<std::string> assets;
    assets.insert(ActiveleftbtngroupitemNode::Asset);
    m_totalActivityList.clear();
    for (auto& [id, record] : DataCenter::Instance()->Activities) {
        auto& row = Tol::inst().dataManager.TryGet<ActivitymainData>(id);
        if (!row || row->bookmark < 1 || !DataCenter::Instance()->IsActivityOpening(id)) continue;
        m_totalActivityList.push_back(row);
        if (row->showType == SignInPage) assets.insert("SignInItem");
        if (row->showType == ProgressPage || row->showType == QuestPage) assets.insert("TaskNewItem");
    }
    engine::SortBy(m_totalActivityList, [](auto& row) { return row->order; });
    if (m_firstId == 0 && !m_totalActivityList.empty()) m_firstId = m_totalActivityList.front()->id;
    return {assets.begin(), assets.end()};
}

void ActiveShowPanelMono::PreloadAssetComplete() {
    HOOK(this);
    InitLeftBtnGroup();
    RefreshTipsPoint();
}

void ActiveShowPanelMono::InitLeftBtnGroup() {
    HOOK(this);
    for (auto& row : m_totalActivityList) {
        SceneObject& object = *AddChildSync(ActiveleftbtngroupitemNode::Asset, n.leftBtnGrid.SceneObject().get());
        auto& tab = BaseNode::Of<ActiveleftbtngroupitemNode>(object);
        m_leftBtnGroup.emplace_back(&tab, row);
        GetUIData(object).data = row;
        UIEventListener::Get(object).onClick = Action<SceneObject&>::Of<&ActiveShowPanelMono::OnClickBtn>(this);
        tab.btn_active.spriteNow(row->tab).hide();
        tab.btn_wait.spriteNow(row->tab).show();
        for (auto* label : {&tab.lbl_active, &tab.lbl_wait}) label->text(row->nameId);
        for (auto* label : {&tab.lbl_active_sub, &tab.lbl_wait_sub}) label->text(row->name2Id);
        if (row->id == m_firstId) OnClickBtn(object);
    }
}

// ---- one activity

void ActiveShowPanelMono::OnClickBtn(SceneObject& tab) {
    HOOK(this, tab);
    for (auto& [looks, row] : m_leftBtnGroup) {
        const bool chosen = &looks->Owner() == &tab;
        looks->btn_active.show(chosen);
        looks->btn_wait.show(!chosen);
        if (chosen) m_currentActivitymainData = row;
    }
    const ActivitymainData& row = *m_currentActivitymainData;
    const bool hasPoster = !row.publicityIcon.empty() && row.publicityIcon.find('|') == std::string::npos;
    n.spr_activeShow.show(hasPoster);
    if (hasPoster) n.spr_activeShow.spriteNow(row.publicityIcon);
    n.lbl_about.text(row.describeId);
    ShowButton(n.btn_active_left, n.lbl_active_left, row.button1, row.function1, row.Jump1);
    ShowButton(n.btn_active_right, n.lbl_active_right, row.button2, row.function2, row.Jump2);
    n.btn_gray_left.hide();
    n.btn_gray_right.hide();
    ShowDates(hasPoster);
    m_activityDetailId = 0;
    ShowDetails();
}

void ActiveShowPanelMono::ShowButton(const UINode& button, const UINode& label, int word, int function,
                                     const std::string& link) {
    button.show(word > 0).click(nullptr);
    label.text(word);
    if (function == SignsIn) button.click([this] { OnClickSignIn(); });
    if (function == FollowsLink) button.click([this, link] { OnClickTurnTo(link); });
}

void ActiveShowPanelMono::ShowDates(bool onPoster) {
    n.lbl_leftUpTime.text("");
    n.lbl_downTime.text("");
    const auto record = Record(m_currentActivitymainData->id);
    if (!record || m_currentActivitymainData->isShowTime != 1 || (!onPoster && !Shows(QuestPage))) return;
    const engine::DateTime from = record->OpenTime, to = record->CloseTime;
    (onPoster ? n.lbl_leftUpTime : n.lbl_downTime)
        .text(words::FromTo, from.Year(), from.Month(), from.Day(), to.Year(), to.Month(), to.Day());
}

void ActiveShowPanelMono::ShowDetails() {
    HOOK(this);
    for (auto& [id, item] : m_signItemDic) item->Owner().SetActive(false);
    n.TaskHeadActivity.show(Shows(ProgressPage));
    n.WorldCupActivity.show(Shows(WorldCupPage));
    n.TaskActivity.show(Shows(QuestPage));
    if (Shows(SignInPage)) SignShowType1();
    if (Shows(WorldCupPage)) ShowDetailType3();
    if (Shows(QuestPage)) ShowDetailType10();
    if (Shows(ProgressPage)) {
        auto& header = TaskHeadActivityMono::Of(*n.TaskHeadActivity.SceneObject());
        header.DemondOpen(m_currentActivitymainData->id);
        header.m_activeShowPanel = this;
    }
}

// A new day brings a new entry to sign in for.
void ActiveShowPanelMono::RefreshDay() {
    for (auto& [tab, row] : m_leftBtnGroup)
        if (row == m_currentActivitymainData) OnClickBtn(tab->Owner());
    RefreshTipsPoint();
}

void ActiveShowPanelMono::RefreshTipsPoint() {
    HOOK(this);
    for (auto& [tab, row] : m_leftBtnGroup) tab->point_activity.show(HasReward(*row));
}

// ---- its buttons

void ActiveShowPanelMono::OnClickSignIn() {
    HOOK(this);
    const ActivitymainData& row = *m_currentActivitymainData;
    const int state = StateOf(Record(row.id), m_activityDetailId);
    if (Shows(WorldCupPage) && state == SignInHolidayType::NotYet && TeamOf(row.id) < 1) return OnClickNationalFlag();
    if (state != SignInHolidayType::Ready) return;
    if (row.type == ActivitymainData::HolidaySignIn) send::SignInHolidays(m_activityDetailId);
    if (row.type == ActivitymainData::ClaimedAtOnce)
        if (auto sent = send::GetActivitySubReward(m_activityDetailId)) GetActivitySubReward = sent;
}

void ActiveShowPanelMono::OnClickTurnTo(const std::string& link) {
    HOOK(this, UIEventListener::Clicked(), link);
    Tol::inst().m_extensions().TurnToOption(link, {this, [this] { CloseThis(); }}, this);
}

void ActiveShowPanelMono::SignInBack(Ptr<Request> request) {
    HOOK(this, request);
    if (request) Tol::inst().ShowReward(request);
    if (m_currentActivitymainData) ShowDetails();
    RefreshTipsPoint();
}

void ActiveShowPanelMono::GetActivitySubRewardBack(Ptr<Request> request) {
    HOOK(this, request);
    if (request != GetActivitySubReward) return;
    GetActivitySubReward = nullptr;
    SignInBack(request);
}

void ActiveShowPanelMono::OnClickClose() {
    HOOK(this);
    BackLastResName();
    Screen::OnClickClose();
}
