// Keeps the colours of the text on the same object readable, its own and those of its markup. Pure red or magenta
// glares on a dark background, and yellow is lost on paper; paler or darker, each is still recognisable. Put it before
// an `Outline`, which it then leaves alone.
#pragma once
#include "engine/object/Component.h"
#include "engine/ui/MeshEffect.h"

namespace engine {

class Tones : public Component, public MeshEffect {
public:
    float saturation = 1, brightness = 1; // upper limits for a colour, 0 to 1

    void ChangeMesh(Mesh& mesh) override;
};

} // namespace engine
