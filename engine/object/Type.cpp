#include "engine/object/Type.h"

#include "engine/base/Vector.h"
#include "engine/object/SceneObject.h"

#include <typeindex>

namespace engine {

namespace {
struct Registry {
    std::unordered_map<std::type_index, const Type*> types;
    std::map<std::string, const Type*, std::less<>> enumerations;
};
Registry& Known() {
    static Registry* registry = new Registry;
    return *registry;
}
} // namespace

void KnowType(const Type& type) {
    Known().types.emplace(*type.type, &type);
    if (type.named) Known().enumerations.emplace(type.name, &type);
}

const Type& detail::NewType(void (*describe)(Type&)) {
    auto* type = new Type;
    describe(*type);
    KnowType(*type);
    return *type;
}

const Type& detail::TypeInSet() {
    static const Type type = [] {
        Type only = TypeOf<bool>();
        only.set = [](void*, const Value& value) {
            if (!value.To<bool>()) throw Missing("nil takes it out of the set");
        };
        return only;
    }();
    return type;
}

const Type* FindEnumeration(std::string_view name) {
    auto at = Known().enumerations.find(name);
    return at == Known().enumerations.end() ? nullptr : at->second;
}

const Type* FindType(const std::type_info& type) {
    auto& types = Known().types;
    // A missing type may be that of a shared record. These are only described here, and may refer to further ones.
    static size_t searched = 0; // how many types there were when their shared records were last described
    while (!types.contains(type) && searched < types.size()) {
        searched = types.size();
        for (auto& [_, known] : std::unordered_map(types))
            if (known->pointee) known->pointee();
    }
    auto at = types.find(type);
    return at == types.end() ? nullptr : at->second;
}

#define DESCRIBED_(...) template const Type& TypeOf<__VA_ARGS__>();
COMMON_TYPES(DESCRIBED_)

} // namespace engine
