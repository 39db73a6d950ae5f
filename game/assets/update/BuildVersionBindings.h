// The client's version, and the one that it had when its content was last complete.
#pragma once
#include <string>

class BuildVersionBindings {
public:
    static std::string GetBuildVersion();
    static std::string AndroidBundleVersion(); // as the phone's system reports it; elsewhere the build version
    static std::string BuildVersionSaved();    // "0.0.0.0" before the first time
    static void SetBuildVersionSaved(const std::string& version);
};
