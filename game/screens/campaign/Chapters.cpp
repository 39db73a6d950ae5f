#include "game/screens/campaign/Chapters.h"

#include "game/config/rows/ActorRows.h"
#include "game/data/DataCenter.h"
#include "game/framework/base/BaseMono.h"
#include "game/framework/base/Constants.h"

#include <cmath>

Ptr<chapters::ProtoChapter> chapters::Record(int chapterId) {
    auto& listed = DataCenter::Instance()->Chapters;
    return listed.contains(chapterId) ? listed.at(chapterId) : engine::New<ProtoChapter>({.Id = chapterId});
}

std::vector<Ptr<MissionData>> chapters::Missions(int chapterId) {
    std::vector<Ptr<MissionData>> found;
    if (const auto all = Tol::inst().GetExcelDic<MissionData>())
        for (auto& [id, mission] : *all)
            if (mission->chapter == chapterId) found.push_back(mission);
    return found;
}

int chapters::Stars(const MissionData& mission) { return 1 + int(std::ranges::count(mission.challengeIds, '|')); }

int chapters::Stars(const std::vector<Ptr<MissionData>>& missions) {
    int sum = 0;
    for (auto& mission : missions) sum += Stars(*mission);
    return sum;
}

int chapters::DaysToOpening(const ProtoChapter& record) {
    const int64_t ahead = record.OpeningTime.ticks - DataCenter::Instance()->LocalServerTime.ticks;
    return ahead > 0 ? int((ahead - 1) / engine::DateTime::TicksPerDay + 1) : 0;
}

std::string chapters::Title(const MissionData& mission, std::string_view gap) {
    return (mission.subtitleId.empty() ? "" : mission.subtitleId + std::string(gap)) + mission.NameByWord();
}

const char* chapters::Medal(int missionId, int challenge) {
    auto& records = DataCenter::Instance()->Sections;
    const bool earned = records.contains(missionId) && records.at(missionId)->IsStarTwinkling(1 << challenge);
    return earned ? "common_spr_medallight" : "common_spr_medaldark";
}

std::vector<chapters::Box> chapters::Boxes(const ChapterData& chapter, const ProtoChapter& record) {
    std::vector<Box> boxes;
    for (auto& [stars, itemBox] : BaseData::SplitToInt32Dict(chapter.chapterReward, '|', '*'))
        boxes.push_back(
            {stars, itemBox, boxes.size() < 31 && record.IsBoxReceived(1 << boxes.size()), record.Progress >= stars});
    return boxes;
}

void chapters::ShowTaskMark(SceneObject& holder, bool shown, const char* effect) {
    holder.SetActive(shown);
    if (!shown || holder.ChildCount() > 0) return;
    if (const auto made = BaseMono::AddChildSync(effect, &holder)) Loop(*made);
}

void chapters::Loop(SceneObject& effect) {
    BaseMono::Setlayer(effect, LayerConst::UI);
    BaseMono::PlayUISkeletonAni(&effect, 0, "loop", true);
}

std::vector<int> chapters::Foes(const MissionData& mission) {
    auto& tol = Tol::inst();
    std::vector<int> foes;
    for (auto& [place, id] : BaseData::SplitToInt32List(mission.tollgateId, '|'))
        if (auto& wave = tol.GetExcelData<TollgateData>(id))
            for (auto& entry : engine::Split(wave->monsterPosition, "|"))
                if (int actor = 0; engine::TryParse(entry.substr(0, entry.find('*')), actor) &&
                                   tol.GetExcelData<ActorData>(actor) && !std::ranges::count(foes, actor))
                    foes.push_back(actor);
    std::ranges::stable_sort(foes, {},
                             [&](int actor) { return tol.GetExcelData<ActorData>(actor)->IsBoss() ? -1 : actor; });
    return foes;
}
