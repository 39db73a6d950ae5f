// A solid box in an object's own three axes, and rays through the space of such boxes. Pointers don't find them; they
// find a BoxCollider2D.
#pragma once
#include "engine/base/Rect.h"
#include "engine/object/Component.h"

#include <limits>
#include <vector>

namespace engine {

class BoxCollider : public Component {
public:
    Vector3 center, size{1, 1, 1};
    bool isTrigger = false; // it marks a space; rays meet it all the same

    Box Bounds() const; // around it, along the world's axes
};

struct Hit3D {
    Ref<BoxCollider> collider;
    Vector3 point, normal; // where the ray enters, and the way that this side faces
    float distance = 0;
};

// The enabled boxes on the layers of the mask that a ray enters, nearest first. One that it begins in is not met.
std::vector<Hit3D> CastRay(Vector3 origin, Vector3 direction, int mask = -1,
                           float reach = std::numeric_limits<float>::infinity());

// Which layers concern each other, for those who make a mask of it. At the start all do.
void SetLayersCollide(int layer, int other, bool collide);
bool LayersCollide(int layer, int other);

} // namespace engine
