#include "game/config/TextList.h"

#include "engine/base/Format.h"

template <bool IsStrict>
std::vector<std::string_view> TextList<IsStrict>::Parts(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    if (text.empty()) return parts;
    for (size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1))
        parts.push_back(text.substr(0, end));
    parts.push_back(text);
    return parts;
}

template <bool IsStrict> std::string_view TextList<IsStrict>::Find(std::string_view text, int place, char separator) {
    const std::string_view whole = text;
    for (int left = place; left != 0; --left) {
        const size_t end = text.find(separator);
        if (place < 0 || end == text.npos) {
            Refuse(whole);
            return {};
        }
        text.remove_prefix(end + 1);
    }
    return text.substr(0, text.find(separator));
}

template <bool IsStrict> bool TextList<IsStrict>::Refuse(std::string_view text) {
    if (IsStrict) throw std::invalid_argument(engine::Format("\"{0}\" isn't written as it should be", text));
    return false;
}

template class TextList<false>;
template class TextList<true>;
