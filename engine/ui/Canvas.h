// The surface that widgets are drawn on. The topmost one is the root canvas: it covers the screen, or is placed in
// front of a camera or in the world. Canvases below it are drawn as part of it, except those that override sorting:
// they have an order of their own among the camera's other canvases and renderers.
#pragma once
#include "engine/base/Enumeration.h"
#include "engine/base/Vector.h"
#include "engine/object/Component.h"
#include "engine/picture/Drawing.h"

#include <memory>
#include <vector>

namespace engine {

class Camera;
class CanvasPicture;
class UIRect;
struct Ray;

ENUMERATION(CanvasMode, int, Overlay, ByCamera, InWorld); // an overlay's units are the screen's pixels

class Canvas : public Component, public Drawable {
public:
    // Orders of what is drawn over all screens of a game, from back to front.
    static constexpr int MovieOrder = 29'000;
    static constexpr int AboveMovieOrder = 30'000; // texts on top of all, open lists and immediate drawing
    static constexpr int PageOrder = 32'000;       // a web page

    CanvasMode mode = CanvasMode::Overlay;
    Ref<Camera> camera;        // for ByCamera; null makes it an overlay
    float planeDistance = 100; // from that camera
    bool overrideSorting = false;
    int order = 0;     // sorting order; for a nested canvas only if it overrides sorting
    int drawLayer = 0; // id of the sorting layer

    void SetMode(CanvasMode value);
    void SetCamera(Camera* value);
    void SetOverrideSorting(bool value);
    void SetOrder(int value);

    bool IsRoot() const;
    Canvas& Root() const;       // itself, if none is above
    bool IsOverlay() const;     // drawn over everything, world units are pixels
    Camera* ViewCamera() const; // the one for converting screen points; null for an overlay
    float ScaleFactor() const;  // pixels per unit, from the root's scaler
    Vector2 PixelSize() const;  // of the surface it fills
    void Fit();                 // takes the size of the screen or the camera; layout calls it each frame

    // The point on the plane of `rect` under a screen point, in the rectangle's own space; false if there is none.
    static bool ScreenToLocal(const UIRect& rect, Vector2 screenPoint, Vector2& local);
    static bool RayToLocal(const UIRect& rect, const Ray& ray, Vector2& local);
    static Vector2 WorldToScreen(const UIRect& rect, Vector3 worldPoint);

    static const std::vector<Canvas*>& All(); // active ones
    bool DrawsItself() const;                 // a root, or one with its own order; others are drawn by the one above
    CanvasPicture& Picture() const { return *picture_; }

    void Draw(Drawing& drawing) override;

    Canvas();
    ~Canvas() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnSettings() override;
    void OnParentChanged() override { OnSettings(); }

private:
    struct Place; // where its rectangle was before it became a root
    void TakeBackPlace();
    std::unique_ptr<CanvasPicture> picture_;
    std::unique_ptr<Place> place_;
};

} // namespace engine
