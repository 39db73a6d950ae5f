// The hero of a weapon that was just revealed leaps in: new, or with one more star and what that brings.
#pragma once
#include "game/ui/kit/Screen.h"

struct ActorData;
struct EffData;
struct FashionData;
struct WeaponData;

WIDGET_MAP(CallpanelNode, "CallPanel", btn_mask, CanvasSort, spr_nextAni, lbl_title, lbl_breakDesc1, lbl_breakDesc2,
           lbl_heroName, lbl_desc, spr_hero_base, fightModelParent, callEffectPos, ui_eff_herobreachcircle,
           ui_eff_herobreach, ui_eff_herobreach_1, startGrid, desc, desc1, desc2, obj_title, obj_heroName, descGroup,
           spr_start_1, ui_eff_starup_1, spr_start_2, ui_eff_starup_2, spr_start_3, ui_eff_starup_3, spr_start_4,
           ui_eff_starup_4, spr_start_5, ui_eff_starup_5, spr_start_6, ui_eff_starup_6);

class CallPanelMono : public Screen<CallPanelMono, CallpanelNode> {
public:
    static constexpr ScreenInfo Info{.asset = "CallPanel", .layer = GUILayerType::Second};
    static int OwnStar(int heroId); // 1 for a hero who hasn't joined

    void Demand(int weaponId); // takes that weapon's hero out of DataCenter::HeroStateQueue
    std::vector<std::string> PreloadAssets() const override;
    void PreloadAssetComplete() override;
    void RegisterCallBack() override;
    void OnOpened() override;
    void OnClickSkip();

    std::pair<int, int> m_currentHero; // id and star
    Ptr<ActorData> m_actor;
    Ptr<ActorshowData> m_actorShow;
    Ptr<FashionData> m_fashion;
    Ptr<WeaponData> m_weapon;
    bool m_playing = true;
    Ref<SceneObject> m_modelFight, m_callEffect;

private:
    std::string ModelName() const;   // "" if the tables have none
    Ptr<EffData> CallEffect() const; // null if the tables have none
    UINode Star(const char* pattern, int number);
    Ref<SceneObject> Place(const std::string& name, const UINode& parent, Vector3 at, float scale, int order);

    void SetUp();
    void ShowTitles();
    Routine PlayModel();
    Routine PlayCircle();
    Routine PlayCallEffect();
    Routine PlayBackground();
    Routine PlayName();
    Routine PlayTitle();
    Routine PlaySound();
};
