// The usual text of the interface. Its letters are distance fields: sharp at any size, and its material can thicken
// them, line them and give them a shadow.
#pragma once
#include "engine/text/TextGraphic.h"

namespace engine {

class TextMesh : public TextGraphic {
public:
    // A material of this text alone, made at the first call as a copy of the one it is drawn with. From then on it is
    // drawn with it, until it is given another.
    Held<Material> OwnMaterial();
    Held<Material> DrawMaterial() const override;
    void BuildMesh(Mesh& mesh) override;

private:
    Held<Material> own_, ownOf_;
};

} // namespace engine
