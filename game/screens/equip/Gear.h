// What the screens of weapons, equipment and marks have in common: their hero, prices, and the filling of lists.
#pragma once
#include "game/ui/kit/LeftBtnGroupMono.h"

class EquipItemMono;

namespace gear {

Ptr<HeroInfo> Hero();       // the one that these screens work for; none for an unknown one
std::string NameOf(int id); // in the colour of its quality; "" without a row
// Says on the icon, before the piece is paid for, that no hero can wear it yet. Other goods are left as they are.
void ShowTooHigh(EquipItemMono& icon);

// A price, with the gold apart.
struct Cost {
    int gold = 0;
    std::vector<std::pair<int, int>> materials; // items and counts, in the order of the text

    static Cost Of(std::string_view text); // "item*count|..."
    static Cost OfBox(int itemboxId);      // nothing for a box without a row
    int FirstShortMaterial() const;        // 0 if there is enough of each
    bool ShortOfGold() const;
    using Members = MEMBERS(Cost, gold, materials);
    void ShowSources() const; // tells where the first material is found of which there is too little, or else the first
};

// A row of icons that tell where they are found. What is `needed` stands behind what the player has.
void ShowMaterials(const UINode& grid, const std::vector<std::pair<int, int>>& items, bool needed);
// In colour, or grey and dark for a mark that the hero lacks.
void ShowAvailable(SceneObject& mark, bool available);
void PutMarker(const UINode& marker, SceneObject& cell);

// The first `count` children of the grid are shown and filled, made from a loaded template if there are too few; the
// others are hidden. False if the template isn't there.
bool FillChildren(const UINode& grid, const char* asset, size_t count, Action<SceneObject&, size_t> fill);

// ---- tabs. Each carries its word in UIData::m_int_1.
Ref<LeftBtnGroupMono> AddTabColumn(const UINode& parent);
SceneObject* AddTab(LeftBtnGroupMono& column, LeftBtnGroupMono::Handler handler, int word, bool isActivity = false);
// Chooses the tab that was saved for the screen, or the first if none was. A saved one that no tab has stays saved.
void ChooseSavedTab(GUIScreenBaseMono& screen, LeftBtnGroupMono& column);
void ScrollToTop(const UINode& list);
} // namespace gear
