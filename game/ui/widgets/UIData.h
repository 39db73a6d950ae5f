// What a list item or a button stands for, kept on its object: a screen writes it when it fills the item and reads it
// back when the item is clicked. Reused items hold their old values until they are filled again.
#pragma once
#include "game/Common.h"

class UIData : public Component {
public:
    Value data;              // a record, or a number
    std::string m_layerName; // where the object belongs, while it is shown on another layer
    int type = 0;
    bool m_succ = false;
    std::vector<std::vector<int>> list_intArray;
    int m_itemId = 0, m_count = 0;
    bool m_bool = false, m_bool_1 = false, m_bool_2 = false;
    int m_int_1 = 0, m_int_2 = 0;
    std::string m_str_1, m_str_2, m_str_3;
};
