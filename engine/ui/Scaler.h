// Sizes a root canvas so that the reference resolution always fits. A wider or taller screen gives more units, never
// fewer: 1024 x 768 pixels become 1334 x 1000.5 units.
#pragma once
#include "engine/base/Vector.h"
#include "engine/object/Component.h"

namespace engine {

class Scaler : public Component {
public:
    Vector2 reference{1334, 750};

    float Factor(Vector2 pixels) const; // pixels per unit

    void OnEnable() override;
    void OnDisable() override { OnEnable(); }
    void OnSettings() override { OnEnable(); }
};

} // namespace engine
