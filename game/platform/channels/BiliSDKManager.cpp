#include "game/platform/channels/BiliSDKManager.h"

#include "engine/base/Strings.h"
#include "engine/io/Json.h"
#include "engine/service/PayPlugIns.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/platform/AndroidUtils.h"
#include "game/platform/ClientSettings.h"
#include "game/platform/channels/SDKManager.h"
#include "game/platform/login/LoginManager.h"

CLASS(BiliSDKManager, Base<Component>,
      KEEPS(BiliSDKManager, ActionOnPurchaseFailed, m_isInit, SDKisLogin, hasRealNameAuth, Uid, Username, Nickname,
            Role_id, Role_name),
      Call<&BiliSDKManager::Login>, Call<&BiliSDKManager::Logout>, Call<&BiliSDKManager::NotifyZone>,
      Call<&BiliSDKManager::CreateRole>, Call<&BiliSDKManager::OnBSGameSdkCallback>);

static engine::GamePortal& PlugIn() { return engine::GamePortal::Inst(); }

template <class T> static T Needed(const std::string& json, std::string_view name) {
    T value{};
    bool found = false;
    engine::ParseJson(json, [&](const engine::JsonValue& object) {
        const engine::JsonValue* member = engine::JsonMember(object, name);
        found = member != nullptr;
        if (member) engine::ReadJson(*member, value);
    });
    if (!found) throw std::runtime_error(Format("The portal's result lacks its \"{0}\".", name));
    return value;
}

struct BiliSDKManager::Result {
    std::string json;
    int code = 0;

    bool Good() const { return code == StatusCode_Success; }
    bool Flag() const { return Needed<bool>(json, "data"); }
    std::string Data() const { return Needed<std::string>(json, "data"); }
    std::string operator[](std::string_view name) const { return Needed<std::string>(Data(), name); } // in its data

    void ToastError(const char* title) const {
        PlugIn().showToast(Format("{0}  code: {1} message: +{2}", title, code, Data()));
    }
    void Toast(const char* success, const char* error) const {
        if (Good())
            PlugIn().showToast(success + Data());
        else
            ToastError(error);
    }
    void Note(std::optional<bool>& flag, const char* success, const char* error) const {
        if (!Good()) return ToastError(error);
        flag = Flag();
        PlugIn().showToast(std::string(success) + (*flag ? "True" : "False"));
    }
};

void BiliSDKManager::OnCreate() {
    HOOK(this);
    SingletonBehaviour::OnCreate();
    if (!IsCurrentSingleton()) return;
    Owner().SetName("BiliSDKManager");
    const ClientSettings& settings = ClientSettings::Inst();
    if (AndroidUtils::IsRunningOnAndroid())
        PlugIn().init(false, settings.merchant_id, settings.app_id, settings.server_Id, settings.app_key);
}

bool BiliSDKManager::isInit() const {
    HOOK_RETURN(this);
    return m_isInit;
}

void BiliSDKManager::Login() {
    HOOK(this);
    PlugIn().login();
}

void BiliSDKManager::Logout() {
    HOOK(this);
    PlugIn().logout();
}

void BiliSDKManager::NoteRole() {
    const UserInfo& user = *DataCenter::Instance()->User;
    Role_id = std::to_string(user.Id);
    Role_name = user.Name;
}

void BiliSDKManager::NotifyZone() {
    HOOK(this);
    NoteRole();
    if (!AndroidUtils::IsRunningOnAndroid()) return;
    engine::LogInfo("Bili notifyZone Name: {0}, ID: {1}", Role_name, Role_id);
    PlugIn().notifyZone(ClientSettings::Inst().server_Id, server_Name, Role_id, Role_name);
}

void BiliSDKManager::CreateRole() {
    HOOK(this);
    NoteRole();
    if (!AndroidUtils::IsRunningOnAndroid()) return;
    engine::LogInfo("Bili createRole Name: {0}, ID: {1}", Role_name, Role_id);
    PlugIn().createRole(Role_name, Role_id);
}

void BiliSDKManager::Purchase(int _uid, Text _server_Id, int _total_fee, int _game_money, Text _out_trade_no,
                              Text _subject, Text _body, Text _extension_info, Text notify_url, Text order_sign) {
    HOOK(this, _uid, _server_Id, _total_fee, _game_money, _out_trade_no, _subject, _body, _extension_info, notify_url,
         order_sign);
    if (Username.empty() || Role_id.empty() || !AndroidUtils::IsRunningOnAndroid())
        return ActionOnPurchaseFailed(StatusCode_Error, "The portal does not know the player.");
    PlugIn().pay({_uid, Username, Role_id, ClientSettings::Inst().server_Id, _total_fee, _game_money, _out_trade_no,
                  _subject, _body, _extension_info, notify_url, order_sign});
}

// ---- its results

void BiliSDKManager::OnBSGameSdkCallback(const std::string& jsonstr) {
    HOOK(this, jsonstr);
    const std::string type = Needed<std::string>(jsonstr, "callbackType");
    const Result result{jsonstr, Needed<int>(jsonstr, "code")};
    if (type == CALLBACKTYPE_Init) {
        result.Toast("OnInitCallbackSuccess ", "OnInitCallbackError");
        m_isInit |= result.Good();
    } else if (type == CALLBACKTYPE_Login) {
        LoggedIn(result);
    } else if (type == CALLBACKTYPE_IsLogin) {
        result.Note(SDKisLogin, "OnIsLoginCallbackSuccess  isLogin: ", "OnIsLoginCallbackError");
    } else if (type == CALLBACKTYPE_isRealNameAuth) {
        result.Note(hasRealNameAuth, "OnIsRealNameAuthCallback  isRealName: ", "OnIsRealNameAuthCallback");
    } else if (type == CALLBACKTYPE_Logout) {
        result.Toast("OnLogoutCallbackSuccess  logout: ", "OnLogoutCallbackError");
    } else if (type == CALLBACKTYPE_Register) {
        result.Toast("OnRegisterCallbackSuccess  result: ", "OnRegisterCallbackError");
    } else if (type == CALLBACKTYPE_GetUserInfo) {
        if (!result.Good()) return result.ToastError("OnGetUserInfoCallbackError");
        PlugIn().showToast(
            Format("OnGetUserInfoCallbackSuccess  username: {0} lastLoginTime: {1} avatar: {2} s_avatar:{3}",
                   result["username"], result["lastLoginTime"], result["avatar"], result["s_avatar"]));
    } else if (type == CALLBACKTYPE_Pay) {
        Paid(result);
    } else if (type == CALLBACKTYPE_AccountInvalid && result.Good()) {
        const std::string data = result.Data();
        Uid = 0;
        SDKManager::Instance()->LogOut(true);
        PlugIn().showToast("OnAccountInvalidCallbackSuccess " + data);
    }
}

void BiliSDKManager::LoggedIn(const Result& result) {
    auto login = LoginManager::Instance();
    if (!result.Good()) {
        Uid = 0;
        login->UserInfo->UserName = "0";
        login->LoginCanel();
        return result.ToastError("OnLoginCallbackError");
    }
    const std::string username = result["username"], uid = result["uid"], nickname = result["nickname"];
    Uid = engine::ToInt(uid);
    Username = username;
    Nickname = nickname;
    login->UserInfo->UserName = uid;
    login->Login();
    PlugIn().showToast(Format("OnLoginCallbackSuccess  uid: {0} username: {1} nickname {2}", uid, username, nickname));
}

void BiliSDKManager::Paid(const Result& result) {
    const std::string order = result["out_trade_no"], more = result[result.Good() ? "bs_trade_no" : "message"];
    if (result.Good()) {
        ActionOnPurchaseSuccess(result.code, result.Data());
        PlugIn().showToast(Format("OnPayCallbackSuccess  out_trade_no: {0} bs_out_trade_no: {1}", order, more));
    } else {
        ActionOnPurchaseFailed(result.code, result.Data());
        PlugIn().showToast(
            Format("OnPayCallbackError  code: {0}out_trade_no{1} message: +{2}", result.code, order, more));
    }
}
