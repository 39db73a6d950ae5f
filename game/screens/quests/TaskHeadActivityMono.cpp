#include "game/screens/quests/TaskHeadActivityMono.h"

#include "engine/base/Sort.h"
#include "game/config/TextList.h"
#include "game/config/rows/ActivityRows.h"
#include "game/facade/BaseExtensions.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/quests/ActiveShowPanelMono.h"
#include "game/screens/quests/QuestRow.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/stack/GUIScreenManager.h"

CLASS(TaskHeadActivityMono, Base<BaseMono>,
      KEEPS(TaskHeadActivityMono, m_activeMainId, m_activityMain, m_activityList, m_activeShowPanel,
            GetActivitySubReward));

using Tolvan::W5::Common::QuestState;
using Tolvan::W5::Common::SignInHolidayType;
using Hub = ActiveShowPanelMono;

static int Threshold(const ActivitydetailsData& detail) {
    return engine::ToInt(detail.condition1.substr(detail.condition1.rfind('*') + 1)); // the whole text if it has no "*"
}

static GUIScreen* OpenHub() { return GUIScreenManager::GetScreenFromName(Hub::Info.asset).get(); }

void TaskHeadActivityMono::Start() {
    HOOK(this);
    reply(OperationCode::GetActivitySubReward, [this](auto request) { GetActivitySubRewardBack(request); });
}

void TaskHeadActivityMono::DemondOpen(int activityId) {
    HOOK(this, activityId);
    m_activeMainId = activityId;
    const auto record = Hub::Record(activityId);
    n.spr_taskheadBg.show(bool(record));
    if (!record) return GUIScreenManager::ShowScreen(Hub::Info.asset, {}, OpenHub());
    m_activityMain = Tol::inst().GetExcelData<ActivitymainData>(activityId);
    m_activityList = Hub::Details(activityId);
    engine::SortBy(m_activityList, [&](auto& detail) {
        constexpr int beforeReceived = 3;
        const int state = Hub::StateOf(record, detail->id);
        return std::pair(state == SignInHolidayType::NotYet ? beforeReceived : state, detail->seqencing);
    });
    Refresh();
}

void TaskHeadActivityMono::Refresh() {
    HOOK(this);
    const auto record = Hub::Record(m_activeMainId);
    if (!record || !m_activityMain) return;
    const ActivitymainData& row = *m_activityMain;
    const int64_t count = record->I640;
    auto picture = [&](int place) { return std::string(Lenient::Part(row.publicityIcon, place)); };
    auto word = [&](int place) { return Lenient::Part<int>(row.activityTaskWord, place); };
    n.spr_taskheadBg.spriteNow(picture(0));
    n.btn_taskHead.sprite(picture(1)).click([this, link = row.Jump1] { OnClickTurnTo(link); });
    n.lbl_taskHead_0.text(word(0));
    n.lbl_taskHead_1.text(word(1), count);
    n.lbl_taskHead_2.text(word(2));
    n.lbl_taskHead_3.text(word(3));
    each<TasknewitemNode>(n.TaskItemGrid_head, m_activityList,
                          [this](auto& item, auto& detail) { InitItem(item.Owner(), detail); });

    int target = 0; // the first step not reached yet, or else the highest: collected ones come last
    for (auto& detail : m_activityList) {
        target = std::max(target, Threshold(*detail));
        if (target > count) break;
    }
    n.lbl_progress_head.text("{0}/{1}", count, target);
    n.spr_progress_head.fill(target == 0 ? 0 : float(count) / float(target));
}

void TaskHeadActivityMono::InitItem(SceneObject& item, Ptr<ActivitydetailsData> detail) {
    HOOK(this, item, detail);
    const auto record = Hub::Record(m_activeMainId);
    if (!record) return;
    const int state = Hub::StateOf(record, detail->id);
    QuestRow row{.about = detail, .target = Threshold(*detail)};
    row.state = state == SignInHolidayType::Received ? QuestState::Received
                : state == SignInHolidayType::Ready  ? QuestState::Finished
                                                     : QuestState::InProcess;
    row.reached = record->I640 >= row.target;
    row.progress = std::min(record->I640, row.target);
    for (auto [id, count] : BaseData::SplitToDict<int, int>(detail->reward, '|', '*'))
        row.rewards.emplace_back(id, count);
    row.claim = {this, [this, detail] { OnClickRecive(detail->id); }};
    if (!detail->turnTo.empty()) row.go = {this, [this, detail] { OnClickTurnTo(detail->turnTo); }};
    row.Show(BaseNode::Of<TasknewitemNode>(item));
}

void TaskHeadActivityMono::OnClickTurnTo(const std::string& link) {
    HOOK(this, UIEventListener::Clicked(), link);
    Tol::inst().m_extensions().TurnToOption(link, {}, OpenHub());
}

void TaskHeadActivityMono::OnClickRecive(int detail) {
    HOOK(this, detail);
    if (auto sent = send::GetActivitySubReward(detail)) GetActivitySubReward = sent;
}

void TaskHeadActivityMono::GetActivitySubRewardBack(Ptr<Request> request) {
    HOOK(this, request);
    if (request != GetActivitySubReward) return;
    GetActivitySubReward = nullptr;
    Tol::inst().ShowReward(request);
    if (!Hub::Record(m_activeMainId)) {
        GUIScreenManager::CloseScreen(OpenHub());
        return open("HomePanel");
    }
    Refresh();
    if (m_activeShowPanel) m_activeShowPanel->RefreshTipsPoint();
}
