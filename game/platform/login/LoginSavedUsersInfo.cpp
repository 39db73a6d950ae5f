#include "game/platform/login/LoginSavedUsersInfo.h"

#include "engine/io/Preferences.h"
#include "engine/io/ProtectedStore.h"
#include "engine/object/Secrets.h"
#include "game/data/GamePlayerInfomation.h"

using engine::ProtectedStore;

RECORD_WITHOUT(LoginUserInfo, PassWord, Token);
CLASS(LoginSavedUsersInfo, Base<Component>, Call<&LoginSavedUsersInfo::Load>, Call<&LoginSavedUsersInfo::AddUser>,
      Call<&LoginSavedUsersInfo::Remove>, Call<&LoginSavedUsersInfo::Save>);

Ptr<LoginUserInfo> LoginUserInfo::Clone() const {
    HOOK_RETURN(this);
    return engine::New(*this);
}

// ---- the secrets

static constexpr std::pair<const char*, std::string LoginUserInfo::*> Secrets[] = {
    {"account.password.", &LoginUserInfo::PassWord}, {"account.token.", &LoginUserInfo::Token}};

// Puts the account's secrets into the protected store, and returns the record without them, for the preferences.
static Ptr<LoginUserInfo> WithoutSecrets(const LoginUserInfo& account) {
    auto plain = account.Clone();
    for (auto [place, member] : Secrets) {
        const std::string secret = std::exchange(*plain.*member, "");
        if (!secret.empty() && ProtectedStore::Get(place + account.Uid) != secret)
            ProtectedStore::Put(place + account.Uid, secret);
    }
    return plain;
}

static Ptr<LoginUserInfo> WithSecrets(Ptr<LoginUserInfo> account) {
    for (auto [place, member] : Secrets)
        if ((*account.*member).empty()) *account.*member = ProtectedStore::Get(place + account->Uid);
    return account;
}

// ---- the records

void LoginSavedUsersInfo::OnCreate() {
    HOOK(this);
    SingletonBehaviour::OnCreate();
    if (IsCurrentSingleton()) Load();
}

void LoginSavedUsersInfo::Load() {
    HOOK(this);
    for (auto& account : GamePlayerInfomation::SaveLoginUsers().Users) AddUser(WithSecrets(account));
    SelectUserInfo = LoadOldSave()->Clone();
}

Ptr<LoginUserInfo> LoginSavedUsersInfo::LoadOldSave() {
    HOOK_RETURN(this);
    const auto last = GamePlayerInfomation::Last_SaveLoginInfo();
    if (!last) {
        const std::string name = GamePlayerInfomation::Last_Login_UName();
        SaveLast({.Uid = name, .UserName = name, .PassWord = GamePlayerInfomation::Last_Login_Pwd()});
        GamePlayerInfomation::SetLast_Login_Pwd("");
    } else if (!last->PassWord.empty() || !last->Token.empty()) { // an earlier version wrote it with its secrets
        SaveLast(*last);
    }
    auto stored = GamePlayerInfomation::Last_SaveLoginInfo();
    return WithSecrets(stored ? stored : engine::New<LoginUserInfo>());
}

void LoginSavedUsersInfo::SaveLast(const LoginUserInfo& account) {
    HOOK(account);
    GamePlayerInfomation::SetLast_SaveLoginInfo(WithoutSecrets(account));
}

void LoginSavedUsersInfo::AddUser(Ptr<LoginUserInfo> newuser) {
    HOOK(this, newuser);
    Users_Dic.insert_or_assign(newuser->Uid, newuser);
    Save();
}

void LoginSavedUsersInfo::Remove(std::string Uid) {
    HOOK(this, Uid);
    if (!Uid.empty()) {
        Users_Dic.erase(Uid);
        for (auto [place, member] : Secrets) ProtectedStore::Delete(place + Uid);
    }
    Save();
}

void LoginSavedUsersInfo::Save() {
    HOOK(this);
    LoginUserInfoList list;
    for (auto& [uid, account] : Users_Dic) list.Users.push_back(WithoutSecrets(*account));
    GamePlayerInfomation::SetSaveLoginUsers(list);
    engine::Preferences::Save();
}
