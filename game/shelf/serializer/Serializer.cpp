#include "game/shelf/serializer/Serializer.h"

#include "engine/content/DataAsset.h"
#include "game/shelf/serializer/JSONSerializer.h"

namespace Rovorovur {

using Reader = Value (*)(const std::string&, const std::string&);
using Writer = std::string (*)(const Value&);

CLASS(Serializer, Call<&Serializer::Deserialize>, Call<&Serializer::Serialize>);
CLASS(JSONSerializer, Call<static_cast<Reader>(&JSONSerializer::Deserialize)>,
      Call<static_cast<Writer>(&JSONSerializer::Serialize)>);
CLASS(SerializableAsset, Call<&SerializableAsset::Get>, Call<&SerializableAsset::Flush>);

const MsgPackSerializer Serializer::defaultSerializer, Serializer::msgPackSerializer;
const JSONSerializer Serializer::jsonSerializer;

Value Serializer::Deserialize(const std::string& type, const std::string& bytes) {
    HOOK_RETURN(type, bytes);
    return defaultSerializer.Deserialize(type, bytes);
}

std::string Serializer::Serialize(const Value& record) {
    HOOK_RETURN(record);
    return defaultSerializer.Serialize(record);
}

// ---- texts

Tree JSONSerializer::Parse(std::string_view text) {
    Tree tree;
    if (!engine::ParseJson(text, tree)) throw std::invalid_argument("this is not valid JSON");
    return tree;
}

std::string JSONSerializer::Write(const Tree& tree) {
    engine::JsonWriter writer;
    writer.Write(tree);
    return writer.Text();
}

Value JSONSerializer::Deserialize(const std::string& type, const std::string& text) {
    HOOK_RETURN(type, text);
    auto& known = SerializableType::Named(type);
    const auto record = known.read(Parse(text));
    return record ? Value(Value::Shared{record, known.type}) : Value();
}

static Tree TreeOf(const Value& value) {
    switch (value.GetKind()) {
    case Value::None: return nullptr;
    case Value::Bool: return Tree(value.To<bool>());
    case Value::Int: return Tree(value.To<int64_t>());
    case Value::Real: return Tree(value.To<double>());
    case Value::Text: return Tree(value.To<std::string>());
    case Value::ListKind: {
        boost::json::array list;
        for (auto& item : value.AsList()) list.push_back(TreeOf(item));
        return list;
    }
    default:
        auto* known = value.AsShared() ? SerializableType::Find(*value.AsShared()->type) : nullptr;
        if (!known) throw std::invalid_argument("the serializer doesn't know " + value.Describe());
        return known->write(value.AsShared()->what.get());
    }
}

std::string JSONSerializer::Serialize(const Value& record) {
    HOOK_RETURN(record);
    return Write(TreeOf(record));
}

// ---- named assets

OrderedMap<std::string, std::weak_ptr<SerializableAsset>>& SerializableAsset::s_table() {
    static PerGame<OrderedMap<std::string, std::weak_ptr<SerializableAsset>>> table;
    return *table;
}

std::optional<std::string> SerializableAsset::TextAt(const std::string& path) {
    const auto file = engine::Assets::Load<engine::TextAsset>(path);
    return file ? std::optional(file->text) : std::nullopt;
}

Value SerializableAsset::Get(const std::string& type, const std::string& name) {
    HOOK_RETURN(type, name);
    auto& known = SerializableType::Named(type);
    if (!known.named) throw std::invalid_argument(type + " is not a named asset");
    return known.named(name);
}

void SerializableAsset::Flush() {
    HOOK();
    s_table().clear();
}

} // namespace Rovorovur
