// Values for the web API, the stores and outside services that differ between editions. They come from ClientSettings.
#pragma once
#include <string>

class AppConst {
public:
    static constexpr int UIScreenWidth = 1334, UIScreenHeight = 750; // for scripts

    static std::string Mark(); // the channel's name in every web API call
    static int platform();     // 1 on an iPhone
    static std::string IOS_APPID();
    static std::string GoogleWebClient();
    static std::string GooglePlay_Base64();
    static std::string ContactPage();
    static std::string HelpPage(); // of the English publisher
    static std::string SocialPage();
};
