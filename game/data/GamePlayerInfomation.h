// What the client remembers on this device, and the latest answer that lists the servers.
//
//   if (!GamePlayerInfomation::IsGameAgreed()) ...
//   GamePlayerInfomation::SetIsGameAgreed(true);
//
// Passwords and tokens are stored encrypted in the preferences, and never appear in a log.
#pragma once
#include "game/framework/core/Singleton.h"

struct LoginUserInfo;
struct LoginUserInfoList;
struct Response_Allin1;

ENUMERATION(ChinaPayType, int, AliPay, WePay);

class GamePlayerInfomation : public Singleton<GamePlayerInfomation> {
public:
    static constexpr const char* deviceUniqueIdentifier = "tol_deviceUniqueIdentifier";
    static constexpr const char* kTEAMMEMBER_SHOW = "TeamMember_Show";
    static constexpr const char* kDAYS_CHECKIN = "days_checkin";
    static constexpr const char* kTUTORIALMARK = "tutorialmark";
    static constexpr int DefaultServerPort = 8000;

    // ---- the servers
    static std::string Server_IP();
    static void SetServer_IP(const std::string& host);
    static int Server_Port();
    static void SetServer_Port(int port);
    void SetServerOne(const std::string& host, int port);

    Ptr<Response_Allin1> ResAllin1; // or null; not saved
    Ptr<Response_Allin1>& ServerVersionManifest() { return ResAllin1; }
    bool isShowNewNotice() const;
    void SaveNoticeTime();

    // ---- settings
    static bool AIAutoPathFinding();
    static void SetAIAutoPathFinding(bool on);
    static bool PlayedGameOpenning();
    static void SetPlayedGameOpenning(bool played);
    static bool IsGameAgreed();
    static void SetIsGameAgreed(bool agreed);
    static bool Notification_Energy_Enable();
    static void SetNotification_Energy_Enable(bool on);
    static bool Notification_Activity_Enable();
    static void SetNotification_Activity_Enable(bool on);
    static bool HighFrameRate_Enable();
    static void SetHighFrameRate_Enable(bool on);
    static bool Store_Reviewed();
    static void SetStore_Reviewed(bool reviewed);
    static std::string NoticeLastShowTime();
    static void SetNoticeLastShowTime(const std::string& time);
    static std::string LanguageType(); // of texts, by name; empty if none was chosen
    static void SetLanguageType(std::string_view name);
    static std::string LanguageCVType(); // of voices, by name; empty if none was chosen
    static void SetLanguageCVType(std::string_view name);
    static ::ChinaPayType ChinaPayType();
    static void SetChinaPayType(::ChinaPayType type);
    static int CheckAssetsRandomInt(); // the number with which the content was last checked
    static void SetCheckAssetsRandomInt(int number);
    static int CheckAssetsRandomInt_New(); // the last number that the game server has sent
    static void SetCheckAssetsRandomInt_New(int number);

    // ---- accounts
    static std::string Last_Login_UName();
    static void SetLast_Login_UName(const std::string& name);
    static std::string Last_Login_Pwd();
    static void SetLast_Login_Pwd(const std::string& password);
    static std::string Last_Login_User_Uid();
    static void SetLast_Login_User_Uid(const std::string& uid);
    static std::string LoginToken();
    static void SetLoginToken(const std::string& token);
    static std::string Last_User_ID();
    static void SetLast_User_ID(const std::string& id);
    static std::string SavedLoginNickName();
    static void SetSavedLoginNickName(const std::string& name);
    static std::string CS_Last_Guest_ID();
    static void SetCS_Last_Guest_ID(const std::string& id);
    static Ptr<LoginUserInfo> Last_SaveLoginInfo(); // null if there is none
    static void SetLast_SaveLoginInfo(const Ptr<LoginUserInfo>& account);
    static LoginUserInfoList SaveLoginUsers();
    static void SetSaveLoginUsers(const LoginUserInfoList& accounts);
};
