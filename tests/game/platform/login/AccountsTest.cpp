// The accounts that the device remembers.
#include "game/config/rows/StoryRows.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/net/web/ServerConst.h"
#include "game/platform/GameSetting.h"
#include "game/platform/channels/SDKManager.h"
#include "game/platform/login/LoginManager.h"
#include "game/platform/login/LoginSavedUsersInfo.h"
#include "tests/game/ui/GameScreens.h"

using Device = GamePlayerInfomation;

namespace {

struct SavedAccounts : GameScreens {
    LoginManager& login = *LoginManager::Instance();
    LoginSavedUsersInfo& saved = *LoginSavedUsersInfo::Instance();

    SavedAccounts() { Forget(); }
    ~SavedAccounts() override { Forget(); }
    void Forget() {
        while (!saved.Users_Dic.empty()) saved.Remove(saved.Users_Dic.begin()->first), saved.Users_Dic.erase("");
        saved.Save();
        Device::SetLast_SaveLoginInfo(nullptr);
        Device::SetLast_Login_UName("");
    }
    static std::string Stored() {
        return engine::ToJson(Device::SaveLoginUsers()) + engine::ToJson(Device::Last_SaveLoginInfo());
    }
};

TEST_F(SavedAccounts, ALoginTakesThePlaceOfTheOneBeforeAndKeepsItsSecretsApart) {
    GameSetting::Instance()->retail_build = BuildRetail::TapTap;
    login.LoadOld();
    EXPECT_FALSE(login.isCanAutoLogin());
    login.SaveLoginToken("7", "token-7", 1, true, SDKLoginType::GUEST);
    EXPECT_EQ(std::tuple(login.UserInfo->UserName, login.UserInfo->PassWord), std::tuple("7", ServerConst::GuestPWD()));
    EXPECT_TRUE(login.isLoginRegister);

    login.UserInfo->UserName = "anna", login.UserInfo->PassWord = "swordfish";
    login.SaveLoginToken("8", "token-8", 0, false, SDKLoginType::NONE);
    const std::string record =
        R"({"Uid":"8","UserName":"anna","PassWord":"","Token":"","isGuest":false,"Logintype":0})";
    EXPECT_EQ(Stored(), R"({"Users":[)" + record + "]}" + record);

    login.LoadOld();
    EXPECT_EQ(std::tuple(login.UserInfo->PassWord, login.UserInfo->Token), std::tuple("swordfish", "token-8"));
    EXPECT_TRUE(login.isCanAutoLogin());
    Device::SetLast_Login_User_Uid("7");
    EXPECT_FALSE(login.isCanAutoLogin());
}

TEST_F(SavedAccounts, WhatOlderVersionsKeptIsTakenOverAndCanBeForgotten) {
    Device::SetLast_Login_UName("old");
    Device::SetLast_Login_Pwd("swordfish");
    saved.Load();
    EXPECT_EQ(std::tuple(saved.SelectUserInfo->Uid, saved.SelectUserInfo->PassWord), std::tuple("old", "swordfish"));
    EXPECT_EQ(Device::Last_Login_Pwd(), "");

    saved.Remove("old");
    Device::SetLast_SaveLoginInfo(nullptr);
    saved.Load();
    EXPECT_EQ(saved.SelectUserInfo->PassWord, "");

    const auto whole = engine::New<LoginUserInfo>({.Uid = "9", .PassWord = "plain", .Token = "plain too"});
    Device::SetSaveLoginUsers({{whole}});
    Device::SetLast_SaveLoginInfo(whole);
    saved.Load();
    EXPECT_EQ(saved.SelectUserInfo->Token, "plain too");
    EXPECT_EQ(saved.Users_Dic.at("9")->PassWord, "plain");
    EXPECT_EQ(Stored().find("plain"), std::string::npos);
}

} // namespace

struct LoginGate : GameScreens {};

TEST_F(LoginGate, ShowsTheLogoOfItsRowWithOrWithoutEffects) {
    for (const char* effects : {"", "33000670"}) {
        Rows<LoginData>(Format(R"([{"id": 67000001, "logo": 1, "logoIcon": "gold", "exhibition": "{0}",
                                    "versionOpen": "{1}"}])",
                               effects, SDKManager::Internal_Retail()));
        auto gate = Open("LoginGatePanel");
        game.Run(0.5f);
        EXPECT_EQ(player.Sprite("spr_fadelogo"), "gold") << effects;
        GUIScreenManager::CloseScreen(gate.get());
        game.Run(0.5f);
    }
}
