#include "game/screens/campaign/ReadyMono.h"

#include "engine/io/Json.h"
#include "engine/picture/Camera.h"
#include "game/assets/loading/PreLoad.h"
#include "game/battle/view/BattleCenter.h"
#include "game/config/Settings.h"
#include "game/data/DataCache.h"
#include "game/data/UserInfo.h"
#include "game/facade/BaseExtensions.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/extensions/ScreenExtensions.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/Request.h"
#include "game/net/web/HttpRequest.h"
#include "game/net/web/Responses.h"
#include "game/net/web/ServerConst.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/campaign/Chapters.h"
#include "game/screens/campaign/GoToBattleMono.h"
#include "game/screens/campaign/Teams.h"
#include "game/screens/items/EquipItemMono.h"
#include "game/ui/kit/Numbered.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/stack/GUIScreenManager.h"

SCREEN(ReadyMono,
       KEEPS(ReadyMono, m_backNode, l_camera, teamid, m_totalLevel, m_nameDownPos, m_selfOrder, m_enemyOrder,
             m_myModels, m_enemyModels, m_myShowEffs, m_enemyShowEffs, myNameStyles, enemyNameStyles, enemylist));

static constexpr int SoManyWin = 80110076;
static constexpr int Easy = 80110072, Careful = 80110073, Hard = 80110074, TooHard = 80110075;
static constexpr int ShownMedals = 6;
static constexpr float TeamsComeIn = 0.5f; // seconds

std::vector<std::string> ReadyMono::PreloadAssets() const {
    HOOK_RETURN(this);
    return {ReadybackgroundNode::Asset, "eff1_heroaura1", "eff1_foecircle"};
}

void ReadyMono::PreloadAssetComplete() {
    HOOK(this);
    Screen::PreloadAssetComplete();
    n.obj_nameParent.hide();
    Init();
}

void ReadyMono::OnOpening() {
    HOOK(this);
    Screen::OnOpening();
    n.obj_nameParent.show();
}

void ReadyMono::OnOpened() {
    HOOK(this);
    Screen::OnOpened();
    StartRoutineSafeExt(LoadBattle());
}

void ReadyMono::OnDestroy() {
    HOOK(this);
    if (battle_) battle_->Unload(); // its assets stay loaded for a second, so that the battle can use them
    if (m_backNode) Destroy(&m_backNode->Owner());
    Screen::OnDestroy();
}

// ---- the mission

void ReadyMono::Init() {
    HOOK(this);
    m_backNode = &BaseNode::Of<ReadybackgroundNode>(*AddChildSync(ReadybackgroundNode::Asset));
    l_camera = m_backNode->maincam.SceneObject()->Get<engine::Camera>();
    l_camera->Owner().GetOrAdd<TolvanEngine::ScaleCamera>();
    Owner().GetOrAdd<GoToBattleMono>();

    const auto mission = sectiondata();
    if (!mission) return;
    if (auto& chapter = Tol::inst().GetExcelData<ChapterData>(mission->chapter)) teamid = chapter->team;
    n.lbl_sectiontitle.text(chapters::Title(*mission, "  "));
    StartRoutineSafeExt(FitTitle());
    RefreshBtnState();

    n.btn_teamConfig.click([this] { OpenBattleTeamPanel(); });
    n.btn_startbattle.click([this] { ClickEnterBattle(); });
    n.btn_achievementDetail.click([this] { ClickAchievementDetail(); });
    UIEventListener::Get(*n.spr_missionTips.SceneObject(), settings::MissionHintSwitch, false);
    reply(OperationCode::SaveTeam, [this](auto request) { SaveTeamBack(request); });
    reply(OperationCode::GetTeams, [this](auto request) { GetTeamBack(request); });
    // A team that the server hasn't saved can go to battle all the same.
    on(NotifyConst::OPERATION_REQUEST_ERROR, [this](const Value::List& args) {
        if (args.at(0).To<Ptr<Request>>()->Res->OpCode == OperationCode::SaveTeam) SetTeamMembers();
    });
    on(NotifyConst::UI_UPDATEMANUEL, [this](auto&) { RefreshBtnState(); });
    RegisterHttpRequestCallBack(ServerConst::API_SECTION_RANK,
                                Tol::OnHttpRequestFinish::Of<&ReadyMono::BackSectionRank>(this));

    ShowEnemyWig();
    ShowAchieves();
    SetDropGrid();
    GetTeamBack(nullptr);
    n.btn_startbattle_gray.show(!BaseExtensions::IsOpenChapter(mission->chapter) || !IsSectionOpening(mission->id));
}

Routine ReadyMono::FitTitle() {
    HOOK_ROUTINE(this);
    co_await EndOfFrame();
    n.spr_sectiontitle.UIRect()->SetSizeDelta({n.lbl_sectiontitle.UIRect()->Size().x + 70, 76});
}

Routine ReadyMono::LoadBattle() {
    HOOK_ROUTINE(this);
    co_await Seconds(TeamsComeIn);
    if (!battle_) battle_ = std::make_shared<PreLoad>(this);
    for (auto& name : BattleCenter::UsualAssets()) battle_->AddPreLoadName(name);
    for (const char* name : {"spr_buff_icon", "TerrainItem"}) battle_->AddPreLoadName(name);
    if (const auto mission = sectiondata()) battle_->AddPreLoadName(mission->backGround);
    for (int hero : teams::Of(prot()))
        for (auto& name : BattleCenter::AssetsOfHero(hero)) battle_->AddPreLoadName(name);
    battle_->StartPerLoad({});
}

void ReadyMono::RefreshBtnState() {
    HOOK(this);
    auto& player = *DataCenter::Instance();
    const auto mission = sectiondata();
    const int cost = player.IsTaskMission(mission->id) ? 0 : mission->consume;
    n.lbl_cost.text(player.User->Energy() < cost ? "<color=#ff5039>{0}</color>" : "{0}", cost);
}

void ReadyMono::ShowAchieves() {
    HOOK(this);
    const auto mission = sectiondata();
    const int count = mission->challengeIds.empty() ? 0 : chapters::Stars(*mission);
    n.btn_achievementDetail.show(count > 0);
    for (int i = 0; i < ShownMedals; ++i)
        Part("spr_achievement_{0}", i).show(i < count).sprite(chapters::Medal(mission->id, i));
}

void ReadyMono::SetDropGrid() {
    HOOK(this);
    int place = 0;
    const auto add = [&](int id) {
        return EquipItemShow(n.obj_dropitemgrid.SceneObject().get(), id, 0, true, false, {}, false, place++);
    };
    for (auto& [at, id] : BaseData::SplitToInt32List(sectiondata()->partPreview, '|'))
        if (const auto icon = add(id)) icon->ShowTopTips(words::FromParts);
    for (auto& [at, id] : BaseData::SplitToInt32List(sectiondata()->preview, '|')) add(id);
}

void ReadyMono::BackSectionRank(Ptr<HttpRequest> request) {
    HOOK(this, request);
    Response_API_SECTION_RANK told;
    if (request->isError() || !engine::FromJson(request->text(), told)) {
        n.spr_missionTips.hide();
        return;
    }
    float rate = 0;
    if (!engine::TryParse(told.Rate, rate)) rate = 0;

    struct Hint {
        int word;
        const char* colour;
    };
    static constexpr Hint hints[] = {{Easy, "#00ff30"}, {Careful, "#ffb400"}, {Hard, "#f600ff"}, {TooHard, "#ff0909"}};
    const int kind = rate >= 80 ? 0 : rate >= 50 ? 1 : rate >= 30 ? 2 : 3;
    const bool known = rate != 0;
    n.spr_missionTips.spriteNow(Format("missionTips_{0}", kind));
    n.lbl_title.text(known ? Tol::inst().Word(hints[kind].word) : "???");
    n.lbl_perdesc.text(SoManyWin, told.LowerLimit, told.UpperLimit,
                       Format("<color={0}>{1}</color>", hints[kind].colour, known ? told.Rate + "%" : "???"));
}

// ---- buttons

void ReadyMono::ClickEnterBattle() {
    HOOK(this);
    const auto mission = sectiondata();
    if (const int days = chapters::DaysToOpening(*chapters::Record(mission->chapter)))
        return tips(chapters::OpensInDays, days);
    if (!BaseExtensions::IsOpenChapter(mission->chapter))
        return Notify(NotifyConst::TIPS_CONDITION, {mission->chapter});
    if (!IsSectionOpening(mission->id)) return Notify(NotifyConst::TIPS_CONDITION, {mission->id});
    if (!teams::Saved(teamid)) { // the server refused to save it; without a saved team nobody gains experience
        const auto [first, second, third, fourth] = teams::Of(prot());
        if (const auto request = send::SaveTeam(teamid, first, second, third, fourth)) request->IsQuiet = true;
    }
    Owner().Send("SendGoFight");
}

void ReadyMono::OpenBattleTeamPanel() {
    HOOK(this);
    Session().SaveBackGUI("LineUpPanel", Info.asset);
    GUIScreenManager::ShowScreen("LineUpPanel", {}, this);
}

void ReadyMono::ClickAchievementDetail() {
    HOOK(this);
    open("BattleChallengePanel", std::to_string(Session().missionID));
}

void ReadyMono::OnClickClose() {
    HOOK(this);
    if (!Session().m_battleBackGUI.empty())
        return GUIScreenManager::ShowScreen(std::exchange(Session().m_battleBackGUI, ""), {}, this);
    const Action<> close{this, [this] { CloseThis(); }};
    if (const Action<> back = std::exchange(Session().m_backAction, {})) {
        back();
        close();
    } else if (const auto mission = sectiondata())
        Tol::inst().m_extensions().OpenSection(mission->chapter, close);
    else
        BackLastResName();
}

// ---- the session's data

Ptr<MissionData> ReadyMono::sectiondata() const {
    HOOK_RETURN(this);
    return Tol::inst().GetExcelData<MissionData>(Session().missionID);
}

Ptr<teams::ProtoTeam> ReadyMono::prot() const {
    HOOK_RETURN(this);
    return Session().m_protoTeam;
}

void ReadyMono::Setprot(Ptr<teams::ProtoTeam> team) {
    HOOK(this, team);
    Session().m_protoTeam = std::move(team);
}

const UINode& ReadyMono::Part(std::string_view name, int number) {
    return Numbered(*GetNode<ReadypanelNode>(), name, number);
}
