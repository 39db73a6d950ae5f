// The accounts that have logged in on this device, and which of them came last. The records lie among the preferences;
// their passwords and tokens lie in the protected store, under the account's uid.
#pragma once
#include "game/framework/core/SingletonBehaviour.h"
#include "game/platform/login/LoginUserInfo.h"

class LoginSavedUsersInfo : public SingletonBehaviour<LoginSavedUsersInfo> {
public:
    void Load();
    Ptr<LoginUserInfo> LoadOldSave(); // the last login; made from what older versions kept if there is none
    void AddUser(Ptr<LoginUserInfo> newuser);
    void Remove(std::string Uid); // with its secrets
    void Save();
    static void SaveLast(const LoginUserInfo& account);

    void OnCreate() override;

    OrderedMap<std::string, Ptr<LoginUserInfo>> Users_Dic; // the very records that were added, by uid
    Ptr<LoginUserInfo> SelectUserInfo;                     // a copy of the last login, as `Load` found it
};
