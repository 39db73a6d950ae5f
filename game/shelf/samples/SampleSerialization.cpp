// Writes two records with the serializer's front ends, reads them back, and logs the results.
#include "game/shelf/serializer/JSONSerializer.h"
#include "game/shelf/serializer/Serializer.h"

using namespace Rovorovur;

struct SampleLantern {
    std::string colour;
    int candles = 0;
    struct Members;
};
struct SampleLantern::Members
    : engine::Fields<Annotated<&SampleLantern::colour, SerializableFieldAttribute{"colour"}>,
                     Annotated<&SampleLantern::candles, SerializableFieldAttribute{"candles"}, OptionalAttribute{}>> {};
SERIALIZABLE(SampleLantern);

struct SampleStreet {
    std::string name;
    std::vector<Ptr<SampleLantern>> lanterns;
    struct Members;
};
struct SampleStreet::Members
    : engine::Fields<Annotated<&SampleStreet::name, SerializableFieldAttribute{"name"}>,
                     Annotated<&SampleStreet::lanterns, SerializableFieldAttribute{"lanterns"}>> {};
SERIALIZABLE(SampleStreet);

class SampleSerialization : public Component {
public:
    void Start() override {
        HOOK(this);
        const auto lantern = engine::New<SampleLantern>({.colour = "red", .candles = 3});
        RoundTrip(lantern);
        RoundTrip(engine::New<SampleStreet>({.name = "Quay", .lanterns = {lantern}}));
    }

private:
    template <class Record> static void RoundTrip(const Ptr<Record>& record) {
        const std::string text = JSONSerializer::Serialize(record);
        const bool same = JSONSerializer::Serialize(JSONSerializer::Deserialize<Record>(text)) == text;
        engine::LogInfo("JSON: {0} comes back {1}", text, same ? "the same" : "changed");
        const std::string bytes = MsgPackSerializer::Serialize(record);
        engine::LogInfo("MessagePack: {0} bytes, and {1} comes back", bytes.size(),
                        MsgPackSerializer::Deserialize<Record>(bytes) ? "a record" : "nothing");
    }
};
CLASS(SampleSerialization, Base<Component>);
