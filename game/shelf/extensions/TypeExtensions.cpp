#include "game/shelf/extensions/TypeExtensions.h"

#include <algorithm>

namespace TolvanEngine::Extensions {

bool ImplementsInterface(const engine::ClassInfo& type, const std::type_info& interface) {
    for (auto* info = &type; info; info = info->base)
        if (std::ranges::any_of(info->interfaces, [&](auto* one) { return *one == interface; })) return true;
    return false;
}

std::string GetCecilFullname(const engine::ClassInfo& type) {
    std::string name = type.qualified;
    for (size_t at = name.find('.'); at != name.npos; at = name.find('.', at + 1))
        if (engine::FindClass(type.qualified.substr(0, at))) name[at] = '/'; // a class inside a class
    return name;
}

} // namespace TolvanEngine::Extensions
