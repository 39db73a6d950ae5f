#include "game/devtools/battles/Happenings.h"

#include "game/config/rows/MissionRows.h"
#include "game/facade/Tol.h"
#include "game/net/wire/Enumerations.h"

std::set<std::string> happening::All() {
    std::set<std::string> all{BackRange,       RandomTarget,     HealthCondition,  Chance,       CloseUp,
                              PropertyBuff,    StacksWearOff,    Monitor,          Neutral,      BrokenPart,
                              BattleBuff,      TerrainOnEntry,   TerrainUnder,     TerrainEmpty, TerrainAlways,
                              TerrainEndsWalk, TerrainForFliers, TerrainStopsShot, TerrainStays, PropByStanding,
                              PropByTime,      PropAnywhere,     HeldOut,          LostByActors, Intrusion};
    auto add = [&](std::string (*name)(int), std::initializer_list<int> numbers) {
        for (int number : numbers) all.insert(name(number));
    };
    add(Effect, {1015, 1016, 1018, 4000, 4002, 4003, 4004, 4005, 4008, 4009, 4010, 9000, 9001, 9002, 9004});
    add(Attack, {1001, 1002, 1005, 1007, 1008, 1009, 1011});
    add(Buff, {7, 8, 9, 10, 11, 1006, 1010, 2000, 2001, 2002, 2004, 2005, 2007, 2009, 2012, 2013, 3017});
    add(Trigger, {1, 2, 3, 4, 5, 6, 7, 8, 9, 10});
    add(Location, {4, 7});
    add(WonBy, {0, 1, 3});
    add(Challenge, {1, 2, 3, 4, 6, 8, 9, 10, 11, 12, 13, 14, 17, 18, 22, 25, 26, 28, 29, 30});

    OrderedMap<int, int> lastOfStoryChapter;
    for (auto& [id, mission] : *Tol::inst().GetExcelDic<MissionData>()) {
        for (auto& [_, challenge] : BaseData::SplitToInt32List(mission->challengeIds, '|'))
            all.insert(Star(id, challenge));
        auto& chapter = Tol::inst().dataManager.TryGet<ChapterData>(mission->chapter);
        if (chapter && chapter->Is(Tolvan::W5::Common::ChapterType::Normal) && mission->lastCombat &&
            mission->chaos > 0)
            lastOfStoryChapter[chapter->id] = id;
    }
    for (auto& [_, mission] : lastOfStoryChapter) all.insert(Boss(mission));
    return all;
}
