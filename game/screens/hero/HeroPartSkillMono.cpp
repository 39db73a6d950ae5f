// The tab of the hero screen that describes the rune skill and the passive skill.
#include "engine/base/Strings.h"
#include "game/config/TextList.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/screens/hero/BaseHeroPart.h"
#include "game/ui/kit/RangeGrid.h"
#include "game/ui/kit/SkillSigns.h"

WIDGET_MAP(Hero_SkillpartNode, "Hero_SkillPart", unique, lbl_skillCD_uni, lbl_skillName_uni, lbl_skillDesc_uni,
           spr_skillIcon_uni, spr_speciality_uni, spr_destroypart_uni, spr_cd_uni, descScroll_uni, passive,
           lbl_skillName, lbl_skillDesc, spr_skillIcon, spr_speciality, descScroll);

namespace {
Ptr<SkillData> FirstSkill(const std::string& ids) {
    int id = 0;
    return engine::TryParse(Lenient::Part(ids, 0), id) ? Tol::inst().GetExcelData<SkillData>(id) : nullptr;
}

// Shows what both blocks have in common. Returns the skill's main effect, or null.
Ptr<SkilleffData> ShowBlock(const Ptr<SkillData>& skill, const UINode& block, const UINode& name,
                            const UINode& description, const UINode& icon, const UINode& way) {
    block.show(bool(skill));
    if (!skill) return nullptr;
    name.text(skill->NameByWord());
    description.text(skill->DescribeByWord());
    icon.freshSprite(skill->icon);
    const auto effect = TolvanExtensions::Main(skill.get());
    way.show(bool(effect));
    if (effect) way.freshSprite(skill_signs::Way(effect->speciality1));
    RangeGrid::Show(block, effect);
    return effect;
}
} // namespace

class HeroPartSkillMono : public HeroPart<Hero_SkillpartNode> {
public:
    Ptr<ActorData> m_actor;

    void RefreshShow(int heroID) override {
        HOOK(this, heroID);
        HeroPart::RefreshShow(heroID);
        m_actor = Tol::inst().GetExcelData<ActorData>(heroID);

        const auto rune = FirstSkill(m_actor->skillId1);
        const auto effect = ShowBlock(rune, n.unique, n.lbl_skillName_uni, n.lbl_skillDesc_uni, n.spr_skillIcon_uni,
                                      n.spr_speciality_uni);
        if (rune) n.lbl_skillCD_uni.text(std::to_string(rune->CD));
        n.spr_destroypart_uni.show(bool(effect));
        if (effect) n.spr_destroypart_uni.freshSprite(skill_signs::Break(effect->breakType));

        ShowBlock(FirstSkill(m_actor->skillId2), n.passive, n.lbl_skillName, n.lbl_skillDesc, n.spr_skillIcon,
                  n.spr_speciality);
    }
};
CLASS(HeroPartSkillMono, Base<BaseHeroPart>, KEEPS(HeroPartSkillMono, m_actor));
