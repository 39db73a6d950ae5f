// Converts records to trees of plain values and back, as the marks of SerializerMarks.h say. Enumerators are written by
// name, dates and durations as whole seconds.
#pragma once
#include "game/Common.h"
#include "game/framework/utils/Utils.h"
#include "game/shelf/serializer/SerializerMarks.h"

#include <chrono>
#include <mutex>

namespace Rovorovur {

using TolvanEngine::Utils::DateTimeUtils;

// While a full context exists, members marked DontSerialize are written too. The newest context counts.
class SerializationContext {
public:
    explicit SerializationContext(bool full);
    ~SerializationContext();
    SerializationContext(const SerializationContext&) = delete;
    static const SerializationContext& current(); // by default one that isn't full
    const bool isFull = false;

private:
    SerializationContext() = default;
    const SerializationContext* outer_ = nullptr;
};

// A record registered with SERIALIZABLE, for code that learns its type only at run time: a family's base, a script.
struct SerializableType {
    std::string name;
    const std::type_info* type;
    Tree (*write)(const void* record);
    std::shared_ptr<void> (*read)(const Tree& tree);
    Value (*named)(const std::string& name) = nullptr; // loads a SerializableAsset by its name
    // For a member of a family: the label, and a reader that returns the family's base.
    const std::type_info* targetEnum = nullptr;
    int64_t label = 0;
    std::shared_ptr<void> (*readAsBase)(const Tree& tree, const std::type_info& requested) = nullptr;

    static std::vector<SerializableType>& All();
    static const SerializableType* Find(const std::type_info& type); // null if there is none
    static const SerializableType& Named(std::string_view name);     // throws for an unknown one
};

struct SubClassTable {
    static const SerializableType* GetClass(const std::type_info& targetEnum, int64_t label); // logs if there is none
    static std::vector<const SerializableType*> GetClasses(const std::type_info& targetEnum);
};

// A text in four languages, which converts to the English one.
struct TranslateModel {
    std::string m_ja, m_en, m_ch, m_kr;
    bool m_fromString = false; // it was read from a single text, and is written as one

    const std::string& GetValue() const { return m_en; }
    operator const std::string&() const { return m_en; }
    Tree Serialize() const;
    void Deserialize(const Tree& tree);
    struct Members;
};
struct TranslateModel::Members : MEMBERS(TranslateModel, m_ja, m_en, m_ch, m_kr, m_fromString) {};

class ObjSerializer {
public:
    struct FieldEntry { // what a member's marks say
        std::string name;
        std::optional<OptionalAttribute> optional;
        std::optional<NotEmptyAttribute> notEmpty;
        bool dontSerialize = false;

        bool permitNoField() const { return optional.has_value(); }
        bool permitNull() const { return optional && !optional->notNull; }
        bool generateDefault() const { return optional && optional->generateDefault; }
    };

    template <class T> static Tree Serialize(const T& value);
    // Throws if a required member is missing. A Ptr is null if the tree isn't a record.
    template <class T> static T Deserialize(const Tree& tree) {
        const std::lock_guard lock(Lock());
        T value{};
        Read(tree, value);
        return value;
    }
    template <class T> static bool Know(); // see SERIALIZABLE

private:
    template <class T> static void Read(const Tree& tree, T& to);
    template <class T> static Ptr<T> ReadShared(const Tree& tree);
    template <class T> static Ptr<T> ReadExactly(const Tree& tree, const std::type_info& requested);
    template <class T> static void Fill(const Tree& tree, T& record, const std::type_info& requested);
    template <class T> static Tree WriteMembers(const T& record);
    template <class T, class Visit> static void EachEntry(Visit visit);

    static std::recursive_mutex& Lock();
    static double Real(const Tree& tree);
    static int64_t Whole(const Tree& tree);
    static std::string Text(const Tree& tree);
    [[noreturn]] static void Required(std::string_view field, const std::type_info& type);
};

#define SERIALIZABLE(Record)                                                                                           \
    [[maybe_unused]] static const bool CLASS_NAME_(__COUNTER__) = Rovorovur::ObjSerializer::Know<Record>()

// ---- implementation

namespace detail {
template <class T> inline constexpr bool isDuration = false;
template <class R, class P> inline constexpr bool isDuration<std::chrono::duration<R, P>> = true;
template <class T>
concept Shared = !std::is_void_v<typename engine::detail::PtrTarget<T>::type>;
template <class T>
concept InFamily = requires { T::SuperClass.field; };
template <class T> using FamilyOf = typename decltype(T::SuperClass)::Family;
template <class T> using LabelOf = typename decltype(T::SuperClass)::targetEnum;
} // namespace detail

template <class T, class Visit> void ObjSerializer::EachEntry(Visit visit) {
    T::Members::Each([&]<class F>(F) {
        if constexpr (requires { F::template Find<SerializableFieldAttribute>(); })
            if (constexpr auto mark = F::template Find<SerializableFieldAttribute>(); mark)
                visit(F::member, FieldEntry{mark->fieldName, F::template Find<OptionalAttribute>(),
                                            F::template Find<NotEmptyAttribute>(),
                                            F::template Find<DontSerializeAttribute>().has_value()});
    });
}

template <class T> Tree ObjSerializer::Serialize(const T& value) {
    if constexpr (std::is_enum_v<T>) {
        const std::string_view name = engine::TypeOf<T>().nameOf(int64_t(value));
        return Tree(name.empty() ? std::to_string(int64_t(value)) : std::string(name));
    } else if constexpr (std::is_same_v<T, engine::DateTime>) {
        return Tree(DateTimeUtils::IsValid(value) ? int64_t(DateTimeUtils::ToUnixTimeStamp(value)) : 0);
    } else if constexpr (detail::isDuration<T>) {
        return Tree(int64_t(std::chrono::duration_cast<std::chrono::seconds>(value).count()));
    } else if constexpr (std::is_arithmetic_v<T> || std::is_same_v<T, std::string>) {
        return Tree(value);
    } else if constexpr (engine::detail::isVector<T>) {
        boost::json::array list;
        for (const auto& item : value) list.push_back(Serialize(item));
        return list;
    } else if constexpr (detail::Shared<T>) {
        const auto* record = value.get();
        if (!record) return IValueWrapper<typename T::element_type> ? Tree(0) : Tree();
        if constexpr (std::is_polymorphic_v<typename T::element_type>)
            if (auto* actual = SerializableType::Find(typeid(*record)))
                return actual->write(dynamic_cast<const void*>(record));
        return Serialize(*record);
    } else if constexpr (IObjSerializable<T>) {
        return value.Serialize();
    } else {
        return WriteMembers(value);
    }
}

template <class T> Tree ObjSerializer::WriteMembers(const T& record) {
    const bool full = SerializationContext::current().isFull;
    boost::json::object map;
    EachEntry<T>([&](auto field, const FieldEntry& entry) {
        if (full || !entry.dontSerialize) map[entry.name] = Serialize(record.*field);
    });
    if constexpr (requires { T::SubClass.label; }) {
        constexpr auto label = T::SubClass.label;
        map[T::SuperClass.field] = T::SuperClass.type == LabelType::STRING ? Serialize(label) : Tree(int64_t(label));
    }
    return map;
}

template <class T> void ObjSerializer::Read(const Tree& tree, T& to) {
    if constexpr (std::is_enum_v<T>) {
        bool known = !tree.is_string();
        to = T(known ? Whole(tree) : engine::TypeOf<T>().named(Text(tree), known));
        if (!known) to = T(engine::MembersOf<T>.front().value);
    } else if constexpr (std::is_same_v<T, std::string>) {
        to = Text(tree);
    } else if constexpr (std::is_same_v<T, engine::DateTime>) {
        to = DateTimeUtils::FromUnixTimeStamp(Real(tree));
    } else if constexpr (detail::isDuration<T>) {
        to = std::chrono::duration_cast<T>(std::chrono::duration<double>(Real(tree)));
    } else if constexpr (std::is_same_v<T, bool> || std::is_floating_point_v<T>) {
        to = T(Real(tree));
    } else if constexpr (std::is_integral_v<T>) {
        if (tree.is_uint64() ? !std::in_range<T>(tree.get_uint64()) : !std::in_range<T>(Whole(tree)))
            throw std::overflow_error("a number doesn't fit its member");
        to = tree.is_uint64() ? T(tree.get_uint64()) : T(Whole(tree));
    } else if constexpr (engine::detail::isVector<T>) {
        to.clear();
        if (!tree.is_null())
            for (auto& item : tree.as_array()) to.push_back(Deserialize<typename T::value_type>(item));
    } else if constexpr (detail::Shared<T>) {
        to = ReadShared<typename T::element_type>(tree);
    } else if (IObjDeserializable<T> ? !tree.is_null() : tree.is_object()) {
        Fill(tree, to, typeid(T));
    }
}

template <class T> Ptr<T> ObjSerializer::ReadShared(const Tree& tree) {
    if (IObjDeserializable<T> ? tree.is_null() : !tree.is_object()) return nullptr;
    if constexpr (detail::InFamily<T> && !IObjDeserializable<T>) {
        using Label = detail::LabelOf<T>;
        const Tree* told = tree.get_object().if_contains(T::SuperClass.field);
        const Label label = Deserialize<Label>(told ? *told : Tree("")); // unknown names mean the first
        auto* actual = SubClassTable::GetClass(typeid(Label), int64_t(label));
        if (!actual) throw std::runtime_error("no record has this label");
        return std::dynamic_pointer_cast<T>(
            std::static_pointer_cast<detail::FamilyOf<T>>(actual->readAsBase(tree, typeid(T))));
    } else {
        return ReadExactly<T>(tree, typeid(T));
    }
}

template <class T> Ptr<T> ObjSerializer::ReadExactly(const Tree& tree, const std::type_info& requested) {
    Ptr<T> record = std::make_shared<T>();
    Fill(tree, *record, requested);
    return record;
}

template <class T> void ObjSerializer::Fill(const Tree& tree, T& record, const std::type_info& requested) {
    if constexpr (IObjDeserializable<T>)
        record.Deserialize(tree);
    else
        EachEntry<T>([&](auto field, const FieldEntry& entry) {
            const Tree* value = tree.get_object().if_contains(entry.name);
            if (value ? value->is_null() && !entry.permitNull() : !entry.permitNoField())
                Required(entry.name, requested);
            auto& member = record.*field;
            using M = std::remove_reference_t<decltype(member)>;
            if (value) return Read(*value, member);
            if (!entry.generateDefault()) return;
            if constexpr (detail::Shared<M>)
                member = std::make_shared<typename M::element_type>();
            else
                member = M{};
        });
    if constexpr (IDeserializationHandler<T>) record.OnDeserialize();
}

template <class T> bool ObjSerializer::Know() {
    using Any = std::shared_ptr<void>;
    const std::string name = engine::PlainName(typeid(T));
    SerializableType type{name.substr(name.rfind(':') + 1), &typeid(T),
                          [](const void* record) { return Serialize(*static_cast<const T*>(record)); },
                          [](const Tree& tree) -> Any { return Deserialize<Ptr<T>>(tree); }};
    if constexpr (requires { T::Contains(name); })
        type.named = [](const std::string& one) { return Value(T::Get(one)); };
    if constexpr (requires { T::SubClass.label; }) {
        type.targetEnum = &typeid(detail::LabelOf<T>);
        type.label = int64_t(T::SubClass.label);
        type.readAsBase = [](const Tree& tree, const std::type_info& requested) -> Any {
            return std::shared_ptr<detail::FamilyOf<T>>(ReadExactly<T>(tree, requested));
        };
    }
    if constexpr (std::is_polymorphic_v<T>) // scripts may hold a derived record as its base
        type.write = [](const void* record) {
            auto& asked = *static_cast<const T*>(record);
            auto* actual = typeid(asked) == typeid(T) ? nullptr : SerializableType::Find(typeid(asked));
            return actual ? actual->write(dynamic_cast<const void*>(&asked)) : Serialize(asked);
        };
    SerializableType::All().push_back(std::move(type));
    return engine::KnowRecords<T>();
}

} // namespace Rovorovur
