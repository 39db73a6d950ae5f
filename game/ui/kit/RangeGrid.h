// The 15 by 7 cells around a unit; those that a skill reaches light up. It is on the template "RangeGrid".
//
//   RangeGrid::Show(n.rangeGrid, TolvanExtensions::Main(skill.get()));
//
// The cells are made on first use. Each is named after its place: "pas(-1*0)".
#pragma once
#include "game/Common.h"

class UINode;
struct SkilleffData;

namespace engine {
class Sprite;
}

class RangeGrid : public Component {
public:
    static constexpr int Columns = 15, Rows = 7;

    std::string prefix = "pas("; // the beginning of the cells' names
    Held<engine::Sprite> mark;   // the picture of a cell that is reached

    // Lights up the grid on or below this widget. Without an effect all cells are dark.
    static void Show(const UINode& widget, const Ptr<SkilleffData>& effect);
    void ShowCells(const OrderedSet<std::string>& reached); // "1*0" is the cell in front

private:
    void MakeCells();

    std::vector<std::pair<std::string, Ref<SceneObject>>> cells_;
};
