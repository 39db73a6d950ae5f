#include "game/net/wire/OpInfo.h"
#include "game/net/wire/WireCodec.h"
#include "tests/game/net/wire/RandomRecords.h"

#include <cstdlib>

using namespace Tolvan::W5::Common;

// A message that can be decoded can also be encoded, and the result decodes to the same message.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    OpInfo info;
    try {
        Decode({reinterpret_cast<const char*>(data), size}, info);
    } catch (const WireError&) { return 0; }
    std::string bytes = Encode(info);
    Decode(bytes, info);
    if (Encode(info) != bytes) std::abort();
    return 0;
}

// Now and then the fuzzer starts again from a valid message, so that no member is left out.
extern "C" size_t LLVMFuzzerMutate(uint8_t* data, size_t size, size_t limit);
extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t limit, unsigned seed) {
    if (seed % 64 == 0) {
        engine::Ptr<OpInfo> info;
        RandomRecords(seed).Fill(info);
        std::string bytes = Encode(*info);
        if (bytes.size() <= limit) return std::copy(bytes.begin(), bytes.end(), data) - data;
    }
    return LLVMFuzzerMutate(data, size, limit);
}
