// Makes all calls to the aggregating channel's plug-in (`engine::Aggregator`). The answers go to `QuickSDKListener_W5`.
#pragma once
#include "engine/service/Aggregator.h"
#include "game/framework/core/SingletonBehaviour.h"
#include "game/net/web/Responses.h"

struct QuickRealNameInfo {
    std::string uid;
    int age = 0;
    bool realName = false, resumeGame = false;
    std::string other;
    int FunctionType = 0;
    using Wire = MEMBERS(QuickRealNameInfo, uid, age, realName, resumeGame, other, FunctionType);
};

class QuickSDKListener_W5 : public engine::AggregatorListener {
public:
    struct FunctionCallBackInfo {
        int FunctionType = 0;
        using Wire = MEMBERS(FunctionCallBackInfo, FunctionType);
    };

    void onInitSuccess() override;
    void onInitFailed(const std::string& message) override;
    void onLoginSuccess(const engine::AggregatorUser& userInfo) override;
    void onSwitchAccountSuccess(const engine::AggregatorUser& userInfo) override;
    void onLoginFailed(const std::string& errMsg) override;
    void onLogoutSuccess() override;
    void onSucceed(const std::string& infos) override;
    void onFailed(const std::string& message) override;
    void onPaySuccess(const engine::PayResult& payResult) override;
    void onPayFailed(const engine::PayResult& payResult) override;
    void onPayCancel(const engine::PayResult& payResult) override;
    void onExitSuccess() override;
};

class QuickSDKManager : public SingletonBehaviour<QuickSDKManager> {
public:
    void Init();
    void onLogin();
    void onLogout();
    void onExit();
    void Pay(const OrderInfo& orderInfo);

    // ---- what the channel is told about the player
    GameRoleInfo getGameRoleInfo();
    void SetGameRoleInfo(const GameRoleInfo& info);
    void OnCreateRole();
    void onEnterGame();
    void onUpdateRoleInfo();

    // ---- the channel's own pages
    void onShowToolbar();
    void onHideToolbar();
    void onEnterUserCenter();
    void onEnterBBS();
    void onEnterCustomer();
    void onGetGoodsInfos();
    bool CallFunctionRealName(); // false if the channel has no such check

    // ---- what it knows
    std::string onUserId();
    int onChannelType();
    bool onFuctionSupport(int type);
    std::string onGetConfigValue(const std::string& key);
    std::string ongetDeviceId();

    static void showLog(const std::string& title, const std::string& message); // only in debug builds
    void OnCreate() override;

    bool isInit = false;
    Ref<QuickSDKListener_W5> m_SDKListner;
    Ptr<engine::AggregatorUser> UserInfo; // null after a failed login
    GameRoleInfo m_gameRoleInfo;
    QuickRealNameInfo UsetRealNameInfo;

private:
    engine::AggregatorRole Role();
};
