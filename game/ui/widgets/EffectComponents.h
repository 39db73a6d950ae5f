// Small components for effects and pictures of a scene.
#pragma once
#include "engine/base/Curve.h"
#include "game/framework/base/BaseMono.h"

namespace engine {
class Image;
class Material;
class Renderer;
class Texture;
} // namespace engine

// Draws all renderers below its object over a canvas. They keep their order among themselves.
class ParticleOrderMono : public BaseMono {
public:
    OrderedMap<Ref<engine::Renderer>, int> renderOrder; // as it was at first
    std::vector<Ref<engine::Renderer>> m_meshRenderers;

    void Init();
    void SortingOrder(int _order);

private:
    bool known_ = false;
};

// Moves the texture of a renderer by steps: flip books, conveyor belts.
class UVStepper : public Component {
public:
    Vector2 step{0.5f, 0};
    float interval = 0.5f;
    bool useRealTime = true, wrap = true;
    int materialIndex = 0;
    Ref<engine::Renderer> overrideMeshRenderer; // null: the one on its object
    Held<engine::Material> m_material;
    float m_timer = 0;
    Vector2 m_originalTexOffset;

    void InitMaterial();

    void Start() override { InitMaterial(); }
    void OnEnable() override { m_timer = 0; }
    void OnDisable() override;
    void Update() override;
};

// Keeps an effect's depth in step with the height of the interface, which depends on the screen.
class ParticleFixByScreen : public Component {
public:
    Vector3 m_firstPos;
    float currentY = 0, defaultY = 750;

    bool GetCurrentY(); // true if it has changed
    void Fix();

    void Start() override;
    void Update() override;
};

class DoFadeAnimation : public Component { // its image fades out and in again, without end
public:
    Ref<engine::Image> pic;
    void Start() override;
};

class CCCurveAni : public Component { // an easing curve for other components
public:
    engine::Curve OnlyCurve_One;
};

class AnimatePartialLine : public Component { // settings of a line of which only a part is drawn
public:
    int segments = 30, visibleLineSegments = 40;
    float speed = 30;
    int AddiveSegmentForShow = 10;
    std::vector<Vector3> Splines{{1, 1, 0}, {2, 2, 0}, {3, 2, 0}, {4, 1, 0}};
    float startIndex = 0, endIndex = 0;
    Held<engine::Texture> lineTex, backTex, frontTex;
    int LineWidth = 30;
    static std::vector<std::string>& EndCapNames();
    std::string EndCapName;
    float TargetHeight = 768;

    int ScaleLineWidth() const; // in pixels of this screen
};
