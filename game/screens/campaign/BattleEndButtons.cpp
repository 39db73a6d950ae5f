#include "game/screens/campaign/BattleEndButtons.h"

#include "engine/text/TextMesh.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/facade/CommonWords.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/Request.h"
#include "game/net/wire/Enumerations.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/SocialRecords.h"
#include "game/screens/campaign/BattleEndWinPanelMono.h"
#include "game/screens/campaign/BattleResult.h"
#include "game/screens/campaign/Chapters.h"
#include "game/screens/campaign/GoToBattleMono.h"
#include "game/story/guide/GuideCheck.h"

CLASS(BattleEndNormalBtnGroupMono, Base<BaseMono>, KEEPS(BattleEndNormalBtnGroupMono, m_nextMission));
CLASS(BattleEndTwoBtnGroupMono, Base<BaseMono>);

static constexpr int Home = 80410026, ToExam = 80410027, NextExam = 80410028;
static constexpr int ToExploration = 80432115, ToSupport = 80380217, ToFriends = 80380069;

// Without a screen, goes back to where the battle was entered from.
static void LeaveTo(const Component& group, const char* screen = nullptr) {
    if (screen) Session().m_battleBackGUI = screen;
    group.Owner().Parent()->Send("Close", true);
}

// ---- the campaign

// Gives the button the look of the template ButtonPrimary, or else of ButtonUsual.
static void Recommend(const UINode& button, bool recommended = true) {
    constexpr engine::Color ink{0.29f, 0.184f, 0.227f, 1}, light{1, 0.965f, 0.894f, 1};
    button.spriteNow(recommended ? "button_primary" : "button");
    if (auto* label = button.SceneObject()->GetInChildren<engine::TextMesh>())
        label->SetColor(recommended ? ink : light);
}

// Whether a lesson of the guide begins in the lobby. Players who only go on to the next mission would miss it.
static bool TeacherWaitsAtHome() {
    Ptr<GuidenoviceData> lesson;
    return Tol::inst().m_guideCheck().CheckUIOpenGuide("HomePanel", lesson);
}

// A mission that has opened in another chapter and hasn't been won yet, or null.
static Ptr<MissionData> StoryGoesOnWith(const MissionData& last) {
    for (auto& [id, mission] : *Tol::inst().GetExcelDic<MissionData>())
        if (mission->lastCombat == last.id && BaseMono::IsSectionOpening(id) && !BaseMono::IsSectionClear(id))
            return mission;
    return nullptr;
}

void BattleEndNormalBtnGroupMono::OnCreate() {
    HOOK(this);
    ScreenPart::OnCreate();
    Owner().GetOrAdd<GoToBattleMono>();
    const auto mission = battle_result::Mission();
    auto& chapter = Tol::inst().GetExcelData<ChapterData>(mission->chapter);
    const bool won = Owner().GetInParents<BattleEndWinPanelMono>();
    const bool once = chapter && chapter->Is(Tolvan::W5::Common::ChapterType::Others) && won;
    for (auto& other : chapters::Missions(mission->chapter))
        if (!m_nextMission && other->lastCombat == mission->id && IsSectionOpening(other->id)) m_nextMission = other;

    n.btn_backMission.click([this] { OnClickMission(); });
    n.btn_restart.show(!once).click([this] { OnClickRestart(); });
    n.btn_restart_no.show(once);
    n.btn_nextMission.show(bool(m_nextMission)).click([this] { OnClickNextMission(); });
    n.btn_nextMission_no.show(!m_nextMission);
    // No button leads into another chapter. If the story goes on there, the grey button names the next mission like the
    // lobby does, and the button to the lobby stands out.
    const auto next = won && !m_nextMission ? StoryGoesOnWith(*mission) : nullptr;
    if (next)
        UINode(n.btn_nextMission_no.SceneObject()->GetInChildren<engine::TextMesh>()->Owner())
            .text(words::OnTo, next->subtitleId);
    if (next || (won && TeacherWaitsAtHome())) {
        Recommend(n.btn_backHome);
        Recommend(n.btn_nextMission, false);
    } else if (!m_nextMission)
        Recommend(won ? n.btn_backMission : n.btn_restart);
    n.btn_backHome.click([this] { OnClickBackHome(); });
}

void BattleEndNormalBtnGroupMono::OnClickMission() {
    HOOK(this);
    LeaveTo(*this);
}

void BattleEndNormalBtnGroupMono::OnClickRestart() {
    HOOK(this);
    if (Tol::inst().battleManager) Session().missionID = battle_result::Mission()->id;
    Owner().Send("SendGoFight");
}

void BattleEndNormalBtnGroupMono::OnClickNextMission() {
    HOOK(this);
    Session().missionID = m_nextMission->id;
    Owner().Send("SendGoFight");
}

void BattleEndNormalBtnGroupMono::OnClickBackHome() {
    HOOK(this);
    LeaveTo(*this, "HomePanel");
}

// ---- the other battles

void BattleEndTwoBtnGroupMono::OnCreate() {
    HOOK(this);
    ScreenPart::OnCreate();
    using Self = BattleEndTwoBtnGroupMono;
    const auto bind = [this](const UINode& button, const UINode& label, int word, void (Self::*handler)()) {
        label.text(word);
        button.click([this, handler] { (this->*handler)(); });
    };
    bind(n.btn_left, n.lbl_left, Home, &Self::OnClickBackHome);
    switch (battle_result::Kind()) {
        using enum battle_result::Settlement;
    case Exploration: return bind(n.btn_right, n.lbl_right, ToExploration, &Self::OnClickBackExplore);
    case Support: return bind(n.btn_right, n.lbl_right, ToSupport, &Self::OnClickBackSupport);
    case Duel: return bind(n.btn_right, n.lbl_right, ToFriends, &Self::OnClickBackFriend);
    default:
        Owner().GetOrAdd<GoToBattleMono>();
        bind(n.btn_left, n.lbl_left, ToExam, &Self::OnClickBackExam);
        bind(n.btn_right, n.lbl_right, NextExam, &Self::OnClickNextExam);
    }
}

void BattleEndTwoBtnGroupMono::OnClickBackHome() {
    HOOK(this);
    LeaveTo(*this, "HomePanel");
}

void BattleEndTwoBtnGroupMono::OnClickBackExplore() {
    HOOK(this);
    LeaveTo(*this, "ExploreMainPanel");
}

void BattleEndTwoBtnGroupMono::OnClickBackSupport() {
    HOOK(this);
    LeaveTo(*this, "SupportPanel");
}

void BattleEndTwoBtnGroupMono::OnClickBackFriend() {
    HOOK(this);
    LeaveTo(*this, "friendPanel");
}

void BattleEndTwoBtnGroupMono::OnClickNextExam() {
    HOOK(this);
    Owner().Send("JoinCVC");
}

void BattleEndTwoBtnGroupMono::OnClickBackExam() {
    HOOK(this);
    reply(OperationCode::GetExam, [this](auto request) { GetExamBack(request); });
    send::GetExam(DataCenter::UserId());
}

void BattleEndTwoBtnGroupMono::GetExamBack(Ptr<Tolvan::W5::Net::Request> request) {
    HOOK(this, request);
    UnRegisterDataProccessCallBack(OperationCode::GetExam);
    Session().m_examReq = Session().m_myExamReq = request;
    if (request->Res->Exam) Session().m_examTimes = request->Res->Exam->ExamTimes;
    LeaveTo(*this);
}
