// Mixes white into the glaring colours of the text on the same object, its own and those of its markup. A pure red or
// magenta is hard to read on dark ground; a lighter one is not, and is still the same colour. It belongs before an
// `Outline`, which it then leaves alone.
#pragma once
#include "engine/object/Component.h"
#include "engine/ui/MeshEffect.h"

namespace engine {

class Pastel : public Component, public MeshEffect {
public:
    float saturation = 0.6f; // the most that a colour keeps, 0 to 1

    void ChangeMesh(Mesh& mesh) override;
};

} // namespace engine
