#include "game/framework/base/TolvanExtensions.h"

#include "game/config/LanguageType.h"
#include "game/facade/Tol.h"

#include "engine/io/Files.h"
#include "engine/object/Game.h"
#include "engine/picture/Display.h"

#include <gtest/gtest.h>

TEST(TolvanExtensionsTest, NamesFollowTheLanguageWhereThereIsSuchAnAsset) {
    auto before = engine::GetFolders();
    engine::SetFolders({.builtIn = SOURCE_DIR "/content"});
    engine::Game game;
    Tol::inst().language = LanguageType::jp;
    struct {
        const char *name, *resolved;
    } cases[] = {
        {"commonFont_SDF__cn", "commonFont_SDF__jp"},
        {"commonFont_SDF__en", "commonFont_SDF__jp"},
        {"title__jp", "title__cn"}, // there is no Japanese one
        {"figure_shadow", "figure_shadow"},
    };
    for (auto& c : cases) EXPECT_EQ(TolvanExtensions::ResNameByLanguage(c.name), c.resolved);
    engine::SetFolders(before);
}

TEST(TolvanExtensionsTest, TheBoardFitsEveryScreen) {
    engine::Game game;
    for (auto [width, height, size] :
         {std::tuple{1920, 1080, 3.751875f}, {1024, 768, 5.0025f}, {1440, 960, 4.4466665f}, {2400, 1080, 3.75f}}) {
        engine::Display::SetSize(width, height);
        EXPECT_FLOAT_EQ(TolvanExtensions::GetScaleOrthographicSize(nullptr), size);
    }
    engine::Display::SetSize(1334, 750);
}
