#include "game/platform/channels/GamePotSDK.h"

#include "engine/base/Strings.h"
#include "engine/service/ServiceSheet.h"
#include "game/config/Settings.h"
#include "game/config/rows/ShopRows.h"
#include "game/config/rows/TextRows.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/facade/NotifyConst.h"
#include "game/facade/Tol.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/net/web/ServerConst.h"
#include "game/platform/ClientSettings.h"
#include "game/platform/GameSetting.h"
#include "game/platform/channels/SDKHandler_GamePot.h"
#include "game/platform/channels/SDKManager.h"

using engine::Channel;
using engine::ChannelNews;
using engine::ChannelPage;
using engine::Nothing;
using engine::Outcome;

CLASS(GamePotSDK, Base<Component>, Member<&GamePotSDK::m_LoginType>, Call<&GamePotSDK::isHasLastLogin>,
      Call<&GamePotSDK::Login>, Call<&GamePotSDK::Logout>, Call<&GamePotSDK::DeleteMember>, Call<&GamePotSDK::Purchase>,
      Call<&GamePotSDK::couponSubmit>, Call<&GamePotSDK::ShowAgree>, Call<&GamePotSDK::ShowNotice>,
      Call<&GamePotSDK::ShowFaq>, Call<&GamePotSDK::Translated>, Call<&GamePotSDK::ShowCommonPopup>);

// Passes an answer to the callback for its outcome. If there is none for a cancellation, that counts as a failure.
template <class T, auto Success, auto Failure, auto Cancel = nullptr>
static Action<engine::Answer<T>> Heard(GamePotSDK* sdk) {
    return {sdk, [sdk](const engine::Answer<T>& answer) {
                if (answer.outcome == Outcome::Success) {
                    if constexpr (std::is_same_v<T, Nothing>)
                        return (sdk->*Success)();
                    else
                        return (sdk->*Success)(answer.value);
                }
                if constexpr (Cancel != nullptr)
                    if (answer.outcome == Outcome::Cancel) return (sdk->*Cancel)();
                (sdk->*Failure)({answer.code, answer.message});
            }};
}

// A product as the publisher has entered it on the platform.
static engine::ChannelProduct ProductOf(const std::string& productId) {
    const char* currency = Tol::BuildRetailConfirm(BuildRetail::Korea) ? "KRW" : "JPY";
    if (auto rows = Tol::inst().dataManager.TryGetAll<RechargeData>())
        for (auto& [id, row] : *rows)
            if (TolvanExtensions::ProductIdentifier(*row) == productId)
                return {row->NameByWord(), Format("{0}", row->rice), currency};
    return {productId, "0", currency};
}

void GamePotSDK::OnCreate() {
    HOOK(this);
    SingletonBehaviour::OnCreate();
    if (!IsCurrentSingleton()) return;
    Channel::Inst().Begin({.key = ClientSettings::Inst().signKey,
                           .language = [] { return std::string(engine::NameOfValue(Tol::inst().language)); },
                           .address = [](const char* call) { return ServerConst::GetURL(call); },
                           .product = ProductOf});
    Channel::Inst().news.Add({this, [this](ChannelNews news, const std::string& text) {
                                  switch (news) {
                                  case ChannelNews::CloseGame: return onAppClose();
                                  case ChannelNews::UpdateNeeded: return onNeedUpdate(text);
                                  case ChannelNews::Maintenance: return onMainternance(text);
                                  case ChannelNews::Link: return onReceiveScheme(text);
                                  }
                              }});
    m_LoginType = NCommon::LoginType(Channel::Inst().LastLogin());
}

// ---- the account

bool GamePotSDK::isHasLastLogin() const {
    HOOK_RETURN(this);
    return Channel::Inst().LastLogin() != int(NCommon::LoginType::NONE);
}

bool GamePotSDK::isGuest() const {
    HOOK_RETURN(this);
    return Channel::Inst().LastLogin() == int(NCommon::LoginType::GUEST);
}

void GamePotSDK::SetLoginType(NCommon::LoginType new_type) {
    HOOK(this, new_type);
    m_LoginType = new_type;
}

void GamePotSDK::Login() {
    HOOK(this);
    if (m_LoginType == NCommon::LoginType::NONE)
        return engine::LogError("GamePot Login Wrong Type  : {0}", engine::NameOfValue(m_LoginType));
    SetLoading(true);
    engine::LogInfo("GamePot Login");
    Channel::Inst().Login(
        int(m_LoginType),
        Heard<NUserInfo, &GamePotSDK::onLoginSuccess, &GamePotSDK::onLoginFailure, &GamePotSDK::onLoginCancel>(this));
}

void GamePotSDK::Logout() {
    HOOK(this);
    SetLoading(true);
    Tol::inst().Notify(NotifyConst::Login_Refresh);
    engine::LogInfo("GamePot Logout");
    Channel::Inst().Logout(Heard<Nothing, &GamePotSDK::onLogoutSuccess, &GamePotSDK::onLogoutFailure>(this));
}

void GamePotSDK::DeleteMember() {
    HOOK(this);
    SetLoading(true);
    Channel::Inst().DeleteMember(
        Heard<Nothing, &GamePotSDK::onDeleteMemberSuccess, &GamePotSDK::onDeleteMemberFailure>(this));
}

void GamePotSDK::SendLogCharacter() {
    HOOK(this);
    const Ptr<UserInfo> user = DataCenter::Instance()->User;
    if (!user || user->Name.empty()) return;
    const std::string coins = UserCoinJson();
    engine::LogInfo("UserCoinJson:{0}", coins);
    Channel::Inst().Report({user->Name, std::to_string(user->Id), std::to_string(user->Level), "1", coins});
}

std::string GamePotSDK::UserCoinJson() {
    HOOK_RETURN(this);
    auto& setting = Tol::inst().GetExcelData<SysconfData>(settings::Currencies);
    std::vector<std::string> entries;
    for (const std::string& part : engine::Split(setting ? setting->value : "", "|"))
        if (auto row = Tol::inst().dataManager.TryGetBaseData(engine::ToInt(part)))
            entries.push_back(
                Format("\"{0}\":{1}", row->NameByWord(), DataCenter::Instance()->GetXCount(row->id, false)));
    return "{" + engine::Join(entries, ",") + "}";
}

// ---- the shop and the pages

void GamePotSDK::Purchase(const std::string& productId, const std::string& uniqueId) {
    HOOK(this, productId, uniqueId);
    Channel::Inst().Buy(productId, uniqueId,
                        Heard<NPurchaseInfo, &GamePotSDK::onPurchaseSuccess, &GamePotSDK::onPurchaseFailure,
                              &GamePotSDK::onPurchaseCancel>(this));
    SetLoading(true);
}

void GamePotSDK::couponSubmit(const std::string& couponNumber) {
    HOOK(this, couponNumber);
    Channel::Inst().UseCoupon(couponNumber,
                              Heard<Nothing, &GamePotSDK::onCouponSuccess, &GamePotSDK::onCouponFailure>(this));
}

void GamePotSDK::ShowAgree() {
    HOOK(this);
    Channel::Inst().AskTerms(
        {.theme = "green", .iconColor = "0xFFFFFFFF", .asksNightPush = false},
        Heard<NAgreeResultInfo, &GamePotSDK::onAgreeDialogSuccess, &GamePotSDK::onAgreeDialogFailure>(this));
    SetLoading(true);
}

void GamePotSDK::ShowNotice() {
    HOOK(this);
    Channel::Inst().Show(ChannelPage::Notice);
}

void GamePotSDK::ShowFaq() {
    HOOK(this);
    Channel::Inst().Show(ChannelPage::Questions);
}

void GamePotSDK::ShowTerms() {
    HOOK(this);
    Channel::Inst().Show(ChannelPage::Terms);
}

void GamePotSDK::ShowPrivacy() {
    HOOK(this);
    Channel::Inst().Show(ChannelPage::Privacy);
}

// ---- links, push messages, achievements

std::string GamePotSDK::getMemberId() {
    HOOK_RETURN();
    return Channel::Inst().Member().id;
}

bool GamePotSDK::isLinked(NCommon::LoginType type) {
    HOOK_RETURN(type);
    return std::ranges::count(Channel::Inst().Links(), int(type)) > 0;
}

NPushInfo GamePotSDK::getPushStatus() {
    HOOK_RETURN();
    if (!dynamic_cast<SDKHandler_GamePot*>(SDKManager::Instance()->m_Handler.get())) return {};
    return {Channel::Inst().Push(), Channel::Inst().NightPush()};
}

void GamePotSDK::createLinking(NCommon::LoginType type) {
    HOOK(this, type);
    Channel::Inst().Link(int(type),
                         Heard<NUserInfo, &GamePotSDK::onCreateLinkingSuccess, &GamePotSDK::onCreateLinkingFailure,
                               &GamePotSDK::onCreateLinkingCancel>(this));
}

void GamePotSDK::deleteLinking(NCommon::LoginType type) {
    HOOK(this, type);
    Channel::Inst().Unlink(
        int(type), Heard<Nothing, &GamePotSDK::onDeleteLinkingSuccess, &GamePotSDK::onDeleteLinkingFailure>(this));
}

void GamePotSDK::setPushStatus(bool on) {
    HOOK(this, on);
    Channel::Inst().SetPush(on, Heard<Nothing, &GamePotSDK::onPushSuccess, &GamePotSDK::onPushFailure>(this));
}

void GamePotSDK::setPushNightStatus(bool on) {
    HOOK(this, on);
    Channel::Inst().SetNightPush(
        on, Heard<Nothing, &GamePotSDK::onPushNightSuccess, &GamePotSDK::onPushNightFailure>(this));
}

void GamePotSDK::setPushAdStatus(bool on) {
    HOOK(this, on);
    Channel::Inst().SetAdPush(on, Heard<Nothing, &GamePotSDK::onPushAdSuccess, &GamePotSDK::onPushAdFailure>(this));
}

void GamePotSDK::setAllPushStatus(bool on, bool atNight, bool ads) {
    HOOK(this, on, atNight, ads);
    Channel::Inst().SetAllPush(
        on, atNight, ads, Heard<Nothing, &GamePotSDK::onPushStatusSuccess, &GamePotSDK::onPushStatusFailure>(this));
}

void GamePotSDK::loadAchievement() {
    HOOK(this);
    Channel::Inst().LoadAchievements(
        Heard<std::vector<std::string>, &GamePotSDK::onLoadAchievementSuccess, &GamePotSDK::onLoadAchievementFailure,
              &GamePotSDK::onLoadAchievementCancel>(this));
}

void GamePotSDK::pushStatusUpdate() {
    HOOK(this);
    Tol::inst().Notify(NotifyConst::GAMEPOT_LINK_UPDATE);
}

void GamePotSDK::linkingStatusUpdate() {
    HOOK(this);
    Tol::inst().Notify(NotifyConst::GAMEPOT_LINK_UPDATE);
}

// ---- what the player sees meanwhile

void GamePotSDK::SetLoading(bool _isLoading) {
    HOOK(this, _isLoading);
    SDKManager::Instance()->SetLoading(_isLoading);
}

std::string GamePotSDK::Translated(const std::string& korean) {
    HOOK_RETURN(korean);
    const LanguageType language = Tol::inst().language;
    if (language == LanguageType::kr) return korean;
    return engine::ServiceTexts::Load(std::string(engine::NameOfValue(language)))[korean];
}

void GamePotSDK::ShowCommonPopup(const std::string& title, const std::string& message, const std::string& okText,
                                 Action<> okCallback, const std::string& cancelText) {
    HOOK(title, message, okText, okCallback, cancelText);
    Tol::inst().TipsTextWithCustomText(message, okText, std::move(okCallback), cancelText, title);
}
