// Skill effects whose texts can all be read, and which would still do nothing in a battle.
#include "game/Common.h"

#include "engine/base/Strings.h"
#include "game/battle/effects/EFFECT.h"
#include "game/battle/effects/SkillShowEvent.h"
#include "game/config/rows/SkillRows.h"
#include "game/devtools/ContentCheck.h"

static bool HasEvent(const SkillshowData& show, SkillShowEvent::Kind kind) {
    return std::ranges::any_of(engine::Split(show.eventGroup, "|"), [kind](const std::string& event) {
        const auto fields = engine::Split(event, "*");
        return fields.size() >= 2 && engine::ToInt(fields[1]) == kind;
    });
}

static std::string WhyIdle(const SkilleffData& effect, const SkillshowData& show) {
    const auto kind = EFFECT(effect.type);
    const bool isUsual = effect.type == AttackWithBuffs; // parameterA is its attack, parameterB its buffs
    const bool pushes = kind == EFFECT::KONCKBACK || kind == EFFECT::ASSAULT;
    const bool needsHit = pushes || (isUsual && !effect.parameterA.empty());
    const bool needsSpecial = !isUsual || !effect.parameterB.empty();
    if (needsHit && !HasEvent(show, SkillShowEvent::Hit)) return "its show has no hit";
    if (needsSpecial && !HasEvent(show, SkillShowEvent::Special)) return "its show has no special event";
    return "";
}

void ContentCheck::CheckSkills() {
    OrderedMap<int, const SkillshowData*> shows;
    for (auto& row : Find(DataEnum::Skillshow)->rows) shows[row->id] = static_cast<const SkillshowData*>(row.get());
    const Table& effects = *Find(DataEnum::Skilleff);
    for (auto& row : effects.rows) {
        const auto& effect = static_cast<const SkilleffData&>(*row);
        const auto tell = [&](std::string_view column, const std::string& what) {
            if (!what.empty()) Tell(effects.file, Format("row {0}, {1}: {2}", effect.id, column, what));
        };
        if (effect.probability <= 0) tell("probability", "at 0 it is never played");
        if (effect.skillShowId < 1) tell("skillShowId", "without a show it is never played");
        if (shows.contains(effect.skillShowId)) tell("skillShowId", WhyIdle(effect, *shows[effect.skillShowId]));
        const auto kind = EFFECT(effect.type);
        // A changed body, a called unit, terrain, a prop and weather end after some rounds.
        const bool lasts = kind == EFFECT::SHAPESHIFT || kind >= EFFECT::CALL;
        if (lasts && effect.parameterA.find('|') == std::string::npos) tell("parameterA", "it needs a duration");
        if (kind == EFFECT::CALL && effect.parameterB.empty()) tell("parameterB", "it needs five parts");
    }
}
