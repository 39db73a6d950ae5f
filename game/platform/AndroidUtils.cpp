#include "game/platform/AndroidUtils.h"

#include "engine/io/Device.h"

bool AndroidUtils::IsRunningOnAndroid() { return engine::ThisDevice().platform == engine::Platform::Android; }
std::string AndroidUtils::GetCurrentPackageName() { return "Not Set"; }
std::string AndroidUtils::GetCurrentApplicationLabel() { return "Not Set"; }
std::string AndroidUtils::GetVersionName(const std::string&) { return "Not Set"; }
int AndroidUtils::GetVersionCode(const std::string&) { return -1; }
bool AndroidUtils::openApplicationMarket(const std::string&, const std::string&) { return false; }
bool AndroidUtils::isExternalStorageRead() { return true; }
void AndroidUtils::RequestExternalStorageReadPermission() {}
void AndroidUtils::AndroidFinish() {}
void AndroidUtils::AndroidQuit() {}
