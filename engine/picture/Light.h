// A light. It shines on meshes that have normals, corner by corner, and along +z of its place where it has a direction.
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
    int mask = -1; // bits of the layers that it shines on

    static std::vector<const Light*> On(int layer);      // the active ones that shine on it
    Color Reaching(Vector3 point, Vector3 normal) const; // a surface there, which faces that way

    void OnEnable() override;
    void OnDisable() override;
};

} // namespace engine
