#include "engine/io/Device.h"

#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/io/Files.h"
#include "engine/object/Time.h"
#include <SDL_misc.h>
#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <ifaddrs.h>
#include <net/if.h>
#include <string_view>
#include <utility>

namespace engine {

Device DetectDevice() {
    Device device;
    std::ifstream model("/sys/devices/virtual/dmi/id/product_name");
    std::getline(model, device.model);
    if (device.model.empty()) device.model = "Linux";

    std::string locale; // "zh_TW.UTF-8"
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const char* value = std::getenv(name); locale.empty() && value) locale = value;
    locale = locale.substr(0, locale.find_first_of(".@"));
    if (locale.size() > 3 && locale[2] == '_') device.region = locale.substr(3);
    bool traditional = device.region == "TW" || device.region == "HK" || device.region == "MO";
    if (locale.starts_with("zh"))
        device.language = traditional ? SystemLanguage::ChineseTraditional : SystemLanguage::ChineseSimplified;
    if (locale.starts_with("ja")) device.language = SystemLanguage::Japanese;
    if (locale.starts_with("ko")) device.language = SystemLanguage::Korean;
    return device;
}

Device& ThisDevice() {
    static Device device = DetectDevice();
    return device;
}

bool NetworkReachable() {
    if (ThisDevice().network != Network::Detect) return ThisDevice().network == Network::Reachable;
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return true; // unknown: let the transfer find out for itself
    bool found = false;
    for (ifaddrs* one = all; one; one = one->ifa_next) {
        bool internet = one->ifa_addr && (one->ifa_addr->sa_family == AF_INET || one->ifa_addr->sa_family == AF_INET6);
        found |= internet && (one->ifa_flags & IFF_RUNNING) && !(one->ifa_flags & IFF_LOOPBACK);
    }
    freeifaddrs(all);
    return found;
}

// SDL runs this program to open the page, and doesn't notice if it is missing.
static bool HasOpener() {
    const char* path = std::getenv("PATH");
    return std::ranges::any_of(Split(path ? path : "", ":"),
                               [](const std::string& folder) { return FileExists(folder + "/xdg-open"); });
}

static std::string lastPage;

bool OpenPage(const std::string& address) {
    static Stopwatch sinceLast;
    const bool again = std::exchange(lastPage, address) == address && sinceLast.Seconds() < 1;
    sinceLast.Restart();
    if (!address.starts_with("https://") && !address.starts_with("http://")) {
        LogWarning("Only web pages open in the browser");
        return false;
    }
    if (!ThisDevice().hasBrowser || !HasOpener()) return false;
    return again || SDL_OpenURL(address.c_str()) == 0; // a double click opens it only once
}

const std::string& LastPage() { return lastPage; }

} // namespace engine
