#include "game/assets/update/BuildVersionBindings.h"

#include "engine/io/Device.h"
#include "engine/io/Preferences.h"

static constexpr const char* SavedKey = "BuildVersionSaved";

std::string BuildVersionBindings::GetBuildVersion() { return engine::ThisDevice().applicationVersion; }
std::string BuildVersionBindings::BuildVersionSaved() { return engine::Preferences::GetText(SavedKey, "0.0.0.0"); }
void BuildVersionBindings::SetBuildVersionSaved(const std::string& version) {
    engine::Preferences::SetText(SavedKey, version);
}
