#include "game/config/BaseData.h"
#include "engine/script/Hook.h"
#include "game/config/TextList.h"

#include <limits>

using engine::OrderedMap, engine::OrderedSet;

OrderedSet<int> BaseData::SplitToInt32HashSet(std::string_view conf, char separator) {
    HOOK_RETURN(conf, separator);
    return Lenient::Set(conf, separator);
}

OrderedMap<int, int> BaseData::SplitToInt32List(std::string_view conf, char separator1) {
    HOOK_RETURN(conf, separator1);
    return Lenient::ByPlace(conf, separator1);
}

std::vector<int> BaseData::SplitToInt32ListError(std::string_view conf, char separator1, int defalultValue) {
    HOOK_RETURN(conf, separator1, defalultValue);
    return Lenient::Numbers(conf, separator1, defalultValue);
}

OrderedMap<int, int> BaseData::SplitToInt32Dict(std::string_view conf, char separator1, char separator2) {
    HOOK_RETURN(conf, separator1, separator2);
    return Lenient::Pairs(conf, separator1, separator2);
}

OrderedMap<int, float> BaseData::SplitToSingleDict(std::string_view conf, char separator1, char separator2) {
    HOOK_RETURN(conf, separator1, separator2);
    return Lenient::Pairs<int, float>(conf, separator1, separator2);
}

std::vector<std::string> BaseData::SplitToStringList(std::string_view conf, char separator) {
    HOOK_RETURN(conf, separator);
    return engine::Split(conf, {&separator, 1}, true);
}

OrderedMap<std::string, std::string> BaseData::SplitToStringDict(std::string_view conf, char separator1,
                                                                 char separator2) {
    HOOK_RETURN(conf, separator1, separator2);
    return Lenient::Pairs<std::string, std::string>(conf, separator1, separator2);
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
