// Rows that no other row names, but the game's code looks for.
#include "game/Common.h"

#include "engine/base/Strings.h"
#include "game/config/Settings.h"
#include "game/devtools/ContentCheck.h"
#include "game/devtools/ContentMarks.h"
#include "game/net/wire/ErrorCode.h"

#include <set>

using namespace engine;

void ContentCheck::CheckGaps() {
    const std::string& settingsFile = Find(DataEnum::Sysconf)->file;
    const auto asksFor = [&](std::string_view name, int id) {
        if (!MissingPiece(std::to_string(id), "@Sysconf").empty())
            Tell(settingsFile, Format("has no row {0}, which the game asks for: {1}", id, name));
    };
    for (auto& [name, id] : MembersOf<settings::Id::Value>) asksFor(name, id);
    asksFor("music of the login", Tol::SYS_bgm_gate);
    asksFor("music of the home screen", Tol::SYS_bgm_home);
    asksFor("music of the other screens", Tol::SYS_bgm_other);
    for (const char* key : settingKeys)
        if (!MissingPiece(key, "@Sysconf.key").empty())
            Tell(settingsFile, Format("has no row of the key {0}, which the game asks for", key));

    using Tolvan::W5::Common::ErrorCode;
    for (auto& [name, code] : MembersOf<ErrorCode::Value>)
        if (code != ErrorCode::OK && !MissingPiece(std::to_string(code), "@Word").empty())
            Tell(Find(DataEnum::Word)->file, Format("has no row {0}, with which the server refuses: {1}", code, name));

    for (auto& place : Split(countedColumns, "\n", true)) {
        const auto words = Split(place, " "); // "Table column first"
        const Table& table = Named(words[0]);
        const TableColumn& column = ColumnOf(table, words[1]);
        const int first = ToInt(words[2]);
        std::set<int> numbers;
        for (auto& row : table.rows) numbers.insert(ToInt(TextOf(*row, column)));
        const int last = numbers.empty() ? first : std::max(first, *numbers.rbegin());
        for (int number = first; number <= last; ++number)
            if (!numbers.contains(number))
                Tell(table.file,
                     Format("has no row of {0} {1}: the game counts them from {2} on", words[1], number, first));
    }
}
