#include "engine/base/Scan.h"

#include "engine/base/Strings.h"

#include <algorithm>

namespace engine {

namespace {

bool Take(std::string_view& left, std::string_view expected) {
    if (!left.starts_with(expected)) return false;
    left.remove_prefix(expected.size());
    return true;
}

bool TakeNumber(std::string_view& left, float& value) { // 30, 1.5 or .5
    auto digits = [&](size_t from) {
        size_t end = from;
        while (end < left.size() && left[end] >= '0' && left[end] <= '9') ++end;
        return end;
    };
    size_t end = digits(0);
    if (end < left.size() && left[end] == '.') {
        size_t fraction = digits(end + 1);
        if (fraction == end + 1) return false;
        end = fraction;
    }
    if (end == 0) return false;
    value = ToFloat(left.substr(0, end));
    left.remove_prefix(end);
    Take(left, "%");
    return true;
}

} // namespace

std::vector<TextPart> FindTags(std::string_view text) {
    static constexpr std::string_view whole[] = {"<b>", "</b>", "<i>", "</i>", "</size>", "</color>", "</material>"};
    static constexpr std::string_view valued[] = {"<size=", "<color=", "<material="};
    std::vector<TextPart> tags;
    size_t close = 0; // the first '>' or line break at or after the current tag
    for (size_t at = 0; (at = text.find('<', at)) != text.npos;) {
        std::string_view left = text.substr(at);
        size_t length = 0;
        for (auto tag : whole)
            if (left.starts_with(tag)) length = tag.size();
        for (auto tag : valued)
            if (left.starts_with(tag)) {
                if (close < at + tag.size()) close = std::min(text.find_first_of(">\n", at + tag.size()), text.size());
                if (close < text.size() && text[close] == '>') length = close + 1 - at;
            }
        if (length) tags.push_back({at, text.substr(at, length)});
        at += length ? length : 1;
    }
    return tags;
}

std::vector<LinkTag> FindLinks(std::string_view text) {
    std::vector<LinkTag> links;
    for (size_t at = 0; (at = text.find("<a href=", at)) != text.npos;) {
        size_t target = at + 8, end = text.find_first_of("> \t\n\r\v\f", target);
        if (end == text.npos) break;
        if (end == target || text[end] != '>') {
            at = end;
            continue;
        }
        size_t close = text.find("</a>", end + 1);
        if (close == text.npos) break;
        links.push_back({at, text.substr(at, close + 4 - at), text.substr(target, end - target),
                         text.substr(end + 1, close - end - 1)});
        at = close + 4;
    }
    return links;
}

std::vector<QuadTag> FindQuads(std::string_view text) {
    std::vector<QuadTag> quads;
    for (size_t at = 0; (at = text.find("<quad name=", at)) != text.npos;) {
        size_t name = at + 11, end = name;
        QuadTag quad;
        std::string_view left;
        do { // the name ends at the first place where the rest matches
            end = text.find(" size=", end + 1);
            if (end == text.npos) return quads; // so no later tag can match either
            left = text.substr(end + 6);
        } while (!TakeNumber(left, quad.size) || !Take(left, " width=") || !TakeNumber(left, quad.width) ||
                 !Take(left, " />"));
        size_t after = text.size() - left.size();
        quad.at = at;
        quad.text = text.substr(at, after - at);
        quad.name = text.substr(name, end - name);
        quads.push_back(quad);
        at = after;
    }
    return quads;
}

} // namespace engine
