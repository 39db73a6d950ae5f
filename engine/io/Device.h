// What the client knows about the device it runs on. Detected on first use; tests set what they need.
#pragma once
#include <string>

namespace engine {

enum class Platform { Linux, Android, IPhone, Windows, Mac };
enum class SystemLanguage { Other, ChineseSimplified, ChineseTraditional, Japanese, Korean };
enum class Network { Detect, Reachable, Unreachable };

struct Device {
    std::string id; // may be empty: a desktop has none
    std::string model;
    Platform platform = Platform::Linux;
    std::string bundleFolder = "Linux"; // the name of this platform's folder of bundles
    SystemLanguage language = SystemLanguage::Other;
    std::string region; // two capital letters: "JP"; may be empty
    std::string applicationVersion = "1.0.0", packageId = "tolvan";
    Network network = Network::Detect;
    bool hasBrowser = false; // set along with a window; without it no page opens
};

Device DetectDevice();
Device& ThisDevice(); // detected on first use, and free to change

bool NetworkReachable();
// Shows a web page in the browser; false when it can't. Only http and https addresses are let through.
bool OpenPage(const std::string& address);
const std::string& LastPage(); // the last address passed in, opened or not

} // namespace engine
