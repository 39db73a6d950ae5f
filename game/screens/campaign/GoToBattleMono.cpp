#include "game/screens/campaign/GoToBattleMono.h"

#include "engine/base/Random.h"
#include "engine/io/Preferences.h"
#include "engine/object/Scene.h"
#include "game/assets/files/MemoryCallback.h"
#include "game/config/KnownIds.h"
#include "game/config/rows/ActivityRows.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/ModeRows.h"
#include "game/data/DataCache.h"
#include "game/facade/NotifyConst.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/Request.h"
#include "game/net/wire/Enumerations.h"
#include "game/net/wire/ErrorCode.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/SocialRecords.h"
#include "game/screens/campaign/Teams.h"
#include "game/story/sound/SoundManager.h"
#include "game/ui/stack/GUIScreenManager.h"

using namespace Tolvan::W5::Common;
using Send = Tolvan::W5::Net::ProtocolGame_SendRequest;

CLASS(GoToBattleMono, Base<BaseMono>, KEEPS(GoToBattleMono, m_teamIds), Call<&GoToBattleMono::SendGoFight>,
      Call<&GoToBattleMono::JoinCVC>, Call<&GoToBattleMono::VSFriend>);

static constexpr int FirstTeam = 1;

// A random one of "1|2|3"; 0 for a text without numbers.
static int OneOf(const std::string& list) {
    const auto ids = BaseData::SplitToInt32ListError(list, '|', 0);
    return ids.empty() ? 0 : ids[size_t(engine::ruleRandom.Int(0, int(ids.size())))];
}

static void TakeAlong(const teams::Heroes& heroes) {
    for (size_t slot = 0; slot < heroes.size(); ++slot)
        Session().m_myTeam[slot] = heroes[slot] ? BaseMono::GetHeroInfo(heroes[slot]) : nullptr;
}

// The scene changes when the battle's own screen starts to open; by then the screen that asked is gone.
static void HandOver(bool cleanUp) {
    Session().battleEnter = Tol::UISence;
    const auto opening = [cleanUp](Ref<GUIScreen>) {
        if (auto sounds = Tol::inst().soundManager) sounds->StopBgm();
        BaseMono::Notify(NotifyConst::LOADING_SHOW);
        BaseMono::Notify(NotifyConst::UI_ACTIVEMANUAL, {false});
        engine::Scene::Load(Tol::BattleSence);
        if (cleanUp) MemoryCallback::Instance()->CleanupMemory();
    };
    GUIScreenManager::ShowScreen(
        "battlePanel", [opening](Ref<GUIScreen> panel) { panel->Opening = opening; }, nullptr, true);
}

void GoToBattleMono::Start() {
    HOOK(this);
    using Answer = Tol::OnProccessRequestFinish;
    for (auto code :
         {OperationCode::CreateBattle, OperationCode::CreateBattle4FC, OperationCode::CreateBattle4SpaceBase})
        RegisterDataProccessCallBack(code, Answer::Of<&GoToBattleMono::CreateBattleBack>(this));
    RegisterDataProccessCallBack(OperationCode::CreateBattle4ExploreFloor,
                                 Answer::Of<&GoToBattleMono::CreateBattle4ExploreFloorBack>(this));
    const auto versus = [this](OperationCode code, const char* back) {
        RegisterDataProccessCallBack(code, {this, [this, back](Ptr<Request> request) {
                                                Session().m_battleBackGUI = back;
                                                CreateBatle4ExamBack(request);
                                            }});
    };
    versus(OperationCode::CreateBatle4Exam, "ExamPanel");
    versus(OperationCode::CreateBattle4Friend, "friendPanel");
}

// ---- requests

void GoToBattleMono::SendGoFight() {
    HOOK(this);
    const auto mission = m_mission();
    if (!mission || !Tol::inst().IsEquipOverload()) return;
    if (mission->chapter == chapter_ids::CallsForHelp)
        Send::CreateBattle4SpaceBase();
    else
        Send::CreateBattle(mission->chapter, mission->id);
}

void GoToBattleMono::JoinCVC() {
    HOOK(this);
    if (Session().m_examTimes == 0) return TextTips(ErrorCode::AdmissionIsInsufficient);
    Send::CreateBatle4Exam();
}

void GoToBattleMono::VSFriend(int64_t friendID) {
    HOOK(this, friendID);
    Send::CreateBatle4Friend(friendID);
}

// ---- the answers

void GoToBattleMono::CreateBattleBack(Ptr<Request> request) {
    HOOK(this, request);
    auto& player = *DataCenter::Instance();
    Session().chaosId = 0;
    if (const int mission = Session().missionID; player.IsTaskMission(mission))
        if (auto& task = Tol::inst().GetExcelData<TaskData>(player.OfferTaskId(mission)))
            Session().chaosId = OneOf(task->tollgateId);

    Setprot(teams::Fit(prot()));
    const teams::Heroes heroes = teams::Of(prot());
    TakeAlong(heroes);
    std::string members;
    for (size_t slot = 0; slot < heroes.size(); ++slot)
        if (heroes[slot]) members += Format(slot == 0 ? "{0}" : "|{0}", heroes[slot]);
    engine::Preferences::SetText(Format("TeamMember_Show{0}", DataCenter::UserId()), members);
    HandOver(true);
}

void GoToBattleMono::CreateBatle4ExamBack(Ptr<Request> request) {
    HOOK(this, request);
    auto& tol = Tol::inst();
    Session().missionID = request->Res->Int32_1;
    Session().chaosId = 0;

    auto& examChapter = tol.GetExcelData<ChapterData>(Tol::m_chapterCVCId);
    auto team = examChapter ? teams::Saved(examChapter->team) : nullptr;
    if (!team) team = teams::Saved(FirstTeam);
    if (!team) team = m_pTeam();
    Setm_pTeam(teams::Fit(team));
    m_teamIds = teams::Of(m_pTeam());
    TakeAlong(m_teamIds);

    // The player's belt decides where an exam takes place.
    const auto mission = m_mission();
    const auto chapter = mission ? tol.GetExcelData<ChapterData>(mission->chapter) : nullptr;
    const bool duel = chapter && chapter->Is(ChapterType::FriendChallenge2);
    if (const auto rank = m_exam(); rank && !duel)
        if (const auto rows = tol.GetExcelDic<ExaminationData>())
            for (auto& [id, row] : *rows) {
                if (row->group != int(rank->Belt)) continue;
                if (const int chosen = OneOf(row->missonId)) Session().missionID = chosen;
                break;
            }

    SetEnemyHero(request);
    Session().battleEnter = Tol::UISence;
    if (engine::Scene::Active().Name() != Tol::UISence) engine::Scene::Load(Tol::UISence);
    GUIScreenManager::ShowScreen("ExamLoadingPanel", {}, nullptr, true);
}

void GoToBattleMono::SetEnemyHero(Ptr<Request> request) {
    HOOK(this, request);
    auto& tol = Tol::inst();
    const auto rival = request->Res->Rival;
    Session().m_rival = rival;
    Session().m_enemyTeam = {};
    if (!rival) return;

    EquipDic equips;
    for (auto& [key, piece] : rival->Equips)
        if (piece) equips[key] = std::make_shared<EquipInfo>(*piece);
    WeaponDic weapons;
    for (auto& [id, record] : rival->Weapons)
        if (auto& row = tol.dataManager.TryGet<WeaponData>(id); row && record) {
            auto weapon = std::make_shared<WeaponInfo>(row, record->Level, record->SkillLevel);
            weapon->Refresh(*record);
            weapons[weapon->Id] = weapon;
        }

    for (size_t slot = 0; slot < std::min(rival->HeroLocs.size(), Session().m_enemyTeam.size()); ++slot) {
        const int id = rival->HeroLocs[slot];
        const auto record = id && rival->Heros.contains(id) ? rival->Heros.at(id) : nullptr;
        const auto actor = record ? tol.dataManager.TryGet<ActorData>(record->Id) : nullptr;
        if (!actor) continue;
        auto hero = std::make_shared<HeroInfo>(actor);
        hero->InitHero(record);
        hero->FinalUpgradeHero(&equips, &weapons);
        hero->UpdateAIStrategy(record->Strategy);
        Session().m_enemyTeam[slot] = hero;
    }
}

void GoToBattleMono::CreateBattle4ExploreFloorBack(Ptr<Request> request) {
    HOOK(this, request);
    Session().chaosId = 0;
    HandOver(false);
}

// ---- the session's data

Ptr<MissionData> GoToBattleMono::m_mission() const {
    HOOK_RETURN(this);
    return Tol::inst().GetExcelData<MissionData>(Session().missionID);
}

Ptr<ProtoTeam> GoToBattleMono::prot() const {
    HOOK_RETURN(this);
    return Session().m_protoTeam;
}

void GoToBattleMono::Setprot(Ptr<ProtoTeam> team) {
    HOOK(this, team);
    Session().m_protoTeam = std::move(team);
}

Ptr<ProtoTeam> GoToBattleMono::m_pTeam() const {
    HOOK_RETURN(this);
    return prot();
}

void GoToBattleMono::Setm_pTeam(Ptr<ProtoTeam> team) {
    HOOK(this, team);
    Setprot(std::move(team));
}

Ptr<ProtoRival> GoToBattleMono::m_rival() const {
    HOOK_RETURN(this);
    const auto& told = Session().m_examReq;
    return told && told->Res ? told->Res->Rival : nullptr;
}

Ptr<ProtoRank> GoToBattleMono::m_exam() const {
    HOOK_RETURN(this);
    const auto& told = Session().m_examReq;
    return told && told->Res ? told->Res->Exam : nullptr;
}
