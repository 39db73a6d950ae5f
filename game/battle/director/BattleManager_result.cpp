// Who has won, the end of a wave, and sending the result to the server.
#include "game/battle/director/BattleManager_steps.h"

#include "engine/io/Preferences.h"
#include "game/battle/BattleConfigExtra.h"
#include "game/battle/ai/AIManager.h"
#include "game/battle/director/BattleHost.h"
#include "game/battle/director/WaveLayout.h"
#include "game/config/Settings.h"
#include "game/config/rows/TextRows.h"
#include "game/data/DataCenter.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/net/Request.h"
#include "game/net/wire/BattleRecords.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/home/GlobalUIManager.h"
#include "game/ui/kit/TipsTextPanelMono.h"
#include "game/ui/stack/GUIScreenManager.h"

using namespace director;
using namespace Tolvan::W5::Common;

namespace {
enum { NoBattle = 80961001, ResultNotTaken = 80961002, SendAgain = 80961003, GoHome = 80961004, NoButton = -1 };
enum { TrialEnded = 75000004, FirstIntrusionWon = 75000009, MilestoneCleared = 75000030 }; // attribution events

bool CountsAsFoe(const RoleNews& unit) {
    return unit.actor->location != ActorData::Monitor && unit.actor->location != ActorData::Scenery;
}

// Whether another wave follows the one that has ended.
bool GoesOn(BattleManager& director) {
    float wave;
    int id;
    return State().m_checkBattleEndWinGroup == PlayerSide && director.HaveNextTollgate(wave, id);
}

void Track(int event) { BaseMono::Notify(NotifyConst::TRACK_EVENT, {event}); }

void TrackVictory(BattleManager& director) {
    const auto mission = director.m_mission();
    if (director.m_isEnterNoClear && mission->sdkEventId > 0) {
        Track(mission->sdkEventId);
        // The mission that opens the calls for help is a milestone.
        auto& milestones = Tol::inst().dataManager.TryGet<SysconfData>(settings::SupportSwitch);
        if (milestones && milestones->value.find(Format("{0}|", mission->id)) != std::string::npos)
            Track(MilestoneCleared);
    }
    const std::string told = Format("{0}_{1}", int(FirstIntrusionWon), DataCenter::UserId());
    if (Session().chaosId > 0 && engine::Preferences::GetInt(told) == 0) {
        engine::Preferences::SetInt(told, 1);
        engine::Preferences::Save();
        Track(FirstIntrusionWon);
    }
}

// Returns false if the mission has no closing story.
bool PlayClosingStory(BattleManager& director) {
    const auto mission = director.m_mission();
    if (mission->endDialogId >= 1)
        PlayDialogue(director, mission->endDialogId);
    else if (!mission->endshow.empty())
        PlayShow(director, mission->endshow);
    return mission->endDialogId >= 1 || !mission->endshow.empty();
}

std::vector<int> NewStars(BattleManager& director) {
    const auto& sections = DataCenter::Instance()->Sections;
    const auto section = sections.find(Session().missionID);
    std::vector<int> stars;
    for (auto& [place, id] : BaseData::SplitToInt32List(director.m_mission()->challengeIds, '|')) {
        if (section != sections.end() && director.m_chapter && section->second->IsStarTwinkling(1 << place)) continue;
        auto& challenge = Tol::inst().GetExcelData<ChallengeData>(id);
        if (float progress; challenge && Statistics().GetChallengeDetail(*challenge, progress) == BattleStatistics::Met)
            stars.push_back(id);
    }
    return stars;
}

Ptr<ProtoBattleResult> MakeResult(BattleManager& director, bool won) {
    auto result =
        engine::New<ProtoBattleResult>({.State = won, .RoundCount = State().TotalRound, .AutoType = State().AutoType});
    if (!won || director.m_mission()->challengeIds.empty()) return result;
    result->ChallengeIdList = director.challengeSucc = NewStars(director);
    auto addBrokenParts = [&](const OrderedMap<int, RoleNews*>& units) {
        for (auto& [_, unit] : units)
            if (unit->group() != PlayerSide) unit->FinalBreakPart(result->DestoryInfo);
    };
    addBrokenParts(director.roleDic);
    addBrokenParts(director.deadRoleDic);
    Statistics().BattleSettlement(result->DestoryInfo);
    return result;
}

Routine NothingIsOnShow(Ref<TipsTextPanelMono> box) {
    co_await NextFrame();
    while (box && box->m_TipsShow) co_await NextFrame();
}

// Asks the player, and calls `yes` for the OK button or `no` for any other way of closing the box. If another message
// replaces the question, asks again after it.
Routine Ask(int word, int yesButton, int noButton, Action<> yes, Action<> no) {
    const Ref<TipsTextPanelMono> box =
        dynamic_cast<TipsTextPanelMono*>(GUIScreenManager::GetScreenFromName(TipsTextPanelMono::Info.asset).get());
    const auto agreed = std::make_shared<bool>(false);
    co_await NothingIsOnShow(box);
    do {
        Tol::inst().TipsText(word, yesButton, [agreed] { *agreed = true; }, noButton);
        co_await NothingIsOnShow(box);
    } while (!*agreed && box && box->TipsID() != word);
    if (*agreed)
        yes();
    else
        no();
}

void LeadHome() { BattleHost::Inst().GoHome(); }

void AskToSendAgain(BattleManager& director) {
    director.StartRoutineSafeExt(
        Ask(ResultNotTaken, SendAgain, GoHome, Step<&BattleManager::SendResult>(&director), &LeadHome));
}
} // namespace

void director::TellNoBattle(BattleManager& director) {
    engine::LogError("MissionData {0} has no map, no wave or no hero to lay out", Session().missionID);
    State().Winner(EnemySide);
    BaseMono::Notify(NotifyConst::LOADING_HIDE);
    const bool isTrial = director.m_mission() && director.m_mission()->type == TrialMission;
    const Action<> leave = isTrial ? Step<&BattleManager::TestEnd>(&director) : &LeadHome;
    director.StartRoutineSafeExt(Ask(NoBattle, GoHome, NoButton, leave, leave));
}

// ---- who has won

void BattleManager::CheckResult(int group, const std::string& condition, bool& end, int& winGroup) {
    HOOK(this, group, condition, engine::hook::Out(end), engine::hook::Out(winGroup));
    const WaveCondition rule(condition);
    int kills = 0, listedKills = 0;
    for (auto& [_, dead] : deadRoleDic) {
        if (dead->m_tollgateID != m_tollgateId || dead->group() == group) continue;
        kills += CountsAsFoe(*dead);
        listedKills += std::ranges::count(rule.actors, std::to_string(dead->FirstActorID())) > 0;
    }
    auto holdsOut = [&](auto& entry) {
        const RoleNews& unit = *entry.second;
        return unit.group() != group && CountsAsFoe(unit) &&
               !(rule.type == WaveCondition::WipeOut && unit.actor->location == ActorData::Bystander);
    };
    // The counts must match exactly: after one kill too many, only the last condition can end the wave.
    end = (rule.type == WaveCondition::Kills && kills == rule.kills) ||
          (rule.type == WaveCondition::Actors && listedKills == int(rule.actors.size())) ||
          std::none_of(roleDic.begin(), roleDic.end(), holdsOut);
    winGroup = end ? group : 0;
}

void BattleManager::BattleEndCheck(bool& end, int& winGroup) {
    HOOK(this, engine::hook::Out(end), engine::hook::Out(winGroup));
    HideCurrentChoose();
    CheckResult(PlayerSide, m_tollgate->victoryCondition, end, winGroup);
    if (!end) CheckResult(EnemySide, m_tollgate->fail, end, winGroup);
    if (!end && Round() > m_tollgate->round) {
        end = true;
        winGroup = m_tollgate->roundResults ? PlayerSide : EnemySide;
    }
    for (RoleNews* unit : AllRoles()) {
        if (!end && !unit->isLive()) RoleGoToDead(unit->newsID(), false);
        if (end && winGroup == PlayerSide && unit->group() != PlayerSide) unit->GotoDead(false);
    }
}

void BattleManager::BattleEnd(int winGroup) {
    HOOK(this, winGroup);
    if (State().IsBattleEnd) return;
    State().Winner(winGroup);
    HideAllTip();
    if (!act_battleEnd2) StartRoutineSafeExt(BattleEnd2(winGroup));
}

void BattleManager::GiveUp() {
    HOOK(this);
    // Between two waves BattleEnd2 is still running. It sees the new winner and ends the battle as lost.
    if (State().IsBattleEnd && GoesOn(*this)) return State().Winner(EnemySide);
    BattleEnd(EnemySide);
}

Routine BattleManager::BattleEnd2(int winGroup) {
    HOOK_ROUTINE(this, winGroup);
    Statistics().WaveEndRound(Round());
    SetisActing(true);
    State().TotalRound += Round();
    Notify(NotifyConst::BattleEndNext, {winGroup});
    while (m_deading > 0) co_await Seconds(0.5f);

    if (GoesOn(*this)) co_await Seconds(1);
    if (GoesOn(*this)) co_return NextWave();
    winGroup = State().m_checkBattleEndWinGroup; // the player may have given up meanwhile

    Tol::inst().m_battleConfigExtra().Stop();
    if (Tol::inst().isAIEnable(PlayerSide)) AIManager().SetAIEnable(PlayerSide, false);
    for (RoleNews* unit : AllRoles()) {
        if (unit->group() == winGroup)
            unit->Win();
        else
            unit->Lose();
        if (unit->m_roleMono) unit->m_roleMono->WinDestoryEff();
    }
    co_await Seconds(1);

    if (m_mission()->type == TrialMission) {
        Track(TrialEnded);
        if (!PlayClosingStory(*this)) TestEnd();
        co_return;
    }
    m_result = MakeResult(*this, winGroup == PlayerSide);
    SendResult();
}

// ---- the server

void BattleManager::SendResult() {
    HOOK(this);
    if (!BattleHost::Inst().CloseBattle(m_result)) AskToSendAgain(*this);
}

void BattleManager::OnRequestRefused(const Value::List& args) {
    HOOK(this, args);
    if (m_result && !m_endReq && args.at(0).To<Ptr<Request>>()->Res->OpCode == OperationCode::CloseBattle)
        AskToSendAgain(*this);
}

void BattleManager::NetCloseBatlle(Ptr<Request> request) {
    HOOK(this, request);
    if (!m_result || m_endReq) return; // the answer belongs to an earlier battle
    const OpInfo& answer = *request->Res;
    if (!answer.BattleReslut) return AskToSendAgain(*this);
    m_endReq = request;
    if (IsCVC())
        Session().m_examTimes =
            answer.DictI32.contains(VaryType::ExamTimes) ? answer.DictI32.at(VaryType::ExamTimes) : 0;
    if (answer.BattleReslut->State) {
        TrackVictory(*this);
        if (m_isPlayAniOrDialog && PlayClosingStory(*this)) return;
    }
    PlayAniEnd();
}

void BattleManager::PlayAniEnd() {
    HOOK(this);
    if (!State().m_checkBattleEndResult) {
        if (Tol::inst().m_weather()) WeatherManage();
        SoundPlay(m_tollgate->backgroundMusic);
        Notify(NotifyConst::BATTLE_MAIN_SHOW, {true});
        Centre().ShowAllNormal();
        return LoadShowPoint();
    }
    const bool isTrial = m_mission()->type == TrialMission;
    if (!isTrial && !m_endReq) return; // it was the opening that ended, and the battle has been given up meanwhile
    if (isTrial) {
        TestEnd();
    } else {
        Session().m_battleEndReq = m_endReq;
        BattleHost::Inst().ShowResult(m_endReq->Res->BattleReslut->State);
    }
    GlobalUIManager::CheckAssets(GamePlayerInfomation::CheckAssetsRandomInt_New());
}

void BattleManager::TestEnd() {
    HOOK(this);
    ++Tol::inst().testIndex;
    BattleHost::Inst().EndTrial();
}

// ---- the slow motion at the last kill, for scripts

void BattleManager::SlowPlay() {
    HOOK(this);
    BattleConfigExtra& settings = Tol::inst().m_battleConfigExtra();
    if (!settings.readySlow || !IsFinalEnemyDead()) return;
    settings.SlowPlay();
    StartRoutineSafeExt(WaitSlowEnd());
}

Routine BattleManager::WaitSlowEnd() {
    HOOK_ROUTINE(this);
    while (Tol::inst().m_battleConfigExtra().m_slowPlayStartTime > 0) {
        co_await EndOfFrame();
        Tol::inst().m_battleConfigExtra().StopSlowPlay();
    }
}

bool BattleManager::IsFinalEnemyDead() const {
    HOOK_RETURN(this);
    return std::ranges::none_of(AllRoles(),
                                [](RoleNews* unit) { return unit->group() != PlayerSide && unit->Hp() > 0; });
}
