// What several bodies of the tips show in the same way. Widgets are found by name in the body's map.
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
// Fills row 1 to 4 of the properties; property 0 clears it.
void ShowProperty(BaseNode& body, int row, int property, float value);
// Shows a set, and which of its parts this hero wears. `wearer` may be null.
void ShowSuit(BaseNode& body, const SuitData& suit, const HeroInfo* wearer);
void ShowTraits(BaseNode& body, const SkilleffData& effect); // how a skill travels, and what it breaks
void ShowPortrait(const UINode& image, int heroId);          // in the outfit that the hero wears
void OpenPreview(const std::string& cutscene);

// Up to three missions that drop an item, by id: preferably the latest open ones, then the earliest locked ones.
// `fromParts` also counts drops from broken parts of a boss.
std::vector<Ptr<MissionData>> Sources(int itemId, bool fromParts);
// A link to a mission: grey and inactive while the mission is locked, otherwise it has the id in its UIData.
void ShowLink(const UINode& link, const UINode& label, int missionId, Action<SceneObject&> click);

} // namespace TipsSections
