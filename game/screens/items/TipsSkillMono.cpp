#include "game/screens/items/TipsSkillMono.h"

#include "game/config/rows/EquipRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/screens/items/TipsSections.h"
#include "game/ui/kit/RangeGrid.h"

CLASS(TipsSkillMono, Base<BaseMono>,
      KEEPS(TipsSkillMono, m_name, m_icon, m_describe, m_skillType, m_cd, m_skillMainEff),
      Call<&TipsSkillMono::ShowTips>);

namespace {
enum { RuneSkill, Passive, WeaponSkill }; // types of skills
enum { WeaponSkillWord = 80002181, RuneSkillWord = 80002182, PassiveWord = 80002183 };
} // namespace

void TipsSkillMono::ShowTips(int _skillID) {
    HOOK(this, _skillID);
    const auto row = Tol::inst().GetBaseData(_skillID);
    if (!row) return;
    m_name = row->NameByWord();
    m_describe = row->DescribeByWord();
    if (row->baseDataType == DataEnum::Skill) {
        auto& skill = static_cast<const SkillData&>(*row);
        m_skillMainEff = TolvanExtensions::Main(&skill);
        m_icon = skill.icon;
        m_skillType = skill.type;
        m_cd = skill.CD;
    } else if (row->baseDataType == DataEnum::Suit) {
        m_icon = static_cast<const SuitData&>(*row).suitIcon;
        m_skillType = Passive;
        m_cd = 0;
    }
    Owner().SetActive(true);
    ShowDetail();
}

void TipsSkillMono::ShowDetail() {
    HOOK(this);
    const bool rune = m_skillType == RuneSkill, used = rune || m_skillType == WeaponSkill;
    n.spr_icon.freshSprite(m_icon);
    n.lbl_skillName.text(m_name);
    n.lbl_typeName.text(rune ? RuneSkillWord : used ? WeaponSkillWord : PassiveWord);
    n.normalSkill.show(used);
    n.passiveSkill.show(!used);
    (used ? n.lbl_skillDesc : n.lbl_skillDesc_passive).text(m_describe);
    if (!used) return;
    n.obj_cd.show(rune);
    n.RangeWidget.show(rune);
    if (rune) n.lbl_skillCD.text(std::to_string(m_cd));
    if (!m_skillMainEff) return;
    TipsSections::ShowTraits(BaseNode::Of<Tips_SkillNode>(Owner()), *m_skillMainEff);
    if (rune) RangeGrid::Show(n.RangeWidget, m_skillMainEff);
}
