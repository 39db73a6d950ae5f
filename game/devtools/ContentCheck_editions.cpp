// What an edition cannot do without: its classes, and rows that list it.
#include "game/Common.h"

#include "engine/base/Strings.h"
#include "game/config/Settings.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/ShopRows.h"
#include "game/config/rows/StoryRows.h"
#include "game/config/rows/TextRows.h"
#include "game/devtools/ContentCheck.h"
#include "game/platform/GameSetting.h"

void ContentCheck::CheckEditions() {
    for (const std::string& name : GameSetting::Editions()) {
        const std::string file = "editions/" + name + ".data";
        const Held<engine::Asset> asset = engine::Assets::BuiltIn().Load(name, typeid(GameSetting));
        const auto* edition = dynamic_cast<GameSetting*>(asset.get());
        if (!edition) continue; // `CheckFiles` has reported why
        for (const std::string& type : {edition->handler, edition->store})
            if (!engine::FindClass(type)) Tell(file, Format("there is no class \"{0}\"", type));

        const std::string retail = std::to_string(int(edition->retailID));
        auto needs = [&]<class Row>(DataEnum kind, std::string Row::* list, const char* what, int first = 0,
                                    int last = INT_MAX) {
            auto listsIt = [&](auto& row) {
                return row->id >= first && row->id <= last &&
                       std::ranges::count(engine::Split(static_cast<const Row&>(*row).*list, "|"), retail) > 0;
            };
            if (const Table* table = Find(kind); table && std::ranges::none_of(table->rows, listsIt))
                Tell(file, Format("no {0} lists the edition {1}", what, retail));
        };
        needs(DataEnum::Sysconf, &SysconfData::versionOpen, "language", settings::FirstLanguage,
              settings::LastLanguage);
        needs(DataEnum::Login, &LoginData::versionOpen, "title screen");
        needs(DataEnum::Actor, &ActorData::versionOpen, "hero");
        needs(DataEnum::Chapter, &ChapterData::versionOpen, "chapter");
        needs(DataEnum::Rechargelimit, &RechargelimitData::channel, "purchase limit");
    }
}
