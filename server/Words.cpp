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
    using Words = std::unordered_map<int, std::string>;
    static std::map<std::pair<std::string, engine::DateTime>, Words> files; // each is read anew once it has changed

    const char* table = language == "cn" || language == "tw" ? "Word"
                        : language == "jp"                   ? "Word__jp"
                        : language == "kr"                   ? "Word__kr"
                                                             : "Word__en";
    const std::lock_guard lock(mutex);
    const std::string path = world.content + "/tables/" + table + "Record.json";
    auto [file, isNew] = files.try_emplace({path, engine::LastWriteUtc(path)});
    std::vector<WordRow> rows;
    if (std::string json; isNew && engine::ReadFile(path, json) && engine::FromJson(json, rows))
        for (WordRow& row : rows) file->second[row.id] = std::move(row.cn);
    const auto found = file->second.find(word);
    return found == file->second.end() ? "" : found->second;
}

} // namespace server
