// One skill or set in the popup about a role: what it does and, if it is aimed, its range.
#pragma once
#include "game/ui/kit/Screen.h"

WIDGET_MAP(SkillitemNode, "SkillItem", spr_skillIcon, lbl_skillName, lbl_skillDesc, spr_speciality, spr_destroypart,
           spr_cd, lbl_skillCD, SkillRangeParent, lbl_skillDesc_passive, descScroll_passive, normal, SkillRange,
           descScroll);
WIDGET_MAP(SkillrangeNode, "SkillRange", RangeWidget);

class SkillItemMono : public ScreenPart<SkillItemMono, SkillitemNode> {
public:
    void DemandOpen(int skillID);
    void ShowDetail();

    std::string m_name, m_icon, m_describe;
    int m_skilllv = 0, m_skillType = 0, m_cd = 0;
    Ptr<BaseData> m_baseData;
    Ptr<SkilleffData> m_skillMainEff; // may be null
};

// The row's grid of cells. Its one widget is a RangeGrid.
class SkillRangeMono : public ScreenPart<SkillRangeMono, SkillrangeNode> {
public:
    void DemandOpen(const OrderedSet<std::string>& rangedata);
    void SetUpRange(const OrderedSet<std::string>& rangedata);
};
