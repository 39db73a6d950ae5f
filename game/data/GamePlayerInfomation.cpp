#include "game/data/GamePlayerInfomation.h"

#include "engine/io/Device.h"
#include "engine/io/Preferences.h"
#include "engine/io/ProtectedStore.h"
#include "game/data/DataCenter.h"
#include "game/framework/base/Constants.h"
#include "game/net/web/Response_Allin1.h"
#include "game/platform/ClientSettings.h"
#include "game/platform/GameSetting.h"
#include "game/platform/login/LoginUserInfo.h"

using engine::Preferences, engine::ProtectedStore;

// ---- how values are kept

static bool Switch(std::string_view key, bool fallback = false) { return Preferences::GetInt(key, fallback) == 1; }
static void Put(std::string_view key, int value) {
    Preferences::SetInt(key, value);
    Preferences::Save();
}
static void Put(std::string_view key, std::string_view text) {
    Preferences::SetText(key, text);
    Preferences::Save();
}
static std::string Secret(std::string_view key) { return ProtectedStore::Unprotect(Preferences::GetText(key)); }
static void PutSecret(std::string_view key, std::string_view text) { Put(key, ProtectedStore::Protect(text)); }

// ---- the servers

std::string GamePlayerInfomation::Server_IP() {
    HOOK_RETURN();
    return Preferences::GetText(ConfigConst::CS_Last_Server_IP, ClientSettings::Inst().DefaultServerIP);
}
void GamePlayerInfomation::SetServer_IP(const std::string& host) {
    HOOK(host);
    Preferences::SetText(ConfigConst::CS_Last_Server_IP, host);
}
int GamePlayerInfomation::Server_Port() {
    HOOK_RETURN();
    return Preferences::GetInt(ConfigConst::CS_Last_Server_Port, DefaultServerPort);
}
void GamePlayerInfomation::SetServer_Port(int port) {
    HOOK(port);
    Preferences::SetInt(ConfigConst::CS_Last_Server_Port, port);
}
void GamePlayerInfomation::SetServerOne(const std::string& host, int port) {
    HOOK(this, host, port);
    SetServer_IP(host);
    SetServer_Port(port);
}

bool GamePlayerInfomation::isShowNewNotice() const {
    HOOK_RETURN(this);
    return ResAllin1 && ResAllin1->NoticeTime != NoticeLastShowTime();
}
void GamePlayerInfomation::SaveNoticeTime() {
    HOOK(this);
    if (ResAllin1) SetNoticeLastShowTime(ResAllin1->NoticeTime);
}

// ---- settings

bool GamePlayerInfomation::AIAutoPathFinding() {
    HOOK_RETURN();
    return Switch(ConfigConst::AI_AutoPathFinding);
}
void GamePlayerInfomation::SetAIAutoPathFinding(bool on) {
    HOOK(on);
    Preferences::SetInt(ConfigConst::AI_AutoPathFinding, on);
}
bool GamePlayerInfomation::PlayedGameOpenning() {
    HOOK_RETURN();
    return Switch(ConfigConst::PlayedGameOpenning);
}
void GamePlayerInfomation::SetPlayedGameOpenning(bool played) {
    HOOK(played);
    Put(ConfigConst::PlayedGameOpenning, played);
}
bool GamePlayerInfomation::IsGameAgreed() {
    HOOK_RETURN();
    return Switch(ConfigConst::Config_GameAgree);
}
void GamePlayerInfomation::SetIsGameAgreed(bool agreed) {
    HOOK(agreed);
    Put(ConfigConst::Config_GameAgree, agreed);
}
bool GamePlayerInfomation::Notification_Energy_Enable() {
    HOOK_RETURN();
    return Switch(ConfigConst::Notification_Energy, true);
}
void GamePlayerInfomation::SetNotification_Energy_Enable(bool on) {
    HOOK(on);
    Put(ConfigConst::Notification_Energy, on);
}
bool GamePlayerInfomation::Notification_Activity_Enable() {
    HOOK_RETURN();
    return Switch(ConfigConst::Notification_Activity, true);
}
void GamePlayerInfomation::SetNotification_Activity_Enable(bool on) {
    HOOK(on);
    Put(ConfigConst::Notification_Activity, on);
}

static bool OnDesktop() {
    using enum engine::Platform;
    const auto platform = engine::ThisDevice().platform;
    return platform != Android && platform != IPhone;
}
bool GamePlayerInfomation::HighFrameRate_Enable() {
    HOOK_RETURN();
    return Switch(ConfigConst::HighFrameRate, OnDesktop());
}
void GamePlayerInfomation::SetHighFrameRate_Enable(bool on) {
    HOOK(on);
    Put(ConfigConst::HighFrameRate, on);
}

// The Korean edition asks every player on a device for a review, the others ask once per device.
static std::string ReviewKey() {
    if (GameSetting::Instance()->retail_build != BuildRetail::Korea) return ConfigConst::Store_Reviewed;
    return Format(ConfigConst::Store_Reviewed_User, DataCenter::UserId());
}
bool GamePlayerInfomation::Store_Reviewed() {
    HOOK_RETURN();
    return Switch(ReviewKey());
}
void GamePlayerInfomation::SetStore_Reviewed(bool reviewed) {
    HOOK(reviewed);
    Put(ReviewKey(), reviewed);
}
std::string GamePlayerInfomation::NoticeLastShowTime() {
    HOOK_RETURN();
    return Preferences::GetText(ConfigConst::NoticeLastShowTime);
}
void GamePlayerInfomation::SetNoticeLastShowTime(const std::string& time) {
    HOOK(time);
    Put(ConfigConst::NoticeLastShowTime, time);
}
std::string GamePlayerInfomation::LanguageType() {
    HOOK_RETURN();
    return Preferences::GetText(ConfigConst::LanguageType);
}
void GamePlayerInfomation::SetLanguageType(std::string_view name) {
    HOOK(name);
    Put(ConfigConst::LanguageType, name);
}
std::string GamePlayerInfomation::LanguageCVType() {
    HOOK_RETURN();
    return Preferences::GetText(ConfigConst::LanguageCVType);
}
void GamePlayerInfomation::SetLanguageCVType(std::string_view name) {
    HOOK(name);
    Put(ConfigConst::LanguageCVType, name);
}
::ChinaPayType GamePlayerInfomation::ChinaPayType() {
    HOOK_RETURN();
    return engine::ValueOfName<::ChinaPayType>(Preferences::GetText(ConfigConst::ChinaPayType))
        .value_or(::ChinaPayType::AliPay);
}
void GamePlayerInfomation::SetChinaPayType(::ChinaPayType type) {
    HOOK(type);
    Put(ConfigConst::ChinaPayType, engine::NameOfValue(type));
}
int GamePlayerInfomation::CheckAssetsRandomInt() {
    HOOK_RETURN();
    return Preferences::GetInt(ConfigConst::CheckAssetsRandomInt);
}
void GamePlayerInfomation::SetCheckAssetsRandomInt(int number) {
    HOOK(number);
    Put(ConfigConst::CheckAssetsRandomInt, number);
}
int GamePlayerInfomation::CheckAssetsRandomInt_New() {
    HOOK_RETURN();
    return Preferences::GetInt(ConfigConst::CheckAssetsRandomInt_new);
}
void GamePlayerInfomation::SetCheckAssetsRandomInt_New(int number) {
    HOOK(number);
    Put(ConfigConst::CheckAssetsRandomInt_new, number);
}

// ---- accounts

std::string GamePlayerInfomation::Last_Login_UName() {
    HOOK_RETURN();
    return Preferences::GetText(ConfigConst::CS_Last_Login_Uid);
}
void GamePlayerInfomation::SetLast_Login_UName(const std::string& name) {
    HOOK(name);
    Put(ConfigConst::CS_Last_Login_Uid, name);
}
std::string GamePlayerInfomation::Last_Login_Pwd() {
    HOOK_RETURN();
    return Secret(ConfigConst::CS_Last_Login_Pwd);
}
void GamePlayerInfomation::SetLast_Login_Pwd(const std::string& password) {
    HOOK(password);
    PutSecret(ConfigConst::CS_Last_Login_Pwd, password);
}
std::string GamePlayerInfomation::Last_Login_User_Uid() {
    HOOK_RETURN();
    return Preferences::GetText(ConfigConst::CS_Last_Login_User_Uid);
}
void GamePlayerInfomation::SetLast_Login_User_Uid(const std::string& uid) {
    HOOK(uid);
    Put(ConfigConst::CS_Last_Login_User_Uid, uid);
}
std::string GamePlayerInfomation::LoginToken() {
    HOOK_RETURN();
    return Secret(ConfigConst::LoginToken);
}
void GamePlayerInfomation::SetLoginToken(const std::string& token) {
    HOOK(token);
    PutSecret(ConfigConst::LoginToken, token);
}
std::string GamePlayerInfomation::Last_User_ID() {
    HOOK_RETURN();
    return Preferences::GetText(ConfigConst::CS_Last_User_ID);
}
void GamePlayerInfomation::SetLast_User_ID(const std::string& id) {
    HOOK(id);
    Put(ConfigConst::CS_Last_User_ID, id);
}
std::string GamePlayerInfomation::SavedLoginNickName() {
    HOOK_RETURN();
    return Preferences::GetText(ConfigConst::SavedLoginNickName);
}
void GamePlayerInfomation::SetSavedLoginNickName(const std::string& name) {
    HOOK(name);
    Put(ConfigConst::SavedLoginNickName, name);
}
std::string GamePlayerInfomation::CS_Last_Guest_ID() {
    HOOK_RETURN();
    return Preferences::GetText(ConfigConst::CS_Last_Guest_ID);
}
void GamePlayerInfomation::SetCS_Last_Guest_ID(const std::string& id) {
    HOOK(id);
    Put(ConfigConst::CS_Last_Guest_ID, id);
}
Ptr<LoginUserInfo> GamePlayerInfomation::Last_SaveLoginInfo() {
    HOOK_RETURN();
    auto account = engine::New<LoginUserInfo>();
    return engine::FromJson(Secret(ConfigConst::Last_SaveLoginInfo), *account) ? account : nullptr;
}
void GamePlayerInfomation::SetLast_SaveLoginInfo(const Ptr<LoginUserInfo>& account) {
    HOOK(account);
    PutSecret(ConfigConst::Last_SaveLoginInfo, account ? engine::ToJson(*account) : "");
}
LoginUserInfoList GamePlayerInfomation::SaveLoginUsers() {
    HOOK_RETURN();
    LoginUserInfoList accounts;
    engine::FromJson(Secret(ConfigConst::SaveLoginInfo), accounts);
    return accounts;
}
void GamePlayerInfomation::SetSaveLoginUsers(const LoginUserInfoList& accounts) {
    HOOK(accounts);
    PutSecret(ConfigConst::SaveLoginInfo, engine::ToJson(accounts));
}
