// What the screens are drawn on: the root canvas, one canvas for each layer, and the sheet that blocks taps.
#include "engine/content/Template.h"
#include "engine/input/EventSystem.h"
#include "engine/object/Layers.h"
#include "engine/picture/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Scaler.h"
#include "engine/ui/Taps.h"
#include "game/facade/Tol.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "game/ui/stack/GUIScreen_Overlay.h"

namespace TolvanEngine {

void GUIScreenManager::OnCreate() {
    HOOK(this);
    SingletonBehaviour::OnCreate();
    if (!IsCurrentSingleton()) return;
    AsyncLoad_Delegate() = [](std::string name, Action<Ref<SceneObject>> loaded) {
        Tol::inst().GUIResLoadASync(name, std::move(loaded));
    };
    Init();
}

void GUIScreenManager::Init() {
    HOOK(this);
    _InitRoot();
    _InitSubCanvas();
    _InitEmptyOverlay();
}

// ---- canvases

Ref<engine::Canvas>& GUIScreenManager::RootCanvas() {
    static PerGame<Ref<engine::Canvas>> root;
    return *root;
}

Ref<engine::Camera> GUIScreenManager::GUI_Camera() const {
    HOOK_RETURN(this);
    return RootCanvas() ? RootCanvas()->camera : nullptr;
}

// Makes `place` a child of `parent`, without any offset.
static void Reset(Transform& place, Transform& parent) {
    place.SetParent(&parent, false);
    place.SetLocalPosition({0, 0, 0});
    place.SetLocalRotation({});
    place.SetLocalScale({1, 1, 1});
}

void GUIScreenManager::_InitRoot() {
    HOOK(this);
    auto* canvas = Owner().GetInChildren<engine::Canvas>();
    RootCanvas() = canvas ? &canvas->Root() : &CreateRootCanvas();
    if (!canvas) Reset(RootCanvas()->GetTransform(), GetTransform());
}

engine::Canvas& GUIScreenManager::CreateRootCanvas() {
    HOOK_RETURN();
    SceneObject& root = SceneObject::MakeUI(RootCanvasName);
    root.SetLayer(engine::LayerUI);
    auto& canvas = root.Add<engine::Canvas>();
    root.Add<engine::Scaler>().reference = UIScreenSize;
    return canvas;
}

void GUIScreenManager::_InitSubCanvas() {
    HOOK(this);
    if (!m_LayerTransforms.empty()) return;
    for (auto& [name, value] : engine::MembersOf<GUILayerType>) {
        const auto layer = GUILayerType(value);
        engine::Canvas& canvas = CreateSubCanvasForRoot(*RootCanvas(), GetLayerSortingOrder(layer));
        canvas.Owner().SetName(std::string(name));
        Reset(canvas.GetTransform(), RootCanvas()->GetTransform());
        m_LayerTransforms[layer] = &canvas.GetTransform();
    }
}

engine::Canvas& GUIScreenManager::CreateSubCanvasForRoot(engine::Canvas& root, int sort) {
    HOOK_RETURN(root, sort);
    const std::string name = std::to_string(sort);
    if (SceneObject* there = root.Owner().Find(name)) return *there->Get<engine::Canvas>();
    SceneObject& object = SceneObject::MakeUI(name, &root.Owner());
    auto& canvas = object.Add<engine::Canvas>();
    object.SetLayer(engine::LayerUI);
    object.Rect()->SetSize(UIScreenSize);
    canvas.SetOverrideSorting(true);
    canvas.SetOrder(sort);
    object.Add<engine::TapTester>();
    return canvas;
}

engine::EventSystem& GUIScreenManager::CreateUIEventSystem() {
    HOOK_RETURN();
    if (auto* present = engine::EventSystem::Current()) return *present;
    SceneObject& object = SceneObject::Make("EventSystem");
    object.SetLayer(engine::LayerUI);
    return object.Add<engine::EventSystem>();
}

void GUIScreenManager::ChangeScreenParent(GUIScreen& screen) {
    HOOK(this, screen);
    ChangeScreenParent(screen, screen.LayerType());
}

void GUIScreenManager::ChangeScreenParent(GUIScreen& screen, GUILayerType layer) {
    HOOK(this, screen, layer);
    Transform& place = screen.GetTransform();
    if (Transform* canvas = m_LayerTransforms[layer].get(); place.Parent() != canvas) {
        place.SetParent(canvas, false);
        screen.onGUILayerTypeChanged(layer);
    }
    place.SetAsLast();
}

// ---- the overlay

void GUIScreenManager::_InitEmptyOverlay() {
    HOOK(this);
    const char* name = "GUIScreen_EmptyOverlay";
    auto found = engine::Assets::Load<engine::Template>(name);
    if (!found || !found->Root().Get<GUIScreen_Overlay>())
        return engine::LogError("Couldn't found : {0}In Resources", name);
    m_OverlayEmpty = found->Copy(&m_LayerTransforms[GUILayerType::Overlay]->Owner()).Get<GUIScreen_Overlay>();
    CheckOverlay();
}

void GUIScreenManager::_ShowEmptyOverlay() {
    HOOK(this);
    ++OverlayCount;
    CheckOverlay();
}

void GUIScreenManager::_HideEmptyOverlay() {
    HOOK(this);
    if (OverlayCount <= 0) return;
    --OverlayCount;
    CheckOverlay();
}

void GUIScreenManager::CheckOverlay() {
    HOOK(this);
    if (!m_OverlayEmpty) return;
    if (OverlayCount > 0) m_OverlayEmpty->GetTransform().SetAsLast();
    m_OverlayEmpty->BlockRaycast(OverlayCount > 0);
}

} // namespace TolvanEngine
