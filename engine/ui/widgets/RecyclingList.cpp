#include "engine/ui/widgets/RecyclingList.h"

#include "engine/base/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/SizeFitter.h"

#include <algorithm>
#include <cmath>

namespace engine {

CLASS(RecyclingList, Base<ScrollView>, Member<&RecyclingList::totalCount>, Member<&RecyclingList::cellName>,
      Member<&RecyclingList::cellTemplate>, Member<&RecyclingList::poolSize>, Call<&RecyclingList::RefillCells>,
      Call<&RecyclingList::ClearCells>);

// ---- where cells come from
RecyclingList::Supply RecyclingList::supply = {
    .take = [](RecyclingList& list) -> SceneObject* {
        return list.cellTemplate ? &list.cellTemplate->Copy(&list.content->Owner()) : nullptr;
    },
    .giveBack =
        [](SceneObject& cell) {
            cell.SetActive(false);
            Destroy(&cell);
        },
    .filled = [](SceneObject&, const Value&) {},
};

SceneObject* RecyclingList::Take() {
    SceneObject* cell = supply.take(*this);
    if (!cell || !cell->Rect()) {
        LogError("The list \"{0}\" gets no cell \"{1}\"", Name(), cellsName_);
        count_ = 0; // until it is filled again
        return nullptr;
    }
    cell->SetName(cellsName_);
    cell->GetTransform().SetParent(content.get(), false);
    cell->GetTransform().SetAsLast();
    cell->SetActive(true);
    return cell;
}

void RecyclingList::GiveBack(SceneObject* cell) {
    if (!cell) return; // it has been destroyed
    try {
        cell->Send("ScrollCellReturn");
        supply.giveBack(*cell);
    } catch (...) { LogException("a cell of \"" + Name() + "\""); }
}

// ---- how they are arranged
RecyclingList::Grid RecyclingList::Measure() const {
    Grid grid;
    const LayoutGroup* layout = layout_.get();
    const Vector4 padding = layout ? layout->padding : Vector4();
    const Alignment alignment = layout ? layout->alignment : Alignment::UpperLeft;
    const Vector2 room = content->Size() - Vector2(padding.x + padding.z, padding.y + padding.w);
    const bool sideways = Sideways();
    Vector2 spacing;
    if (const GridLayout* cells = dynamic_cast<const GridLayout*>(layout)) {
        grid.cell = cells->cellSize;
        spacing = cells->spacing;
        const float across = sideways ? room.y + spacing.y : room.x + spacing.x;
        const float step = sideways ? grid.cell.y + spacing.y : grid.cell.x + spacing.x;
        const bool fixed =
            cells->constraint == (sideways ? GridConstraint::FixedRowCount : GridConstraint::FixedColumnCount);
        grid.inLine = fixed ? cells->constraintCount : step > 0 ? int((across + 0.001f) / step) : 1;
        grid.inLine = std::clamp(grid.inLine, 1, std::max(1, count_));
    } else {
        grid.cell = cellSize_;
        if (const LineLayout* line = dynamic_cast<const LineLayout*>(layout)) {
            spacing = {line->spacing, line->spacing};
            if (!sideways && line->controlWidth && line->expandWidth) grid.cell.x = room.x;
            if (sideways && line->controlHeight && line->expandHeight) grid.cell.y = room.y;
        }
    }
    grid.step = {std::max(1.0f, grid.cell.x + spacing.x), std::max(1.0f, grid.cell.y + spacing.y)};
    grid.first = {padding.x, padding.w};
    if (sideways)
        grid.first.y += (room.y - float(grid.inLine) * grid.step.y + spacing.y) * float(int(alignment) / 3) / 2;
    else
        grid.first.x += (room.x - float(grid.inLine) * grid.step.x + spacing.x) * float(int(alignment) % 3) / 2;
    return grid;
}

float RecyclingList::Length() const {
    const Vector4 padding = layout_ ? layout_->padding : Vector4();
    const float lines = float((count_ + grid_.inLine - 1) / grid_.inLine);
    return Sideways() ? padding.x + padding.z + (lines - 1) * grid_.step.x + grid_.cell.x
                      : padding.y + padding.w + (lines - 1) * grid_.step.y + grid_.cell.y;
}

void RecyclingList::Place(const Cell& cell) const {
    if (!cell.object) return;
    UIRect& rect = *cell.object->Rect();
    const int line = cell.index / grid_.inLine, place = cell.index % grid_.inLine;
    const Vector2 at = grid_.first + grid_.step * (Sideways() ? Vector2(float(line), float(place))
                                                              : Vector2(float(place), float(line)));
    const Vector2 pivot = rect.Pivot();
    rect.SetAnchors({0, 1}, {0, 1});
    rect.SetSizeDelta(grid_.cell);
    rect.SetAnchoredPosition({at.x + grid_.cell.x * pivot.x, -at.y - grid_.cell.y * (1 - pivot.y)});
}

// Measures again, since the viewport or the layout's settings may have changed, and moves the cells if so.
void RecyclingList::Arrange() {
    const Vector2 view = Viewport().Size();
    Vector2 size = content->Size();
    const Grid grid = Measure();
    const bool moved = grid != grid_;
    grid_ = grid;
    (Sideways() ? size.x : size.y) = std::max(Length(), Sideways() ? view.x : view.y);
    content->SetSize(size);
    if (moved)
        for (const Cell& cell : cells_) Place(cell);
}

// ---- filling
void RecyclingList::RefillCells() {
    if (!content || !Owner().Rect()) return;
    ++changes_;
    const std::string& name = cellName.empty() && cellTemplate ? cellTemplate->Name() : cellName;
    if (name != cellsName_ || totalCount <= 0) ClearCells();
    cellsName_ = name;
    count_ = std::max(0, totalCount);
    if (count_ == 0) return;

    layout_ = content->Owner().Get<LayoutGroup>(); // disabled, since it would only arrange the cells that exist
    if (layout_) layout_->SetEnabled(false);
    if (SizeFitter* fitter = content->Owner().Get<SizeFitter>()) fitter->SetEnabled(false);

    std::erase_if(cells_, [](Cell& cell) { return !cell.object; });
    for (size_t i = 0; i < cells_.size(); ++i) {
        cells_[i].index = int(i);
        cells_[i].filled = false;
    }
    if (cells_.empty()) {
        SceneObject* first = Take();
        if (!first) return;
        cells_.push_back({0, first, false});
    }
    cellSize_ = cells_.front().object->Rect()->Size();
    Arrange();
    for (const Cell& cell : cells_) Place(cell);

    velocity = {};
    const Vector2 corner = Corner();
    Vector2 move = Vector2(Viewport().Area().Min().x, Viewport().Area().Max().y) - corner;
    (Sideways() ? move.y : move.x) = 0;
    content->SetAnchoredPosition(content->AnchoredPosition() + move);
    ShowSeen();
}

void RecyclingList::ClearCells() {
    ++changes_;
    count_ = 0;
    for (Cell& cell : std::exchange(cells_, {})) GiveBack(cell.object.get());
}

Vector2 RecyclingList::Corner() const {
    return Viewport().ToLocal(content->ToWorld(Vector3(content->Area().Min().x, content->Area().Max().y, 0))).XY();
}

RecyclingList::Range RecyclingList::Seen() const {
    const Vector2 corner = Corner();
    const Rect view = Viewport().Area();
    const float from = Sideways() ? view.x - corner.x - grid_.first.x : corner.y - view.Max().y - grid_.first.y;
    const float to = from + (Sideways() ? view.width : view.height);
    const float step = Sideways() ? grid_.step.x : grid_.step.y;
    const int lines = (count_ + grid_.inLine - 1) / grid_.inLine;
    const int first = std::clamp(int(std::floor(std::clamp(from / step, -1.0f, float(lines)))), 0, lines - 1);
    const int end = std::clamp(int(std::ceil(std::clamp(to / step, 0.0f, float(lines)))), first + 1, lines);
    return {first * grid_.inLine, std::min(count_, end * grid_.inLine)};
}

void RecyclingList::GiveBackAllBut(Range seen) {
    std::vector<Ref<SceneObject>> spare;
    std::erase_if(cells_, [&](const Cell& cell) {
        if (cell.object && cell.index >= seen.first && cell.index < seen.end) return false;
        spare.push_back(cell.object);
        return true;
    });
    for (auto& cell : spare) GiveBack(cell.get());
}

RecyclingList::Cell* RecyclingList::CellOf(int index) {
    const size_t at = size_t(std::ranges::lower_bound(cells_, index, {}, &Cell::index) - cells_.begin());
    if (at < cells_.size() && cells_[at].index == index) return &cells_[at];
    const int changes = changes_;
    SceneObject* made = Take();
    if (!made || changes != changes_) return nullptr;
    cells_.insert(cells_.begin() + long(at), {index, made, false});
    Place(cells_[at]);
    // Keeps the children in the order of the entries.
    if (at + 1 < cells_.size() && cells_[at + 1].object)
        made->GetTransform().SetSiblingIndex(cells_[at + 1].object->GetTransform().SiblingIndex());
    return &cells_[at];
}

void RecyclingList::ShowSeen() {
    const int changes = changes_;
    const Range seen = Seen();
    GiveBackAllBut(seen);
    const auto entryAt = [this](int index) -> Value {
        if (entries.empty()) return index;
        return size_t(index) < entries.size() ? entries[size_t(index)] : Value();
    };
    for (int index = seen.first; index < seen.end && changes == changes_; ++index) {
        Cell* cell = CellOf(index);
        if (!cell) return;
        if (std::exchange(cell->filled, true)) continue;
        try {
            supply.filled(*cell->object, entryAt(index));
        } catch (...) { LogException("filling a cell of \"" + Name() + "\""); }
    }
}

std::vector<SceneObject*> RecyclingList::Cells() const {
    std::vector<SceneObject*> all;
    for (const Cell& cell : cells_)
        if (cell.object) all.push_back(cell.object.get());
    return all;
}

void RecyclingList::LateUpdate() {
    ScrollView::LateUpdate();
    if (count_ == 0 || !content) return;
    std::erase_if(cells_, [](Cell& cell) { return !cell.object; });
    Arrange();
    ShowSeen();
}

} // namespace engine
