// The activity that hosts the game on a phone: packages, permissions, toasts and the system's own dialogs.
#pragma once
#include "engine/base/Action.h"

#include <optional>
#include <string>
#include <vector>

namespace engine {

struct PackageInfo {
    std::string name, label, versionName;
    int versionCode = 0;
};

struct PhoneQuestion {
    std::string title, message, yes, no;
};

class Phone {
public:
    static constexpr int YesButton = -1, NoButton = -2;

    static Phone* Inst(); // null where the game runs without one
    static void Attach(); // from now until the game ends there is one, and the platform is Android
    virtual ~Phone() = default;

    virtual std::string PackageName() const = 0;
    virtual std::optional<PackageInfo> Package(const std::string& name) const = 0;
    virtual void StartActivity(std::string package, std::string className) = 0;
    virtual bool OpenStorePage(std::string address, std::string market) = 0; // false if no store handles it
    virtual void OpenSettings() = 0;                                         // the game's page in the system settings
    virtual void Finish() = 0;                                               // closes the activity
    virtual void Exit() = 0;                                                 // ends the process

    virtual bool HasPermission(const std::string& permission) const = 0;
    virtual bool WasRefused(const std::string& permission) const = 0;
    virtual void RequestPermissions(std::vector<std::string> permissions, int requestCode) = 0;

    virtual void Toast(std::string text, bool staysLong) = 0;
    virtual void Ask(PhoneQuestion question, Action<int> pressed) = 0; // only a button closes it
    virtual void SetClipboard(std::string label, std::string text) = 0;
    virtual void LogError(std::string message) = 0;

    // While watching is on, a check that finds memory low sends "OnReceiveMemoryWarning" to the object
    // "MemoryCallback".
    virtual void WatchMemory(bool on) = 0;
    virtual void CheckMemory() = 0;
    virtual bool IsLowOnMemory() const = 0;

    // Only the English publisher's activity has a login. It replies with messages to the object "ZelShareManger".
    virtual void Login() = 0;
    virtual void LoginOut() = 0;
};

} // namespace engine
