// A scroll view for long lists: only the visible cells exist, and they are reused as it scrolls. A layout group on the
// content arranges the cells, which all have the same size.
//
//   list.entries = rows; list.totalCount = int(rows.size());
//   list.cellName = "MailItem"; list.ClearCells(); list.RefillCells();
#pragma once
#include "engine/base/Value.h"
#include "engine/ui/widgets/ScrollView.h"

#include <string>
#include <vector>

namespace engine {

class LayoutGroup;

class RecyclingList : public ScrollView {
public:
    Value::List entries;           // what cells are filled with; if empty, cells get their index
    int totalCount = 0;            // of all cells, visible or not
    std::string cellName;          // the name of the cells' template and of the cells
    Ref<SceneObject> cellTemplate; // may be null if `supply` finds it by name
    int poolSize = 5;              // how many the pool creates in advance

    void RefillCells(); // starts at the first entry; all cells are filled when it returns
    void ClearCells();
    std::vector<SceneObject*> Cells() const; // those that exist, in order

    // How all lists get and return their cells; the game plugs in its pools and its bus here. By default a cell is a
    // copy of the template.
    struct Supply {
        SceneObject* (*take)(RecyclingList& list);
        void (*giveBack)(SceneObject& cell); // after the cell has received the message "ScrollCellReturn"
        void (*filled)(SceneObject& cell, const Value& entryOrIndex);
    };
    static Supply supply;

    void LateUpdate() override;

private:
    struct Cell {
        int index;
        Ref<SceneObject> object;
        bool filled;
    };
    struct Grid {
        Vector2 cell, step, first; // from the content's top left corner, to the right and down
        int inLine = 1;
        bool operator==(const Grid&) const = default;
    };
    struct Range { // of entry indices
        int first, end;
    };
    bool Sideways() const { return horizontal && !vertical; }
    Grid Measure() const;
    float Length() const;   // of all lines together
    Vector2 Corner() const; // the content's top left corner, in the viewport
    void Arrange();
    void Place(const Cell& cell) const;
    void ShowSeen(); // takes, fills and gives back cells until exactly the visible ones exist
    Range Seen() const;
    void GiveBackAllBut(Range seen);
    Cell* CellOf(int index); // creates it if it doesn't exist; null if that fails or changes the list
    SceneObject* Take();
    void GiveBack(SceneObject* cell);

    std::vector<Cell> cells_; // in order of index
    std::string cellsName_;
    int count_ = 0;
    int changes_ = 0;  // a callback may refill or clear the list while it is being filled
    Vector2 cellSize_; // the cells' own size
    Grid grid_;
    Ref<LayoutGroup> layout_;
};

} // namespace engine
