// A light. It lights meshes that have normals, vertex by vertex, and points along its own +z if it has a direction.
// Sprites, figures and widgets are never lit, and nothing casts a shadow.
#pragma once
#include "engine/base/Color.h"
#include "engine/base/Enumeration.h"
#include "engine/base/Vector.h"
#include "engine/object/Component.h"

#include <vector>

namespace engine {

ENUMERATION(LightKind, int, Spot, Directional, Point);
ENUMERATION(LightShadows, int, None, Hard, Soft);

class Light : public Component {
public:
    LightKind kind = LightKind::Point;
    LightShadows shadows = LightShadows::None;
    Color color = Color::White;
    float intensity = 1, range = 10, spotAngle = 30;
    int mask = -1; // bits of the layers that it lights

    static std::vector<const Light*> On(int layer);      // the active ones that light it
    Color Reaching(Vector3 point, Vector3 normal) const; // the light on a surface there with that normal

    void OnEnable() override;
    void OnDisable() override;
};

} // namespace engine
