// What the screens that reveal things have in common. A part that is missing from the content is logged and skipped, so
// that a presentation always reaches the tap that ends it.
#pragma once
#include "game/ui/kit/UINode.h"

namespace engine {
class Tween;
struct Curve;
} // namespace engine

namespace reveal {
// Shows the figure, plays `first` once and repeats `loop`; either may be "". Returns the seconds that `first` takes.
float Play(SceneObject* figure, const std::string& first, const std::string& loop = "");
float Play(const UINode& figure, const std::string& first, const std::string& loop = "");
void FadeIn(const UINode& widget, float seconds); // from transparent white to its own colour
void Tap(const UINode& widget, Action<> action);  // a click that doesn't enlarge the pressed widget

// Call it once for each item that is revealed. False if the last one is less than 0.85 seconds ago: then the item must
// appear without flash or motion. More than three flashes a second can harm people with epilepsy, and a reveal has two.
bool MayFlash();

// A weapon's line drawing gives way to its finished picture: two filled images, each the mask of its picture.
struct Wipe {
    UINode outlineMask, finishedMask;

    void Reset() const;
    // Starts the change, evenly or along a curve. The returned tween fills `finishedMask`.
    engine::Tween Run(float seconds, const engine::Curve* curve = nullptr) const;
};

// The stage on which a weapon grows out of its line drawing.
struct Forge {
    UINode fire, line, glow;
    Wipe wipe;

    // Makes one from the widgets, which have the same names in both screens that use it.
    template <class Widgets> static Forge Of(const Widgets& n) {
        return {n.ui_eff_develop,
                n.ui_eff_develop_line,
                n.ui_eff_develop_show,
                {n.spr_fakeweaponmask, n.spr_trueweaponmask}};
    }
};
Routine ForgeWeapon(Forge stage, std::string lineAnimation, int quality); // takes 4.93 seconds

// ---- what every reveal of a single item has
int QualitySound(int quality);
// The burst of light and the lasting one; without `flashes` only the lasting one, at once.
void PlayGrade(const UINode& burst, const UINode& light, int grade, bool flashes = true);
Routine ShowName(UINode plate, UINode name, int star); // ends when the name begins to fade in

// Slides the icons of a grid in from the right, one after the other, and calls `landed` for each. Turns the grid's
// layout off.
void SlideIn(SceneObject& grid, Action<> landed);
// Shows the icon at this place of the grid. It tells what it is when tapped, and shines if it is something special.
void ShowIcon(const UINode& grid, int place, int id, int count);
} // namespace reveal
