#include "game/platform/channels/QuickSDKManager.h"

#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/facade/CommonWords.h"
#include "game/facade/Tol.h"
#include "game/net/web/ProtocolGame_HttpRequest.h"
#include "game/platform/AndroidEscape.h"
#include "game/platform/AppConst.h"
#include "game/platform/channels/SDKManager.h"
#include "game/platform/login/LoginManager.h"
#include "game/platform/stores/PayFailure.h"

using engine::Aggregator;
using engine::AggregatorUser;
using engine::PayResult;

CLASS(QuickSDKListener_W5, Base<engine::AggregatorListener>);
CLASS(QuickSDKManager, Base<Component>, KEEPS(QuickSDKManager, m_SDKListner), Member<&QuickSDKManager::isInit>,
      Call<&QuickSDKManager::onLogin>, Call<&QuickSDKManager::onLogout>, Call<&QuickSDKManager::onEnterUserCenter>,
      Call<&QuickSDKManager::onEnterBBS>, Call<&QuickSDKManager::onEnterCustomer>);

static constexpr int UsualButton = 0;

static Aggregator& PlugIn() { return Aggregator::Inst(); }

template <class T> static T Logged(const char* title, T value) {
    QuickSDKManager::showLog(title, Format("{0}", value));
    return value;
}

void QuickSDKManager::OnCreate() {
    HOOK(this);
    SingletonBehaviour::OnCreate();
    if (!IsCurrentSingleton()) return;
    Owner().SetName("QuickSDKManager");
    Init();
}

void QuickSDKManager::Init() {
    HOOK(this);
    if (m_SDKListner) return;
    m_SDKListner = &SceneObject::Make("QuickSDKListener", &Owner()).Add<QuickSDKListener_W5>();
    PlugIn().setListener(*m_SDKListner);
}

void QuickSDKManager::onLogin() {
    HOOK(this);
    PlugIn().login();
}

void QuickSDKManager::onLogout() {
    HOOK(this);
    PlugIn().logout();
}

void QuickSDKManager::onExit() {
    HOOK(this);
    if (PlugIn().isChannelHasExitDialog())
        PlugIn().exit();
    else
        AndroidEscape::ShowExitAlert();
}

void QuickSDKManager::Pay(const OrderInfo& orderInfo) {
    HOOK(this, orderInfo);
    PlugIn().pay({orderInfo.cpOrderID, orderInfo.goodsName, orderInfo.amount}, Role());
}

void QuickSDKManager::showLog(const std::string& title, const std::string& message) {
    HOOK(title, message);
#ifndef NDEBUG
    engine::LogInfo("title: {0}, message: {1}", title, message);
#endif
}

// ---- the player

GameRoleInfo QuickSDKManager::getGameRoleInfo() {
    HOOK_RETURN(this);
    if (const auto user = DataCenter::Instance()->User) {
        m_gameRoleInfo.gameRoleID = std::to_string(user->Id);
        m_gameRoleInfo.gameRoleLevel = std::to_string(user->Level);
        m_gameRoleInfo.gameRoleName = user->Name;
    }
    return m_gameRoleInfo;
}

engine::AggregatorRole QuickSDKManager::Role() {
    const GameRoleInfo role = getGameRoleInfo();
    return {role.serverID, role.gameRoleID, role.gameRoleName, role.gameRoleLevel};
}

void QuickSDKManager::SetGameRoleInfo(const GameRoleInfo& info) {
    HOOK(this, info);
    m_gameRoleInfo = info;
}

void QuickSDKManager::OnCreateRole() {
    HOOK(this);
    engine::LogInfo("OnCreateRole: {0}", getGameRoleInfo().gameRoleName);
    PlugIn().createRole(Role());
}

void QuickSDKManager::onEnterGame() {
    HOOK(this);
    PlugIn().enterGame(Role());
}

void QuickSDKManager::onUpdateRoleInfo() {
    HOOK(this);
    PlugIn().updateRole(Role());
}

// ---- the channel's own pages

void QuickSDKManager::onShowToolbar() {
    HOOK(this);
    PlugIn().showToolbar(Aggregator::ToolbarPlace::BottomLeft);
}

void QuickSDKManager::onHideToolbar() {
    HOOK(this);
    PlugIn().hideToolbar();
}

void QuickSDKManager::onEnterUserCenter() {
    HOOK(this);
    PlugIn().callFunction(Aggregator::UserCenter);
}

void QuickSDKManager::onEnterBBS() {
    HOOK(this);
    PlugIn().callFunction(Aggregator::Forum);
}

void QuickSDKManager::onEnterCustomer() {
    HOOK(this);
    PlugIn().callFunction(Aggregator::CustomerCenter);
}

void QuickSDKManager::onGetGoodsInfos() {
    HOOK(this);
    PlugIn().callFunction(Aggregator::QueryGoods);
}

bool QuickSDKManager::CallFunctionRealName() {
    HOOK_RETURN(this);
    const bool supported = PlugIn().isFunctionSupported(Aggregator::RealName);
    if (supported) PlugIn().callFunction(Aggregator::RealName);
    return supported;
}

// ---- what it knows

std::string QuickSDKManager::onUserId() {
    HOOK_RETURN(this);
    return Logged("userId", PlugIn().userId());
}

int QuickSDKManager::onChannelType() {
    HOOK_RETURN(this);
    return Logged("channelType", PlugIn().channelType());
}

bool QuickSDKManager::onFuctionSupport(int type) {
    HOOK_RETURN(this, type);
    return Logged("isFunctionSupported", PlugIn().isFunctionSupported(type));
}

std::string QuickSDKManager::onGetConfigValue(const std::string& key) {
    HOOK_RETURN(this, key);
    return Logged("configValue", PlugIn().configValue(key));
}

std::string QuickSDKManager::ongetDeviceId() {
    HOOK_RETURN(this);
    return Logged("deviceId", PlugIn().deviceId());
}

// ---- the plug-in's answers

static QuickSDKManager& Heard(const char* what, const std::string& data = "") {
    QuickSDKManager::showLog(what, data);
    return *QuickSDKManager::Instance();
}

void QuickSDKListener_W5::onInitSuccess() {
    HOOK(this);
    Heard("onInitSuccess").isInit = true;
}

void QuickSDKListener_W5::onInitFailed(const std::string& message) {
    HOOK(this, message);
    Heard("onInitFailed", message).isInit = false;
}

void QuickSDKListener_W5::onLoginSuccess(const AggregatorUser& userInfo) {
    HOOK(this, userInfo);
    Heard("onLoginSuccess", userInfo.uid).UserInfo = engine::New(userInfo);
    ProtocolGame_HttpRequest::V4_POST_Login(userInfo.uid, userInfo.token, "");
}

void QuickSDKListener_W5::onSwitchAccountSuccess(const AggregatorUser& userInfo) {
    HOOK(this, userInfo);
    QuickSDKManager& manager = Heard("onSwitchAccountSuccess", userInfo.uid);
    Tol::GameLogout(true);
    manager.onHideToolbar();
    manager.UserInfo = engine::New(userInfo);
}

void QuickSDKListener_W5::onLoginFailed(const std::string& errMsg) {
    HOOK(this, errMsg);
    Heard("onLoginFailed", errMsg).UserInfo = nullptr;
    LoginManager::Instance()->HandleLoginFailed(errMsg, 0, false);
}

void QuickSDKListener_W5::onLogoutSuccess() {
    HOOK(this);
    Heard("onLogoutSuccess").onHideToolbar();
    Tol::GameLogout(true);
}

void QuickSDKListener_W5::onSucceed(const std::string& infos) {
    HOOK(this, infos);
    QuickSDKManager& manager = Heard("onSucceed", infos);
    FunctionCallBackInfo function;
    QuickRealNameInfo answer;
    if (!engine::FromJson(infos, function) || function.FunctionType != Aggregator::RealName ||
        !engine::FromJson(infos, answer))
        return;
    manager.UsetRealNameInfo = answer;
    if (!answer.resumeGame)
        return Tol::inst().TipsText(words::LogInAgain, UsualButton, [] { SDKManager::Instance()->LogOut(false); });
    if (const auto user = manager.UserInfo)
        ProtocolGame_HttpRequest::POST_QuickRealNameAge(user->uid, user->token, AppConst::Mark(),
                                                        Tol::inst().deviceUniqueIdentifier(), answer.age,
                                                        answer.realName);
}

void QuickSDKListener_W5::onFailed(const std::string& message) {
    HOOK(this, message);
    Heard("onFailed", message);
}

void QuickSDKListener_W5::onPaySuccess(const PayResult& payResult) {
    HOOK(this, payResult);
    Heard("onPaySuccess");
    SDKManager::Instance()->OnPaySuccessCallback(payResult.orderId, engine::New(payResult));
}

void QuickSDKListener_W5::onPayFailed(const PayResult& payResult) {
    HOOK(this, payResult);
    Heard("onPayFailed");
    SDKManager::Instance()->OnPayFailedCallback(PayFailure::ByChannel, "QuickPayFaild");
}

void QuickSDKListener_W5::onPayCancel(const PayResult& payResult) {
    HOOK(this, payResult);
    Heard("onPayCancel");
    SDKManager::Instance()->OnPayCancelCallback(payResult.orderId, engine::New(payResult));
}

void QuickSDKListener_W5::onExitSuccess() {
    HOOK(this);
    Heard("onExitSuccess");
    PlugIn().exitGame();
}
