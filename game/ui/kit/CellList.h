// A screen's handle to one of its recycling lists. Every list of the game raises "ScrollCellContent" for each cell that
// comes into view; this passes on only the cells of the screen's own list.
//
//   m_list.Bind(*this, n.rankScroll, "EquipItem", [this](SceneObject& cell, const Value& entry) { ... });
//   m_list.Show(Value(pieces).AsList());
//
// Cells come from a pool named after their template, which must be loaded. Other screens reuse them.
#pragma once
#include "game/Common.h"

class BaseMono;
class UINode;

namespace engine {
class RecyclingList;
}

class CellList {
public:
    using Fill = Action<SceneObject&, const Value&>;

    void Bind(BaseMono& screen, const UINode& list, std::string cellTemplate, Fill fill);
    void Show(Value::List entries); // from the top
    std::vector<SceneObject*> Cells() const;

private:
    Ref<engine::RecyclingList> list_;
};
