// What the client knows of the device it runs on. It is found out on first use; tests set what they need.
#pragma once
#include <string>

namespace engine {

enum class Platform { Linux, Android, IPhone, Windows, Mac };
enum class SystemLanguage { Other, ChineseSimplified, ChineseTraditional, Japanese, Korean };
enum class Network { Detect, Reachable, Unreachable };

struct Device {
    std::string id; // may be empty: a desktop has none to give away
    std::string model;
    Platform platform = Platform::Linux;
    std::string bundleFolder = "Linux"; // what this platform's folder of bundles is called
    SystemLanguage language = SystemLanguage::Other;
    std::string region; // two capitals: "JP"; may be empty
    std::string applicationVersion = "1.0.0", packageId = "tolvan";
    Network network = Network::Detect;
    bool hasBrowser = false; // set with a window; without one no page opens
};

Device DetectDevice();
Device& ThisDevice(); // detected on first use, and free to change

bool NetworkReachable();
// Shows a web page in the browser; false when it can't. Only http and https addresses are let through.
bool OpenPage(const std::string& address);
const std::string& LastPage(); // the address last asked for, opened or not

} // namespace engine
