// What several bodies of the tips show in the same way. The widgets are found by their names in the body's map.
#pragma once
#include "game/Common.h"

class BaseNode;
class HeroInfo;
class UINode;
struct EquipmentData;
struct MissionData;
struct SkilleffData;
struct SuitData;

namespace TipsSections {

std::string KindOf(const EquipmentData& row); // its age, and whether it is a belt, an apron or a badge
// Row 1 to 4 of the properties. The property 0 leaves it empty.
void ShowProperty(BaseNode& body, int row, int property, float value);
// A set, and those of its parts that this hero wears. There may be no hero.
void ShowSuit(BaseNode& body, const SuitData& suit, const HeroInfo* wearer);
void ShowTraits(BaseNode& body, const SkilleffData& effect); // how a skill travels, and what it breaks
void ShowPortrait(const UINode& image, int heroId);          // in the outfit that the hero wears
void OpenPreview(const std::string& cutscene);

// Up to three missions in which an item is found, by id. The latest open ones are preferred, then the earliest closed
// ones. `fromParts` also counts what falls from broken parts of a boss.
std::vector<Ptr<MissionData>> Sources(int itemId, bool fromParts);
// A link to a mission: grey and dead while the mission is closed. The id is noted on it as its UIData.
void ShowLink(const UINode& link, const UINode& label, int missionId, Action<SceneObject&> click);

} // namespace TipsSections
