// Makes all calls to the publishing platform of the Korean and Japanese editions (`engine::Channel`) and receives all
// its answers. While the player waits for one, `SDKManager::isLoading` is set.
#pragma once
#include "game/framework/core/SingletonBehaviour.h"
#include "game/platform/channels/IGamePot.h"

class GamePotSDK : public SingletonBehaviour<GamePotSDK>, public IGamePot {
public:
    // ---- the account
    bool isHasLastLogin() const;
    bool isGuest() const;
    void SetLoginType(NCommon::LoginType new_type);
    void Login();
    void Logout();
    void DeleteMember();
    void SendLogCharacter();          // tells the platform who has entered the game
    std::string UserCoinJson();       // how much the player owns of each currency
    NCommon::LoginType m_LoginType{}; // of the next login

    // ---- the shop, and the platform's own pages
    void Purchase(const std::string& productId, const std::string& uniqueId);
    void couponSubmit(const std::string& couponNumber);
    void ShowAgree();
    void ShowNotice();
    void ShowFaq();
    void ShowTerms();
    void ShowPrivacy();

    // ---- for the settings and the account's popups
    static std::string getMemberId();
    static bool isLinked(NCommon::LoginType type);
    static NPushInfo getPushStatus(); // both off in an edition with another channel
    void createLinking(NCommon::LoginType type);
    void deleteLinking(NCommon::LoginType type);
    void setPushStatus(bool on);
    void setPushNightStatus(bool on);
    void setPushAdStatus(bool on);
    void setAllPushStatus(bool on, bool atNight, bool ads);
    void loadAchievement();
    void pushStatusUpdate();
    void linkingStatusUpdate();

    void SetLoading(bool _isLoading);
    // A text of the platform in the player's language. The code has it in Korean, "ServiceTexts.json" in the others.
    static std::string Translated(const std::string& korean);
    static void ShowCommonPopup(const std::string& title, const std::string& message, const std::string& okText,
                                Action<> okCallback = {}, const std::string& cancelText = "");
    void OnCreate() override;

    // ---- the answers
    void onAppClose() override;
    void onNeedUpdate(const NAppStatus& status) override;
    void onMainternance(const NAppStatus& status) override;
    void onLoginCancel() override;
    void onLoginSuccess(const NUserInfo& userInfo) override;
    void onLoginFailure(const NError& error) override;
    void onDeleteMemberSuccess() override;
    void onDeleteMemberFailure(const NError& error) override;
    void onLogoutSuccess() override;
    void onLogoutFailure(const NError& error) override;
    void onCouponSuccess() override;
    void onCouponFailure(const NError& error) override;
    void onPurchaseSuccess(const NPurchaseInfo& purchaseInfo) override;
    void onPurchaseFailure(const NError& error) override;
    void onPurchaseCancel() override;
    void onCreateLinkingSuccess(const NUserInfo& userInfo) override;
    void onCreateLinkingFailure(const NError& error) override;
    void onCreateLinkingCancel() override;
    void onDeleteLinkingSuccess() override;
    void onDeleteLinkingFailure(const NError& error) override;
    void onPushSuccess() override;
    void onPushFailure(const NError& error) override;
    void onPushNightSuccess() override;
    void onPushNightFailure(const NError& error) override;
    void onPushAdSuccess() override;
    void onPushAdFailure(const NError& error) override;
    void onPushStatusSuccess() override;
    void onPushStatusFailure(const NError& error) override;
    void onAgreeDialogSuccess(const NAgreeResultInfo& info) override;
    void onAgreeDialogFailure(const NError& error) override;
    void onReceiveScheme(const std::string& scheme) override;
    void onLoadAchievementSuccess(const std::vector<std::string>& list) override;
    void onLoadAchievementFailure(const NError& error) override;
    void onLoadAchievementCancel() override;
};
