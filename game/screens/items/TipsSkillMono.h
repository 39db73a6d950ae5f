// Describes a skill or a set. Its template is "Tips_Skill".
#pragma once
#include "game/ui/kit/Screen.h"

WIDGET_MAP(Tips_SkillNode, "Tips_Skill", spr_icon, lbl_skillName, lbl_typeName, lbl_skillDesc, lbl_skillDesc_passive,
           passiveSkill, normalSkill, spr_weaponcha, spr_destroypart, lbl_weaponcha, lbl_destroypart, obj_cd, spr_cd,
           lbl_skillCD, equipItemParent, spr_itemquality_frame, suit, suit_have, ScrollView, ScrollView_1, RangeWidget);

class TipsSkillMono : public ScreenPart<TipsSkillMono, Tips_SkillNode> {
public:
    void ShowTips(int _skillID); // the id of a skill or of a set

    std::string m_name, m_icon, m_describe;
    int m_skillType = 0, m_cd = 0;
    Ptr<SkilleffData> m_skillMainEff; // of the last skill; a set doesn't change it

private:
    void ShowDetail();
};
