// Reads the texts in the tables' cells: lists, "101|102|103", and pairs of what and how many,
// "43000001*100|43000002*5".
//
// Screens read leniently and do without what is broken. Battles read strictly: what is broken takes no part in them.
// This is what they make of some texts:
//
//                           ""       "|"      "a"      "1*"
//   Lenient::Numbers        none     0, 0     0        0        every part has its place
//   Lenient::ByPlace, Set   none     none     none     none     what can't be read is left out
//   Lenient::Pairs          none     none     none     none     the same; a repeated key takes the last value
//   Lenient::Part           ""       "|"      "a"      "1"      of place 0 and '*'; "" where there is none
//   Lenient::Part<int>      0        0        0        1        the same as a number
//   Lenient::Point          origin   origin   origin   (1, 0)   one number alone is no point
//   Strict::Numbers, Pairs  none     throws   throws   throws   so do ByPlace and Set
//   Strict::Part            ""       "|"      "a"      "1"      throws where there is none
//   Strict::Part<int>       throws   throws   throws   1
//   Strict::Point           throws   throws   throws   throws
#pragma once
#include "engine/base/OrderedMap.h"
#include "engine/base/Strings.h"
#include "engine/base/Vector.h"

#include <string_view>
#include <vector>

template <bool IsStrict> class TextList {
public:
    // The part at an index from 0, as a text or a number. If there is no number, a lenient reader returns `instead`.
    template <class T = std::string_view>
    static T Part(std::string_view text, int place, char separator = '|', T instead = {}) {
        Read(Find(text, place, separator), instead);
        return instead;
    }

    template <class T = int>
    static std::vector<T> Numbers(std::string_view text, char separator = '|', T instead = {}) {
        std::vector<T> numbers;
        for (std::string_view part : Parts(text, separator)) Read(part, numbers.emplace_back(instead));
        return numbers;
    }

    template <class T = int> static engine::OrderedMap<int, T> ByPlace(std::string_view text, char separator = '|') {
        engine::OrderedMap<int, T> numbers;
        T number{};
        for (int place = 0; std::string_view part : Parts(text, separator)) {
            if (Read(part, number)) numbers[place] = number;
            ++place;
        }
        return numbers;
    }

    static engine::OrderedSet<int> Set(std::string_view text, char separator = '|') {
        engine::OrderedSet<int> numbers;
        for (auto& [place, number] : ByPlace(text, separator)) numbers.insert(number);
        return numbers;
    }

    template <class K = int, class V = int>
    static engine::OrderedMap<K, V> Pairs(std::string_view text, char between = '|', char within = '*') {
        engine::OrderedMap<K, V> pairs;
        K key{};
        V value{};
        for (std::string_view pair : Parts(text, between)) {
            const auto halves = Parts(pair, within);
            if (halves.size() != 2)
                Refuse(pair);
            else if (Read(halves[0], key) && Read(halves[1], value))
                pairs.insert_or_assign(key, value);
        }
        return pairs;
    }

    // "1|2" or "1*2", and perhaps a third number.
    static engine::Vector3 Point(std::string_view text) {
        auto numbers = Numbers<float>(text, text.find('|') != text.npos ? '|' : '*');
        if (numbers.size() < 2) {
            Refuse(text);
            return engine::Vector3();
        }
        numbers.resize(3);
        return {numbers[0], numbers[1], numbers[2]};
    }

private:
    static std::vector<std::string_view> Parts(std::string_view text, char separator); // none for an empty text
    static std::string_view Find(std::string_view text, int place, char separator);
    static bool Refuse(std::string_view text); // throws, or returns false

    static bool Read(std::string_view part, std::string_view& text) {
        text = part;
        return true;
    }
    static bool Read(std::string_view part, std::string& text) {
        text = part;
        return true;
    }
    static bool Read(std::string_view part, auto& number) { return engine::TryParse(part, number) || Refuse(part); }
};

using Lenient = TextList<false>;
using Strict = TextList<true>;
