// Plain text. Its mesh has one quad for each UTF-16 unit of the text in order, tags included, so that derived classes
// and mesh effects find the place of each character. Corners are in the order top-left, top-right, bottom-right,
// bottom-left. A tag like <quad name=star size=30 width=1.5 /> leaves space for a picture: its box is the quad of the
// tag's first character. Derived classes may override `Shown` to lay out a different text.
#pragma once
#include "engine/text/TextGraphic.h"

namespace engine {

class Text : public TextGraphic {
public:
    Held<Material> DrawMaterial() const override;
    void BuildMesh(Mesh& mesh) override;

protected:
    bool HasBoxes() const override { return true; }
};

} // namespace engine
