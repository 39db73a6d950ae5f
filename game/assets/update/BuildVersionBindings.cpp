#include "game/assets/update/BuildVersionBindings.h"

#include "engine/io/Device.h"
#include "engine/io/Preferences.h"
#include "game/platform/AndroidUtils.h"

static constexpr const char* SavedKey = "BuildVersionSaved";

std::string BuildVersionBindings::GetBuildVersion() { return engine::ThisDevice().applicationVersion; }

std::string BuildVersionBindings::AndroidBundleVersion() {
    if (!AndroidUtils::GetGameActivity()) return GetBuildVersion();
    static PerGame<std::string> AbundleVersion;
    if (AbundleVersion->empty()) *AbundleVersion = AndroidUtils::GetVersionName(AndroidUtils::GetCurrentPackageName());
    return *AbundleVersion;
}

std::string BuildVersionBindings::BuildVersionSaved() { return engine::Preferences::GetText(SavedKey, "0.0.0.0"); }
void BuildVersionBindings::SetBuildVersionSaved(const std::string& version) {
    engine::Preferences::SetText(SavedKey, version);
}
