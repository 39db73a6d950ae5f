#include "game/story/guide/GuideCheck.h"

#include "engine/base/Strings.h"
#include "engine/io/Preferences.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/director/BattleStatistics.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/StoryRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/PlayerRecords.h"

#include <algorithm>

CLASS(GuideCheck, Base<engine::Object>);

namespace {

using Tolvan::W5::Common::QuestState;

enum Condition {
    GroupOpen = 1,
    MissionOpen,
    MissionCleared,
    ChapterProgress,
    OwnsNone,
    OwnsSome,
    PlayerLevel,
    QuestRewarded,
    GroupDone,
    OwnsAMark,
    HeroShown,
    InWave,
    HalfRound,
    QuestFinished,
    PartBroken,
    Always,
    QuestUnderWay
};

template <class Map, class Test> bool Has(const Map& map, int id, Test test) {
    const auto entry = map.find(id);
    return entry != map.end() && test(entry->second);
}

bool InBattle() { return Tol::inst().battleManager && !BattleCache::Inst().IsBattleEnd; }

bool Holds(int condition, const std::string& parameter) {
    auto& tol = Tol::inst();
    DataCenter& player = *DataCenter::Instance();
    const auto parts = engine::Split(parameter, "*");
    const auto number = [&](size_t i = 0) { return engine::ToInt(parts.at(i)); };
    const auto missionIs = [&](int state) {
        return Has(player.sectionSnapshot, number(), [=](int its) { return its == state; });
    };
    const auto questIs = [&](QuestState state) {
        return Has(player.Quest, number(), [=](auto& quest) { return quest->State == state; });
    };
    switch (condition) {
    case GroupOpen: return !player.GuideNoviceCache.contains(number());
    case GroupDone: return player.GuideNoviceCache.contains(number());
    case MissionOpen: return missionIs(0);
    case MissionCleared: return missionIs(1);
    case ChapterProgress: return Has(player.Chapters, number(), [&](auto& its) { return its->Progress >= number(1); });
    case OwnsNone: return player.GetXCount(number(), false) == 0;
    case OwnsSome: return player.GetXCount(number(), false) >= number(1);
    case OwnsAMark: return player.GetCountByType<StigmataData>() > 0;
    case PlayerLevel: return player.User && player.User->Level >= number();
    case QuestRewarded: return questIs(QuestState::Received);
    case QuestFinished: return questIs(QuestState::Finished);
    case QuestUnderWay: return player.CheckTaskStateByID(number(), int(QuestState::InProcess), true);
    case HeroShown: return tol.dataCache->m_currentHeroId == number();
    case InWave: return InBattle() && tol.battleManager->m_tollgate && tol.battleManager->m_tollgate->id == number();
    case HalfRound: return InBattle() && BattleCache::Inst().m_halfRound == engine::ToFloat(parameter);
    case PartBroken: return tol.m_battleStatistics && tol.m_battleStatistics->IsPartBreakSucc(number());
    default: return true;
    }
}

} // namespace

GuideCheck& Tol::m_guideCheck() {
    static PerGame<GuideCheck> check;
    return *check;
}

bool GuideCheck::isGuide() const {
    HOOK_RETURN(this);
    return !engine::Preferences::Has(SkipKey);
}

bool GuideCheck::IsGuiding() const {
    HOOK_RETURN(this);
    return isGuide() && Tol::inst().dataCache->GuideProgressId() > 0;
}

OrderedMap<int, int>& GuideCheck::GuideNoviceCache() const { return DataCenter::Instance()->GuideNoviceCache; }

bool GuideCheck::CheckTrigger(const GuidenoviceData& step) const {
    HOOK_RETURN(this, step);
    const auto conditions = engine::Split(step.trigger, "|");
    auto parameters = engine::Split(step.content, "|");
    parameters.resize(conditions.size());
    for (size_t i = 0; i < conditions.size(); ++i)
        if (!Holds(engine::ToInt(conditions[i]), parameters[i])) return false;
    return true;
}

bool GuideCheck::CheckUIOpenGuide(const std::string& panelName, Ptr<GuidenoviceData>& guideData) const {
    HOOK_RETURN(this, panelName, engine::hook::Out(guideData));
    guideData = nullptr;
    if (!isGuide()) return false;
    if (!IsGuiding())
        guideData = FirstStep(ScreenOpens, &panelName);
    else if (auto& present = Tol::inst().dataCache->m_guideNoviceData; present && present->uiName == panelName)
        guideData = present;
    return bool(guideData);
}

bool GuideCheck::CheckTriggerPoint(int triggerPoint, Ptr<GuidenoviceData>& guideData) const {
    HOOK_RETURN(this, triggerPoint, engine::hook::Out(guideData));
    guideData = isGuide() && !IsGuiding() ? FirstStep(triggerPoint, nullptr) : nullptr;
    return bool(guideData);
}

Ptr<GuidenoviceData> GuideCheck::FirstStep(int triggerPoint, const std::string* screen) const {
    std::vector<Ptr<GuidenoviceData>> candidates;
    if (auto steps = Tol::inst().dataManager.TryGetAll<GuidenoviceData>())
        for (auto& [_, step] : *steps)
            if (step->triggerPoint == triggerPoint && step->isOpen == 0 && (!screen || step->uiName == *screen) &&
                !GuideNoviceCache().contains(step->group))
                candidates.push_back(step);
    std::ranges::sort(candidates, {}, [](auto& step) { return std::tuple(-step->bootType, step->priority, step->id); });
    const auto found = std::ranges::find_if(candidates, [this](auto& step) { return CheckTrigger(*step); });
    return found == candidates.end() ? nullptr : *found;
}
