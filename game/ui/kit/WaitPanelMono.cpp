#include "game/ui/kit/WaitPanelMono.h"

#include "engine/base/Random.h"
#include "engine/base/Strings.h"
#include "engine/service/PaidOrders.h"
#include "game/config/Settings.h"
#include "game/config/rows/TextRows.h"
#include "game/data/DataCenter.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/net/CSBehaviour.h"
#include "game/net/NetworkCenter.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/web/HttpRequestManager.h"
#include "game/platform/channels/SDKManager.h"
#include "game/ui/stack/GUIScreenManager.h"

SCREEN(WaitPanelMono, KEEPS(WaitPanelMono, isNet, ForceNetShow, CacheNetShow, m_isOpenLoading, NetShowDelayTime,
                            ResLoadCount, NetAnimRoutine, ResLoadRoutine));

template <auto Handler> static Tol::NotifyDelegate Calls(WaitPanelMono* panel) {
    return Tol::NotifyDelegate::Of<Handler>(panel);
}

void WaitPanelMono::RegisterCallBack() {
    HOOK(this);
    LoadShow();
    WaitHideNotify();
    on(NotifyConst::WAIT_SHOW, Calls<&WaitPanelMono::WaitShowNotify>(this));
    on(NotifyConst::WAIT_HIDE, Calls<&WaitPanelMono::WaitHideNotify>(this));
    on(NotifyConst::LOADING_SHOW, Calls<&WaitPanelMono::LoadShow>(this));
    on(NotifyConst::LOADING_HIDE, Calls<&WaitPanelMono::LoadHide>(this));
    on(NotifyConst::RES_LOADING_SHOW, Calls<&WaitPanelMono::ResLoadShow>(this));
    on(NotifyConst::RES_LOADING_HIDE, Calls<&WaitPanelMono::ResLoadHide>(this));
    on(NotifyConst::SHOW_CHARGE_START, Calls<&WaitPanelMono::OnChargeStart>(this));
    on(NotifyConst::SHOW_CHARGE_END, Calls<&WaitPanelMono::OnChargeEnd>(this));
    on(NotifyConst::TIPS_CHARGE_FAILED, Calls<&WaitPanelMono::OnChargeFaild>(this));
    on(NotifyConst::TIPS_CHARGE_SUCCESS, Calls<&WaitPanelMono::OnChargeSucess>(this));
}

static bool Shown(const UINode& widget) { return widget && widget.SceneObject()->Active(); }

bool WaitPanelMono::IsWaitActive() const {
    HOOK_RETURN(this);
    return Shown(n.wait_mask) || Shown(n.spr_loading) || Shown(n.net_loading) || Shown(n.res_Loading);
}

void WaitPanelMono::WaitShowNotify(const Value::List& args) {
    HOOK(this, args);
    n.wait_mask.show();
}

void WaitPanelMono::WaitHideNotify(const Value::List& args) {
    HOOK(this, args);
    n.wait_mask.hide();
}

// ---- between two scenes

static std::vector<std::string> ListOf(int setting) {
    auto& row = Tol::inst().dataManager.TryGet<SysconfData>(setting);
    return row ? BaseData::SplitToStringList(row->value, '|') : std::vector<std::string>();
}
static std::string OneOf(const std::vector<std::string>& list) {
    return list.empty() ? "" : list[size_t(engine::effectRandom.Int(0, int(list.size())))];
}

// There are more tips as the player gets further.
static std::vector<std::string> LoadingTips() {
    static constexpr struct {
        int setting, chapter;
    } more[] = {{settings::LoadingTipsOfChapter2, 20002000},
                {settings::LoadingTipsOfChapter5, 20005000},
                {settings::LoadingTipsOfChapter7, 20007000}};
    auto tips = ListOf(settings::LoadingTips);
    if (!DataCenter::hasInstance()) return tips;
    for (auto& [setting, chapter] : more)
        if (DataCenter::Instance()->Chapters.contains(chapter))
            for (auto& tip : ListOf(setting)) tips.push_back(tip);
    return tips;
}

void WaitPanelMono::LoadShow(const Value::List& args) {
    HOOK(this, args);
    if (std::exchange(m_isOpenLoading, true)) return; // the picture and the tip stay until the whole wait is over
    n.spr_loading.show();
    if (const std::string picture = OneOf(ListOf(settings::LoadingPictures)); !picture.empty()) {
        n.spr_loading.spriteNow(picture);
        for (auto* side : {&n.spr_loading_left, &n.spr_loading_right}) side->spriteNow(picture + "_sides");
    }
    n.lbl_loadTips.text(engine::ToInt(OneOf(LoadingTips())));
    CheckResLoad();
}

void WaitPanelMono::LoadHide(const Value::List& args) {
    HOOK(this, args);
    n.spr_loading.hide();
    if (std::exchange(m_isOpenLoading, false)) CheckResLoad();
}

// ---- screens being loaded

void WaitPanelMono::ResLoadShow(const Value::List& args) {
    HOOK(this, args);
    ++ResLoadCount;
    CheckResLoad();
}

void WaitPanelMono::ResLoadHide(const Value::List& args) {
    HOOK(this, args);
    if (--ResLoadCount >= 1) return;
    ResLoadCount = 0;
    CheckResLoad();
}

void WaitPanelMono::CheckResLoad() {
    HOOK(this);
    n.res_Loading.show(IsResLoadShow());
    if (!IsResLoadShow()) {
        std::exchange(ResLoadRoutine, {}).Stop();
        n.res_loading_eff.hide();
    } else if (!ResLoadRoutine)
        ResLoadRoutine = StartRoutineSafeExt(ShowResLoad());
}

Routine WaitPanelMono::ShowResLoad() {
    HOOK_ROUTINE(this);
    co_await EndOfFrame();
    n.res_Loading.show(IsResLoadShow());
    n.res_loading_eff.show(IsResLoadShow());
}

// ---- the servers and the channel

bool WaitPanelMono::AwaitsAnswer() {
    return (CSBehaviour::hasInstance() && CSBehaviour::Instance()->isRequesting()) ||
           (HttpRequestManager::hasInstance() && HttpRequestManager::Instance()->isWorking()) ||
           (SDKManager::hasInstance() && SDKManager::Instance()->isLoading());
}

void WaitPanelMono::Update() {
    HOOK(this);
    GUIScreen::Update();
    isNet = ForceNetShow || AwaitsAnswer();
    if (isNet == CacheNetShow) return;
    CacheNetShow = isNet;
    if (isNet)
        NetShow();
    else
        NetHide();
}

void WaitPanelMono::NetShow() {
    HOOK(this);
    isNet = true;
    ShowNetWait(true);
}

void WaitPanelMono::NetHide() {
    HOOK(this);
    isNet = false;
    ShowNetWait(false);
}

void WaitPanelMono::ShowNetWait(bool isShow) {
    HOOK(this, isShow);
    if (isShow && Shown(n.net_loading)) return;
    n.net_loading.show(isShow);
    if (!isShow) {
        std::exchange(NetAnimRoutine, {}).Stop();
        n.net_loading_eff.hide();
    } else if (!NetAnimRoutine)
        NetAnimRoutine = StartRoutineSafeExt(ShowNetAnim(NetShowDelayTime));
}

Routine WaitPanelMono::ShowNetAnim(float delay) {
    HOOK_ROUTINE(this, delay);
    if (delay > 0) co_await engine::RealSeconds(delay);
    n.net_loading_eff.show();
}

void WaitPanelMono::OnChargeStart(const Value::List& args) {
    HOOK(this, args);
    const bool waits = SDKManager::Instance()->isWaitServer();
    engine::LogInfo("OnChargeStart {0}", waits ? "True" : "False");
    if (!waits) return;
    ForceNetShow = true;
    NetShowDelayTime = 0;
}

void WaitPanelMono::OnChargePaid() {
    HOOK(this);
    if (!ForceNetShow) return; // nothing to wait for: the server may already have delivered
    // A server that has restarted since doesn't know this session, and sends nothing until the client does.
    if (const auto session = CSBehaviour::Instance()->m_NetworkCenter) send::Ping(*session);
    goods_ = StartRoutineSafeExt(AwaitGoods());
}

// A delivery that was missed comes with the next heartbeat. After that the player has waited long enough.
Routine WaitPanelMono::AwaitGoods() {
    HOOK_ROUTINE(this);
    co_await engine::RealSeconds(float(CSBehaviour::NetworkCenter::HEARTBEAT) + 5);
    tips(words::PurchaseOnItsWay);
    ChargeOver("OnChargeLate");
}

bool WaitPanelMono::AwaitsGoods() {
    HOOK_RETURN();
    const auto* panel = dynamic_cast<WaitPanelMono*>(GUIScreenManager::GetScreenFromName(Info.asset).get());
    return panel && panel->ForceNetShow && (!panel->goods_.Done() || engine::PaidOrders::AnyLeft());
}

void WaitPanelMono::ChargeOver(const char* how) {
    goods_.Stop();
    ForceNetShow = false;
    NetShowDelayTime = 1;
    engine::LogInfo("{0}", how);
}

void WaitPanelMono::OnChargeEnd(const Value::List& args) {
    HOOK(this, args);
    ChargeOver("OnChargeEnd");
}

void WaitPanelMono::OnChargeFaild(const Value::List& args) {
    HOOK(this, args);
    ChargeOver("OnChargeFaild");
}

void WaitPanelMono::OnChargeSucess(const Value::List& args) {
    HOOK(this, args);
    ChargeOver("OnChargeSucess");
}

bool WaitPanelMono::ManualClose() const {
    HOOK_RETURN(this);
    return true;
}

bool WaitPanelMono::isCheckTopShow() const {
    HOOK_RETURN(this);
    return false;
}

bool WaitPanelMono::IsResLoadShow() const {
    HOOK_RETURN(this);
    return ResLoadCount >= 1 || m_isOpenLoading;
}
