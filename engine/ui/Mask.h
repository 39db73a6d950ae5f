// Clips what lies below its object, in picture and taps: to the shape of the graphic beside it when drawn, to the
// rectangle for taps.
#pragma once
#include "engine/object/Component.h"

namespace engine {

class Mask : public Component {
public:
    bool showGraphic = true; // off: the graphic beside it is only the shape

    void SetShowGraphic(bool value);

    void OnEnable() override;
    void OnDisable() override { OnEnable(); }
    void OnSettings() override { OnEnable(); }
};

} // namespace engine
