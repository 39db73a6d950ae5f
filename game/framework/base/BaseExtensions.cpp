#include "game/framework/base/BaseExtensions.h"

#include "game/config/rows/MissionRows.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/facade/Tol.h"

// "1*level", "2*hero*level" and "3*hero*stars", joined by "|". What is no such thing asks for nothing.
static bool Meets(const DataCenter& player, std::string_view conditions) {
    for (auto& condition : engine::Split(conditions, "|")) {
        const auto parts = BaseData::SplitToInt32ListError(condition, '*', 0);
        const int kind = parts.size() < 2 ? 0 : parts[0];
        if (kind == 1 && (player.User ? player.User->Level : 0) < parts[1]) return false;
        if ((kind != 2 && kind != 3) || parts.size() < 3) continue;
        auto hero = player.Heros.find(parts[1]);
        if (hero == player.Heros.end() || hero->second->State != HeroInfo::HeroState::Opened) return false;
        if ((kind == 2 ? hero->second->Level : hero->second->Star) < parts[2]) return false;
    }
    return true;
}

bool BaseExtensions::IsOpenChapter(int chapterId) {
    HOOK_RETURN(chapterId);
    constexpr int alwaysOpen = 99;
    auto& row = Tol::inst().GetExcelData<ChapterData>(chapterId);
    if (!row || !Tol::VersionOpen(row->versionOpen)) return false;
    if (row->chapterType == alwaysOpen) return true;
    auto& player = *DataCenter::Instance();
    if (!Meets(player, row->unlockCondition)) return false;
    if (auto missions = Tol::inst().GetExcelDic<MissionData>(); row->precedentChapter > 0 && missions)
        for (auto& [id, mission] : *missions)
            if (mission->chapter == row->precedentChapter && !player.IsSectionClear(id)) return false;
    return row->front <= 0 || player.IsSectionClear(row->front);
}
