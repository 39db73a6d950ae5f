// Settings of the build and of the desktop.
#include "game/platform/GameRenderSettings.h"
#include "game/platform/GameSetting.h"
#include "game/platform/PlatformTools.h"

#include "engine/object/Game.h"
#include "engine/picture/Display.h"

#include <gtest/gtest.h>

TEST(PlatformTest, EachSizeIsListedOnceByWidthAndHeight) {
    EXPECT_EQ(GameRenderSettings::GetSupportResolutions(
                  {{1920, 1200}, {1366, 768}, {1920, 1080}, {1280, 1024}, {1920, 1080}}),
              (std::vector<std::string>{"1280x1024", "1366x768", "1920x1080", "1920x1200"}));
}

TEST(PlatformTest, OnlyWhatIsListedIsApplied) {
    engine::Game game;
    engine::Display::SetSize(1334, 750);
    EXPECT_EQ(GameRenderSettings::CurrentResolutionIndex(), 0);
    ScreenUtils::Refresh();
    GameRenderSettings::SetSetting(7, 1);
    GameRenderSettings::SetSetting(0, -1);
    EXPECT_FALSE(ScreenUtils::isChange());
    GameRenderSettings::SetResolution(750, 1334);
    EXPECT_TRUE(ScreenUtils::isChange());
    EXPECT_EQ(GameRenderSettings::CurrentResolutionIndex(), -1);
    engine::Display::SetSize(1334, 750);
}

TEST(PlatformTest, VersionsCountUp) {
    GameSetting setting;
    EXPECT_EQ(setting.RollPackVersion(), "0.0.1");
    setting.AssetBundleVersion = "2.1.9";
    EXPECT_EQ(setting.RollAssetBundleVersion(), "2.1.10");
    EXPECT_EQ(setting.PackVersion, "0.0.1");
}
