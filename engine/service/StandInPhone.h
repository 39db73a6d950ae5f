// The phone's stand-in. It knows one package, keeps permissions in the preferences, and records what it is told.
#pragma once
#include "engine/io/Device.h"
#include "engine/object/SceneObject.h"
#include "engine/service/Phone.h"

namespace engine {

class StandInPhone : public Phone {
public:
    static StandInPhone* Inst();
    StandInPhone();
    ~StandInPhone() override;

    std::vector<std::string> toasts, started, errors; // `started` has activities, store pages and "settings"
    std::string clipboard;
    bool hasStore = true, lowOnMemory = false, finished = false;

    std::string PackageName() const override { return ThisDevice().packageId; }
    std::optional<PackageInfo> Package(const std::string& name) const override;
    void StartActivity(std::string package, std::string className) override;
    bool OpenStorePage(std::string address, std::string market) override;
    void OpenSettings() override { started.push_back("settings"); }
    void Finish() override { finished = true; }
    void Exit() override;
    bool HasPermission(const std::string& permission) const override;
    bool WasRefused(const std::string& permission) const override;
    void RequestPermissions(std::vector<std::string> permissions, int requestCode) override;
    void Toast(std::string text, bool staysLong) override;
    void Ask(PhoneQuestion question, Action<int> pressed) override;
    void SetClipboard(std::string, std::string text) override { clipboard = std::move(text); }
    void LogError(std::string message) override { errors.push_back(std::move(message)); }
    void WatchMemory(bool on) override { watchesMemory_ = on; }
    void CheckMemory() override;
    bool IsLowOnMemory() const override { return lowOnMemory; }
    void Login() override;
    void LoginOut() override;

private:
    Platform before_;
    Ref<SceneObject> toast_;
    bool watchesMemory_ = false;
};

} // namespace engine
