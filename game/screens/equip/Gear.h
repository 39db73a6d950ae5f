// What the screens of weapons, equipment and marks have in common: their hero, prices, and filling lists.
#pragma once
#include "game/ui/kit/LeftBtnGroupMono.h"

class EquipItemMono;

namespace gear {

Ptr<HeroInfo> Hero();       // the hero that these screens are about; null for an unknown one
std::string NameOf(int id); // in the colour of its quality; "" without a row
// Puts a note on the icon of a piece for sale that no hero can wear yet. Leaves other goods as they are.
void ShowTooHigh(EquipItemMono& icon);

// A price: gold and materials.
struct Cost {
    int gold = 0;
    std::vector<std::pair<int, int>> materials; // items and counts, in the order of the text

    static Cost Of(std::string_view text); // "item*count|..."
    static Cost OfBox(int itemboxId);      // empty for a box without a row
    int FirstShortMaterial() const;        // 0 if there is enough of each
    bool ShortOfGold() const;
    using Members = MEMBERS(Cost, gold, materials);
    void ShowSources() const; // shows where to find the first material that is short, or else the first one
};

// A row of icons that tell where to find the items. With `needed` they show "owned/needed", else only the count.
void ShowMaterials(const UINode& grid, const std::vector<std::pair<int, int>>& items, bool needed);
// Shows the mark in colour, or dark grey if the hero lacks it.
void ShowAvailable(SceneObject& mark, bool available);
void PutMarker(const UINode& marker, SceneObject& cell);

// Shows and fills the first `count` children of the grid, adding copies of a loaded template if there are too few, and
// hides the others. False if the template isn't loaded.
bool FillChildren(const UINode& grid, const char* asset, size_t count, Action<SceneObject&, size_t> fill);

// ---- tabs. Each keeps its word id in UIData::m_int_1.
Ref<LeftBtnGroupMono> AddTabColumn(const UINode& parent);
SceneObject* AddTab(LeftBtnGroupMono& column, LeftBtnGroupMono::Handler handler, int word, bool isActivity = false);
// Selects the tab that was saved for the screen, or else the first. A saved value that fits no tab stays saved.
void ChooseSavedTab(GUIScreenBaseMono& screen, LeftBtnGroupMono& column);
void ScrollToTop(const UINode& list);
} // namespace gear
