#include "game/devtools/editor/EditorTipsPanel.h"

#include "engine/base/Strings.h"
#include "engine/text/TextMesh.h"
#include "game/battle/units/RoleProperty.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/framework/base/TolvanExtensions.h"

using engine::Split, engine::ToInt;

SCREEN(EditorTipsPanel, KEEPS(EditorTipsPanel, actor, actorShow, m_mission), Call<&EditorTipsPanel::DemandOpenInit>);

void EditorTipsPanel::Start() {
    HOOK(this);
    n.btn_close.click([this] { CloseThis(); });
}

void EditorTipsPanel::DemandOpenInit(int actorID, int missionID) {
    HOOK(this, actorID, missionID);
    m_mission = Tol::inst().GetExcelData<MissionData>(missionID);
    actor = Tol::inst().GetExcelData<ActorData>(actorID);
    actorShow = Tol::inst().GetExcelData<ActorshowData>(actor->actorShowId);
    ShowDetail();
}

void EditorTipsPanel::ShowDetail() {
    HOOK(this);
    DestroyAllChild(n.obj_Content.SceneObject().get());
    n.lbl_content.text("{0}_{1}", actor->NameByWord(), actor->id);
    n.spr_race.sprite(Format("race{0}", actor->race));
    ShowParts();
    ShowValues();
    ShowWeaponSkills();
    ShowSkills();
}

void EditorTipsPanel::ShowParts() {
    const auto ids = Split(actor->plug, "|", true);
    size_t place = 0;
    for (const UINode* icon : {&n.spr_break0, &n.spr_break1, &n.spr_break2}) {
        const auto part = place < ids.size() ? Tol::inst().GetExcelData<BosspartData>(ToInt(ids[place++])) : nullptr;
        icon->show(bool(part));
        if (part) icon->sprite(Format("destroypart_{0}", part->breakpart));
    }
}

void EditorTipsPanel::ShowValues() {
    auto factors = Split(m_mission->monsterAttrPro, "|", true);
    factors.resize(4, "1");
    RoleProperty values;
    values.Init(*actor, m_mission->monsterLevel, nullptr);
    auto shown = [&](PROPERTY value, PROPERTY share, size_t factor) {
        return int(std::floor(values.Item(value) * (values.Item(share) + 1) * engine::ToFloat(factors[factor])));
    };
    using enum PROPERTY;
    AddLine(Format("攻击{0}  === 生命{1} === 防御{2} === 抗性{3}", shown(ATK, ATKPCT, 1), shown(HP, HPPCT, 0),
                   shown(DEF, DEFPCT, 2), shown(MAGICDEF, MAGICDEFPCT, 3)));
}

void EditorTipsPanel::ShowWeaponSkills() {
    const auto fields = Split(actor->weaponId, "*");
    const auto weapon = fields.size() > 1 ? Tol::inst().GetExcelData<WeaponData>(ToInt(fields[0])) : nullptr;
    if (!weapon) return;
    const int level = fields.size() > 2 ? std::max(1, ToInt(fields[2])) : 1;
    if (weapon->skillId >= 1) AddSkill("武器技能", weapon->skillId + level);
    const bool hasLevel = bool(Tol::inst().dataManager.TryGet<SkillData>(weapon->skillId2 + level));
    AddSkill("武器被动", weapon->skillId2 + (hasLevel ? level : 1));
}

void EditorTipsPanel::ShowSkills() {
    for (const std::string& id : Split(actor->skillRelease, "|", true))
        if (auto& release = Tol::inst().GetExcelData<SkillreleaseData>(ToInt(id)))
            for (auto& [skill, value] : BaseData::SplitToInt32Dict(release->skillChain, '|', '*'))
                AddSkill("技能链", skill);
    if (int skill = 0; actor->skillRelease.empty() && engine::TryParse(actor->skillId1, skill))
        AddSkill("角色必杀", skill);
    for (const std::string& id : Split(actor->skillId2, "|", true))
        if (int skill = 0; engine::TryParse(id, skill)) AddSkill("角色被动", skill);
}

void EditorTipsPanel::AddSkill(const char* kind, int skillId) {
    if (auto& skill = Tol::inst().dataManager.TryGet<SkillData>(skillId))
        AddLine(Format("<color=#50FF27>[{3}]</color>{0}_[{1}]>>>{2}", skill->NameByWord(), skill->id,
                       skill->DescribeByWord(), kind));
}

void EditorTipsPanel::AddLine(const std::string& text) {
    SceneObject& line = n.lbl_content.SceneObject()->Copy(n.obj_Content.SceneObject().get());
    TolvanExtensions::SetTextExt(*line.Get<engine::TextMesh>(), text);
}
