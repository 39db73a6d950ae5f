#include "engine/object/Class.h"

#include "engine/base/Log.h"

#include <typeindex>

namespace engine {

namespace {
struct Registry {
    std::map<std::string, const ClassInfo*, std::less<>> byName;
    std::unordered_map<std::type_index, const ClassInfo*> byType;
    int lastId = 0;
};
Registry& Known() {
    static Registry* registry = new Registry;
    return *registry;
}
} // namespace

const Value detail::none{};

std::string detail::QualifiedName(const std::type_info& type) {
    std::string name = PlainName(type);
    for (size_t at; (at = name.find("(anonymous namespace)::")) != name.npos;) name.erase(at, 23);
    for (size_t at; (at = name.find("::")) != name.npos;) name.replace(at, 2, ".");
    return name;
}

ClassInfo& detail::NewClass(const std::type_info& type) {
    auto* info = new ClassInfo;
    info->id = ++Known().lastId;
    info->type = &type;
    info->qualified = QualifiedName(type);
    info->name = info->qualified.substr(info->qualified.rfind('.') + 1);
    return *info;
}

int& detail::Casts::Grow(const ClassInfo& info) {
    offsets.resize(size_t(info.id) + 32, Unknown);
    return offsets[size_t(info.id)];
}

void RegisterClass(ClassInfo& info) {
    auto [at, isNew] = Known().byName.emplace(info.name, &info);
    if (!isNew && at->second != &info)
        LogError("Two classes are named {0}: {1} and {2}", info.name, at->second->qualified, info.qualified);
    Known().byName.emplace(info.qualified, &info);
    Known().byType.emplace(*info.type, &info);
}

const ClassInfo* FindClass(std::string_view name) {
    auto at = Known().byName.find(name);
    return at == Known().byName.end() ? nullptr : at->second;
}

const ClassInfo* FindClass(const std::type_info& type) {
    auto at = Known().byType.find(type);
    return at == Known().byType.end() ? nullptr : at->second;
}

std::vector<const ClassInfo*> AllClasses() {
    std::vector<const ClassInfo*> all;
    for (auto& [_, info] : Known().byType) all.push_back(info);
    return all;
}

void ClassInfo::Add(const Setting& setting) { settings.push_back(setting); }
void ClassInfo::Add(const Method& method) { methods.push_back(method); }
void ClassInfo::Keep(std::initializer_list<Setting> members) { kept.insert(kept.end(), members); }

bool ClassInfo::Is(const ClassInfo& other) const {
    for (const ClassInfo* at = this; at; at = at->base)
        if (at == &other) return true;
    return false;
}
const Setting* ClassInfo::FindSetting(std::string_view wanted) const {
    for (const ClassInfo* at = this; at; at = at->base)
        for (auto& setting : at->settings)
            if (setting.name == wanted) return &setting;
    return nullptr;
}
const Setting* ClassInfo::FindMember(std::string_view wanted) const {
    for (const ClassInfo* at = this; at; at = at->base)
        for (auto& one : at->kept)
            if (one.name == wanted) return &one;
    return FindSetting(wanted);
}
const Method* ClassInfo::FindMethod(std::string_view wanted) const {
    for (const ClassInfo* at = this; at; at = at->base)
        for (auto& method : at->methods)
            if (method.name == wanted) return &method;
    return nullptr;
}
const void* ClassInfo::FindMarker(const std::type_info& marker) const {
    for (const ClassInfo* at = this; at; at = at->base)
        for (auto& one : at->markers)
            if (*one.type == marker) return one.value;
    return nullptr;
}
std::vector<const Setting*> ClassInfo::AllSettings() const {
    std::vector<const Setting*> all;
    if (base) all = base->AllSettings();
    for (auto& setting : settings) all.push_back(&setting);
    return all;
}

} // namespace engine
