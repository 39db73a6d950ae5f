#include "engine/base/Missing.h"

#include <cstdlib>
#include <cxxabi.h>
#include <memory>
#include <string>

namespace engine {

void RaiseMissing(const std::type_info& type) {
    std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), std::free);
    throw Missing(std::string("there is no ") + (name ? name.get() : type.name()));
}

} // namespace engine
