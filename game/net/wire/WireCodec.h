// Encodes messages as Protocol Buffers, with a few rules of this game's own. An enumeration accepts only its listed
// values, a map no key twice, and an empty text differs from a missing one. Unknown members are skipped.
#pragma once
#include <stdexcept>
#include <string>
#include <string_view>

namespace Tolvan::W5::Common {

struct OpInfo;

struct WireError : std::runtime_error {
    using runtime_error::runtime_error;
};

std::string Encode(const OpInfo& info);
// Throws WireError if the bytes aren't a message; `info` is then left unchanged.
void Decode(std::string_view bytes, OpInfo& info);

} // namespace Tolvan::W5::Common
