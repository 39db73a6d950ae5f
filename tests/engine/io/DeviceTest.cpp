#include "engine/io/Device.h"

#include <cstdlib>
#include <gtest/gtest.h>

using namespace engine;

TEST(Device, LanguageAndRegionComeFromTheLocale) {
    const char* before = std::getenv("LC_ALL");
    std::string kept = before ? before : "";
    struct Case {
        const char* locale;
        SystemLanguage language;
        const char* region;
    } cases[] = {
        {"zh_CN.UTF-8", SystemLanguage::ChineseSimplified, "CN"},
        {"zh_TW.UTF-8", SystemLanguage::ChineseTraditional, "TW"},
        {"zh_HK", SystemLanguage::ChineseTraditional, "HK"},
        {"ja_JP.UTF-8", SystemLanguage::Japanese, "JP"},
        {"ko_KR@x", SystemLanguage::Korean, "KR"},
        {"de_DE.UTF-8", SystemLanguage::Other, "DE"},
        {"C.UTF-8", SystemLanguage::Other, ""},
    };
    for (auto& [locale, language, region] : cases) {
        setenv("LC_ALL", locale, 1);
        Device device = DetectDevice();
        EXPECT_EQ(device.language, language) << locale;
        EXPECT_EQ(device.region, region) << locale;
        EXPECT_FALSE(device.model.empty());
    }
    if (before)
        setenv("LC_ALL", kept.c_str(), 1);
    else
        unsetenv("LC_ALL");
}

TEST(Device, OnlyWebPagesOpen) {
    for (const char* address : {"file:///etc/passwd", "-x", "javascript:x", ""})
        EXPECT_FALSE(OpenPage(address)) << address;
    EXPECT_FALSE(OpenPage("https://example.org")); // no browser without a window
    EXPECT_EQ(LastPage(), "https://example.org");
}
