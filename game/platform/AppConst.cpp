#include "game/platform/AppConst.h"

#include "engine/io/Device.h"
#include "game/net/web/ServerConst.h"
#include "game/platform/ClientSettings.h"
#include "game/platform/GameSetting.h"

using enum BuildRetail;

static BuildRetail Edition() { return GameSetting::Instance()->retail_build; }

std::string AppConst::Mark() {
    HOOK_RETURN();
    if (auto& mark = ClientSettings::Inst().ChannelMark; !mark.empty()) return mark;
    switch (Edition()) {
    case China_QUICKSDK: return ServerConst::Mark_quicksdk;
    case Korea: return ServerConst::Mark_gamepot;
    case Steam: return ServerConst::Mark_steam;
    default: return ServerConst::Mark_Official;
    }
}

int AppConst::platform() {
    HOOK_RETURN();
    return engine::ThisDevice().platform == engine::Platform::IPhone;
}

std::string AppConst::IOS_APPID() {
    HOOK_RETURN();
    auto& settings = ClientSettings::Inst();
    switch (Edition()) {
    case Korea: return settings.IOS_APPID_Korea;
    case Japan: return settings.IOS_APPID_Japan;
    case English: return settings.IOS_APPID_English;
    default: return settings.IOS_APPID_China;
    }
}

std::string AppConst::GoogleWebClient() {
    HOOK_RETURN();
    auto& settings = ClientSettings::Inst();
    return Edition() == Japan ? settings.GoogleWebClient_Japan_WebClint : settings.GoogleWebClient_Test;
}

std::string AppConst::GooglePlay_Base64() {
    HOOK_RETURN();
    auto& settings = ClientSettings::Inst();
    switch (Edition()) {
    case English: return settings.GooglePlay_Base64_Pelmo;
    case Japan: return settings.GooglePlay_Base64_Japan;
    default: return settings.GooglePlay_Base64_CN;
    }
}

static std::string PageOr(const std::string& setting, const char* path) {
    return setting.empty() ? ServerConst::BootstrapHost() + path : setting;
}

std::string AppConst::ContactPage() { return PageOr(ClientSettings::Inst().ContactPage, "/page/Contact"); }
std::string AppConst::HelpPage() { return PageOr(ClientSettings::Inst().HelpPage_English, "/page/Contact"); }
std::string AppConst::SocialPage() { return PageOr(ClientSettings::Inst().SocialPage, "/page/Social"); }
