// Addresses and keys of a build. They come only from the client's own content: a download must not be able to replace
// the keys that it is checked with. Values of keys never appear in a log.
#pragma once
#include "engine/content/DataAsset.h"
#include "game/Common.h"

class ClientSettings : public engine::DataAsset {
public:
    static const ClientSettings& Inst(); // without a file all values are empty

    std::string DefaultServerIP;            // the game server, unless another has been set
    std::string m_url;                      // takes the statistics log; empty means the web API's host
    std::string luakey;                     // hot-fix scripts are encrypted with its first 16 characters
    std::vector<std::string> scriptSigners; // public keys, as `./run sign-scripts` writes them

    // ---- the web API. Its host, as "https://api.example.org", by edition; the first serves all editions not named.
    std::string BootstrapHost, BootstrapHost_Korea, BootstrapHost_Japan, BootstrapHost_English;
    std::string signKey, statisticsSalt, GuestPWD; // the server has the same three
    std::string ContactPage, SocialPage;           // of the Japanese edition; empty means the web API's own
    std::string HelpPage_English;

    // ---- outside services
    std::string AdjustAppToken, AdjustAppSecret; // the secret is its id and four numbers, joined by "|"
    int CommunityNumber = 0;
    std::string CommunityClientId, CommunityClientSecret;
    std::string AliPayClass, WePayClass;                 // of the wallets' plug-ins
    std::string merchant_id, app_id, server_Id, app_key; // of the games portal

    // ---- what AppConst chooses from
    std::string ChannelMark; // of a package made for one channel
    std::string IOS_APPID_China, IOS_APPID_Korea, IOS_APPID_Japan, IOS_APPID_English;
    std::string GoogleWebClient_Test, GoogleWebClient_Japan_WebClint;
    std::string GooglePlay_Base64_CN, GooglePlay_Base64_Japan, GooglePlay_Base64_Pelmo;
};
