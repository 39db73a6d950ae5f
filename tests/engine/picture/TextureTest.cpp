#include "engine/base/Log.h"
#include "engine/content/AssetSource.h"
#include "engine/content/Memory.h"
#include "engine/io/Files.h"
#include "engine/io/ThreadPool.h"
#include "engine/picture/DrawnAhead.h"
#include "engine/picture/Material.h"
#include "engine/picture/Sprite.h"

#include <future>
#include <gtest/gtest.h>
#include <set>
#include <sys/resource.h>
#include <zlib.h>

using namespace engine;

namespace {

std::string Svg(const char* size, const char* inside = "<rect width='4' height='2' fill='#ff0000'/>") {
    return std::string("<?xml version='1.0'?>\n<svg xmlns='http://www.w3.org/2000/svg' ") + size + ">" + inside +
           "</svg>";
}

TEST(Texture, PicturesAreDecodedWithTheirRowsFromTheBottomUp) {
    Held<Texture> drawn = Texture::DrawSvg(Svg("width='4' height='4'"));
    ASSERT_TRUE(drawn);
    Held<Texture> picture = Texture::Decode(drawn->EncodePng());
    ASSERT_TRUE(picture);
    ASSERT_EQ(picture->Width(), 4);
    EXPECT_EQ(picture->Pixels()[0], (Color32{0, 0, 0, 0}));
    EXPECT_EQ(picture->Pixels()[12], (Color32{255, 0, 0, 255}));
    EXPECT_EQ(Texture::DrawSvg(Svg("width='4' height='4'"), 2.5f)->Width(), 10);
    EXPECT_EQ(Texture::DrawSvg(Svg("viewBox='0 0 30 20'"))->Height(), 20);
}

TEST(Texture, WhatIsDrawnAheadHasTheSamePixels) {
    const std::string folder = SCRATCH_DIR "/ahead";
    const std::string svg = Svg("width='700' height='300'", "<circle cx='90' cy='80' r='70' fill='red' opacity='.5'/>");
    ASSERT_TRUE(CreateFolder(folder + "/sprites") && WriteFile(folder + "/sprites/large.svg", svg));
    const Held<Texture> atOnce = Texture::DrawSvg(svg);
    {
        const DrawnAhead pictures(folder);
        while (!pictures.Done()) std::this_thread::yield();
        ASSERT_TRUE(DrawnAhead::Find(svg, 1, PixelRuns::Whole));
        const Held<Texture> ahead = Texture::DrawSvg(svg);
        EXPECT_EQ(ahead->Width(), 700);
        EXPECT_TRUE(ahead->Pixels() == atOnce->Pixels());
        EXPECT_EQ(Texture::DrawSvg(svg, 2)->Width(), 1400);
        EXPECT_FALSE(DrawnAhead::Find(Svg("width='700' height='300'"), 1, PixelRuns::Whole));
    }
    EXPECT_FALSE(DrawnAhead::Find(svg, 1, PixelRuns::Whole));
}

TEST(Texture, ADrawingWaitsForNoOtherJob) {
    std::promise<void> end;
    const std::shared_future<void> ended = end.get_future();
    for (int i = 0; i < 8; ++i) RunJob([ended] { ended.wait(); });
    const DrawnAside drawing(Svg("width='700' height='300'"), 1, PixelRuns::Whole);
    EXPECT_EQ(drawing.Runs()->width, 700);
    end.set_value();
    EndThreads();
}

TEST(Texture, WhatWasDrawnAheadIsKeptForTheNextStartUntilItChanges) {
    const std::string folder = SCRATCH_DIR "/kept ahead", file = SCRATCH_DIR "/pictures.drawn", path = "/sprites/a.svg";
    const auto picture = [](const char* color) {
        return Svg("width='700' height='300'", Format("<rect width='90' height='80' fill='{0}'/>", color).c_str());
    };
    const std::string red = picture("red"), blue = picture("blue");
    DeleteFile(file);
    ASSERT_TRUE(CreateFolder(folder + "/sprites") && WriteFile(folder + path, red));
    const auto start = [&](const std::string& svg) { // returns whether the file was left as it is
        std::string before, after;
        ReadFile(file, before);
        const DrawnAhead pictures(folder, file);
        while (!pictures.Done()) std::this_thread::yield();
        const auto found = DrawnAhead::Find(svg, 1, PixelRuns::Whole);
        EXPECT_TRUE(found);
        if (found) {
            std::vector<Color32> pixels(700 * 300);
            found->Unpack(pixels.data(), 700);
            EXPECT_EQ(pixels[299 * 700], (svg == red ? Color32{255, 0, 0, 255} : Color32{0, 0, 255, 255}));
        }
        ReadFile(file, after);
        return before == after;
    };
    EXPECT_FALSE(start(red));
    EXPECT_TRUE(start(red));

    ASSERT_TRUE(WriteFile(folder + path, blue));
    EXPECT_FALSE(start(blue));
    EXPECT_TRUE(start(blue));

    std::string whole;
    ASSERT_TRUE(ReadFile(file, whole));
    for (size_t at : {size_t(3), whole.size() / 2, whole.size() - 1}) {
        std::string broken = whole;
        broken[at] = char(broken[at] ^ 1);
        ASSERT_TRUE(WriteFile(file, broken));
        EXPECT_FALSE(start(blue)) << at;
    }
    ASSERT_TRUE(WriteFile(file, whole.substr(0, whole.size() / 2)));
    EXPECT_FALSE(start(blue));
}

TEST(Texture, WhatLiesInTheFileTakesNoMemory) {
    const std::string folder = SCRATCH_DIR "/kept in the file", file = SCRATCH_DIR "/in the file.drawn";
    std::string stripes;
    for (int i = 0; i < 900; ++i)
        stripes += Format("<path d='M0 {0}L900 {1}' stroke='#{2:x6}'/>", i, i * 7919 % 900, i * 104729 % 0xffffff);
    DeleteFile(file);
    ASSERT_TRUE(CreateFolder(folder + "/sprites") &&
                WriteFile(folder + "/sprites/a.svg", Svg("width='900' height='900'", stripes.c_str())));
    const int64_t before = MeasureMemory().allocated;
    const DrawnAhead pictures(folder, file);
    while (!pictures.Done()) std::this_thread::yield();
    EXPECT_GT(FileSize(file), 500'000);
    EXPECT_LT(MeasureMemory().allocated - before, 250'000);
}

TEST(Texture, APictureThatShowsNothingIsKeptToo) {
    const std::vector<Color32> clear(12);
    const PixelRuns runs(3, [&](int y) { return std::span(clear).subspan(size_t(y) * 4, 4); }, PixelRuns::Painted);
    PixelRuns kept;
    EXPECT_TRUE(kept.FromBytes(runs.ToBytes()));
    EXPECT_EQ(kept.width, 0);
    EXPECT_EQ(kept.wholeHeight, 3);
}

TEST(Texture, RunsThatMissTheEndOfARowAreNoPicture) {
    const std::vector<Color32> pixels(12);
    const std::string bytes =
        PixelRuns(3, [&](int y) { return std::span(pixels).subspan(size_t(y) * 4, 4); }, PixelRuns::Whole).ToBytes();
    EXPECT_TRUE(PixelRuns().FromBytes(bytes));
    for (char length : {0, 3, 5}) EXPECT_FALSE(PixelRuns().FromBytes(bytes.substr(0, bytes.size() - 1) + length));
    EXPECT_FALSE(PixelRuns().FromBytes(bytes.substr(0, bytes.size() - 5)));
    EXPECT_FALSE(PixelRuns().FromBytes(""));
}

TEST(Texture, DrawingFiguresAheadLeavesTheMainThreadsObjectsAlone) {
    const std::string folder = SCRATCH_DIR "/figures ahead";
    const std::string svg = Svg("width='400' height='400'", "<g id='body'><circle cx='90' cy='80' r='70'/></g>");
    ASSERT_TRUE(CreateFolder(folder + "/figures") && WriteFile(folder + "/figures/ball.svg", svg));
    ASSERT_TRUE(WriteFile(folder + "/figures/ball.skeleton", R"({"bones": {"body": "90,80"}})"));
    const Object before;
    const uint64_t deaths = detail::deaths;
    const DrawnAhead pictures(folder);
    while (!pictures.Done()) std::this_thread::yield();
    EXPECT_EQ(detail::deaths, deaths);
    EXPECT_EQ(Object().InstanceId(), before.InstanceId() + 1);
}

std::string Number(size_t value) { return {char(value >> 24), char(value >> 16), char(value >> 8), char(value)}; }

std::string PartOfPng(const std::string& nameAndData) {
    const auto sum = crc32(0, reinterpret_cast<const Bytef*>(nameAndData.data()), uInt(nameAndData.size()));
    return Number(nameAndData.size() - 4) + nameAndData + Number(sum);
}

TEST(Texture, ASmallFileTakesNoLargeMemory) {
    const std::string png = Texture(3, 2, std::vector<Color32>(6)).EncodePng();
    const std::string start = png.substr(0, 8), size = png.substr(8, 25), rest = png.substr(33);
    const std::string huge = PartOfPng("IHDR" + Number(20'000) + Number(20'000) + size.substr(16, 5));
    std::string text(7'900'000, 'a'), packed(10'000, 0), texts;
    uLongf length = packed.size();
    compress(reinterpret_cast<Bytef*>(packed.data()), &length, reinterpret_cast<Bytef*>(text.data()), text.size());
    for (int i = 0; i < 50; ++i) texts += PartOfPng(std::string("zTXtk\0\0", 7) + packed.substr(0, length));

    auto mostMemory = [] {
        rusage used{};
        getrusage(RUSAGE_SELF, &used);
        return used.ru_maxrss; // in KB
    };
    const auto before = mostMemory();
    EXPECT_FALSE(Texture::Decode(start + huge + rest));
    EXPECT_FALSE(Texture::Decode(start + PartOfPng("aaAa" + size) + huge + rest));
    EXPECT_FALSE(Texture::Decode(start + size + huge + rest));
    EXPECT_TRUE(Texture::Decode(start + size + texts + rest));
    EXPECT_LT(mostMemory() - before, 100'000);
}

TEST(Texture, APictureThatIsDrawnOverAndOverIsNone) {
    std::string jpeg;
    ASSERT_TRUE(ReadFile(SOURCE_DIR "/tests/engine/picture/progressive.jpg", jpeg));
    EXPECT_TRUE(Texture::Decode(jpeg));
    const size_t last = jpeg.rfind("\xff\xda"), end = jpeg.size() - 2;
    const std::string scan = jpeg.substr(last, end - last);
    for (int i = 0; i < 100; ++i) jpeg.insert(end, scan);
    EXPECT_FALSE(Texture::Decode(jpeg));
}

TEST(Texture, WhatIsNoPictureOrClaimsToBeHugeIsNone) {
    const std::string png = Texture(3, 2, std::vector<Color32>(6)).EncodePng();
    std::string lying; // claims another size where the decoder doesn't look
    ASSERT_TRUE(ReadFile(SOURCE_DIR "/content/served/chapter_20510000.jpg", lying));
    lying.insert(2, std::string("\xff\0\0\x08\xff\xe5\0\x0d\0\0\xff\xc0\0\x11\x08\0\x10\0\x10", 19));
    for (auto& bytes : {std::string(), std::string("hello"), std::string("\xff\xd8\xff\xe0 jpeg"), png.substr(0, 40),
                        lying, Svg("width='4' height='4'")})
        EXPECT_FALSE(Texture::Decode(bytes)) << bytes.substr(0, 60);
    for (auto& text : {Svg("width='50000' height='50000'"), Svg("width='-4' height='nan'"), Svg("width='4'"),
                       std::string("<html></html>"), std::string("<svg"), std::string("<svg width=")})
        EXPECT_FALSE(Texture::DrawSvg(text)) << text;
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

TEST(Texture, PicturesThatAreLoadedAgainAndAgainTakeNoFurtherTextures) {
    const auto load = [](int number) {
        const std::vector pixels(250 * 250, Color32{uint8_t(number), 7, 7, 255});
        return Sprite::Packed(MakeAsset<Texture>("", 250, 250, pixels), "picture");
    };
    std::vector<Held<Sprite>> kept; // one more of each round stays in use
    std::set<Texture*> textures;
    for (int round = 0; round < 16; ++round)
        for (int number = 0; number < 16; ++number) {
            const Held<Sprite> sprite = load(number);
            const Texture& texture = *sprite->texture;
            ASSERT_EQ(texture.Pixels()[size_t(sprite->area.y) * size_t(texture.Width()) + size_t(sprite->area.x)].r,
                      number);
            if (number == round) kept.push_back(sprite), textures.insert(sprite->texture.get());
        }
    EXPECT_LE(textures.size(), 3u);
}

struct Files : AssetSource {
    std::string text;
    explicit Files(std::string text) : text(std::move(text)) { SetFiles({"shiny.material"}); }
    bool Read(const std::string&, std::string& bytes) const override { return bytes = text, true; }
    std::string Where() const override { return "test"; }
};

TEST(Material, ComesFromContentWithTheValuesItsShaderKnows) {
    LogCapture log;
    auto load = [](const char* text) {
        return Held<Material>(dynamic_cast<Material*>(Files(text).Load("shiny", typeid(Material)).get()));
    };
    auto material =
        load(R"({"outlineColor": "#ff0000", "shader": "UI/Text", "keywords": ["OUTLINE_ON"], "dilate": 0.25, "x": 1})");
    ASSERT_TRUE(material);
    EXPECT_EQ(material->GetColor("outlineColor"), Color::Red);
    EXPECT_EQ(material->GetFloat("dilate"), 0.25f);
    EXPECT_TRUE(material->Keyword("OUTLINE_ON"));
    EXPECT_TRUE(log.Contains("has no \"x\""));
    EXPECT_FALSE(load("no json"));

    auto copy = material->Copy();
    EXPECT_TRUE(copy->LooksLike(*material) && copy->name == "shiny");
    copy->SetFloat("dilate", 0);
    EXPECT_FALSE(copy->LooksLike(*material));
    EXPECT_EQ(material->GetFloat("dilate"), 0.25f);
}

} // namespace
