#include "game/framework/base/TolvanExtensions.h"

#include "game/assets/loading/AssetInfoManager.h"
#include "game/config/LanguageType.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/ShopRows.h"
#include "game/facade/Tol.h"
#include "game/framework/base/MissingComponent.h"
#include "game/net/wire/Enumerations.h"

#include "engine/object/Layers.h"
#include "engine/object/Scene.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Display.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Taps.h"

// ---- objects

void TolvanExtensions::SetActiveCheck(const Ref<SceneObject>& object, bool _isActive) {
    HOOK(object, _isActive);
    if (object && object->Active() != _isActive) object->SetActive(_isActive);
}

void TolvanExtensions::TellNoComponent(const SceneObject& object, const std::type_info& type) {
    LogMissingComponent(object, type);
}

Ref<SceneObject> TolvanExtensions::GetSelfChild(SceneObject& parent, const std::string& name, bool isShowError) {
    HOOK_RETURN(parent, name, isShowError);
    SceneObject* found = parent.FindInTree(name);
    if (!found && isShowError) engine::LogError("{0}  child {1} is not find", parent.Name(), name);
    return found;
}

void TolvanExtensions::SetChildLayer(SceneObject& object, const std::string& layer) {
    HOOK(object, layer);
    for (SceneObject* one : object.Tree()) one->SetLayer(engine::LayerOf(layer));
}

void TolvanExtensions::CanvasSort(SceneObject& object, int order) {
    HOOK(object, order);
    auto& canvas = object.GetOrAdd<engine::Canvas>();
    canvas.SetOverrideSorting(true);
    canvas.SetOrder(order);
    object.GetOrAdd<engine::TapTester>();
}

std::string TolvanExtensions::ResNameByLanguage(const std::string& name) {
    HOOK_RETURN(name);
    size_t end = name.find("__");
    if (end == name.npos) return name;
    std::string stem = name.substr(0, end + 2);
    std::string resolved = stem + std::string(engine::NameOfValue(Tol::inst().language));
    return AssetInfoManager::Instance()->IsHaveAsset(resolved) ? resolved : stem + "cn";
}

// ---- the screen

float TolvanExtensions::GetScaleOrthographicSize(Ref<engine::Camera> camera) {
    HOOK_RETURN(camera);
    constexpr float reference = 1.7786666f, size = 3.75f;
    const Vector2 screen = engine::Display::Size();
    const float aspect = screen.x / screen.y;
    return aspect > reference ? size : reference / aspect * size;
}

void TolvanExtensions::GetWebViewMargin(const engine::Rect& rect, float& left, float& right, float& top,
                                        float& bottom) {
    using engine::hook::Out;
    HOOK(rect, Out(left), Out(right), Out(top), Out(bottom));
    const Vector2 screen = engine::Display::Size();
    left = rect.x;
    top = rect.y;
    right = screen.x - left - rect.width;
    bottom = screen.y - top - rect.height;
}

bool TolvanExtensions::CurrentUISence() {
    HOOK_RETURN();
    return engine::Scene::Active().Name() == Tol::UISence;
}

// ---- products and items

bool TolvanExtensions::isBoxItem(const ItemData& item) {
    HOOK_RETURN(item);
    using Tolvan::W5::Common::ItemType;
    const auto type = ItemType(item.type);
    return type == ItemType::Usable || type == ItemType::Box || type == ItemType::ClownBox;
}

std::string TolvanExtensions::ProductIdentifier(const RechargeData& row) {
    HOOK_RETURN(row);
    return row.GoogleProductId;
}
