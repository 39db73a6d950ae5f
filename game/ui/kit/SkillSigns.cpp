#include "game/ui/kit/SkillSigns.h"

#include "game/config/rows/SkillRows.h"
#include "game/ui/kit/UINode.h"

std::string skill_signs::Break(int kind) { return Format("destroypart_{0}", kind); }
std::string skill_signs::Way(int kind) { return Format("weaponcha_{0}", kind); }

void skill_signs::Show(const SkilleffData* effect, const UINode& breaks, const UINode& way) {
    breaks.show(effect);
    way.show(effect);
    if (!effect) return;
    breaks.freshSprite(Break(effect->breakType));
    way.freshSprite(Way(effect->speciality1));
}
