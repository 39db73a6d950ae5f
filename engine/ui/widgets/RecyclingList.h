// A scroll view for long lists: only the cells that are seen exist, and they are used again while it moves. A layout
// group on the content says how cells are arranged; all have the same size.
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
    Value::List entries;           // what cells are filled with; without any they are told their index
    int totalCount = 0;            // of all cells, seen or not
    std::string cellName;          // of the cells' template and of the cells themselves
    Ref<SceneObject> cellTemplate; // may be none if whoever supplies the cells finds it by name
    int poolSize = 5;              // how many the pool makes ahead

    void RefillCells(); // from the first entry on; all cells are filled when it returns
    void ClearCells();
    std::vector<SceneObject*> Cells() const; // those that exist, in order

    // How all lists get their cells and whom they tell; the game puts its pools and its bus here. By default a cell is
    // a copy of the template.
    struct Supply {
        SceneObject* (*take)(RecyclingList& list);
        void (*giveBack)(SceneObject& cell); // after the cell got the message "ScrollCellReturn"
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
        Vector2 cell, step, first; // from the content's top left corner to the right and downwards
        int inLine = 1;
        bool operator==(const Grid&) const = default;
    };
    struct Range { // of entries
        int first, end;
    };
    bool Sideways() const { return horizontal && !vertical; }
    Grid Measure() const;
    float Length() const;   // of all lines
    Vector2 Corner() const; // the content's top left one, in the viewport
    void Arrange();
    void Place(const Cell& cell) const;
    void ShowSeen(); // takes, fills and gives back cells until exactly those exist that can be seen
    Range Seen() const;
    void GiveBackAllBut(Range seen);
    Cell* CellOf(int index); // makes it if it doesn't exist; none if that fails or has changed the list
    SceneObject* Take();
    void GiveBack(SceneObject* cell);

    std::vector<Cell> cells_; // in order of index
    std::string cellsName_;
    int count_ = 0;
    int changes_ = 0;  // a callback may refill or clear the list that is being filled
    Vector2 cellSize_; // as they come
    Grid grid_;
    Ref<LayoutGroup> layout_;
};

} // namespace engine
