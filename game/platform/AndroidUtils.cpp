#include "game/platform/AndroidUtils.h"

#include "engine/io/Device.h"

static constexpr const char *NotSet = "Not Set", *ReadStorage = "android.permission.READ_EXTERNAL_STORAGE";

engine::Phone* AndroidUtils::GetGameActivity() { return engine::Phone::Inst(); }
bool AndroidUtils::IsRunningOnAndroid() {
    HOOK_RETURN();
    return engine::ThisDevice().platform == engine::Platform::Android;
}
void AndroidUtils::AndroidFinish() {
    HOOK();
    if (auto* activity = GetGameActivity()) activity->Finish();
}
void AndroidUtils::AndroidQuit() {
    HOOK();
    if (auto* activity = GetGameActivity()) activity->Exit();
}

// ---- packages

std::string AndroidUtils::GetCurrentPackageName() {
    HOOK_RETURN();
    return GetGameActivity() ? GetGameActivity()->PackageName() : NotSet;
}

std::string AndroidUtils::GetCurrentApplicationLabel() {
    HOOK_RETURN();
    if (!GetGameActivity()) return NotSet;
    const auto package = GetPackageInfo(GetCurrentPackageName());
    return package ? package->label : "";
}

Ptr<engine::PackageInfo> AndroidUtils::GetPackageInfo(const std::string& packageName) {
    HOOK_RETURN(packageName);
    if (!GetGameActivity() || packageName.empty()) return nullptr;
    if (const auto package = GetGameActivity()->Package(packageName)) return engine::New(*package);
    engine::LogError("AndroidJavaException : there is no package {0}", packageName);
    return nullptr;
}

std::string AndroidUtils::GetVersionName(const std::string& packageName) {
    HOOK_RETURN(packageName);
    if (!GetGameActivity() || packageName.empty()) return NotSet;
    const auto package = GetPackageInfo(packageName);
    return package ? package->versionName : "";
}

int AndroidUtils::GetVersionCode(const std::string& packageName) {
    HOOK_RETURN(packageName);
    const auto package = GetPackageInfo(packageName);
    return package ? package->versionCode : -1;
}

void AndroidUtils::StartActivity(const std::string& className) {
    HOOK(className);
    if (auto* activity = GetGameActivity()) activity->StartActivity(GetCurrentPackageName(), className);
}

bool AndroidUtils::openApplicationMarket(const std::string& appPkg, const std::string& marketPkg) {
    HOOK_RETURN(appPkg, marketPkg);
    if (!GetGameActivity()) return false;
    if (GetGameActivity()->OpenStorePage("market://details?id=" + appPkg, marketPkg)) return true;
    engine::LogError("No store opens the page of {0}.", appPkg);
    ShowAndroidToastMessage("打开应用商店失败");
    return false;
}

void AndroidUtils::LaunchApplicationDetailsSettings() {
    HOOK();
    if (auto* activity = GetGameActivity()) activity->OpenSettings();
}

// ---- permissions

bool AndroidUtils::CheckPermission(const std::string& permission) {
    HOOK_RETURN(permission);
    return GetGameActivity() && GetGameActivity()->HasPermission(permission);
}

void AndroidUtils::RequestPermission(const std::string& permission, int requestCode) {
    HOOK(permission, requestCode);
    RequestPermissions({permission}, requestCode);
}

void AndroidUtils::RequestPermissions(const std::vector<std::string>& permissions, int requestCode) {
    HOOK(permissions, requestCode);
    if (auto* activity = GetGameActivity()) activity->RequestPermissions(permissions, requestCode);
}

bool AndroidUtils::ShouldShouldRequestPermissionRationale(const std::string& permission) {
    HOOK_RETURN(permission);
    return GetGameActivity() && GetGameActivity()->WasRefused(permission);
}

bool AndroidUtils::isExternalStorageRead() {
    HOOK_RETURN();
    return !GetGameActivity() || CheckPermission(ReadStorage);
}

void AndroidUtils::RequestExternalStorageReadPermission() {
    HOOK();
    if (!isExternalStorageRead()) RequestPermission(ReadStorage, 0);
}

// ---- messages

void AndroidUtils::ShowAndroidToastMessage(const std::string& message, ToastLength length) {
    HOOK(message, length);
    if (auto* activity = GetGameActivity()) activity->Toast(message, length == ToastLength::LONG);
}

void AndroidUtils::ShowAndroidToastMessage(const std::string& message, bool callFinish) {
    HOOK(message, callFinish);
    ShowAndroidToastMessage(message);
    if (callFinish) AndroidFinish();
}

void AndroidUtils::PerformanceLog(const std::string& message) {
    HOOK(message);
    if (auto* activity = GetGameActivity()) activity->LogError(message);
}

Ptr<std::map<std::string, std::string>> AndroidUtils::DictionaryToHashMap(const Texts* dictionary) {
    if (!dictionary) return nullptr;
    return engine::New(std::map<std::string, std::string>(dictionary->begin(), dictionary->end()));
}

void Clipboard::SetText(const std::string& text) {
    HOOK(text);
    if (auto* activity = AndroidUtils::GetGameActivity()) activity->SetClipboard("simple text", text);
}
