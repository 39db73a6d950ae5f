#include "game/shelf/serializer/ObjSerializer.h"

#include "engine/base/Strings.h"
#include "engine/io/Json.h"

#include <cmath>
#include <ranges>

namespace Rovorovur {

// ---- contexts

static thread_local const SerializationContext* newest = nullptr;

SerializationContext::SerializationContext(bool full) : isFull(full), outer_(std::exchange(newest, this)) {}
SerializationContext::~SerializationContext() { newest = outer_; }

const SerializationContext& SerializationContext::current() {
    static const SerializationContext usual;
    return newest ? *newest : usual;
}

// ---- records by their types

std::vector<SerializableType>& SerializableType::All() {
    static std::vector<SerializableType> all;
    return all;
}

const SerializableType* SerializableType::Find(const std::type_info& type) {
    auto found = std::ranges::find_if(All(), [&](auto& one) { return *one.type == type; });
    return found == All().end() ? nullptr : &*found;
}

const SerializableType& SerializableType::Named(std::string_view name) {
    auto found = std::ranges::find(All(), name, &SerializableType::name);
    if (found == All().end()) throw std::invalid_argument("the serializer knows no record " + std::string(name));
    return *found;
}

std::vector<const SerializableType*> SubClassTable::GetClasses(const std::type_info& targetEnum) {
    OrderedMap<int64_t, const SerializableType*> byLabel; // the later of two with the same label counts
    for (auto& type : SerializableType::All())
        if (type.targetEnum && *type.targetEnum == targetEnum) byLabel[type.label] = &type;
    std::vector<const SerializableType*> types;
    for (auto& [label, type] : byLabel) types.push_back(type);
    return types;
}

const SerializableType* SubClassTable::GetClass(const std::type_info& targetEnum, int64_t label) {
    for (auto* type : GetClasses(targetEnum))
        if (type->label == label) return type;
    engine::LogError("label: {0} not found on {1},{2}", label, engine::PlainName(targetEnum),
                     "no record is registered for it");
    return nullptr;
}

// ---- plain values

std::recursive_mutex& ObjSerializer::Lock() {
    static std::recursive_mutex lock;
    return lock;
}

double ObjSerializer::Real(const Tree& tree) {
    if (tree.is_null()) return 0;
    if (tree.is_bool()) return tree.get_bool();
    if (tree.is_number()) return tree.to_number<double>();
    double number = 0;
    if (!tree.is_string() || !engine::TryParse(Text(tree), number)) throw std::invalid_argument("this is not a number");
    return number;
}

int64_t ObjSerializer::Whole(const Tree& tree) {
    if (tree.is_int64()) return tree.get_int64();
    const double number = std::nearbyint(Real(tree));
    if (!(std::abs(number) < 0x1p63)) throw std::overflow_error("a number doesn't fit its member");
    return int64_t(number);
}

std::string ObjSerializer::Text(const Tree& tree) {
    if (tree.is_null()) return "";
    if (tree.is_string()) return std::string(tree.get_string());
    if (tree.is_object()) return Deserialize<TranslateModel>(tree).m_en;
    engine::JsonWriter writer;
    writer.Write(tree);
    return writer.Text();
}

void ObjSerializer::Required(std::string_view field, const std::type_info& type) {
    const std::string name = engine::PlainName(type);
    throw std::logic_error(std::string(field) + " is required for: " + name.substr(name.rfind(':') + 1));
}

// ---- a text in four languages

SERIALIZABLE(TranslateModel);

Tree TranslateModel::Serialize() const {
    if (m_fromString) return Tree(m_en);
    return boost::json::object{{"ja", m_ja}, {"en", m_en}, {"ch", m_ch}, {"kr", m_kr}};
}

void TranslateModel::Deserialize(const Tree& tree) {
    auto text = ObjSerializer::Deserialize<std::string>;
    m_fromString = !tree.is_object();
    if (m_fromString) {
        m_ja = m_en = m_ch = m_kr = text(tree);
        return;
    }
    auto& map = tree.get_object();
    m_ja = text(map.at("ja"));
    m_en = text(map.at("en"));
    if (auto* chinese = map.if_contains("ch")) m_ch = text(*chinese);
    if (auto* korean = map.if_contains("kr")) m_kr = text(*korean);
}

} // namespace Rovorovur
