// Items that players get and can do nothing with, and those that they are asked for and cannot get.
#include "game/Common.h"

#include "engine/base/Strings.h"
#include "game/config/Settings.h"
#include "game/devtools/ContentCheck.h"
#include "game/devtools/ContentMarks.h"
#include "game/net/wire/Enumerations.h"

#include <algorithm>
#include <set>

using namespace engine;

// Whether players can use the item itself: open it, eat it or read it.
static bool IsOfUseByItself(const BaseData& item) {
    using enum Tolvan::W5::Common::ItemType;
    return std::ranges::count(std::array{Usable, HeroExp, Energy, Box, ClownBox, KeyBox},
                              Tolvan::W5::Common::ItemType(item.type)) > 0;
}

void ContentCheck::CheckUses() {
    const auto prices = Split(priceColumns, " "), shown = Split(showingColumns, " "),
               noSources = Split(noSourceColumns, " ");
    std::set<int> priceBoxes; // the other boxes are gifts
    auto each = [&](std::string_view what, auto&& visit) {
        for (auto& table : tables_)
            for (auto& row : table.rows)
                for (auto& column : table.form->columns) {
                    const std::string place = Format("{0}.{1}", table.form->name, column.name);
                    const std::string mark = MarkOf(table, *row, column.name);
                    if (Split(Split(mark, "|")[0], "*")[0] != what || std::ranges::count(shown, place)) continue;
                    const bool isPrice = std::ranges::count(prices, place) || priceBoxes.contains(row->id);
                    const bool isSource = !isPrice && !std::ranges::count(noSources, place);
                    for (auto& group : Split(TextOf(*row, column), "|", true))
                        visit(ToInt(Split(group, "*")[0]), isPrice, isSource);
                }
    };
    each("@Itembox", [&](int box, bool isPrice, bool) {
        if (isPrice) priceBoxes.insert(box);
    });
    std::set<int> given(std::begin(codeGifts), std::end(codeGifts)), earned = given;
    std::set<int> spent(std::begin(codePrices), std::end(codePrices));
    for (const char* what : {"@Thing", "@Item"})
        each(what, [&](int item, bool isPrice, bool isSource) {
            (isPrice ? spent : given).insert(item);
            if (isSource) earned.insert(item);
        });

    const Table& items = *Find(DataEnum::Item);
    for (auto& item : items.rows) {
        if (given.contains(item->id) && !spent.contains(item->id) && !IsOfUseByItself(*item))
            Tell(items.file, Format("row {0}: players get it, and nothing takes, opens, wears or spends it", item->id));
        if (spent.contains(item->id) && !earned.contains(item->id))
            Tell(items.file, Format("row {0}: players are asked for it, and nothing gives it", item->id));
    }
}
