#include "engine/base/Text.h"
#include "engine/picture/Sprite.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

std::string Svg(const char* size, const char* inside = "<rect width='4' height='2' fill='#ff0000'/>") {
    return std::string("<?xml version='1.0'?>\n<svg xmlns='http://www.w3.org/2000/svg' ") + size + ">" + inside +
           "</svg>";
}

TEST(Texture, PicturesAreDecodedWithTheirRowsFromTheBottomUp) {
    Held<Texture> drawn = Texture::Decode(Svg("width='4' height='4'"));
    ASSERT_TRUE(drawn);
    Held<Texture> picture = Texture::Decode(drawn->EncodePng());
    ASSERT_TRUE(picture);
    ASSERT_EQ(picture->Width(), 4);
    EXPECT_EQ(picture->Pixels()[0], (Color32{0, 0, 0, 0}));
    EXPECT_EQ(picture->Pixels()[12], (Color32{255, 0, 0, 255}));
    EXPECT_EQ(Texture::Decode(Svg("width='4' height='4'"), 2.5f)->Width(), 10);
    EXPECT_EQ(Texture::Decode(Svg("viewBox='0 0 30 20'"))->Height(), 20);
}

TEST(Texture, WhatIsNoPictureOrClaimsToBeHugeIsNone) {
    std::string png = Texture(3, 2, std::vector<Color32>(6)).EncodePng(), huge = png;
    huge[16] = 0x10;
    const std::string cases[] = {"",
                                 "hello",
                                 "<html></html>",
                                 "\xff\xd8\xff\xe0 jpeg",
                                 png.substr(0, 40),
                                 huge,
                                 Svg("width='50000' height='50000'"),
                                 Svg("width='-4' height='nan'"),
                                 Svg("width='4'"),
                                 "<svg",
                                 "<svg width="};
    for (auto& bytes : cases) EXPECT_FALSE(Texture::Decode(bytes)) << bytes.substr(0, 60);
}

TEST(Texture, SmallSpritesShareOneAndKeepTheirPixels) {
    std::vector<Held<Sprite>> all;
    for (int i = 0; i < 300; ++i) {
        std::vector<Color32> pixels(size_t((i % 90 + 1) * 40), Color32{uint8_t(i), uint8_t(i / 2), 9, 255});
        all.push_back(Sprite::Packed(MakeAsset<Texture>("", i % 90 + 1, 40, pixels), "s"));
    }
    EXPECT_EQ(all.front()->texture, all.back()->texture);
    for (int i = 0; i < 300; ++i)
        for (Vector2 corner : {all[i]->area.Min(), all[i]->area.Max() - Vector2(1, 1)}) {
            Texture& texture = *all[i]->texture;
            Color32 found = texture.Pixels()[size_t(int(corner.y) * texture.Width() + int(corner.x))];
            ASSERT_EQ(found, (Color32{uint8_t(i), uint8_t(i / 2), 9, 255})) << i;
        }
    Held<Texture> large = MakeAsset<Texture>("", 400, 40, std::vector<Color32>(16000));
    EXPECT_EQ(Sprite::Packed(large, "large")->texture, large);
}

} // namespace
