// Helpers for cameras and canvases: which layers a camera draws, on how much of the screen, and where a point in the
// world is on a canvas. Layers are given as a mask or by one name.
//
//   LayerCullingHide(*camera, LayerConst::Terrain);
//   mark.SetPosition(CalculatePositionFromTransformToRectTransform(canvas, unit.Position(), camera));
#pragma once
#include "game/Common.h"

namespace engine {
class Camera;
class Canvas;
} // namespace engine

namespace TolvanEngine::Extensions {

// ---- layers
struct LayerMask {
    int bits;
    LayerMask(int bits) : bits(bits) {}
    LayerMask(std::string_view layer); // an unknown name means the last layer
    LayerMask(const char* layer) : LayerMask(std::string_view(layer)) {}
};
void LayerCullingShow(engine::Camera& cam, LayerMask layers);
void LayerCullingHide(engine::Camera& cam, LayerMask layers);
void LayerCullingToggle(engine::Camera& cam, LayerMask layers);
bool LayerCullingIncludes(const engine::Camera& cam, LayerMask layers); // any of them
// Shows or hides the layers. Does nothing if they are to be shown and one of them already is.
void LayerCullingToggle(engine::Camera& cam, LayerMask layers, bool isOn);

// ---- the screen
engine::Rect GetScaleRect(float targetaspect = 16 / 9.0f); // the largest viewport of that ratio, with bars around it

// ---- points on a canvas, in world units. They are all zero for a canvas in world space.
Vector3 CalculatePositionFromTransformToRectTransform(const engine::Canvas& canvas, Vector3 position,
                                                      const engine::Camera& cam);
Vector3 CalculatePositionFromMouseToRectTransform(const engine::Canvas& canvas);
Vector3 CalculatePositionFromRectTransformToTransform(const engine::Canvas& canvas, Vector3 position,
                                                      const engine::Camera& cam);

// In pixels from the top-left corner of the screen, as native views want it.
engine::Rect GetScreenRect(const UIRect& rectTransform, const engine::Canvas& canvas);

} // namespace TolvanEngine::Extensions

namespace TolvanEngine {

// Keeps the whole width of the board in its camera's view, whatever the shape of the window.
class ScaleCamera : public Component {
public:
    Ref<engine::Camera> m_camera;
    int targetWidth = 1334, targetHeight = 750; // what the scene was drawn for; only tools read it
    float pixelsToUnits = 100;

    void OnCreate() override;
    void SetCameraSize();
    void LateUpdate() override;
};

} // namespace TolvanEngine
