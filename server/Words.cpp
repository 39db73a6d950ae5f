#include "server/Words.h"

#include "engine/io/Files.h"
#include "engine/io/Json.h"

#include <mutex>

namespace server {

namespace {
struct WordRow {
    int id = 0;
    std::string cn; // the text, whichever language the table has
    using Wire = MEMBERS(WordRow, id, cn);
};
} // namespace

std::string WordIn(const World& world, const std::string& language, int word) {
    static std::mutex mutex;
    static std::map<std::string, std::unordered_map<int, std::string>> files; // each is read once

    const char* table = language == "cn" || language == "tw" ? "Word"
                        : language == "jp"                   ? "Word__jp"
                        : language == "kr"                   ? "Word__kr"
                                                             : "Word__en";
    const std::lock_guard lock(mutex);
    auto [file, isNew] = files.try_emplace(world.content + "/tables/" + table + "Record.json");
    std::vector<WordRow> rows;
    if (std::string json; isNew && engine::ReadFile(file->first, json) && engine::FromJson(json, rows))
        for (WordRow& row : rows) file->second[row.id] = std::move(row.cn);
    const auto found = file->second.find(word);
    return found == file->second.end() ? "" : found->second;
}

} // namespace server
