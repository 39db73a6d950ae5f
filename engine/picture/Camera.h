// Looks at the scene along its own +z and draws the layers in its mask, in order of depth with other cameras.
// Screen points are pixels from the bottom-left corner.
#pragma once
#include "engine/base/Color.h"
#include "engine/base/Enumeration.h"
#include "engine/base/Matrix4.h"
#include "engine/base/Rect.h"
#include "engine/object/Component.h"
#include "engine/picture/Texture.h"

namespace engine {

class Material;

struct Ray {
    Vector3 origin, direction;
    Vector3 At(float distance) const { return origin + direction * distance; }
};

// What a camera does before it draws: fills its view with the background, or keeps what others have drawn there.
ENUMERATION(Clearing, uint8_t, SolidColor, DepthOnly);

class Camera : public Component {
public:
    using enum Clearing;

    bool orthographic = true;
    float size = 5;                // half the height of the view, if orthographic
    float fieldOfView = 60;        // vertical, in degrees, if not orthographic
    float near = 0.3f, far = 1000; // nothing nearer or farther is drawn; `near` may be behind an orthographic camera
    int mask = -1;                 // bits of the layers it draws
    float depth = 0;               // lower ones draw first
    Rect viewport{0, 0, 1, 1};
    Clearing clearing = SolidColor;
    Color background{0.19f, 0.3f, 0.47f, 0};
    Held<Texture> target; // null is the screen
    bool main = false;
    Held<Material> effect; // applied to its picture on the way to the target; usually null

    static Camera* Main();                    // the active one marked as main, or the first active one
    static const std::vector<Camera*>& All(); // active ones, in order of depth

    float Aspect() const;
    Vector2 TargetSize() const;                 // of the screen or the target texture
    Vector2 PixelSize() const;                  // of the viewport
    Vector3 WorldToScreen(Vector3 point) const; // z is the distance from the camera
    Vector3 ScreenToWorld(Vector3 point) const; // the point's z is the distance from the camera
    Ray ScreenRay(Vector2 point) const;
    Matrix4 View() const;
    Matrix4 Projection() const;
    bool Sees(int layer) const { return mask >> (layer & 31) & 1; }

    void OnEnable() override;
    void OnDisable() override;
};

} // namespace engine
