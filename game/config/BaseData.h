// A row of a configuration table: the columns that nearly all tables have, and how their texts are parsed. Rows don't
// change once they are loaded, and stay valid for whoever holds them after the tables are loaded again.
//
// Texts hold lists, "101|102|103", and pairs, "43000001*100|43000002*5": what and how many.
#pragma once
#include "engine/base/OrderedMap.h"
#include "engine/base/Strings.h"
#include "game/config/DataEnum.h"

#include <string>
#include <string_view>
#include <vector>

struct BaseData {
    int id = 0; // unique over all tables; 0 is no row
    DataEnum baseDataType{};
    std::string icon;
    int quality = 0;            // 1 to 5 have a colour
    std::string frame, surface; // sprites around and behind the icon; "" has none
    int period = 0;             // a badge on the icon
    int star = 0;
    int type = 0;                                    // what kind of row; each table has its own
    int specialShow = 0;                             // 2 and 3: shown on its own when the player gets it
    int nameId = 0, describeId = 0, describe1Id = 0; // words
    int obtainSound = 0;                             // 0 is the default one
    int PumpingCard1 = 0, PumpingCard2 = 0;          // how a draw opens with it, and how it is revealed
    int iconshow = 0;                                // 1: highlighted among rewards

    // The words in the player's language, for the client alone; the server has `WordIn`.
    std::string NameByWord() const;
    std::string DescribeByWord() const;
    std::string Describe1ByWord() const;
    std::string NameByQualityWord() const;
    std::string NameByQualityWord2() const; // in square brackets

    // Texts as lists and maps. What can't be read is left out; a repeated key keeps its place and takes the last value.
    static engine::OrderedSet<int> SplitToInt32HashSet(std::string_view conf, char separator);
    static engine::OrderedMap<int, int> SplitToInt32List(std::string_view conf, char separator1); // by index, from 0
    static std::vector<int> SplitToInt32ListError(std::string_view conf, char separator1, int defalultValue);
    static engine::OrderedMap<int, int> SplitToInt32Dict(std::string_view conf, char separator1, char separator2);
    static engine::OrderedMap<int, float> SplitToSingleDict(std::string_view conf, char separator1, char separator2);
    static std::vector<std::string> SplitToStringList(std::string_view conf, char separator); // without empty ones
    static engine::OrderedMap<std::string, std::string> SplitToStringDict(std::string_view conf, char separator1,
                                                                          char separator2);
    template <class K, class V>
    static engine::OrderedMap<K, V> SplitToDict(std::string_view conf, char separator1, char separator2) {
        engine::OrderedMap<K, V> read;
        K key{};
        V value{};
        for (auto& [first, second] : SplitToStringDict(conf, separator1, separator2))
            if (engine::TryParse(first, key) && engine::TryParse(second, value)) read.insert_or_assign(key, value);
        return read;
    }
    template <class T> static engine::OrderedMap<int, T> SplitListToDict(std::string_view conf, char separator) {
        engine::OrderedMap<int, T> read;
        int place = 0;
        T value{};
        for (auto& part : SplitToStringList(conf, separator)) {
            if (engine::TryParse(part, value)) read[place] = value;
            ++place;
        }
        return read;
    }
    // The text id of a piece of equipment, read as a number of base 94; 0 if it isn't one.
    static int ConvertEquipIdToInt32(std::string_view equipID);
};

template <DataEnum K> struct Row : BaseData {
    static constexpr DataEnum Kind = K;
    Row() { baseDataType = K; }
};
