// The accounts that have logged in on this device, and which of them was last. The records are in the preferences;
// their passwords and tokens are in the protected store, under the account's uid.
#pragma once
#include "game/framework/core/SingletonBehaviour.h"
#include "game/platform/login/LoginUserInfo.h"

class LoginSavedUsersInfo : public SingletonBehaviour<LoginSavedUsersInfo> {
public:
    void Load();
    Ptr<LoginUserInfo> LoadOldSave(); // the last login, or one built from what older versions saved
    void AddUser(Ptr<LoginUserInfo> newuser);
    void Remove(std::string Uid); // including its secrets
    void Save();
    static void SaveLast(const LoginUserInfo& account);

    void OnCreate() override;

    OrderedMap<std::string, Ptr<LoginUserInfo>> Users_Dic; // the added records themselves, by uid
    Ptr<LoginUserInfo> SelectUserInfo;                     // a copy of the last login, as `Load` found it
};
