// What the game asks of a phone's system. Elsewhere there is no such system: each answers what it answers when the call
// isn't possible.
#pragma once
#include <string>
#include <vector>

class AndroidUtils {
public:
    static bool IsRunningOnAndroid();
    static std::string GetCurrentPackageName();      // "Not Set" if there is none
    static std::string GetCurrentApplicationLabel(); // as this
    static std::string GetVersionName(const std::string& packageName);
    static int GetVersionCode(const std::string& packageName);                                  // -1 if there is none
    static bool openApplicationMarket(const std::string& appPkg, const std::string& marketPkg); // the app's store page

    static bool isExternalStorageRead();
    static void RequestExternalStorageReadPermission(); // asks the player
    static void AndroidFinish();
    static void AndroidQuit();
};
