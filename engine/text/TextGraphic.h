// What both kinds of text share, `TextMesh` and `Text`. Sizes can be read at any time, even before the first frame and
// without a window, and always fit the current text.
#pragma once
#include "engine/base/Enumeration.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Measured.h"

namespace engine {

ENUMERATION(TextAlignment, int, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight);

class TextGraphic : public Graphic, public Measured {
public:
    std::string text;
    Held<Font> font; // null shows nothing
    float size = 24;
    TextAlignment alignment = TextAlignment::TopLeft;
    bool wrap = true;             // at the width of its rectangle; text that doesn't fit overflows
    bool ellipsis = false;        // one line, without tags; if too long, it ends in "…"
    bool rich = true;             // tags are markup, see RichText.h
    bool typed = false;           // by a player, letter by letter, so its lines don't move
    bool bold = false;            // all of it
    bool evenDigits = false;      // all as wide as a 0, so that nothing moves while a clock runs
    bool alignByGeometry = false; // aligns each line by its drawn letters, without the space beside them
    float lineSpacing = 1;
    int visible = -1; // shows only so many UTF-16 units, tags not counted; -1 shows all

    void SetText(std::string value);
    void SetFont(Held<Font> value);
    void SetSize(float value);
    void SetAlignment(TextAlignment value);
    void SetWrap(bool value);
    void SetRich(bool value);
    void SetVisible(int units);

    float PreferredWidth() const;  // on one line
    float PreferredHeight() const; // wrapped at its current width
    float Preferred(Axis axis) const override;
    int LineCount() const;

    // Called when its text or looks have changed, or it was enabled.
    virtual void VerticesChanged() { SetDirty(); }

    Texture* MainTexture() const override { return picture_.get(); }
    Held<Material> DrawMaterial() const override;
    void OnEnable() override;
    void OnDisable() override;
    void OnSettings() override { Changed(); }

protected:
    static Held<Material> DefaultMaterial(); // for texts without their own

    // Letters as quads with their corners in the order top-left, top-right, bottom-right, bottom-left. With `everyUnit`
    // there is one for each UTF-16 unit of the text, empty for what draws nothing, and an empty one at the end.
    void BuildLetters(Mesh& mesh, std::string_view shown, bool everyUnit, Color tint);
    virtual std::string_view Shown() const { return text; } // the text that is laid out
    virtual bool HasBoxes() const { return false; }

private:
    TextLayout& Prepare(std::string_view shown) const;
    std::string Shortened(std::string_view shown) const;
    float WrapWidth() const;
    void Changed() {
        SetSizeChanged();
        VerticesChanged();
    }
    void LettersMoved() { SetDirty(); }
    mutable TextLayout layout_;
    Held<Texture> picture_; // the texture that its mesh fits
};

} // namespace engine
