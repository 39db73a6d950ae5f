#include "game/screens/hero/SkillItemMono.h"

#include "game/config/rows/EquipRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/ui/kit/RangeGrid.h"
#include "game/ui/kit/SkillSigns.h"

CLASS(SkillItemMono, Base<BaseMono>,
      KEEPS(SkillItemMono, m_name, m_icon, m_describe, m_skilllv, m_skillType, m_cd, m_baseData, m_skillMainEff),
      Call<&SkillItemMono::DemandOpen>);
CLASS(SkillRangeMono, Base<BaseMono>);

namespace {
enum { RuneSkill, Passive, WeaponSkill }; // types of skills
}

void SkillItemMono::DemandOpen(int skillID) {
    HOOK(this, skillID);
    m_baseData = Tol::inst().GetBaseData(skillID);
    if (!m_baseData) return Owner().SetActive(false);
    m_name = m_baseData->NameByWord();
    m_describe = m_baseData->DescribeByWord();
    if (m_baseData->baseDataType == DataEnum::Skill) {
        auto& skill = static_cast<const SkillData&>(*m_baseData);
        m_skillMainEff = TolvanExtensions::Main(&skill);
        m_icon = skill.icon;
        m_skilllv = skill.level;
        m_skillType = skill.type;
        m_cd = skill.CD;
    } else if (m_baseData->baseDataType == DataEnum::Suit) {
        m_skillMainEff = nullptr;
        m_icon = static_cast<const SuitData&>(*m_baseData).suitIcon;
        m_skilllv = 1;
        m_skillType = Passive;
        m_cd = 0;
    }
    ShowDetail();
}

void SkillItemMono::ShowDetail() {
    HOOK(this);
    const bool aimed = m_skillType == RuneSkill || m_skillType == WeaponSkill;
    n.spr_skillIcon.freshSprite(m_icon);
    n.lbl_skillName.text(m_name);
    (aimed ? n.lbl_skillDesc : n.lbl_skillDesc_passive).text(m_describe);
    n.descScroll_passive.show(!aimed);
    n.normal.show(aimed);
    if (!aimed) return;

    n.spr_cd.show(m_skillType == RuneSkill);
    n.lbl_skillCD.text(std::to_string(m_cd));
    skill_signs::Show(m_skillMainEff.get(), n.spr_destroypart, n.spr_speciality);
    auto& range = SkillRangeMono::Of(*n.SkillRange.SceneObject());
    if (!m_skillMainEff) return range.DemandOpen({});
    range.DemandOpen(TolvanExtensions::SkillEffRangeStr(*m_skillMainEff));
}

void SkillRangeMono::DemandOpen(const OrderedSet<std::string>& rangedata) {
    HOOK(this, rangedata);
    SetUpRange(rangedata);
}

void SkillRangeMono::SetUpRange(const OrderedSet<std::string>& rangedata) {
    HOOK(this, rangedata);
    if (auto* grid = n.RangeWidget ? n.RangeWidget.SceneObject()->Get<RangeGrid>() : nullptr)
        grid->ShowCells(rangedata);
}
