// A solid box along an object's own axes, and rays that hit such boxes. Pointers ignore them; for pointers there is
// BoxCollider2D.
#pragma once
#include "engine/base/Rect.h"
#include "engine/object/Component.h"

#include <limits>
#include <vector>

namespace engine {

class BoxCollider : public Component {
public:
    Vector3 center, size{1, 1, 1};
    bool isTrigger = false; // it only marks a space; rays hit it all the same

    Box Bounds() const; // encloses it, along the world's axes
};

struct Hit3D {
    Ref<BoxCollider> collider;
    Vector3 point, normal; // where the ray enters, and the direction that this side faces
    float distance = 0;
};

// The enabled boxes on the layers of the mask that a ray enters, nearest first. A box that it begins in doesn't count.
std::vector<Hit3D> CastRay(Vector3 origin, Vector3 direction, int mask = -1,
                           float reach = std::numeric_limits<float>::infinity());

// Which layers collide with each other, for callers that build a mask from it. By default all do.
void SetLayersCollide(int layer, int other, bool collide);
bool LayersCollide(int layer, int other);

} // namespace engine
