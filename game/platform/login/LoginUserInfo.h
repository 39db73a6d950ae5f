// An account that the device remembers.
#pragma once
#include "engine/io/Json.h"

ENUMERATION(SDKLoginType, int, NONE, GOOGLE, GOOGLEPLAY, FACEBOOK, NAVER, GAMECENTER, TWITTER, LINE, GUEST, QUICKSDK,
            STEAM, GAMEPOT, ZELSHARE, APPLE);

struct LoginUserInfo {
    std::string Uid, UserName, PassWord, Token;
    bool isGuest = false;
    SDKLoginType Logintype{}; // who confirmed the player's identity

    engine::Ptr<LoginUserInfo> Clone() const;
    struct Wire;
};
struct LoginUserInfo::Wire : MEMBERS(LoginUserInfo, Uid, UserName, PassWord, Token, isGuest, Logintype) {};

struct LoginUserInfoList {
    std::vector<engine::Ptr<LoginUserInfo>> Users;
    struct Wire;
};
struct LoginUserInfoList::Wire : MEMBERS(LoginUserInfoList, Users) {};
