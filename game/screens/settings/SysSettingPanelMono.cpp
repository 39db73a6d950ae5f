// The tabs, the services and the account.
#include "game/screens/settings/SysSettingPanelMono.h"

#include "engine/base/DateTime.h"
#include "engine/io/Preferences.h"
#include "engine/service/Community.h"
#include "game/config/Settings.h"
#include "game/config/rows/TextRows.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/utils/Utils.h"
#include "game/net/wire/ErrorCode.h"
#include "game/platform/GameSetting.h"
#include "game/platform/channels/GamePotSDK.h"
#include "game/platform/channels/SDKManager.h"
#include "game/platform/login/LoginManager.h"
#include "game/screens/settings/QuestionPanelMono.h"
#include "game/ui/kit/LeftBtnGroupMono.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/stack/GUIScreenManager.h"

using Self = SysSettingPanelMono;
using Tolvan::W5::Common::ErrorCode;
using TolvanEngine::Utils::ApplicationUtils;

SCREEN(SysSettingPanelMono, KEEPS(SysSettingPanelMono, m_leftBtnGroup, m_demandOpenParam, isPCsettingDirty),
       Member<&Self::m_currentType>, Call<&Self::RefreshUI>, Call<&Self::OnFullscreenChanged>);

namespace {
enum Tab { Switches = 1, Services = 2, Account = 3, Stronger = 5, Display = 6 };
// Word ids
constexpr int SwitchesTab = 80250041, ServicesTab = 80250042, AccountTab = 80250045, StrongerTab = 80250048;
constexpr int DisplayTab = 80250062, AskLogOut = 80310188, AskLogOutAgain = 80310189;
constexpr int Linked = 80310193;

constexpr double SecondsBetweenQuestions = 3600;

bool IsInEdition(int setting) {
    auto* row = Tol::inst().dataManager.Find<SysconfData>(setting);
    return row && Tol::VersionOpen((*row)->versionOpen);
}

void ShowLink(const UINode& button, const UINode& label, int setting, SDKLoginType provider, int word, Action<> link) {
    const bool offered = Tol::inst().isSysconfOn(setting);
    const bool linked = offered && SDKManager::Instance()->isLink(provider);
    button.show(offered);
    label.text(linked ? Linked : word);
    if (linked)
        UIEventListener::Remove(*button.SceneObject());
    else
        button.click(std::move(link));
}
} // namespace

void SysSettingPanelMono::DemandOpen(const std::string& param) {
    HOOK(this, param);
    Screen::DemandOpen(param);
    m_demandOpenParam = param;
}

std::vector<std::string> SysSettingPanelMono::PreloadAssets() const {
    HOOK_RETURN(this);
    return {"LeftBtnGroup"};
}

void SysSettingPanelMono::PreloadAssetComplete() {
    HOOK(this);
    Screen::PreloadAssetComplete();
    BtnGroupSetting();
}

void SysSettingPanelMono::RegisterCallBack() {
    HOOK(this);
    Screen::RegisterCallBack();
    auto call = [this](void (Self::*handler)()) { return Action<>{this, [this, handler] { (this->*handler)(); }}; };
    auto pair = [&](const UINode& on, const UINode& off, void (Self::*flip)()) {
        on.click(call(flip));
        off.click(call(flip));
    };
    pair(n.btn_open_1, n.btn_close_1, &Self::OnClick1);
    pair(n.btn_open_2, n.btn_close_2, &Self::OnClick2);
    pair(n.btn_open_3, n.btn_close_3, &Self::OnClick3);
    pair(n.btn_open_4, n.btn_close_4, &Self::OnClick4);
    pair(n.btn_open_5, n.btn_close_5, &Self::OnClick5);
    pair(n.btn_open_6, n.btn_close_6, &Self::OnClick6);
    pair(n.btn_open_7, n.btn_close_7, &Self::OnClick7);
    pair(n.btn_open_8, n.btn_close_8, &Self::OnClick8);

    n.btn_type1.click(settings::NoticesSwitch, call(&Self::OnClickType1));
    n.btn_type2.click(settings::QuestionsSwitch, call(&Self::OnClickType2));
    n.btn_type3.click(settings::GiftCodesSwitch, call(&Self::OnClickType3));
    n.btn_type4.click(settings::LanguagesSwitch, call(&Self::OnClickType4));
    n.btn_type5.click(settings::CommunitySwitch, call(&Self::OnClickType5));
    n.btn_type6.click(settings::CouponsSwitch, call(&Self::OnClickType6));
    n.btn_type7.click(settings::FaqSwitch, call(&Self::OnClickType7));
    n.btn_type8.click(settings::ContactSwitch, call(&Self::OnClickType8));
    n.btn_type9.click(settings::VoicesSwitch, call(&Self::OnClickType9));

    n.btn_account1.click(settings::LogOutSwitch, call(&Self::OnClickAccount1));
    n.btn_account2.click(settings::AccountCentreSwitch, call(&Self::OnClickAccount2));
    n.btn_binding.click(call(&Self::OnClickBinding));
    n.btn_delAccount.click(settings::DeletionSwitch, call(&Self::OnClickDelAccount));

    n.btn_turn1.click(call(&Self::ClickTurnTo1));
    n.btn_turn2.click(call(&Self::ClickTurnTo2));
    n.btn_turn3.click(call(&Self::ClickTurnTo3));
    n.btn_turn4.click(call(&Self::ClickTurnTo4));
    n.btn_turn5.click(call(&Self::ClickTurnTo5));
    n.btn_turn6.click(call(&Self::ClickTurnTo6));
    n.btn_turn7.click(call(&Self::ClickTurnTo7));

    on(NotifyConst::UI_REFRESH, [this](auto&) { RefreshUI(); });
    on(NotifyConst::GAMEPOT_LINK_UPDATE, [this](auto&) { OnLinkupdate(); });
    RefreshUI();
}

void SysSettingPanelMono::Start() {
    HOOK(this);
    n.pcGroup.show(m_currentType == Display); // the tabs may exist before the first frame
    n.sys_94800042.show(IsInEdition(settings::FrameRateSwitch));
    n.sys_94800043.show(IsInEdition(settings::EnergyReminderSwitch));
    n.sys_94800044.show(IsInEdition(settings::EventRemindersSwitch));
}

void SysSettingPanelMono::OnClickClose() {
    HOOK(this);
    GUIScreenManager::ShowScreen("HomePanel", {}, this);
    Screen::OnClickClose();
}

void SysSettingPanelMono::OnClosing() {
    HOOK(this);
    Screen::OnClosing();
    if (!engine::Preferences::Save()) tips(words::NothingSaved); // once, not for each switch
}

// ---- the tabs

void SysSettingPanelMono::BtnGroupSetting() {
    HOOK(this);
    m_leftBtnGroup = &LeftBtnGroupMono::Of(*AddChildSync("LeftBtnGroup", n.leftBtnGroup_Parent.SceneObject().get()));
    const std::string wanted = std::exchange(m_demandOpenParam, "");
    LeftBtnGroupMono::Item first;
    auto add = [&](Tab tab, void (Self::*show)(), int word, int setting = 0) {
        const auto item = m_leftBtnGroup->AddEvent({this, [this, show](auto) { (this->*show)(); }}, word,
                                                   tab == Switches, false, setting);
        if (!first || wanted == Format("OnClickMenu{0}", int(tab))) first = item;
    };
    add(Switches, &Self::OnClickMenu1, SwitchesTab);
    add(Services, &Self::OnClickMenu2, ServicesTab);
    add(Account, &Self::OnClickMenu3, AccountTab, settings::AccountTabSwitch);
    add(Stronger, &Self::OnClickMenu5, StrongerTab);
    if (ApplicationUtils::IsStandAlone()) add(Display, &Self::OnClickMenu6, DisplayTab, settings::DisplayTabSwitch);
    m_leftBtnGroup->OnClickBtn(first->Owner());
}

bool SysSettingPanelMono::ShowTab(int tab) {
    if (std::exchange(m_currentType, tab) == tab) return false;
    n.SettingScrollView.show(tab == Switches);
    n.serverGroup.show(tab == Services);
    n.AccountGroup.show(tab == Account);
    n.turnToGroup.show(tab == Stronger);
    n.pcGroup.show(tab == Display && ApplicationUtils::IsStandAlone());
    return true;
}

void SysSettingPanelMono::OnClickMenu1() {
    HOOK(this, UIEventListener::Clicked());
    if (!ShowTab(Switches)) return;
    for (auto refresh : {&Self::Refresh1, &Self::Refresh2, &Self::Refresh3, &Self::Refresh4, &Self::Refresh5,
                         &Self::Refresh6, &Self::Refresh7, &Self::Refresh8})
        (this->*refresh)();
}

void SysSettingPanelMono::OnClickMenu2() {
    HOOK(this, UIEventListener::Clicked());
    ShowTab(Services);
}

void SysSettingPanelMono::OnClickMenu3() {
    HOOK(this, UIEventListener::Clicked());
    ShowTab(Account);
}

void SysSettingPanelMono::OnClickMenu5() {
    HOOK(this, UIEventListener::Clicked());
    ShowTab(Stronger);
}

void SysSettingPanelMono::OnClickMenu6() {
    HOOK(this, UIEventListener::Clicked());
    if (ShowTab(Display) && ApplicationUtils::IsStandAlone()) SetPCGroup();
}

// ---- the services

void SysSettingPanelMono::OnClickType1() {
    HOOK(this, UIEventListener::Clicked());
    SDKManager::Instance()->ShowNotice();
}

void SysSettingPanelMono::OnClickType2() {
    HOOK(this, UIEventListener::Clicked());
    if (Tol::BuildRetailConfirm(BuildRetail::English)) return Tol::inst().Show_QA_EN();
    engine::DateTime last;
    if (engine::TryParse(engine::Preferences::GetText(QuestionPanelMono::TimeKey), last.ticks) && last.ticks >= 0 &&
        engine::DateTime::Now().SecondsSince(last) < SecondsBetweenQuestions)
        return tips(ErrorCode::SubmitFull);
    open("QuestionPanel");
}

void SysSettingPanelMono::OnClickType3() {
    HOOK(this, UIEventListener::Clicked());
    open("ExchangePanel");
}

void SysSettingPanelMono::OnClickType4() {
    HOOK(this, UIEventListener::Clicked());
    open("LanguagePanel");
}

void SysSettingPanelMono::OnClickType5() {
    HOOK(this, UIEventListener::Clicked());
    engine::Community::Inst().executeHome();
}

void SysSettingPanelMono::OnClickType6() {
    HOOK(this, UIEventListener::Clicked());
    open("GiftCardPanel");
}

void SysSettingPanelMono::OnClickType7() {
    HOOK(this, UIEventListener::Clicked());
    GamePotSDK::Instance()->ShowFaq();
}

void SysSettingPanelMono::OnClickType8() {
    HOOK(this, UIEventListener::Clicked());
    Tol::inst().Show_QA_JP();
}

void SysSettingPanelMono::OnClickType9() {
    HOOK(this, UIEventListener::Clicked());
    open("CVPanel");
}

// ---- the account

void SysSettingPanelMono::RefreshUI() {
    HOOK(this);
    const Tol& game = Tol::inst();
    const bool isGuest = LoginManager::Instance()->UserInfo->isGuest;
    n.lbl_account2.text(isGuest ? words::KeepTheGame : words::AccountCentre);
    n.btn_binding.show(game.isSysconfOn(settings::BindingSwitch) && isGuest);
    n.kr_push.show(game.isSysconfOn(settings::PushSwitch));
    n.kr_push_night.show(game.isSysconfOn(settings::NightPushSwitch));
    if (Tol::BuildRetailConfirm(BuildRetail::Japan)) n.lbl_gamecenter.hide();
    ShowLink(n.btn_facebook, n.lbl_facebook, settings::FacebookSwitch, SDKLoginType::FACEBOOK, words::Facebook,
             Action<>::Of<&Self::OnClickFacebook>(this));
    ShowLink(n.btn_google, n.lbl_google, settings::GoogleSwitch, SDKLoginType::GOOGLE, words::Google,
             Action<>::Of<&Self::OnClickGoogle>(this));
    ShowLink(n.btn_gameCenter, n.lbl_gamecenter, settings::GameCenterSwitch, SDKLoginType::GAMECENTER,
             words::GameCenter, Action<>::Of<&Self::OnClickGameCenter>(this));
}

void SysSettingPanelMono::OnClickAccount1() {
    HOOK(this, UIEventListener::Clicked());
    ask(AskLogOut, [] { ask(AskLogOutAgain, [] { SDKManager::Instance()->LogOut(true); }); });
}

void SysSettingPanelMono::OnClickAccount2() {
    HOOK(this, UIEventListener::Clicked());
    SDKManager::Instance()->ShowUserCenter();
}

void SysSettingPanelMono::OnClickBinding() {
    HOOK(this, UIEventListener::Clicked());
    open("BindPanel_kr");
}

void SysSettingPanelMono::OnClickDelAccount() {
    HOOK(this, UIEventListener::Clicked());
    open("DelAccountPanel_kr");
}

void SysSettingPanelMono::OnClickFacebook() {
    HOOK(this, UIEventListener::Clicked());
    SDKManager::Instance()->Link(SDKLoginType::FACEBOOK);
}

void SysSettingPanelMono::OnClickGoogle() {
    HOOK(this, UIEventListener::Clicked());
    SDKManager::Instance()->Link(SDKLoginType::GOOGLE);
}

void SysSettingPanelMono::OnClickGameCenter() {
    HOOK(this, UIEventListener::Clicked());
    SDKManager::Instance()->Link(SDKLoginType::GAMECENTER);
}
