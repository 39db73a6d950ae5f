// Thrown when a null reference is used. The engine catches and logs it where it calls the game, and the rest goes on.
#pragma once
#include <stdexcept>
#include <string>
#include <typeinfo>

namespace engine {

struct Missing : std::runtime_error {
    using runtime_error::runtime_error;
};

std::string PlainName(const std::type_info& type); // "engine::Vector3"
[[noreturn]] void RaiseMissing(const std::type_info& type);

template <class T> T* Checked(T* object) {
    if (!object) [[unlikely]]
        RaiseMissing(typeid(T));
    return object;
}

} // namespace engine
