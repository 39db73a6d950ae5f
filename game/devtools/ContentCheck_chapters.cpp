// What the campaign reads from chapters.
#include "game/devtools/ContentCheck.h"

#include "game/config/rows/MissionRows.h"

#include "game/Common.h"

// Client and server give a box the same number only if no entry is skipped.
void ContentCheck::CheckChapters() {
    const Table* chapters = Find(DataEnum::Chapter);
    if (!chapters) return;
    for (auto& row : chapters->rows) {
        const std::string& boxes = static_cast<const ChapterData&>(*row).chapterReward;
        const size_t clean = BaseData::SplitToInt32Dict(boxes, '|', '*').size();
        if (!boxes.empty() && (clean < 3 || clean != size_t(std::ranges::count(boxes, '|')) + 1))
            Tell(chapters->file,
                 Format("row {0}, chapterReward: needs three or more boxes \"medals*box\", no number twice", row->id));
    }
}
