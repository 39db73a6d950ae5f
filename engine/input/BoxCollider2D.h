// A rectangle in an object's own x and y that rays and pointers hit. For pointers, a camera with a ColliderTester
// beside it must also see it.
#pragma once
#include "engine/base/Vector.h"
#include "engine/object/Component.h"

#include <vector>

namespace engine {

class Camera;
struct Ray;

class BoxCollider2D : public Component {
public:
    Vector2 size{1, 1}, offset;

    void OnEnable() override;
    void OnDisable() override;
};

class ColliderTester : public Component {};

struct Hit2D {
    Ref<BoxCollider2D> collider;
    float distance = 0; // 0 when the ray begins inside
};

// All colliders that a ray hits in the plane of x and y, nearest first. Without a direction, those that contain its
// origin.
std::vector<Hit2D> CastRay2D(Vector2 origin, Vector2 direction);
// Casts by the ray's x and y; its z only decides the order. Finds what is under a screen point if the camera looks
// straight at the board.
std::vector<Hit2D> CastRay2D(const Ray& ray);

// What is under a screen point, topmost first: the last camera's first, then the nearest. A camera's near and far
// planes exclude nothing.
struct SeenCollider {
    BoxCollider2D* collider;
    Camera* camera;
};
std::vector<SeenCollider> CollidersAt(Vector2 screenPoint);

} // namespace engine
