// What everybody may ask of the icon of an item, "EquipItem".
#pragma once
#include "game/framework/base/BaseMono.h"

class ItemIcon : public BaseMono {
public:
    virtual void Show(int id, int count, bool clickTips, bool showTurn, const Value& info) = 0;
    virtual void ShowReceived(bool received) = 0;
};
