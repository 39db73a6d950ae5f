// The addresses of the web API's calls and pages, and the names used in them. Only the bootstrap call has a fixed
// address; its reply contains all others.
#pragma once
#include <string>

class ServerConst {
public:
    static std::string GetURL(const std::string& name);         // "" if there is none
    static std::string GetURLByRemote(const std::string& name); // from the last bootstrap reply

    // Scheme, host and port of the web API: the one that was set for this run, else the edition's; "" if there is none.
    static std::string BootstrapHost();
    static void SetBootstrapHost(const std::string& host, bool own = false);
    // True if the web API runs inside this program. It then knows its player even without a saved login.
    static bool IsOwn();
    static bool IsBootstrapHost(const std::string& host); // https, or http on this machine
    static std::string GuestPWD();                        // of every guest account

    // ---- calls and pages
    static constexpr const char* API_Allin1 = "API_Allin1";
    static constexpr const char* HTML_Notice = "NoticeURL";
    static constexpr const char* HTML_Upgrade = "UpgradeURL";
    static constexpr const char* MarketPackage = "MarketPackage";
    static constexpr const char* HTML_Review = "ReviewURL"; // for scripts
    static constexpr const char* API_ApplePayVerify = "API_ApplePayVerify";
    static constexpr const char* API_GooglePlayVerify = "API_GooglePlayVerify";
    static constexpr const char* API_SteamVerify = "API_SteamVerify";
    static constexpr const char* API_SaveProps = "API_SaveProps";
    static constexpr const char* API_Pay = "API_Pay";
    static constexpr const char* API_Steam_Pay = "API_Steam_Pay";
    static constexpr const char* API_account_anon = "API_Anon";
    static constexpr const char* API_Login = "API_Login";
    static constexpr const char* API_Mail = "API_Mail";
    static constexpr const char* API_GIFT = "API_GIFT";
    static constexpr const char* API_Bind = "API_Bind";
    static constexpr const char* API_QUICKSDK_AUTH = "API_QUICKSDK_AUTH";
    static constexpr const char* MAIL_DESC = "MAIL_DESC";
    static constexpr const char* API_SECTION_RANK = "API_SECTION_RANK";
    static constexpr const char* HTML_Register = "HTML_Register";
    static constexpr const char* HTML_Userinfo = "HTML_Userinfo";
    static constexpr const char* HTML_Binding = "HTML_Binding";
    static constexpr const char* HTML_ChangePwd = "HTML_ChangePwd";
    static constexpr const char* HTML_ResetPwd = "HTML_ResetPwd";
    static constexpr const char* HTML_BindRealName = "HTML_Auth";
    static constexpr const char* HTML_Term = "HTML_Term";
    static constexpr const char* HTML_Policy = "HTML_Policy";
    static constexpr const char* WorldCup_Mine = "WorldCup_Mine";
    static constexpr const char* WorldCup_Fan = "WorldCup_Fan";
    static constexpr const char* WorldCup_Teams = "WorldCup_Teams";

    // ---- fields
    static constexpr const char* Param_retail = "retail";
    static constexpr const char* Param_platform = "platform";
    static constexpr const char* Param_lang = "lang";
    static constexpr const char* Param_orderid = "orderid"; // for scripts
    static constexpr const char* Param_receipt_data = "receipt_data";
    static constexpr const char* Param_buildverion = "version";
    static constexpr const char* PARAM_MARK = "m";
    static constexpr const char* PARAM_RETAIL = "r";
    static constexpr const char* PARAM_VERSION = "v";
    static constexpr const char* PARAM_DEVICE = "d";
    static constexpr const char* PARAM_TOKEN = "token";

    // ---- ways to pay
    static constexpr const char* API_MARK_AliPay = "alipay";
    static constexpr const char* API_MARK_WePay = "weixinpay";
    static constexpr const char* API_MARK_BliPay = "bilibilipay";
    static constexpr const char* API_MARK_QuickSDKPay = "quicksdkpay";
    static constexpr const char* API_MARK_SteamPay = "SteamPay";
    static constexpr const char* API_MARK_GamePotPay = "gamepotsdkpay"; // for scripts

    // ---- channels
    static constexpr const char* Mark_Official = "official";
    static constexpr const char* Mark_quicksdk = "quicksdk";
    static constexpr const char* Mark_steam = "steam";
    static constexpr const char* Mark_gamepot = "gamepot";

    // ---- ways to log in
    static constexpr const char* SDKLoginType_Google = "google";
    static constexpr const char* SDKLoginType_Facebook = "facebook";
    static constexpr const char* SDKLoginType_Gamecenter = "gamecenter";
};
