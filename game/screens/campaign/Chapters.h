// What the map, the list of missions and the ready screen all need to know about a chapter.
#pragma once
#include "game/config/rows/MissionRows.h"
#include "game/net/wire/CampaignRecords.h"

#include "game/Common.h"

namespace chapters {
using Tolvan::W5::Common::ProtoChapter;

constexpr int OpensInDays = 80003201; // a word's id

Ptr<ProtoChapter> Record(int chapterId); // the server's; empty for a chapter that it hasn't listed
std::vector<Ptr<MissionData>> Missions(int chapterId);
int Stars(const MissionData& mission); // how many it offers; a mission without challenges counts as one
int Stars(const std::vector<Ptr<MissionData>>& missions);
int DaysToOpening(const ProtoChapter& record); // rounded up; 0 if it has opened, or has no such time
std::string Title(const MissionData& mission, std::string_view gap); // "1-2", the gap, and its name
const char* Medal(int missionId, int challenge);                     // a sprite, lit if it is earned

struct Box {
    int stars, itemBox;
    bool claimed, reached;
    bool Claimable() const { return reached && !claimed; }
    using Members = MEMBERS(Box, stars, itemBox, claimed, reached);
};
std::vector<Box> Boxes(const ChapterData& chapter, const ProtoChapter& record);

// Shows or hides the mark of a mission that a quest asks for. The effect must be loaded; it is created on first use.
void ShowTaskMark(SceneObject& holder, bool shown, const char* effect);
void Loop(SceneObject& effect); // puts a UI figure on its layer, and plays its "loop"

// The actors of all its waves, each once: bosses first, then the others by id.
std::vector<int> Foes(const MissionData& mission);

} // namespace chapters
