#include "engine/base/Log.h"
#include "engine/content/BundleCache.h"
#include "engine/content/BundleManifest.h"
#include "engine/content/BundleWriter.h"
#include "engine/content/DataAsset.h"
#include "engine/content/Template.h"
#include "engine/io/Codec.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/picture/Sprite.h"
#include "tests/engine/content/Fixture.h"

#include <thread>

using namespace engine;

namespace {

struct Reader : Component {
    Held<TextAsset> text, other;
};
CLASS(Reader, Base<Component>, Member<&Reader::text>, Member<&Reader::other>);

struct Bundles : ContentTest {
    // Three bundles: the panel needs a text of its own bundle and one of another, which needs a third.
    std::vector<WrittenBundle> WriteSome() {
        Write("Panel.xml", "<ui><Reader text='hello' other='far'/></ui>");
        Write("hello.txt", "from the bundle");
        Write("far.txt", "far away");
        Write("words.data", "{'class': 'None', 'text': 'far'}");
        auto written = WriteBundles(folder + "/content",
                                    {{"ui.hd", {"Panel.xml", "hello.txt"}, "hd"},
                                     {"sub/texts", {"far.txt"}, ""},
                                     {"words", {"words.data"}, ""}},
                                    folder + "/out", "Linux");
        DeleteFolder(folder + "/content");
        return written;
    }
    Held<Bundle> Open(const std::string& name) {
        auto opening = Bundle::Open(folder + "/out/" + name);
        EXPECT_FALSE(opening.Done());
        game.Step(0.1f);
        EXPECT_TRUE(opening.Done());
        return opening.Get<Bundle>();
    }
    void Wait(BundleRequest& request) {
        request.Send();
        for (int i = 0; i < 2000 && !request.Done(); ++i)
            game.Step(0.001f), std::this_thread::sleep_for(std::chrono::milliseconds(1));
        EXPECT_TRUE(request.Done());
    }
};

TEST_F(Bundles, AssetsComeOutWithWhatTheyNeedAndOutliveTheBundle) {
    ASSERT_EQ(WriteSome().size(), 4u);
    Held<Template> panel;
    {
        auto texts = Open("sub/texts"), ui = Open("ui.hd");
        panel = ui->Take<Template>("Panel");
        EXPECT_FALSE(ui->Take<Template>("hello"));
        EXPECT_FALSE(Open("missing"));
        auto text = ui->TakeAsync("hello", typeid(TextAsset));
        game.Step(0.1f);
        EXPECT_EQ(text.Get<TextAsset>()->text, "from the bundle");
        ui->Close();
        EXPECT_FALSE(ui);
    }
    EXPECT_FALSE(Assets::Load<TextAsset>("hello")); // the bundles are gone
    auto* reader = panel->Copy().Get<Reader>();
    EXPECT_EQ(reader->text->text, "from the bundle");
    EXPECT_EQ(reader->other->text, "far away");
}

TEST_F(Bundles, TheManifestKnowsNamesNeedsAndHashes) {
    WriteSome();
    auto manifest = Open("Linux")->Take<BundleManifest>("AssetBundleManifest");
    EXPECT_EQ(manifest->Names(), (std::vector<std::string>{"ui.hd", "sub/texts", "words"}));
    EXPECT_EQ(manifest->WithVariant(), std::vector<std::string>{"ui.hd"});
    EXPECT_EQ(manifest->AllNeeds("ui.hd"), std::vector<std::string>{"sub/texts"});
    EXPECT_EQ(manifest->Hash("words").size(), 32u);
    EXPECT_EQ(manifest->Hash("none"), "");

    BundleManifest ring; // indirect dependencies, in a circle
    ring.bundles = {{"a", "", "", {"b"}}, {"b", "", "", {"c", "a"}}, {"c", "", "", {"b"}}};
    EXPECT_EQ(ring.AllNeeds("a"), (std::vector<std::string>{"b", "c"}));
}

TEST_F(Bundles, ALargeBundleGoesOnInFurtherOnes) {
    for (const char* file : {"a.txt", "b.txt", "c.txt", "sub/a.data"}) Write(file, SecureRandom(500'000));
    Write("d.xml", "<object><name>c</name></object>");
    const auto written = WriteBundles(
        folder + "/content", {{"all.pack", {"a.txt", "b.txt", "c.txt", "sub/a.data"}}, {"few.pack", {"d.xml"}}},
        folder + "/out", "Linux");
    std::vector<std::string> names;
    for (auto& bundle : written) names.push_back(bundle.name);
    EXPECT_EQ(names, (std::vector<std::string>{"all.pack", "all-2.pack", "few.pack", "Linux"}));
    EXPECT_TRUE(Open("all-2.pack")->Has("c"));
    auto manifest = Open("Linux")->Take<BundleManifest>("AssetBundleManifest");
    EXPECT_EQ(manifest->AllNeeds("few.pack"), std::vector<std::string>{"all-2.pack"});
}

TEST_F(Bundles, SvgArtTravelsAsPngAndNoneIsDrawnFromADownload) {
    const std::string svg = "<svg width='8' height='6' data-border='1 2 3 4' data-pivot='0.5 0'><rect width='8' "
                            "height='6' fill='#f00'/></svg>";
    Write("panel.svg", svg);
    ASSERT_EQ(WriteBundles(folder + "/content", {{"art", {"panel.svg"}, ""}}, folder + "/out", "Linux").size(), 2u);
    DeleteFolder(folder + "/content");
    auto panel = Open("art")->Take<Sprite>("panel");
    ASSERT_TRUE(panel);
    EXPECT_EQ(panel->Size(), Vector2(8, 6));
    EXPECT_EQ(panel->border, Vector4(1, 2, 3, 4));
    EXPECT_EQ(panel->pivot, Vector2(0.5f, 0));
    EXPECT_FALSE(Bundle::Read(PackBundle({{"panel.svg", svg}}), "foreign")->Take<Sprite>("panel"));
}

TEST_F(Bundles, ADamagedBundleIsRefusedOrGivesNothing) {
    const std::string good = PackBundle({{"a.txt", std::string(200, 'a')}, {"b.txt", "short"}});
    SetLogEnabled(false);
    for (size_t i = 0; i < good.size(); ++i) {
        EXPECT_FALSE(Bundle::Read(good.substr(0, i), "cut")) << i;
        for (char flip : {char(0x01), char(0x80), char(0xff)}) {
            std::string bad = good;
            bad[i] = char(bad[i] ^ flip);
            auto bundle = Bundle::Read(bad, "bad");
            if (!bundle) continue;
            for (auto name : {"a", "b"})
                if (auto text = bundle->Take<TextAsset>(name))
                    EXPECT_EQ(text->text, name[0] == 'a' ? std::string(200, 'a') : "short") << i;
        }
    }
    SetLogEnabled(true);
}

TEST_F(Bundles, TheCacheKeepsABundleByNameAndChecksumWhereverItCameFrom) {
    WriteSome();
    const std::string address = FileAddress(folder + "/out/words"), nowhere = address + ".away";
    std::string bytes;
    ASSERT_TRUE(ReadFile(folder + "/out/words", bytes));
    const uint32_t crc = Crc32(bytes);
    for (bool onDisk : {true, false}) {
        if (!onDisk) SetFolders({});
        BundleCache::Clear();
        BundleRequest wrong(address, "words", crc + 1);
        Wait(wrong);
        EXPECT_NE(wrong.Error(), "");
        EXPECT_FALSE(wrong.Get());
        EXPECT_FALSE(BundleCache::Has("words", crc + 1));

        BundleRequest unchecked(address, "words", 0), first(address, "words", crc);
        Wait(unchecked);
        Wait(first);
        EXPECT_EQ(first.Error(), "");
        EXPECT_TRUE(first.Get()->Has("words"));
        EXPECT_TRUE(BundleCache::Has("words", crc));
        if (onDisk) EXPECT_FALSE(BundleCache::Has("words", 0)); // the older one has made room

        BundleRequest again(nowhere, "words", crc), plain(nowhere);
        Wait(again);
        EXPECT_TRUE(again.Get()); // without the web
        Wait(plain);
        EXPECT_FALSE(plain.Get());

        if (onDisk) {
            WriteFile(ListFiles(GetFolders().persistent + "/bundles").at(0), "damaged");
            EXPECT_FALSE(BundleCache::Open("words", crc));
            EXPECT_FALSE(BundleCache::Has("words", crc)); // so the next start fetches it
        }
        EXPECT_TRUE(BundleCache::Clear());
        EXPECT_FALSE(BundleCache::Has("words", crc));
    }
}

} // namespace
