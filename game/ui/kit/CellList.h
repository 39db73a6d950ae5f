// A screen's hold on one of its recycling lists. Every list of the game raises "ScrollCellContent" for each cell that
// comes into view; this hands a screen the cells of its own list only.
//
//   m_list.Bind(*this, n.rankScroll, "EquipItem", [this](SceneObject& cell, const Value& entry) { ... });
//   m_list.Show(Value(pieces).AsList());
//
// Cells come from a pool by the name of their template, which must be loaded. They are used again by other screens.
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
