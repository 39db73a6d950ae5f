// What the outfit tab and the outfit screen share: the cards, the button under them, and buying.
#pragma once
#include "game/ui/kit/BaseNode.h"

class HeroInfo;
class MorloScrollSnap;
struct FashionData;

WIDGET_MAP(ChangefashionitemNode, "ChangeFashionItem", spr_fashioncard, lbl_fashionname, lbl_havefashion,
           lbl_buyfashionticket, ui_eff_weaponcock);

namespace wardrobe {

constexpr float UnlockSeconds = 1; // how long a card's lock takes to spring open

std::vector<Ptr<FashionData>> OutfitsOf(int heroId); // of this edition, in the table's order
bool Owned(int outfitId);
int Tickets();
int Price(const FashionData& outfit); // in tickets

void ShowCard(SceneObject& card, const Ptr<FashionData>& outfit, const std::string& name, Action<> click);
Ptr<FashionData> OutfitOn(SceneObject* card); // null if there is none
void Centre(MorloScrollSnap& carousel, SceneObject& card);
void Jump(MorloScrollSnap& carousel, SceneObject& grid, int place); // without an animation
void ShowButton(const UINode& button, const UINode& label, const HeroInfo& hero, const FashionData* outfit,
                Action<> wear, Action<> unlock);

void AskToUnlock(const FashionData& outfit, Action<> confirmed); // or tells the player why it can't be bought
void ShowUnlocked(SceneObject& grid, int outfitId);

} // namespace wardrobe
