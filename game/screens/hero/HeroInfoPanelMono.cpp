#include "game/screens/hero/HeroInfoPanelMono.h"

#include "engine/base/Sort.h"
#include "engine/base/Strings.h"
#include "engine/ui/Layout.h"
#include "game/battle/effects/BaseBuff.h"
#include "game/battle/units/PartNews.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/units/RoleProperty.h"
#include "game/config/TextList.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/data/DataCenter.h"
#include "game/data/DataTool.h"
#include "game/facade/CommonWords.h"
#include "game/net/wire/SocialRecords.h"
#include "game/screens/hero/HeroRules.h"
#include "game/screens/hero/SkillItemMono.h"
#include "game/ui/kit/Numbered.h"
#include "game/ui/kit/SkillSigns.h"
#include "game/ui/stack/GUIScreenManager.h"

WIDGET_MAP(InfobuffitemNode, "InfoBuffItem", spr_buffIcon, lbl_overlaying, lbl_buffDesc, spr_roundBg, lbl_round,
           spr_arrow);
WIDGET_MAP(UnlockweaponitemNode, "UnlockWeaponItem", spr_quality_down, spr_weapon_icon, lbl_propertyUp);

SCREEN(HeroInfoPanelMono, KEEPS(HeroInfoPanelMono, m_role, m_actor, m_actorShow, m_heroInfo, ex));

namespace {
constexpr int RoundsLeftWord = 80005090, WithoutEndWord = 80005100;
constexpr float HighestWindow = 680;
constexpr int EnemySide = 1, Gauges = 3;
constexpr int TickingBuffs[] = {4006, 1010, 1006}; // types that hurt or heal by a computed amount
} // namespace

void HeroInfoPanelMono::Open(RoleNews* unit, Ptr<HeroInfo> hero, int actorId) {
    GUIScreenManager::ShowScreen(Info.asset, [unit = Ref<RoleNews>(unit), hero, actorId](Ref<GUIScreen> screen) {
        if (auto* popup = dynamic_cast<HeroInfoPanelMono*>(screen.get())) popup->DemandOpen(unit.get(), hero, actorId);
    });
}

void HeroInfoPanelMono::DemandOpen(RoleNews* roleNews, Ptr<HeroInfo> heroInfo, int actorID) {
    HOOK(this, roleNews, heroInfo, actorID);
    m_role = roleNews;
    m_actor = Tol::inst().GetExcelData<ActorData>(actorID);
    m_actorShow = Tol::inst().GetExcelData<ActorshowData>(m_actor ? m_actor->actorShowId : 0);
    m_heroInfo = heroInfo;
    ShowDetail();
}

std::vector<std::string> HeroInfoPanelMono::PreloadAssets() const {
    HOOK_RETURN(this);
    return {SkillitemNode::Asset, InfobuffitemNode::Asset, UnlockweaponitemNode::Asset};
}

void HeroInfoPanelMono::PreloadAssetComplete() {
    HOOK(this);
    Screen::PreloadAssetComplete();
    ShowDetail();
}

void HeroInfoPanelMono::Start() {
    HOOK(this);
    n.btn_close.click([this] { CloseThis(); });
}

bool HeroInfoPanelMono::IsHeroLocation() const {
    HOOK_RETURN(this);
    return m_actor && m_actor->IsHero();
}

void HeroInfoPanelMono::ShowDetail() {
    HOOK(this);
    if (++ex <= 1 || !m_actor) return;
    ShowRoleInfo();
    ShowBuff();
    if (IsHeroLocation()) {
        ShowUnlockWeapon();
        ShowSkills(n.SkillWeapon, n.normalParent, {WeaponSkill()});
        ShowSkills(n.SkillUnique, n.UniqueParent, {UniqueSkill()});
        ShowSkills(n.SkillPassive, n.passiveGrid, PassiveSkills());
    } else {
        for (auto* group : {&n.UnlockWeapon, &n.SkillWeapon, &n.SkillUnique, &n.SkillPassive}) group->hide();
    }
    FitWindow();
    StartRoutineSafeExt(LayOutAgain());
}

// The window is no taller than its content: there is little to say about a plain foe.
void HeroInfoPanelMono::FitWindow() {
    engine::UIRect &window = *n.panel.UIRect(), &content = *n.HeroContent.UIRect();
    engine::Layout::Now(content);
    const float edges = window.Size().y - n.AllScroll.UIRect()->Size().y;
    window.SetSize({window.Size().x, std::min(content.Size().y + edges, HighestWindow)});
}

Routine HeroInfoPanelMono::LayOutAgain() {
    co_await EndOfFrame();
    co_await EndOfFrame();
    n.AllScroll.hide().show();
}

// ---- the head of the page

void HeroInfoPanelMono::ShowRoleInfo() {
    HOOK(this);
    auto& widgets = *GetNode<HeroinfopanelNode>();
    const std::string frame = m_role && m_role->group() == EnemySide ? "head_frame_enemy" : "head_frame_self";
    n.spr_head_frame_1.sprite(frame + "1");
    n.spr_head_frame.sprite(frame);
    if (m_actorShow) n.spr_head.freshSprite(m_actorShow->icon);

    const int level = m_role       ? m_role->lv()
                      : m_heroInfo ? m_heroInfo->Level
                                   : Lenient::Part<int>(m_actor->initial, 1, '*');
    widgets.ShowStar(m_heroInfo ? m_heroInfo->Star : Lenient::Part<int>(m_actor->initial, 0, '*'));
    n.lbl_name.text(m_actor->NameByWord());
    n.lbl_lv.text(words::LevelIs, level);
    n.lbl_race.text(heroes::RaceWords + m_actor->race);
    n.spr_race.sprite(Format("race{0}", m_actor->race));
    n.spr_raceBg.sprite(Format("race_bg_{0}", m_actor->race));

    RoleProperty own;
    own.Init(*m_actor, level, m_heroInfo.get());
    int row = 0;
    for (const PROPERTY id : {PROPERTY::ATKSHOW, PROPERTY::HPSHOW, PROPERTY::DEFSHOW, PROPERTY::MAGICDEFSHOW}) {
        const float value = !m_role                  ? own.Item(id)
                            : id == PROPERTY::HPSHOW ? float(m_role->Hp())
                                                     : m_role->Property(id);
        Numbered(widgets, "lbl_propertyName_{0}", ++row).text(words::FirstProperty + int(id));
        Numbered(widgets, "spr_propertyName_{0}", row).freshSprite(GetPropertyUI(id));
        Numbered(widgets, "lbl_propertyValue_{0}", row).text(DataTool::GetPropPCT(id, value));
    }

    const bool hasParts = m_role && m_role->HaveBreakPart();
    n.partInfo.show(hasParts);
    if (hasParts) ShowParts();
}

void HeroInfoPanelMono::ShowParts() {
    auto& widgets = *GetNode<HeroinfopanelNode>();
    auto parts = m_role->GetPartNewsALL();
    engine::SortBy(parts, [](PartNews* part) { return -part->m_bossPart->partSort; });
    for (int i = 0; i < Gauges; ++i) {
        Numbered(widgets, "breakValue_dic_{0}", i).show(i < int(parts.size()));
        if (i >= int(parts.size())) continue;
        const PartNews& part = *parts[size_t(i)];
        const int kind = part.m_bossPart->breakpart;
        Numbered(widgets, "spr_breakType_dic_{0}", i).freshSprite(skill_signs::Break(kind));
        Numbered(widgets, "breakValueBg_dic_{0}", i).spriteNow(Format("breakValueBg{0}", kind));
        Numbered(widgets, "lbl_breakValue_{0}", i).text(std::to_string(part.m_breakValue));
        Numbered(widgets, "spr_breakValue_dic_{0}", i)
            .spriteNow(Format("breakValue{0}", kind))
            .fill(part.m_maxBreakValue > 0 ? float(part.m_breakValue) / float(part.m_maxBreakValue) : 0);
    }
}

// ---- buffs

void HeroInfoPanelMono::ShowBuff() {
    HOOK(this);
    const auto buffs = m_role ? m_role->GetShowBuff() : std::vector<BaseBuff*>();
    n.Buff.show(!buffs.empty());
    each<InfobuffitemNode>(
        n.buffGrid, std::vector<Ref<BaseBuff>>(buffs.begin(), buffs.end()), [](auto& row, auto& buff) {
            if (!buff) return;
            row.lbl_overlaying.show(buff->m_overlying() > 0).text(std::to_string(buff->m_overlying()));
            row.spr_buffIcon.freshSprite(buff->m_skillBuff->buffIcon);
            row.lbl_buffDesc.text(GetBuffDesc(*buff));
            if (buff->m_duration() > 0)
                row.lbl_round.text(RoundsLeftWord, buff->RemainingTime());
            else
                row.lbl_round.text(WithoutEndWord);
        });
}

// {0} of the description is what the buff does each round; {1} to {8} are its parameters.
std::string HeroInfoPanelMono::GetBuffDesc(BaseBuff& buff) {
    HOOK_RETURN(buff);
    const SkillbuffData& row = *buff.m_skillBuff;
    const std::string text = row.DescribeByWord();
    auto has = [&](const std::string& part) { return text.find(part) != std::string::npos; };

    std::array<std::string, 10> a;
    if (has("{0}")) {
        if (std::ranges::count(TickingBuffs, row.type))
            a[0] = std::to_string(std::abs(buff.Computational_Int()));
        else
            engine::LogError("{0} 不计算数值", row.id);
    }
    float first = 0;
    if (engine::TryParse(row.parameterA, first) && row.stackedSystem == 0) first *= float(buff.m_overlying());
    const float parameters[] = {first,
                                row.parameterB,
                                row.parameterC,
                                row.parameterD,
                                float(row.parameterE),
                                float(row.parameterF),
                                float(row.parameterG),
                                float(row.parameterH),
                                0};
    for (size_t k = 1; k < a.size(); ++k) {
        const float value = std::abs(parameters[k - 1]);
        a[k] = has("{" + std::to_string(k) + "}%") ? Format("{0:#0.#}", value * 100) : engine::ToText(value);
    }
    return Format(text, a[0], a[1], a[2], a[3], a[4], a[5], a[6], a[7], a[8], a[9]);
}

// ---- weapons and skills

void HeroInfoPanelMono::ShowUnlockWeapon() {
    HOOK(this);
    auto weapons = heroes::Rows<WeaponData>(
        [hero = m_actor->id](auto& row) { return row.IsLinkedTo(hero) && Tol::VersionOpen(row.versionOpen); });
    engine::SortBy(weapons, [](auto& row) { return row->seqencing; });
    n.UnlockWeapon.show();
    each<UnlockweaponitemNode>(n.unlockWeaponGrid, weapons, [](auto& row, auto& weapon) {
        row.spr_weapon_icon.freshSprite(weapon->icon);
        row.spr_quality_down.sprite(weapon->surface);
        std::string bonus; // the last one if there are several
        for (auto& [id, value] : BaseData::SplitToSingleDict(weapon->unlockAttr, '|', '*'))
            bonus = Tol::inst().Word(words::FirstProperty + id) + "+" + DataTool::GetPropPCT(PROPERTY(id), value);
        row.lbl_propertyUp.text(bonus);
        ImageGray(row.Owner(), DataCenter::Instance()->GetXCount(weapon->id, false) == 0);
    });
}

void HeroInfoPanelMono::ShowSkills(const UINode& group, const UINode& grid, std::vector<int> ids) {
    std::erase_if(ids, [](int id) { return id < 1; });
    group.show(!ids.empty());
    each<SkillitemNode>(grid, ids, [](auto& row, int id) { SkillItemMono::Of(row.Owner()).DemandOpen(id); });
}

int HeroInfoPanelMono::WeaponSkill() const {
    if (m_role) return m_role->normalSkill ? m_role->normalSkill->id : 0;
    int weapon = 0, level = 1;
    if (m_heroInfo) {
        weapon = m_heroInfo->Weapon;
        if (m_heroInfo->WeaponInfomation) level = m_heroInfo->WeaponInfomation->SkillLevel;
    } else if (m_actor->weaponId.find('*') != std::string::npos) {
        weapon = Lenient::Part<int>(m_actor->weaponId, 0, '*');
        level = std::max(1, Lenient::Part<int>(m_actor->weaponId, 2, '*'));
    }
    auto& row = Tol::inst().GetExcelData<WeaponData>(weapon);
    return row ? row->skillId + level : 0;
}

int HeroInfoPanelMono::UniqueSkill() const {
    if (m_role && m_role->uniqueSkill) return m_role->uniqueSkill->id;
    if (m_heroInfo && m_heroInfo->exploreFloor && m_heroInfo->exploreFloor->ActiveSkillID > 0)
        return m_heroInfo->exploreFloor->ActiveSkillID;
    int id = 0;
    return engine::TryParse(m_actor->skillId1, id) ? id : 0;
}

std::vector<int> HeroInfoPanelMono::PassiveSkills() const {
    std::vector<int> ids;
    auto add = [&](const std::vector<int>& more) {
        for (int id : more)
            if (!std::ranges::count(ids, id)) ids.push_back(id);
    };
    if (m_heroInfo && m_heroInfo->exploreFloor) add(m_heroInfo->exploreFloor->PassiveSkillIDList);
    add(BaseData::SplitToInt32ListError(m_actor->skillId2, '|', 0));
    if (!m_heroInfo) return ids;
    add(m_heroInfo->Suits);
    if (auto& chain = Tol::inst().GetExcelData<StigmatacombiData>(std::max(0, m_heroInfo->StigmataInfo.ChainId)))
        add({chain->skillId});
    return ids;
}
