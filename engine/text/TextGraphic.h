// What both kinds of text share, `TextMesh` and `Text`. Sizes can be asked at any moment, also before the first frame
// and without a picture: they are those of the text set a moment ago.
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
    Held<Font> font; // none shows nothing
    float size = 24;
    TextAlignment alignment = TextAlignment::TopLeft;
    bool wrap = true;             // at the width of its rectangle; what is too long or too high runs over its edge
    bool ellipsis = false;        // one line, without tags; what is too long for it ends in "…"
    bool rich = true;             // tags are markup, see RichText.h
    bool typed = false;           // by a player, letter after letter, so its lines stay where they are
    bool bold = false;            // all of it
    bool alignByGeometry = false; // each line by where its letters are drawn, without the room beside the outer ones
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
    float PreferredHeight() const; // wrapped at its present width
    float Preferred(Axis axis) const override;
    int LineCount() const;

    // Its text or looks have changed, or it was switched on.
    virtual void VerticesChanged() { SetDirty(); }

    Texture* MainTexture() const override { return picture_.get(); }
    Held<Material> DrawMaterial() const override;
    void OnEnable() override;
    void OnDisable() override;
    void OnSettings() override { Changed(); }

protected:
    static Held<Material> DefaultMaterial(); // of every text without one of its own

    // Letters as quads with their corners in the order top-left, top-right, bottom-right, bottom-left. With `everyUnit`
    // there is one for each UTF-16 unit of the text, empty for what draws nothing, and an empty one at the end.
    void BuildLetters(Mesh& mesh, std::string_view shown, bool everyUnit, Color tint);
    virtual std::string_view Shown() const { return text; } // what is laid out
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
    Held<Texture> picture_; // the one its mesh fits
};

} // namespace engine
