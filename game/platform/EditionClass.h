// The class that an edition names for its channel or its store. Throws if there is no such class.
#pragma once
#include "game/Common.h"

inline const engine::ClassInfo& EditionClass(const std::string& name, const engine::ClassInfo& base) {
    const engine::ClassInfo* type = engine::FindClass(name);
    if (!type || !type->make || !type->Is(base))
        throw std::runtime_error(Format("there is no {0} \"{1}\"", base.name, name));
    return *type;
}
