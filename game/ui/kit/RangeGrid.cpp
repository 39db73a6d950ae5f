#include "game/ui/kit/RangeGrid.h"

#include "engine/ui/Image.h"
#include "game/config/rows/SkillRows.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/ui/kit/UINode.h"

CLASS(RangeGrid, Base<Component>, Member<&RangeGrid::prefix>, Member<&RangeGrid::mark>);

void RangeGrid::Show(const UINode& widget, const Ptr<SkilleffData>& effect) {
    auto* grid = widget ? widget.SceneObject()->GetInChildren<RangeGrid>(true) : nullptr;
    if (grid) grid->ShowCells(effect ? TolvanExtensions::SkillEffRangeStr(*effect) : OrderedSet<std::string>());
}

void RangeGrid::ShowCells(const OrderedSet<std::string>& reached) {
    if (cells_.empty()) MakeCells();
    for (auto& [place, cell] : cells_) cell->SetActive(reached.contains(place));
}

void RangeGrid::MakeCells() {
    const Vector2 whole = Owner().Rect()->Size(), size{whole.x / Columns, whole.y / Rows};
    for (int y = Rows / 2; y >= -Rows / 2; --y)
        for (int x = -Columns / 2; x <= Columns / 2; ++x) {
            const std::string place = Format("{0}*{1}", x, y);
            SceneObject& cell = SceneObject::MakeUI(prefix + place + ")", &Owner());
            cell.SetActive(false);
            cell.SetLayer(Owner().Layer());
            cell.Rect()->SetSize(size);
            cell.Rect()->SetAnchoredPosition({float(x) * size.x, float(y) * size.y});
            cell.GetTransform().SetSiblingIndex(int(cells_.size())); // the unit's own mark stays in front
            auto& image = cell.Add<engine::Image>();
            image.SetSprite(mark);
            image.SetTakesTaps(false);
            cells_.emplace_back(place, &cell);
        }
}
