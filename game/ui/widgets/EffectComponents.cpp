#include "game/ui/widgets/EffectComponents.h"

#include "engine/object/Time.h"
#include "engine/picture/Display.h"
#include "engine/picture/Renderer.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/ui/stack/GUIScreenManager.h"

CLASS(ParticleOrderMono, Base<BaseMono>, KEEPS(ParticleOrderMono, renderOrder, m_meshRenderers),
      Call<&ParticleOrderMono::SortingOrder>);
CLASS(UVStepper, Base<Component>, KEEPS(UVStepper, m_material, m_timer, m_originalTexOffset), Member<&UVStepper::step>,
      Member<&UVStepper::interval>, Member<&UVStepper::useRealTime>, Member<&UVStepper::wrap>,
      Member<&UVStepper::materialIndex>, Member<&UVStepper::overrideMeshRenderer>);
CLASS(ParticleFixByScreen, Base<Component>, KEEPS(ParticleFixByScreen, m_firstPos, currentY),
      Member<&ParticleFixByScreen::defaultY>);
CLASS(DoFadeAnimation, Base<Component>, KEEPS(DoFadeAnimation, pic));
CLASS(CCCurveAni, Base<Component>, Member<&CCCurveAni::OnlyCurve_One>);
CLASS(AnimatePartialLine, Base<Component>, Member<&AnimatePartialLine::segments>,
      Member<&AnimatePartialLine::visibleLineSegments>, Member<&AnimatePartialLine::speed>,
      Member<&AnimatePartialLine::AddiveSegmentForShow>, Member<&AnimatePartialLine::Splines>,
      Member<&AnimatePartialLine::startIndex>, Member<&AnimatePartialLine::endIndex>,
      Member<&AnimatePartialLine::lineTex>, Member<&AnimatePartialLine::backTex>, Member<&AnimatePartialLine::frontTex>,
      Member<&AnimatePartialLine::LineWidth>, Member<&AnimatePartialLine::EndCapName>,
      Member<&AnimatePartialLine::TargetHeight>);

// ---- order

void ParticleOrderMono::Init() {
    HOOK(this);
    known_ = true;
    m_meshRenderers.clear();
    renderOrder.clear();
    for (auto* renderer : Owner().GetAllInChildren<engine::Renderer>(true)) {
        m_meshRenderers.push_back(renderer);
        renderOrder[renderer] = renderer->order;
    }
}

void ParticleOrderMono::SortingOrder(int _order) {
    HOOK(this, _order);
    if (!known_) Init();
    for (auto& [renderer, own] : renderOrder)
        if (renderer) renderer->order = _order + own;
}

// ---- textures that move

void UVStepper::InitMaterial() {
    auto* renderer = overrideMeshRenderer ? overrideMeshRenderer.get() : Owner().Get<engine::Renderer>();
    if (!renderer) return;
    auto& materials = renderer->materials;
    if (materialIndex > 0 && materialIndex < int(materials.size())) {
        auto& shared = materials[size_t(materialIndex)];
        shared = (shared ? shared : engine::Material::DefaultUI())->Copy(); // so that others stand still
        m_material = shared;
    } else
        m_material = renderer->OwnMaterial();
    m_originalTexOffset = m_material->MainOffset();
}

void UVStepper::OnDisable() {
    if (m_material) m_material->SetMainOffset(m_originalTexOffset);
}

void UVStepper::Update() {
    if (!m_material) return;
    m_timer += useRealTime ? engine::Time::RealDelta() : engine::Time::Delta();
    if (m_timer <= interval) return;
    m_timer -= interval;
    Vector2 offset = m_material->MainOffset() + step;
    if (wrap)
        for (float* part : {&offset.x, &offset.y}) *part = *part > 1 ? 0 : *part < 0 ? 1 : *part;
    m_material->SetMainOffset(offset);
}

// ---- depth by the screen

void ParticleFixByScreen::Start() {
    HOOK(this);
    m_firstPos = GetTransform().LocalPosition();
    currentY = defaultY;
}

void ParticleFixByScreen::Update() {
    HOOK(this);
    if (GetCurrentY()) Fix();
}

bool ParticleFixByScreen::GetCurrentY() {
    HOOK_RETURN(this);
    auto& root = TolvanEngine::GUIScreenManager::RootCanvas();
    if (!root) return false;
    const float height = root->Owner().Rect()->Size().y;
    return std::exchange(currentY, height) != height;
}

void ParticleFixByScreen::Fix() {
    HOOK(this);
    GetTransform().SetLocalPosition(m_firstPos + Vector3(0, 0, defaultY - currentY));
}

// ---- pictures and lines

void DoFadeAnimation::Start() {
    pic = Owner().Get<engine::Image>();
    if (pic) engine::Tween::Alpha(*pic, 0, 1).BackAndForth();
}

std::vector<std::string>& AnimatePartialLine::EndCapNames() {
    static PerGame<std::vector<std::string>> names;
    return *names;
}

int AnimatePartialLine::ScaleLineWidth() const {
    return int(engine::Display::Size().y / TargetHeight * float(LineWidth));
}
