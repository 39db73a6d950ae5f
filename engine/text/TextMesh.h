// The standard text of the interface. Its letters are distance fields: they are sharp at any size, and its material can
// thicken them, outline them and give them a shadow.
#pragma once
#include "engine/text/TextGraphic.h"

namespace engine {

class TextMesh : public TextGraphic {
public:
    // A material for this text alone: the first call copies the current one and uses the copy from then on, until
    // another is set.
    Held<Material> OwnMaterial();
    Held<Material> DrawMaterial() const override;
    void BuildMesh(Mesh& mesh) override;

private:
    Held<Material> own_, ownOf_;
};

} // namespace engine
