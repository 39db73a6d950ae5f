#include "game/screens/explore/ExploreMainPanelMono.h"

#include "engine/input/EventTrigger.h"
#include "engine/input/PointerEvent.h"
#include "engine/io/Preferences.h"
#include "engine/picture/Camera.h"
#include "game/config/Settings.h"
#include "game/config/TextList.h"
#include "game/config/rows/ActivityRows.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/ModeRows.h"
#include "game/config/rows/TextRows.h"
#include "game/data/DataCache.h"
#include "game/data/HeroInfo.h"
#include "game/facade/CommonWords.h"
#include "game/facade/Crystals.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/Constants.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/Request.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/SocialRecords.h"
#include "game/screens/campaign/GoToBattleMono.h"
#include "game/screens/campaign/Teams.h"
#include "game/ui/kit/MenuPanelMono.h"
#include "game/ui/kit/Numbered.h"
#include "game/ui/stack/GUIScreenManager.h"

using Tolvan::W5::Common::ExploreFloorState;
using Ticket = ExploreMainPanelMono::Ticket;

SCREEN(ExploreMainPanelMono,
       KEEPS(ExploreMainPanelMono, m_ticketsSec, m_ticketsTh, currentIndex, m_playHeroID, m_nextTeamIndex, m_heroInfos,
             m_myTeam, m_team, m_ui_box, m_enemyModels, m_chooseEff, m_chooseEff_before, m_ui_eff_play, enemylist,
             m_loadingModelNum, l_camera, m_backNode, m_showChooseCoroutine, m_pointEventData, downIndex, _trans,
             _vec3TargetScreenSpace, _vec3MouseScreenSpace, _vec3Offset, _vec3TargetWorldSpace, m_selfModels,
             m_selfHalo, m_enemyHalo));

using enum ExplorerandomData::Type;

static constexpr int FreeEntries = 80432102, EnterForFree = 80432104, TicketPrice = 80432110, EnterFor = 80432112;
static constexpr int ChooseFirst = 80432114, FoundOnFloor = 80432117, DeepestFloor = 80432119;
static constexpr int RefreshFor = 80432121, NotEnough = 80432123, RecruitWaits = 80432125;
static constexpr int FirstRewardEvent = 75000034;

static Ticket PriceOf(const std::string& text) { // "item*count"
    return {Lenient::Part<int>(text, 0, '*'), Lenient::Part<int>(text, 1, '*')};
}

static Ticket TicketOf(int setting) {
    auto& row = Tol::inst().GetExcelData<SysconfData>(setting);
    return row ? PriceOf(row->value) : Ticket{};
}

static bool CanPay(Ticket price) { return DataCenter::Instance()->GetXCount(price.item, false) >= price.count; }

// ---- life cycle

void ExploreMainPanelMono::RegisterCallBack() {
    HOOK(this);
    m_ticketsSec = TicketOf(settings::ExploreTicket);
    m_ticketsTh = TicketOf(settings::SecondExploreTicket);
    m_team = engine::New<ProtoTeam>({});
}

void ExploreMainPanelMono::Start() {
    HOOK(this);
    Owner().GetOrAdd<GoToBattleMono>();
    reply(OperationCode::ExploreFloorEnter, [this](auto request) { ExploreFloorEnterBack(request); });
    reply(OperationCode::ExploreFloorChoose, [this](auto request) { ExploreFloorChooseBack(request); });
    reply(OperationCode::ExploreFloorRefresh, [this](auto request) { ExploreFloorChooseBack(request); });
    reply(OperationCode::ExploreFloorReward, [this](auto request) { ExploreFloorRewardBack(request); });
    reply(OperationCode::ExploreFloorSwapLocation, [this](auto request) { ExploreFloorSwapLocationBack(request); });
    on(NotifyConst::UI_REWARD_CLOSE, [this](auto&) {
        if (std::exchange(showsReward_, false)) ResetBackHome(); // other rewards may be shown over this screen
    });
    on(NotifyConst::OPERATION_REQUEST_ERROR,
       [this](const Value::List& args) { SwapRefused(*args.at(0).To<Ptr<Request>>()); });

    n.btn_refresh.click([this] { OnClickRefresh(); });
    n.btn_confirm.click([this] { OnClickConfirmOption(); });
    n.btn_GoToBattle.click([this] { OnGotoBattle(); });

    using Self = ExploreMainPanelMono;
    using Handler = Action<engine::PointerEvent&>;
    auto& stage = n.spr_dragRange.SceneObject()->GetOrAdd<engine::EventTrigger>();
    stage.Add(engine::PointerKind::Down, Handler::Of<&Self::OnPointerDownDelegate>(this));
    stage.Add(engine::PointerKind::BeginDrag, Handler::Of<&Self::OnPointerBeginDragDelegate>(this));
    stage.Add(engine::PointerKind::Drag, Handler::Of<&Self::OnPointerDragDelegate>(this));
    stage.Add(engine::PointerKind::Up, Handler::Of<&Self::OnPointerEndDelegate>(this));
}

std::vector<std::string> ExploreMainPanelMono::PreloadAssets() const {
    HOOK_RETURN(this);
    return {ExplorebackgroundNode::Asset,
            "eff1_heroaura1",
            "eff1_heroaura2",
            "eff1_heroaura3",
            "eff1_foecircle",
            "ui_eff_herolvup"};
}

void ExploreMainPanelMono::PreloadAssetComplete() {
    HOOK(this);
    Screen::PreloadAssetComplete();
    UpdateExploreHeroInfo();
    InitBackGround();
    ActiveShowManage();
    RefreshSelfHero();
}

void ExploreMainPanelMono::OnOpening() {
    HOOK(this);
    Screen::OnOpening();
    Notify(NotifyConst::LOADING_HIDE);
    StartRoutineSafeExt(PlayUIOpenEff());
    if (auto* menu = MenuPanel()) menu->SetMenuShow(Tol::EnergyId, m_ticketsSec.item, m_ticketsTh.item);
}

void ExploreMainPanelMono::OnClickClose() {
    HOOK(this);
    GUIScreenManager::ShowScreen("HomePanel", {}, this);
    Screen::OnClickClose();
}

void ExploreMainPanelMono::OnDestroy() {
    HOOK(this);
    if (menuHidden_ && !isQuiting()) ShowMenu(true); // the screen was closed while the gate was moving
    Screen::OnDestroy();
    if (m_backNode) Destroy(&m_backNode->Owner());
}

// ---- the state of the run

const ExploreMainPanelMono::ProtoExploreFloor& ExploreMainPanelMono::Run() {
    static const ProtoExploreFloor none;
    const auto& run = DataCenter::Instance()->exploreFloor;
    return run ? *run : none;
}

const UINode& ExploreMainPanelMono::Numbered(std::string_view name, int number) {
    return ::Numbered(*GetNode<ExploremainpanelNode>(), name, number);
}

void ExploreMainPanelMono::ActiveShowManage() {
    HOOK(this);
    CheckIndex();
    const int state = Run().Status;
    n.start.show(state == ExploreFloorState::Init);
    n.leftSelf.show(state != ExploreFloorState::Init);
    n.goon.show(state != ExploreFloorState::Init);
    n.rightChoose.show(state == ExploreFloorState::Selection);
    n.PreRewardShow.show(state == ExploreFloorState::Selection);
    n.rightEnemy.show(state == ExploreFloorState::PreFight);
    n.Reward.show(state == ExploreFloorState::Reward);
    switch (state) {
    case ExploreFloorState::Init: ShowStart(); break;
    case ExploreFloorState::Selection:
        ShowChoose();
        RefreshPreReward();
        break;
    case ExploreFloorState::PreFight:
        n.obj_info.show();
        RefreshEnemy();
        break;
    case ExploreFloorState::Reward:
        RefreshEnemy();
        ShowReward();
        break;
    }
}

void ExploreMainPanelMono::CheckIndex() {
    HOOK(this);
    auto& heroes = Run().Heros;
    m_nextTeamIndex = -1;
    for (int slot = Slots - 1; slot >= 0; --slot)
        if (!heroes.contains(slot) || !heroes.at(slot)) m_nextTeamIndex = slot;
}

void ExploreMainPanelMono::UpdateExploreHeroInfo() {
    HOOK(this);
    m_myTeam = {};
    for (auto& [slot, record] : Run().Heros) {
        const auto actor = record ? Tol::inst().GetExcelData<ActorData>(record->HeroID) : nullptr;
        if (!actor) continue;
        auto& hero = m_heroInfos[actor->id];
        if (!hero) hero = std::make_shared<HeroInfo>(actor);
        hero->UpdateProtoFloorHero(record);
        hero->FinalUpgradeHero(nullptr, &DataCenter::Instance()->Weapons);
        if (slot >= 0 && slot < Slots) m_myTeam[slot] = hero;
    }
    HandOverTeam();
}

void ExploreMainPanelMono::HandOverTeam() {
    for (int slot = 0; slot < Slots; ++slot) teams::Place(*m_team, slot) = m_myTeam[slot] ? m_myTeam[slot]->Id : 0;
    Tol::inst().dataCache->m_protoTeam = m_team;
    Tol::inst().dataCache->m_myTeam = m_myTeam;
    CheckIndex();
}

// ---- the entry

void ExploreMainPanelMono::ShowStart() {
    HOOK(this);
    ResetLastCache();
    n.lbl_maxRecord.text(DeepestFloor, Run().MaxFloor);
    n.start_explore_actTips.show(DataCenter::Instance()->IsActivityTypeOpening(ActivitymainData::Exploration));
    const Ticket ticket = CanPay(m_ticketsSec) ? m_ticketsSec : m_ticketsTh;
    if (Run().Times >= 1)
        n.lbm_ticket.text(FreeEntries, std::to_string(Run().Times));
    else if (const auto item = Tol::inst().GetBaseData(ticket.item))
        n.lbm_ticket.text(TicketPrice, item->icon, ticket.count);
    n.btn_ok.click([this] { OnClickTicket(); });
}

void ExploreMainPanelMono::OnClickTicket() {
    HOOK(this);
    if (Run().Status != ExploreFloorState::Init) return;
    const Action<> enter{this, [this] { StartExplore(); }};
    if (Run().Times >= 1) return ask(EnterForFree, enter);
    for (const Ticket ticket : {m_ticketsSec, m_ticketsTh})
        if (const auto item = Tol::inst().GetBaseData(ticket.item); item && CanPay(ticket))
            return ask(EnterFor, enter, item->NameByQualityWord(), ticket.count);
    const auto toShop = [this] {
        SaveBackResName("ShopNewPanel", false);
        GUIScreenManager::ShowScreen("ShopNewPanel", {}, nullptr, true);
    };
    AskForCrystals({this, toShop});
}

void ExploreMainPanelMono::StartExplore() {
    HOOK(this);
    send::ExploreFloorEnter();
}

// ---- choices

int ExploreMainPanelMono::TypeOf(const ProtoExploreFloorOption& option) {
    auto& row = Tol::inst().GetExcelData<ExplorerandomData>(option.ID);
    return row ? row->type : 0;
}

bool ExploreMainPanelMono::OffersRecruit() {
    return std::ranges::any_of(Run().Options, [](auto& option) { return TypeOf(*option) == Recruit; });
}

Ptr<CostData> ExploreMainPanelMono::RefreshCost() {
    if (const auto rows = Tol::inst().GetExcelDic<CostData>())
        for (auto& [id, row] : *rows)
            if (row->times == Run().RefreshTimes) return row;
    return nullptr;
}

void ExploreMainPanelMono::RefreshBtnRefreshState() {
    HOOK(this);
    if (OffersRecruit())
        BtnState(*n.btn_refresh.SceneObject(), false);
    else if (const auto cost = RefreshCost())
        BtnState(*n.btn_refresh.SceneObject(), !cost->exploreCost.empty());
}

void ExploreMainPanelMono::OnClickRefresh() {
    HOOK(this);
    if (OffersRecruit()) return tips(RecruitWaits);
    const auto cost = RefreshCost();
    if (!cost) return;
    if (cost->exploreCost.empty()) return tips(words::NoMoreRefreshes);
    const Ticket price = PriceOf(cost->exploreCost);
    const std::string name = Tol::inst().GetBaseData(price.item)->NameByWord();
    if (!CanPay(price)) return tips(NotEnough, name);
    const auto allowed = std::ranges::count_if(*Tol::inst().GetExcelDic<CostData>(),
                                               [](auto& entry) { return !entry.second->exploreCost.empty(); });
    const int owned = DataCenter::Instance()->GetXCount(price.item, false); // the bar above doesn't show it
    ask(RefreshFor, {this, [this] { ConfirmOKRefresh(); }}, price.count, name, Run().RefreshTimes, int(allowed), owned);
}

void ExploreMainPanelMono::ConfirmOKRefresh() {
    HOOK(this);
    ResetChoosetOption();
    send::ExploreFloorRefresh();
}

void ExploreMainPanelMono::OnClickConfirmOption() {
    HOOK(this);
    if (currentIndex == -1) return tips(ChooseFirst);
    send::ExploreFloorChoose(currentIndex);
}

void ExploreMainPanelMono::OnGotoBattle() {
    HOOK(this);
    send::CreateBattle4ExploreFloor();
}

// ---- the reward

void ExploreMainPanelMono::ShowReward() {
    HOOK(this);
    n.btn_backHome.color({0, 0, 0, 0.5f});
    n.tipsShow.show();
    n.lbl_rewardTopTips.show().text(FoundOnFloor, Run().Floor);

    const std::string told = Format("{0}_{1}", FirstRewardEvent, DataCenter::UserId());
    if (engine::Preferences::GetInt(told) == 0) {
        engine::Preferences::SetInt(told, 1);
        engine::Preferences::Save();
        Notify(NotifyConst::TRACK_EVENT, {FirstRewardEvent});
    }

    const auto floor = Run().ConfID >= 1 ? Tol::inst().GetExcelData<ExplorefloorData>(Run().ConfID) : nullptr;
    if (!floor) return;
    const auto offer = [this] { n.btn_rewardBox.show().click([this] { OnClickReward(); }); };
    const auto arrived = [this, offer](Ref<SceneObject> box, const Value::List&) {
        m_ui_box = box;
        box->GetTransform().SetLocalPosition({0, -80, 0});
        Setlayer(*box, LayerConst::UI);
        offer();
        PlayUISkeletonAni(box.get(), 0, "in1", false, "idle");
    };
    AddChild(floor->rewardShow, n.boxParent.SceneObject().get(), {this, arrived}, {}, {this, offer});
}

void ExploreMainPanelMono::OnClickReward() {
    HOOK(this);
    PlayUISkeletonAni(m_ui_box.get(), 0, "in2", true);
    send::ExploreFloorReward();
}

void ExploreMainPanelMono::ExploreFloorRewardBack(Ptr<Request> request) {
    HOOK(this, request);
    n.btn_rewardBox.hide();
    DestroyEnhance(std::exchange(m_ui_box, nullptr).get());
    n.tipsShow.hide();
    n.btn_backHome.color({0, 0, 0, 0});
    if (request->Res->ViewItems.empty()) return ResetBackHome();
    showsReward_ = true;
    Tol::inst().ShowReward(request->Res->ViewItems, true);
}
