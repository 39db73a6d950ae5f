// A light's settings. All our materials are unlit, so it changes no picture; tools and scripts can make and read it.
#pragma once
#include "engine/base/Color.h"
#include "engine/base/Enumeration.h"
#include "engine/object/Component.h"

namespace engine {

ENUMERATION(LightKind, int, Spot, Directional, Point);
ENUMERATION(LightShadows, int, None, Hard, Soft);

class Light : public Component {
public:
    LightKind kind = LightKind::Point;
    LightShadows shadows = LightShadows::None;
    Color color = Color::White;
    float intensity = 1, range = 10, spotAngle = 30;
    int mask = -1; // bits of the layers that it shines on
};

} // namespace engine
