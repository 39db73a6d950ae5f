// Clips everything below its object: drawing to the shape of the graphic beside it, taps to the rectangle.
#pragma once
#include "engine/object/Component.h"

namespace engine {

class Mask : public Component {
public:
    bool showGraphic = true; // off: the graphic beside it only gives the shape

    void SetShowGraphic(bool value);

    void OnEnable() override;
    void OnDisable() override { OnEnable(); }
    void OnSettings() override { OnEnable(); }
};

} // namespace engine
