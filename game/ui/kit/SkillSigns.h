// The two signs of a skill: what it breaks, and how it travels.
#pragma once
#include <string>

class UINode;
struct SkilleffData;

namespace skill_signs {

std::string Break(int kind); // the sprites; 0 is a skill that breaks nothing
std::string Way(int kind);
void Show(const SkilleffData* effect, const UINode& breaks, const UINode& way); // hides both without an effect

} // namespace skill_signs
