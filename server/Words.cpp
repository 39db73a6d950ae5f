#include "server/Words.h"

#include "engine/io/Files.h"
#include "engine/io/Json.h"
#include "game/config/LanguageType.h"

#include <mutex>

namespace server {

namespace {
struct WordRow {
    int id = 0;
    std::string cn; // the text, whichever language the table has
    using Wire = MEMBERS(WordRow, id, cn);
};

std::string TableOf(const World& world, LanguageType language) {
    const bool chinese = language == LanguageType::cn || language == LanguageType::tw;
    const std::string ending = chinese ? "" : "__" + std::string(engine::NameOfValue(language));
    return world.content + "/tables/Word" + ending + "Record.json";
}
} // namespace

std::string WordIn(const World& world, const std::string& language, int word) {
    static std::mutex mutex;
    using Words = std::unordered_map<int, std::string>;
    static std::map<std::pair<std::string, engine::DateTime>, Words> files; // read again once the file has changed

    // Takes the file from the language's type, never from the name that a caller has sent, which could be a path.
    std::string path = TableOf(world, LanguageNamed(language).value_or(LanguageType::en));
    if (!engine::FileExists(path)) path = TableOf(world, LanguageType::en);
    const std::lock_guard lock(mutex);
    auto [file, isNew] = files.try_emplace({path, engine::LastWriteUtc(path)});
    std::vector<WordRow> rows;
    if (std::string json; isNew && engine::ReadFile(path, json) && engine::FromJson(json, rows))
        for (WordRow& row : rows) file->second[row.id] = std::move(row.cn);
    const auto found = file->second.find(word);
    return found == file->second.end() ? "" : found->second;
}

} // namespace server
