#include "game/shelf/serializer/Serializer.h"

#include "engine/script/Interpreter.h"
#include "game/shelf/serializer/JSONSerializer.h"
#include "tests/engine/content/Fixture.h"

using namespace Rovorovur;
using Field = SerializableFieldAttribute;

ENUMERATION(PetKind, int, Cat = 3, Dog, Newt);

struct Pet {
    static constexpr SuperClassAttribute<Pet, PetKind> SuperClass{"kind"};
    virtual ~Pet() = default;
    std::string name;
    struct Members;
};
using PetName = Annotated<&Pet::name, Field{"name"}>;
struct Pet::Members : engine::Fields<PetName> {};

struct Cat : Pet {
    static constexpr SubClassAttribute<PetKind> SubClass{PetKind::Cat};
    int lives = 9;
    struct Members;
};
struct Cat::Members : engine::Fields<PetName, Annotated<&Cat::lives, Field{"lives"}, OptionalAttribute{}>> {};
SERIALIZABLE(Cat);

struct HouseFiles {
    std::string GetPath(const std::string& name) const { return "houses/" + name; }
};
struct House : SerializableAssetOf<House, HouseFiles> {
    std::vector<Ptr<Pet>> pets;
    engine::DateTime built;
    std::chrono::seconds nap{};
    Ptr<TranslateModel> sign;
    int key = 0, unmarked = 0;
    void OnDeserialize() { unmarked = 1; }
    struct Members;
};
struct House::Members
    : engine::Fields<Annotated<&House::pets, Field{"pets"}>,
                     Annotated<&House::built, Field{"built"}, OptionalAttribute{}>,
                     Annotated<&House::nap, Field{"nap"}, OptionalAttribute{.notNull = true}>,
                     Annotated<&House::sign, Field{"sign"}, OptionalAttribute{.generateDefault = true}>,
                     Annotated<&House::key, Field{"key"}, DontSerializeAttribute{}, TemporaryOptionalAttribute{}>,
                     engine::Field<&House::unmarked>> {};
SERIALIZABLE(House);

namespace {

struct SerializerTest : ContentTest {
    static std::string Again(const std::string& text) {
        try {
            return JSONSerializer::Serialize(JSONSerializer::Deserialize<House>(text));
        } catch (const std::exception& error) { return error.what(); }
    }
};

TEST_F(SerializerTest, ReadsAndWritesByTheMarks) {
    const std::pair<const char*, const char*> cases[] = {
        {R"({"pets":[{"kind":"Cat","name":{"ja":"猫","en":"Tom"},"lives":2},null],"built":86400.7,"nap":90,"sign":"Hi","key":5})",
         R"({"pets":[{"name":"Tom","lives":2,"kind":"Cat"},null],"built":86400,"nap":90,"sign":"Hi"})"},
        {R"({"pets":[{"kind":"Unheard","name":"x"}]})",
         R"({"pets":[{"name":"x","lives":9,"kind":"Cat"}],"built":0,"nap":0,"sign":{"ja":"","en":"","ch":"","kr":""}})"},
        {"{}", "pets is required for: House"},
        {R"({"pets":[],"nap":null})", "nap is required for: House"},
        {R"({"pets":[{"kind":"Cat"}]})", "name is required for: Pet"},
        {R"({"pets":[{"kind":5,"name":"x"}]})", "no record has this label"},
        {"[]", "null"},
    };
    for (auto [text, back] : cases) EXPECT_EQ(Again(text), back);
    const SerializationContext full(true);
    EXPECT_TRUE(Again(R"({"pets":[],"key":5})").ends_with(R"("key":5})"));
    EXPECT_FALSE(MsgPackSerializer::Deserialize<House>("any bytes"));
}

TEST_F(SerializerTest, AMissingWrapperOfANumberIsZero) {
    struct Coins {
        using Wrapped = int;
        Wrapped count = 5;
        Tree Serialize() const { return Tree(count); }
    };
    EXPECT_EQ(JSONSerializer::Serialize(std::vector<Ptr<Coins>>{engine::New<Coins>(), nullptr}), "[5,0]");
}

TEST_F(SerializerTest, NamedAssetsAreSharedAndScriptsReachAllOfIt) {
    Write("houses/mill.json", R"({"pets": [], "key": 7})");
    const auto mill = House::Get("mill");
    ASSERT_TRUE(mill);
    EXPECT_EQ(mill->unmarked, 1);
    EXPECT_EQ(House::Ref{"mill"}.value(), mill);
    EXPECT_FALSE(House::Get("barn"));

    engine::Interpreter lua;
    lua.Run(R"(local cat = JSONSerializer.Deserialize("Cat", '{"name": "Tom"}')
               cat.lives = SerializableAsset.Get("House", "mill").key
               text = JSONSerializer.Serialize(cat)
               assert(Serializer.Deserialize("Cat", "bytes") == nil))",
            "test");
    EXPECT_EQ(lua.Globals().Get("text").To<std::string>(), R"({"name":"Tom","lives":7,"kind":"Cat"})");
}

} // namespace
