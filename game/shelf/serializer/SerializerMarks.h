// How a record describes itself to the serializer. Its list of members marks those to write; others are skipped.
//
//   struct Pet { std::string name; int age = 0; struct Members; };
//   struct Pet::Members : engine::Fields<Annotated<&Pet::name, SerializableFieldAttribute{"name"}>,
//                                        Annotated<&Pet::age, SerializableFieldAttribute{"age"}, OptionalAttribute{}>>
//                                        {};
//   SERIALIZABLE(Pet);
//
// The records of a family are distinguished by a label. The base has a virtual destructor, and each record lists the
// inherited members too:
//
//   struct Pet { static constexpr SuperClassAttribute<Pet, Kind> SuperClass{"kind"}; ... };
//   struct Cat : Pet { static constexpr SubClassAttribute<Kind> SubClass{Kind::Cat}; ... };
#pragma once
#include "engine/base/Fields.h"

#include <boost/json/value.hpp>
#include <optional>

namespace Rovorovur {

using Tree = boost::json::value; // maps, lists, texts and numbers

// ---- on a member

struct SerializableFieldAttribute {
    char fieldName[48] = "", description[80] = "";
};
struct DontSerializeAttribute {}; // written only within a full SerializationContext; always read
struct OptionalAttribute {        // it may be missing
    bool generateDefault = false; // if it is missing, it is created
    bool notNull = false;         // if it is present, it must have a value
    bool temporary = false;
};
struct TemporaryOptionalAttribute : OptionalAttribute {
    constexpr TemporaryOptionalAttribute() : OptionalAttribute{.temporary = true} {}
};
struct NotEmptyAttribute {}; // for tools
struct DescribeAttribute {   // for tools
    char description[80] = "";
};

template <auto M, auto... Marks> struct Annotated : engine::Field<M> {
    template <class Mark> static constexpr std::optional<Mark> Find() {
        std::optional<Mark> found;
        auto look = [&](const auto& mark) {
            if constexpr (std::is_convertible_v<decltype(&mark), const Mark*>) found = mark;
        };
        (look(Marks), ...);
        return found;
    }
};

// ---- on a record

enum class LabelType { STRING, INT };
template <class Root, class Enumeration> struct SuperClassAttribute {
    using Family = Root;
    using targetEnum = Enumeration;
    const char* field; // holds the label
    LabelType type = LabelType::STRING;
};
template <class Enumeration> struct SubClassAttribute {
    Enumeration label;
};

// ---- what a record may do itself

template <class T>
concept IObjSerializable = requires(const T& record) { Tree(record.Serialize()); };
template <class T>
concept IObjDeserializable = requires(T& record, const Tree& tree) { record.Deserialize(tree); };
// A record that wraps one number, and says so with `using Wrapped = int;`. A null one is written as 0.
template <class T>
concept IValueWrapper = IObjSerializable<T> && std::is_arithmetic_v<typename T::Wrapped>;
template <class T>
concept IDeserializationHandler = requires(T& record) { record.OnDeserialize(); };
template <class T>
concept ISerializableAssetConfig = requires(const std::string& name) { std::string(T().GetPath(name)); };

} // namespace Rovorovur
