// Describes a weapon: its attack and its skill on one page, its set on another. Its template "Tips_Weapon" is used in
// the tips and in the screen of weapons.
#pragma once
#include "game/ui/kit/Screen.h"

class WeaponInfo;
struct WeaponData;

// Each page has two buttons; the one that ends in 1 is shown while the page is open.
WIDGET_MAP(Tips_WeaponNode, "Tips_Weapon", equipItemParent, lbl_name_info, lbl_atkNum, spr_property_3003, lbl_skillName,
           lbl_skill, lbl_remakeLv, spr_destroypart, lbl_destroypart, spr_weaponcha, lbl_weaponcha, spr_friend_code,
           btn_preUse, btn_left_0, btn_left_1, btn_right_0, btn_right_1, weaponDesc, suitDesc, ScrollView, ScrollView_1,
           suit_have, suitGrid, lbl_suitName, lbl_suit);

class TipsWeaponMono : public ScreenPart<TipsWeaponMono, Tips_WeaponNode> {
public:
    // The record gives the skill level and attack, the hero the parts of the set that light up. Either may be null.
    void ShowTips(int _weaponId, Ptr<WeaponInfo> _weaponInfo, Ptr<HeroInfo> m_heroInfo = nullptr);
    void OnClickLeft();
    void OnClickRight();
    void OnClickPreUse();

    void OnCreate() override;

    Ptr<WeaponData> m_weaponData;

private:
    void ShowHeroFriendShow(int _actorID, bool _normal); // grey unless the hero holds this weapon
    void BtnManagaer(bool _left);                        // opens the skill's page or the set's
};
