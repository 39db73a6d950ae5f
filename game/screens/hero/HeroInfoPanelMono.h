// Everything about one role on a scrolling page: a hero, a monster, or a unit of a battle with its buffs and parts.
//
//   HeroInfoPanelMono::Open(unit, unit->m_HeroInfo, unit->actor->id);
#pragma once
#include "game/ui/kit/Screen.h"

class BaseBuff;
class RoleNews;
struct ActorData;

WIDGET_MAP(HeroinfopanelNode, "HeroInfoPanel", mask, panel, btn_close, AllScroll, HeroContent, RoleInfo,
           spr_head_frame_1, spr_head, spr_head_frame, starGrid, lbl_name, lbl_lv, spr_raceBg, spr_race, lbl_race,
           group_property, partInfo, Buff, buffGrid, UnlockWeapon, unlockWeaponGrid, SkillWeapon, normalParent,
           SkillPassive, passiveGrid, SkillUnique, UniqueParent);

class HeroInfoPanelMono : public Screen<HeroInfoPanelMono, HeroinfopanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "HeroInfoPanel", .layer = GUILayerType::Top};

    // Outside a battle there is no unit, and a monster has no hero: both may be null.
    static void Open(RoleNews* unit, Ptr<HeroInfo> hero, int actorId);
    using Screen::DemandOpen;
    void DemandOpen(RoleNews* roleNews, Ptr<HeroInfo> heroInfo, int actorID);

    std::vector<std::string> PreloadAssets() const override;
    void PreloadAssetComplete() override;
    void Start() override;

    void ShowDetail(); // draws from its second call on, when both the role and the rows' templates are there
    bool IsHeroLocation() const;
    void ShowRoleInfo();
    void ShowBuff();
    static std::string GetBuffDesc(BaseBuff& buff);
    void ShowUnlockWeapon();

    Ref<RoleNews> m_role;
    Ptr<ActorData> m_actor;
    Ptr<ActorshowData> m_actorShow;
    Ptr<HeroInfo> m_heroInfo;
    int ex = 0; // how often ShowDetail has been called

private:
    void ShowParts();
    void ShowSkills(const UINode& group, const UINode& grid, std::vector<int> ids);
    int WeaponSkill() const;
    int UniqueSkill() const;
    std::vector<int> PassiveSkills() const;
    void FitWindow();
    Routine LayOutAgain();
};
