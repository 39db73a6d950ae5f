// What the game asks of a phone's system. Without a phone, each function returns what it returns when the call fails.
#pragma once
#include "engine/service/Phone.h"
#include "game/Common.h"

#include <map>

class AndroidUtils {
public:
    enum class ToastLength { SHORT, LONG };
    using Texts = OrderedMap<std::string, std::string>;

    static engine::Phone* GetGameActivity(); // null if there is none
    static bool IsRunningOnAndroid();
    static void AndroidFinish();
    static void AndroidQuit();

    // ---- packages
    static std::string GetCurrentPackageName();      // "Not Set" if there is none
    static std::string GetCurrentApplicationLabel(); // "Not Set" without an activity
    static Ptr<engine::PackageInfo> GetPackageInfo(const std::string& packageName);
    static std::string GetVersionName(const std::string& packageName);
    static int GetVersionCode(const std::string& packageName); // -1 if there is none
    static void StartActivity(const std::string& className);
    static bool openApplicationMarket(const std::string& appPkg, const std::string& marketPkg); // the app's store page
    static void LaunchApplicationDetailsSettings();

    // ---- permissions. Requests return nothing; check again later.
    static bool CheckPermission(const std::string& permission);
    static void RequestPermission(const std::string& permission, int requestCode);
    static void RequestPermissions(const std::vector<std::string>& permissions, int requestCode);
    static bool ShouldShouldRequestPermissionRationale(const std::string& permission);
    static bool isExternalStorageRead();
    static void RequestExternalStorageReadPermission();

    // ---- messages
    static void ShowAndroidToastMessage(const std::string& message, ToastLength length = ToastLength::LONG);
    static void ShowAndroidToastMessage(const std::string& message, bool callFinish);
    static void PerformanceLog(const std::string& message);
    static Ptr<std::map<std::string, std::string>> DictionaryToHashMap(const Texts* dictionary); // null for null
};

class Clipboard {
public:
    static void SetText(const std::string& text);
};
