// The names of all build flags. Nothing reads them at run time.
#pragma once

struct MacroDefine {
    static constexpr const char* DEBUG_MENU = "DEBUG_MENU";
    static constexpr const char* BATTLE_EDITOR = "BATTLE_EDITOR";
    static constexpr const char* BUGLY_DEBUG = "BUGLY_DEBUG";
    static constexpr const char* BUGLY = "BUGLY";
    static constexpr const char* GOOGLEPLAY = "GOOGLEPLAY";
    static constexpr const char* APPSTORE = "APPSTORE";
    static constexpr const char* TAPTAP = "TAPTAP";
    static constexpr const char* BILIBILI = "BILIBILI";
    static constexpr const char* QUICKSDK = "QUICKSDK";
    static constexpr const char* STEAMWORK = "STEAMWORK";
    static constexpr const char* ONESTORE = "ONESTORE";
    static constexpr const char* GAMEPOT = "GAMEPOT";
    static constexpr const char* ZELSHARE = "ZELSHARE";
    static constexpr const char* GOOGLEPLAY_PAY = "GOOGLEPLAY_PAY";
    static constexpr const char* APPSTORE_PAY = "APPSTORE_PAY";
    static constexpr const char* DEBUG_PAY = "DEBUG_PAY";
    static constexpr const char* ALIPAY = "ALIPAY";
    static constexpr const char* WEPAY = "WEPAY";
    static constexpr const char* CHINAPAY = "CHINAPAY";
    static constexpr const char* APPSFLYER = "APPSFLYER";
    static constexpr const char* FACEBOOK = "FACEBOOK";
    static constexpr const char* NCSDK = "NCSDK";
    static constexpr const char* ADJUST = "ADJUST";
    static constexpr const char* TAPJOY = "TAPJOY";
    static constexpr const char* FIREBASE = "FIREBASE";
    static constexpr const char* GOOGLE_SIGN_IN = "GOOGLE_SIGN_IN";
    static constexpr const char* GAMEPOT_FIREBASE = "GAMEPOT_FIREBASE";
    static constexpr const char* IGAWORKS = "IGAWORKS";
    static constexpr const char* GAMEPOT_GOOGLE = "GAMEPOT_GOOGLE";
    static constexpr const char* GAMEPOT_ONE = "GAMEPOT_ONE";
    static constexpr const char* KOREA_AGE = "KOREA_AGE";
    static constexpr const char* JAPAN_BRENMOOR = "JAPAN_BRENMOOR";
    static constexpr const char* ENGLISH_PELMO = "ENGLISH_PELMO";
};
