#include "engine/base/Missing.h"

#include <cstdlib>
#include <cxxabi.h>
#include <memory>
#include <string>

namespace engine {

std::string PlainName(const std::type_info& type) {
    std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), std::free);
    return name ? name.get() : type.name();
}

void RaiseMissing(const std::type_info& type) { throw Missing("there is no " + PlainName(type)); }

} // namespace engine
