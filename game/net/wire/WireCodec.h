// The bytes of a message: Protocol Buffers, with a few rules of this game's own. An enumeration takes only its listed
// values, a map no key twice, and an empty text differs from an absent one. Unknown members are skipped.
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
// Raises WireError when the bytes are no message; `info` is then left as it was.
void Decode(std::string_view bytes, OpInfo& info);

} // namespace Tolvan::W5::Common
