#include "game/ui/widgets/UIData.h"

CLASS(UIData, Base<Component>, Member<&UIData::data>, Member<&UIData::m_layerName>, Member<&UIData::type>,
      Member<&UIData::m_succ>, Member<&UIData::list_intArray>, Member<&UIData::m_itemId>, Member<&UIData::m_count>,
      Member<&UIData::m_bool>, Member<&UIData::m_bool_1>, Member<&UIData::m_bool_2>, Member<&UIData::m_int_1>,
      Member<&UIData::m_int_2>, Member<&UIData::m_str_1>, Member<&UIData::m_str_2>, Member<&UIData::m_str_3>);
