#include "engine/base/Log.h"
#include "engine/content/DataAsset.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "tests/engine/content/Fixture.h"

using namespace engine;

namespace {

struct TestSetting : DataAsset {
    struct Server {
        std::string address;
        int port = 80;
        struct Members;
    };
    float volume = 1;
    std::vector<Server> servers;
    Held<TextAsset> welcome;
};
struct TestSetting::Server::Members : MEMBERS(Server, address, port) {};
CLASS(TestSetting, Base<DataAsset>, Member<&TestSetting::volume>, Member<&TestSetting::servers>,
      Member<&TestSetting::welcome>);
struct OtherSetting : DataAsset {};
CLASS(OtherSetting, Base<DataAsset>);

struct AssetsTest : ContentTest {};

TEST_F(AssetsTest, AnAssetIsFoundByNameFileNameAndPath) {
    Write("deep/a/note.txt", "deep");
    Write("note.txt", "top");
    for (auto& [name, text] : std::map<std::string, std::string>{
             {"note", "top"}, {"note.txt", "top"}, {"deep/a/note", "deep"}, {"deep/a/note.txt", "deep"}})
        EXPECT_EQ(Assets::Load<TextAsset>(name)->text, text) << name;
    for (auto name : {"", "a/note", "../note", "Note", "deep"}) EXPECT_FALSE(Assets::Load<TextAsset>(name)) << name;
    EXPECT_FALSE(Assets::Load<DataAsset>("note")); // of another type
    EXPECT_EQ(Assets::Load<Asset>("note")->name, "note");
}

TEST_F(AssetsTest, DataAssetsAreFilledByTheirClass) {
    Write("hello.txt", "Hello");
    Write("TestSetting.data", R"({"volume": 0.25, "welcome": "hello",
        "servers": [{"address": "a", "port": 1}, {"address": "b"}]})");
    Write("second.data", R"({"class": "TestSetting", "volume": 2, "unknown": 1})");
    auto setting = SettingsOf<TestSetting>();
    EXPECT_EQ(setting->volume, 0.25f);
    EXPECT_EQ(setting->welcome->text, "Hello");
    ASSERT_EQ(setting->servers.size(), 2u);
    EXPECT_EQ(setting->servers[1].address, "b");
    EXPECT_EQ(setting->servers[1].port, 80);
    EXPECT_EQ(Assets::Load<TestSetting>("second")->volume, 2);
    EXPECT_FALSE(Assets::Load<OtherSetting>("second"));

    EXPECT_FALSE(SettingsOf<OtherSetting>()); // without a file, it is the first that exists
    auto made = MakeAsset<OtherSetting>("made");
    EXPECT_EQ(SettingsOf<OtherSetting>(), made);
    made->Unload();
    EXPECT_FALSE(SettingsOf<OtherSetting>());
}

TEST_F(AssetsTest, EveryLoadAnswersOnceAtTheStartOfAFrame) {
    Write("note.txt", "text");
    Write("broken.data", "{");
    std::string diary;
    auto& owner = SceneObject::Make("owner");
    auto load = [&](const char* name, const std::type_info& type) {
        return Assets::LoadAsync(name, type, {&owner, [&, name](Held<Asset> asset) {
                                                  diary += std::string(name) + (asset ? "+ " : "- ");
                                                  if (diary == "note+ ") throw std::runtime_error("handler");
                                              }});
    };
    auto note = load("note", typeid(TextAsset));
    load("missing", typeid(TextAsset));
    load("broken", typeid(DataAsset));
    load("note", typeid(DataAsset));
    EXPECT_FALSE(note.Done());
    EXPECT_EQ(diary, "");
    LogCapture log;
    game.Step(0.1f);
    EXPECT_EQ(diary, "note+ missing- broken- note- "); // an error in one handler doesn't stop the others
    EXPECT_TRUE(note.Done());
    EXPECT_EQ(note.Progress(), 1);
    EXPECT_EQ(note.Get<TextAsset>()->text, "text");
    game.Step(0.1f);
    EXPECT_EQ(diary, "note+ missing- broken- note- ");

    diary.clear();
    load("note", typeid(TextAsset));
    DestroyNow(&owner); // nobody is left to hear it
    game.Step(0.1f);
    EXPECT_EQ(diary, "");
}

TEST_F(AssetsTest, AHeldLoadWaitsAtNineTenths) {
    Write("note.txt", "text");
    int answers = 0;
    auto note = Assets::LoadAsync<TextAsset>("note", [&](Held<TextAsset>) { ++answers; });
    note.Hold();
    game.Run(1);
    EXPECT_EQ(note.Progress(), 0.9f);
    EXPECT_FALSE(note.Done());
    note.Release();
    game.Step(0.1f);
    EXPECT_TRUE(note.Done());
    EXPECT_EQ(answers, 1);
}

TEST_F(AssetsTest, UnusedAssetsGoWithAllThatOnlyTheyHeld) {
    Write("hello.txt", "Hello");
    Write("TestSetting.data", R"({"welcome": "hello"})");
    auto setting = Assets::Load<TestSetting>("TestSetting");
    EXPECT_EQ(Assets::UnloadUnused(), 0u);
    EXPECT_EQ(setting->welcome->text, "Hello");
    setting = nullptr;
    EXPECT_EQ(Assets::UnloadUnused(), 2u);
    EXPECT_EQ(Assets::LoadedCount(), 0u);
}

} // namespace
