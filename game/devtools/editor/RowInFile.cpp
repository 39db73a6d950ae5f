#include "game/devtools/editor/RowInFile.h"

#include "engine/io/Files.h"

#include <map>

namespace {
struct RowPlace {
    std::map<std::string, std::pair<size_t, size_t>> values; // by column: where each begins and ends
    size_t end = 0;                                          // of its last value
};

// Where the piece of JSON that begins here ends: a text, a comment, a number or a word, or else one character.
size_t EndOfToken(const std::string& text, size_t at) {
    size_t end = at + 1;
    if (text[at] == '"') {
        while (end < text.size() && text[end] != '"') end += text[end] == '\\' ? 2 : 1;
        ++end;
    } else if (text.compare(at, 2, "//") == 0) {
        end = text.find('\n', at);
    } else if (text.compare(at, 2, "/*") == 0) {
        end = std::min(text.find("*/", at), text.size()) + 2;
    } else if (std::isalnum(uint8_t(text[at])) || text[at] == '-') {
        end = text.find_first_of(",}] \t\r\n/", at);
    }
    return std::min(end, text.size());
}

bool FindRow(const std::string& text, int id, RowPlace& row) {
    std::string column;
    for (size_t at = 0, end = 0; at < text.size(); at = end) {
        end = EndOfToken(text, at);
        const char first = text[at];
        if (first == '{') {
            row = {};
            column.clear();
        }
        if (const auto own = row.values.find("id"); first == '}' && own != row.values.end())
            if (text.substr(own->second.first, own->second.second - own->second.first) == std::to_string(id))
                return true;
        if (first != '"' && first != '-' && !std::isalnum(uint8_t(first))) continue;
        if (column.empty()) {
            column = text.substr(at + 1, end - at - 2);
            continue;
        }
        row.values[column] = {at, end};
        row.end = end;
        column.clear();
    }
    return false;
}
} // namespace

std::string WriteColumns(const std::string& file, int id,
                         const std::vector<std::pair<std::string, std::string>>& columns) {
    std::string text;
    if (!engine::ReadFile(file, text)) return file + " can't be read";
    for (auto& [column, value] : columns) {
        RowPlace row;
        if (!FindRow(text, id, row)) return file + " has no row " + std::to_string(id);
        if (const auto old = row.values.find(column); old != row.values.end())
            text.replace(old->second.first, old->second.second - old->second.first, '"' + value + '"');
        else if (!value.empty())
            text.insert(row.end, ", \"" + column + "\": \"" + value + '"');
    }
    return engine::WriteFile(file, text) ? "" : file + " can't be written";
}
