// What a class says about itself: its markers, the interfaces it implements, its full name.
//
//   if (GetAttribute<HideOthersAttribute>(screen->Class())) HideOthers();
#pragma once
#include "engine/object/MemberMarks.h"
#include "game/Common.h"

namespace TolvanEngine::Extensions {

template <class T> const T* GetAttribute(const engine::ClassInfo& type) { return type.FindMarker<T>(); } // may be null
template <class T>
const T* GetAttribute(const engine::ClassInfo& type, std::string_view member) { // a field or a method
    return engine::FindMemberMark<T>(type, member);
}
template <class T> const T* GetCustomAttribute(const engine::ClassInfo& type) { return type.FindMarker<T>(); }
template <class T>
std::vector<const T*> GetAttributes(const engine::ClassInfo& type) { // its own first, then its base's
    std::vector<const T*> found;
    for (auto* info = &type; info; info = info->base)
        for (auto& marker : info->markers)
            if (*marker.type == typeid(T)) found.push_back(static_cast<const T*>(marker.value));
    return found;
}

bool ImplementsInterface(const engine::ClassInfo& type, const std::type_info& interface);
template <class I> bool ImplementsInterface(const engine::ClassInfo& type) {
    return ImplementsInterface(type, typeid(I));
}
std::string GetCecilFullname(const engine::ClassInfo& type); // "N.Outer/Inner"

} // namespace TolvanEngine::Extensions
