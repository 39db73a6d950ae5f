#include "engine/content/Data.h"

#include "engine/base/Color.h"
#include "engine/base/Curve.h"
#include "engine/base/Log.h"
#include "engine/base/Quaternion.h"
#include "engine/base/Strings.h"
#include "engine/object/Class.h"
#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"

#include <boost/json.hpp>
#include <pugixml.hpp>

#include <algorithm>
#include <cstring>

namespace engine {

const Data* Data::Find(std::string_view part) const {
    for (auto& one : parts)
        if (one.name == part) return &one;
    return nullptr;
}
std::string_view Data::Text(std::string_view part, std::string_view otherwise) const {
    const Data* found = Find(part);
    return found ? std::string_view(found->text) : otherwise;
}

// ---- XML
namespace {
constexpr int deepest = 200; // levels of elements; the game's templates have some 20

struct Lines { // finds the line of a position in a text
    explicit Lines(std::string_view text) {
        for (size_t at = 0; (at = text.find('\n', at)) != text.npos; ++at) ends.push_back(at);
    }
    int At(ptrdiff_t offset) const {
        return int(std::ranges::lower_bound(ends, size_t(std::max<ptrdiff_t>(offset, 0))) - ends.begin()) + 1;
    }
    std::vector<size_t> ends;
};

bool Convert(const pugi::xml_node& node, const Lines& lines, int depth, Data& to) {
    if (depth > deepest) return false;
    to.name = node.name();
    to.line = lines.At(node.offset_debug());
    for (auto& attribute : node.attributes())
        to.parts.push_back({attribute.name(), attribute.value(), to.line, true, {}});
    for (auto& child : node.children()) {
        if (child.type() == pugi::node_pcdata || child.type() == pugi::node_cdata)
            to.text += child.value();
        else if (child.type() == pugi::node_element && !Convert(child, lines, depth + 1, to.parts.emplace_back()))
            return false;
    }
    return true;
}
} // namespace

bool ReadXml(std::string_view xml, Data& root, std::string& error) {
    pugi::xml_document document;
    auto result = document.load_buffer(xml.data(), xml.size(), pugi::parse_default | pugi::parse_trim_pcdata);
    Lines lines(xml);
    if (!result || !document.document_element()) {
        error = Format("{0}: {1}", lines.At(result.offset), result ? "there is no element" : result.description());
        return false;
    }
    if (Convert(document.document_element(), lines, 0, root)) return true;
    error = "too many levels of elements";
    return false;
}

// ---- JSON
Data TreeOf(const JsonValue& json) {
    Data to;
    to.parts.reserve(json.is_object() ? json.get_object().size() : json.is_array() ? json.get_array().size() : 0);
    if (json.is_object())
        for (auto& [name, value] : json.get_object()) {
            to.parts.push_back(TreeOf(value));
            to.parts.back().name = name;
        }
    else if (json.is_array())
        for (auto& value : json.get_array()) to.parts.push_back(TreeOf(value));
    else if (json.is_string())
        to.text = json.get_string();
    else if (!json.is_null())
        to.text = boost::json::serialize(json);
    return to;
}

// ---- settings
void SettingReader::Complain(const Data& at, std::string_view what) const {
    LogError("{0}{1}: {2}", file_.Place(), at.line ? ":" + std::to_string(at.line) : "", what);
}

void SettingReader::Read(const ClassInfo& info, Object& object, const Data& settings) {
    for (const Data& part : settings.parts) {
        if (const Setting* setting = info.FindSetting(part.name))
            Read(*setting->type, setting->at(object), part);
        else
            Complain(part, Format("{0} has no setting \"{1}\"", info.name, part.name));
    }
}

// Integers, or layers by name: "UI" for a layer, "UI, Default" for a mask.
static bool ReadInteger(const Data& from, int64_t& number) {
    if (TryParse(from.text, number)) return true;
    const bool mask = from.name.ends_with("ask");
    int64_t bits = 0;
    for (auto& name : Split(from.text, ",")) {
        const int layer = LayerOf(Trim(name));
        if (layer < 0) return false;
        number = layer;
        bits |= int64_t(1) << layer;
    }
    if (mask) number = bits;
    return mask || (from.name.ends_with("ayer") && from.text.find(',') == std::string::npos);
}

static bool ReadEnumeration(const Type& type, const std::string& text, int64_t& number) {
    if (TryParse(text, number)) return true;
    number = 0;
    bool known = type.named;
    for (auto& name : Split(text, "|")) // flags are joined
        if (known) number |= type.named(Trim(name), known);
    return known;
}

void SettingReader::Read(const Type& type, void* to, const Data& from) {
    auto wrong = [&](std::string_view wanted) {
        Complain(from, Format("\"{0}\" is not {1} for \"{2}\"", from.text, wanted, from.name));
    };
    int64_t integer = 0;
    double real = 0;
    bool yes = false;
    switch (type.kind) {
    case Type::Bool:
        if (TryParse(from.text, yes))
            type.set(to, yes);
        else
            wrong("true or false");
        break;
    case Type::Int32:
    case Type::Int64:
        if (ReadInteger(from, integer))
            type.set(to, integer);
        else
            wrong("a whole number");
        break;
    case Type::Float:
        if (TryParse(from.text, real))
            type.set(to, real);
        else
            wrong("a number");
        break;
    case Type::Text: type.set(to, from.text); break;
    case Type::Enumeration:
        if (ReadEnumeration(type, from.text, integer))
            type.set(to, integer);
        else
            wrong("a known value");
        break;
    case Type::Numbers: ReadNumbers(type, to, from); break;
    case Type::Curve: ReadCurve(to, from); break;
    case Type::Reference: ReadReference(type, to, from); break;
    case Type::List: ReadList(type, to, from); break;
    case Type::Record:
        if (!from.text.empty()) wrong("a record");
        for (const Data& part : from.parts) {
            auto member = std::ranges::find(type.members, part.name, &Type::Member::name);
            if (member != type.members.end())
                Read(*member->type, member->at(to), part);
            else
                Complain(part, Format("\"{0}\" has no member \"{1}\"", from.name, part.name));
        }
        break;
    default: Complain(from, Format("\"{0}\" can't be written as a text", from.name)); break;
    }
}

// Reads numbers separated by blanks or commas. Returns how many; -1 if one is invalid, or if there are too many.
static int Numbers(std::string_view text, float* numbers, int most) {
    int count = 0;
    while (true) {
        text.remove_prefix(std::min(text.size(), text.find_first_not_of(" ,\t\n")));
        if (text.empty()) return count;
        auto one = text.substr(0, text.find_first_of(" ,\t\n"));
        text.remove_prefix(one.size());
        if (count == most || !TryParse(one, numbers[count])) return -1;
        ++count;
    }
}

void SettingReader::ReadNumbers(const Type& type, void* to, const Data& from) {
    float v[4] = {};
    const int wanted = int(type.size / sizeof(float));
    const bool color = *type.type == typeid(Color);
    std::string text = from.text;
    for (const Data& part : from.parts) text += part.text + " "; // a JSON list
    Color32 named;
    if (color && TryParse(text, named)) {
        Color c = named;
        std::memcpy(to, &c, sizeof c);
        return;
    }
    int count = Numbers(text, v, 4);
    if (count == 1 && wanted < 4) { // a single number is used for all
        v[1] = v[2] = v[0];
        count = wanted;
    }
    if (count == 3 && color) {
        v[3] = 1;
        count = 4;
    }
    if (count == 3 && *type.type == typeid(Quaternion)) {
        Quaternion turned = Quaternion::Euler({v[0], v[1], v[2]});
        std::memcpy(to, &turned, sizeof turned);
    } else if (count == wanted) {
        std::memcpy(to, v, type.size);
    } else {
        Complain(from, Format("\"{0}\" are not {1} numbers for \"{2}\"", text, wanted, from.name));
    }
}

// "0 0, 0.5 1, 1 0" joins the points by straight lines; two more numbers for a key are its slopes.
void SettingReader::ReadCurve(void* to, const Data& from) {
    Curve curve;
    std::vector<bool> sloped;
    auto add = [&](const std::string& text) {
        float v[4] = {};
        int count = Numbers(text, v, 4);
        if (count == 1 && curve.keys.empty()) { // a single number is a constant curve
            v[1] = std::exchange(v[0], 0.0f);
            count = 2;
        }
        if (count == 2 || count == 4) {
            curve.keys.push_back({v[0], v[1], v[2], v[3]});
            sloped.push_back(count == 4);
        } else
            Complain(from, Format("\"{0}\" is not a key for the curve \"{1}\"", text, from.name));
    };
    for (auto& key : Split(from.text, ",", true)) add(key);
    for (const Data& key : from.parts) {
        std::string text = key.text;
        for (const char* part : {"time", "value", "in", "out"})
            if (key.Find(part)) text += " " + std::string(key.Text(part));
        for (const Data& part : key.parts)
            if (part.name.empty()) text += " " + part.text;
        add(text);
    }
    auto& keys = curve.keys;
    for (size_t i = 1; i < keys.size(); ++i) {
        const float time = keys[i].time - keys[i - 1].time;
        const float slope = time > 0 ? (keys[i].value - keys[i - 1].value) / time : 0;
        if (!sloped[i - 1]) keys[i - 1].out = slope;
        if (!sloped[i]) keys[i].in = slope;
    }
    *static_cast<Curve*>(to) = std::move(curve);
}

void SettingReader::ReadReference(const Type& type, void* to, const Data& from) {
    if (from.text.empty()) {
        type.point(to, nullptr);
        return;
    }
    if (type.asset) {
        Held<Asset> asset = file_.Load(from.text, *type.refersTo);
        if (!asset || !type.point(to, asset.get()))
            Complain(from, Format("there is no {0} \"{1}\"", PlainName(*type.refersTo), from.text));
        return;
    }
    SceneObject* object = findObject ? findObject(from.text) : nullptr;
    if (!object) return Complain(from, Format("there is no object \"{0}\"", from.text));
    if (type.point(to, object)) return;
    for (Component* component : object->Components())
        if (type.point(to, component)) return;
    Complain(from, Format("\"{0}\" has no {1}", from.text, PlainName(*type.refersTo)));
}

void SettingReader::ReadList(const Type& type, void* to, const Data& from) {
    std::vector<Data> items;
    if (from.parts.empty() && !from.text.empty())
        for (auto& one : Split(from.text, ",")) items.push_back({from.name, Trim(one), from.line, false, {}});
    const auto& all = from.parts.empty() ? items : from.parts;
    type.resize(to, 0);
    type.resize(to, all.size());
    for (size_t i = 0; i < all.size(); ++i) Read(*type.element, type.item(to, i), all[i]);
}

} // namespace engine
