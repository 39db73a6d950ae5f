#include "game/net/web/ServerConst.h"

#include "engine/base/Strings.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/net/web/Addresses.h"
#include "game/net/web/Response_Allin1.h"
#include "game/platform/ClientSettings.h"
#include "game/platform/GameSetting.h"

#include <algorithm>

static PerGame<std::string> hostOfThisRun;
static PerGame<bool> isOwn;

std::string ServerConst::GetURL(const std::string& name) {
    HOOK_RETURN(name);
    if (name != API_Allin1) return GetURLByRemote(name);
    const std::string host = BootstrapHost();
    if (!IsBootstrapHost(host)) return "";
    switch (GameSetting::Instance()->retail_build) {
    case BuildRetail::Korea: return host + "/ain1";
    case BuildRetail::Japan:
    case BuildRetail::English: return host + "/api/ain1";
    default: return host + "/v3/ain1";
    }
}

std::string ServerConst::GetURLByRemote(const std::string& name) {
    HOOK_RETURN(name);
    auto& told = GamePlayerInfomation::Instance().ResAllin1;
    if (!told) return "";
    auto found = told->Http_API_URL.find(name);
    return found == told->Http_API_URL.end() ? "" : found->second;
}

static const std::string& HostOfEdition() {
    auto& settings = ClientSettings::Inst();
    switch (GameSetting::Instance()->retail_build) {
    case BuildRetail::Korea: return settings.BootstrapHost_Korea;
    case BuildRetail::Japan: return settings.BootstrapHost_Japan;
    case BuildRetail::English: return settings.BootstrapHost_English;
    default: return settings.BootstrapHost;
    }
}

std::string ServerConst::BootstrapHost() {
    std::string host = !hostOfThisRun->empty()    ? *hostOfThisRun
                       : !HostOfEdition().empty() ? HostOfEdition()
                                                  : ClientSettings::Inst().BootstrapHost;
    while (host.ends_with('/')) host.pop_back();
    // Schemes and host names ignore case, but a web view only opens addresses that begin with "http".
    const size_t path = std::min(host.find('/', std::string_view("https://").size()), host.size());
    return engine::ToLower(host.substr(0, path)) + host.substr(path);
}

void ServerConst::SetBootstrapHost(const std::string& host, bool own) {
    *hostOfThisRun = host;
    *isOwn = own;
}

bool ServerConst::IsOwn() { return *isOwn; }

bool ServerConst::IsBootstrapHost(const std::string& host) {
    return engine::EqualNoCase(host.substr(0, 8), "https://") || IsOnThisMachine(host);
}

std::string ServerConst::GuestPWD() {
    HOOK_RETURN();
    return ClientSettings::Inst().GuestPWD;
}
