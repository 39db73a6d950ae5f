#include "game/config/BaseData.h"
#include "engine/script/Hook.h"

#include <limits>

using engine::OrderedMap, engine::OrderedSet, engine::TryParse;

namespace {
// Walks the pieces of a text between the separators, empty ones too. An empty text has none.
template <class Visit> void EachPiece(std::string_view text, char separator, Visit visit) {
    if (text.empty()) return;
    for (size_t end = 0; end != text.npos; text.remove_prefix(end + 1)) {
        end = text.find(separator);
        visit(text.substr(0, end));
        if (end == text.npos) break;
    }
}
template <class Visit> void EachPair(std::string_view text, char between, char within, const Visit& visit) {
    EachPiece(text, between, [&](std::string_view piece) {
        const size_t at = piece.find(within);
        if (at != piece.npos && piece.find(within, at + 1) == piece.npos)
            visit(piece.substr(0, at), piece.substr(at + 1));
    });
}
template <class V> OrderedMap<int, V> Pairs(std::string_view text, char between, char within) {
    OrderedMap<int, V> read;
    EachPair(text, between, within, [&](std::string_view first, std::string_view second) {
        int key = 0;
        V value{};
        if (TryParse(first, key) && TryParse(second, value)) read.insert_or_assign(key, value);
    });
    return read;
}
} // namespace

OrderedSet<int> BaseData::SplitToInt32HashSet(std::string_view conf, char separator) {
    HOOK_RETURN(conf, separator);
    OrderedSet<int> read;
    EachPiece(conf, separator, [&, value = 0](std::string_view piece) mutable {
        if (TryParse(piece, value)) read.insert(value);
    });
    return read;
}

OrderedMap<int, int> BaseData::SplitToInt32List(std::string_view conf, char separator1) {
    HOOK_RETURN(conf, separator1);
    OrderedMap<int, int> read;
    EachPiece(conf, separator1, [&, place = 0, value = 0](std::string_view piece) mutable {
        if (TryParse(piece, value)) read[place] = value;
        ++place;
    });
    return read;
}

std::vector<int> BaseData::SplitToInt32ListError(std::string_view conf, char separator1, int defalultValue) {
    HOOK_RETURN(conf, separator1, defalultValue);
    std::vector<int> read;
    EachPiece(conf, separator1, [&](std::string_view piece) { TryParse(piece, read.emplace_back(defalultValue)); });
    return read;
}

OrderedMap<int, int> BaseData::SplitToInt32Dict(std::string_view conf, char separator1, char separator2) {
    HOOK_RETURN(conf, separator1, separator2);
    return Pairs<int>(conf, separator1, separator2);
}

OrderedMap<int, float> BaseData::SplitToSingleDict(std::string_view conf, char separator1, char separator2) {
    HOOK_RETURN(conf, separator1, separator2);
    return Pairs<float>(conf, separator1, separator2);
}

std::vector<std::string> BaseData::SplitToStringList(std::string_view conf, char separator) {
    HOOK_RETURN(conf, separator);
    return engine::Split(conf, {&separator, 1}, true);
}

OrderedMap<std::string, std::string> BaseData::SplitToStringDict(std::string_view conf, char separator1,
                                                                 char separator2) {
    HOOK_RETURN(conf, separator1, separator2);
    OrderedMap<std::string, std::string> read;
    EachPair(conf, separator1, separator2,
             [&](std::string_view key, std::string_view value) { read[key] = std::string(value); });
    return read;
}

int BaseData::ConvertEquipIdToInt32(std::string_view equipID) {
    HOOK_RETURN(equipID);
    constexpr double Lowest = std::numeric_limits<int>::min(), Highest = std::numeric_limits<int>::max();
    uint32_t sum = 0;
    double weight = 1;
    for (size_t i = equipID.size(); i-- > 0; weight *= 94) {
        const int digit = equipID[i] - '!';
        if (digit < 0 || digit >= 94) return 0;
        sum += uint32_t(int32_t(std::clamp(weight * digit, Lowest, Highest)));
    }
    return int(sum);
}
