// Three of the hub's pages: days to sign in, the world cup, and a list of quests.
#include "game/facade/CommonWords.h"
#include "game/net/wire/Enumerations.h"
#include "game/net/wire/ErrorCode.h"
#include "game/screens/quests/ActiveShowPanelMono.h"

#include "game/config/TextList.h"
#include "game/config/rows/ActivityRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/data/DataCache.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/web/ProtocolGame_HttpRequest.h"
#include "game/net/web/Responses.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/screens/quests/ChooseCountryPanelMono.h"
#include "game/screens/quests/QuestRow.h"
#include "game/ui/kit/ShowScreen.h"

using Tolvan::W5::Common::ErrorCode, Tolvan::W5::Common::ProtoQuest;
using Tolvan::W5::Common::SignInHolidayType;
using enum ActivitymainData::Page;

namespace {
enum { Missed = 80003110 };
constexpr float OtherDaysScale = 0.85f;

void ShowPair(const UINode& place, const std::string& pair, bool received) {
    BaseMono::EquipItemShow(place.SceneObject().get(), Lenient::Part<int>(pair, 0, '*'),
                            Lenient::Part<int>(pair, 1, '*'), true, false, {}, received);
}
} // namespace

int ActiveShowPanelMono::TeamOf(int activity) {
    auto& teams = Tol::inst().dataCache->IntDic;
    return teams.contains(activity) ? teams.at(activity) : 0;
}

// ---- days to sign in

void ActiveShowPanelMono::SignShowType1() {
    HOOK(this);
    if (!Shows(SignInPage)) return;
    const auto record = Record(m_currentActivitymainData->id);
    const auto days = Details(m_currentActivitymainData->id);
    auto isToCome = [&](int day) { return record->Data.contains(day) && StateOf(record, day) == 0; };
    for (size_t i = 0; i < days.size(); ++i) {
        const int state = StateOf(record, days[i]->id);
        ShowDay(*days[i], state, state != 0 && (i + 1 == days.size() || isToCome(days[i + 1]->id)));
    }
}

void ActiveShowPanelMono::ShowDay(const ActivitydetailsData& day, int state, bool today) {
    auto& item = m_signItemDic[day.id];
    if (!item) item = &BaseNode::Of<SigninitemNode>(*AddChildSync("SignInItem", n.spr_activeShow.SceneObject().get()));
    item->Owner().SetActive(true);
    item->lbl_date.text(day.display);
    item->GetTransform().SetLocalPosition(Lenient::Point(day.position));
    if (!day.reward.empty()) ShowPair(item->equipItemParent, day.reward, false);
    const float scale = today ? 1 : OtherDaysScale;
    item->equipItemParent.Transform()->SetLocalScale({scale, scale, scale});

    const bool received = state == SignInHolidayType::Received;
    if (state == SignInHolidayType::Ready) m_activityDetailId = day.id;
    if (state == SignInHolidayType::Ready || state == SignInHolidayType::NotYet) item->spr_state.hide();
    if (received || state == SignInHolidayType::Expired) {
        item->spr_state.show();
        item->lbl_state.text(received ? words::Received : Missed);
    }
    if (received && today) {
        n.btn_gray_left.show();
        n.btn_gray_right.show();
    }
}

// ---- the world cup

void ActiveShowPanelMono::ShowDetailType3() {
    HOOK(this);
    if (!Shows(WorldCupPage)) return;
    const ActivitymainData& row = *m_currentActivitymainData;
    n.lbl_type3Name.text(row.nameId);
    if (TeamOf(row.id) > 0) {
        RefreshWorldCupFlag();
    } else {
        n.lbl_teamName.text("");
        n.spr_nationalflag.sprite("flag_none").click([this] { OnClickNationalFlag(); });
        if (!Tol::inst().dataCache->IntDic.contains(row.id)) ProtocolGame_HttpRequest::WorldCup_Mine(row.id);
    }
    const auto record = Record(row.id);
    if (!record) return;
    m_activityDetailId = record->I320;
    auto& detail = Tol::inst().dataManager.TryGet<ActivitydetailsData>(record->I320);
    const bool received = StateOf(record, record->I320) == SignInHolidayType::Received;
    ShowPair(n.worldCup_equipParent, detail ? detail->reward : "", received);
    n.btn_gray_left.show(received && row.function1 == 1);
    n.btn_gray_right.show(received && row.function2 == 1);
}

void ActiveShowPanelMono::RefreshWorldCupFlag() {
    HOOK(this);
    if (!Shows(WorldCupPage) || TeamOf(m_currentActivitymainData->id) < 1) return;
    n.spr_nationalflag.click(nullptr);
    const auto team = ChooseCountryPanelMono::RowOf(TeamOf(m_currentActivitymainData->id));
    n.lbl_teamName.text(team ? team->nameId : 0);
    if (team) n.spr_nationalflag.sprite(team->icon);
}

void ActiveShowPanelMono::OnClickNationalFlag() {
    HOOK(this);
    teamsAskedFor_ = m_currentActivitymainData->id;
    ProtocolGame_HttpRequest::WorldCup_Teams(teamsAskedFor_);
}

void ActiveShowPanelMono::WorldCupTeamsBack(Ptr<HttpRequest> request) {
    HOOK(this, request);
    if (!request) return tips(words::NotSent);
    Response_WorldCupTeams reply;
    if (request->isError() || !engine::FromJson(request->text(), reply)) return tips(ErrorCode::ServerError);
    if (reply.Status != 0) return tips(reply.Status);
    if (teamsAskedFor_ == 0) return; // the request came from an earlier hub
    ShowScreen<ChooseCountryPanelMono>(
        [activity = teamsAskedFor_, teams = reply.Teams](auto& screen) { screen.DemandOpen(activity, teams); });
}

void ActiveShowPanelMono::WorldCupMineBack(Ptr<HttpRequest> request) {
    HOOK(this, request);
    Response_WorldCupMine mine;
    if (!request || request->isError() || !engine::FromJson(request->text(), mine) || mine.Status != 0) return;
    Tol::inst().dataCache->IntDic[mine.ActivityId] = mine.Team;
    if (mine.Team > 0) RefreshWorldCupFlag();
}

// ---- quests

void ActiveShowPanelMono::ShowDetailType10() {
    HOOK(this);
    if (!Shows(QuestPage)) return;
    std::vector<Ptr<TaskData>> tasks;
    for (auto& detail : Details(m_currentActivitymainData->id)) {
        if (auto& task = Tol::inst().dataManager.TryGet<TaskData>(engine::ToInt(detail->activityData)))
            tasks.push_back(task);
        else
            engine::LogError(" Error : [ActiveShowPanelMono] [ShowDetailType10] {0} {1}", detail->id,
                             detail->activityData);
    }
    QuestRow::Order(tasks);
    each<TasknewitemNode>(n.taskGrid, tasks, [this](auto& item, const Ptr<TaskData>& task) {
        InitTaskItem(item.Owner(), task, QuestRow::Record(task->id));
    });
}

void ActiveShowPanelMono::InitTaskItem(SceneObject& item, Ptr<TaskData> task, Ptr<ProtoQuest> record) {
    HOOK(this, item, task, record);
    const bool namesWhat = task->target.find('*') != std::string::npos;
    QuestRow row = QuestRow::Of(task, record, Lenient::Part<int>(task->target, namesWhat ? 1 : 0, '*'));
    row.claim = {this, [this, task] { OnClickRecive(task->id); }};
    if (!task->turnTo.empty()) row.go = {this, [this, task] { OnClickTurnTo(task->turnTo); }};
    row.Show(BaseNode::Of<TasknewitemNode>(item));
}

void ActiveShowPanelMono::OnClickRecive(int quest) {
    HOOK(this, quest);
    if (auto sent = send::QuestGetReward(quest)) QuestGetReward = sent;
}

void ActiveShowPanelMono::NetGetQuestReward(Ptr<Request> request) {
    HOOK(this, request);
    ShowDetailType10();
    if (request == QuestGetReward) QuestRow::Celebrate(request);
}

void ActiveShowPanelMono::RefreshTask() {
    HOOK(this);
    ShowDetailType10();
}
