// Describes a piece of equipment: its properties, its set and who wears it, with the button that locks it. Its template
// "Tips_Equip" is used in the tips and in the screens that deal with equipment.
#pragma once
#include "game/ui/kit/Screen.h"

class EquipInfo;

// The rows of properties and the parts of the set are numbered; TipsSections finds them by name.
WIDGET_MAP(Tips_EquipNode, "Tips_Equip", equipItemParent, spr_friend_code, lbl_equipName, lbl_typeName, btn_preUse,
           btn_lock, lbl_lock, ScrollView, propertyGrid, suit, suit_have, noactive, suitGrid, lbl_suitName, lbl_suit);

class TipsEquipMono : public ScreenPart<TipsEquipMono, Tips_EquipNode> {
public:
    void ShowTips(int _equipmentId, Ptr<EquipInfo> l_equipInfo); // without a record, a new piece
    void OnClickLock();
    void OnClickPreUse();
    void EquipLockUnlockBack(); // updates the lock's button and the icon

    void OnCreate() override;

    std::string m_equipInfoID; // "" for a piece that isn't the player's
    int m_equipmentId = 0;
};
