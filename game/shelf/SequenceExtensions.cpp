#include "game/shelf/SequenceExtensions.h"

#include "engine/base/Random.h"
#include "engine/base/Strings.h"

#include <stdexcept>

namespace TolvanEngine::Extensions {

int RandomIndex(int count) { return engine::effectRandom.Int(0, count); }

void RaiseEmpty() { throw std::out_of_range("there is no such element"); }

void RaiseSameKey(const std::string& key) { throw std::invalid_argument("two values for the same key: " + key); }

std::string Listed(const std::vector<std::string>& texts, std::string_view open, std::string_view separator,
                   std::string_view close) {
    if (texts.empty()) return engine::Trim(open) + engine::Trim(close);
    return FastConcat(open, engine::Join(texts, separator), close);
}

std::string Format(const std::vector<uint8_t>& bytes) {
    std::string text = "{";
    for (uint8_t byte : bytes) text += std::to_string(byte) + ",";
    return text + "}";
}

} // namespace TolvanEngine::Extensions
