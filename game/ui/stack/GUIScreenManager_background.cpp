// The background of all screens.
#include "engine/ui/Image.h"
#include "game/assets/bundles/AssetCount.h"
#include "game/assets/loading/AssetHolder.h"
#include "game/facade/Tol.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/ui/stack/GUIScreenManager.h"

#include "engine/ui/Canvas.h"

using engine::Image;

namespace TolvanEngine {

namespace {
struct Background {
    Ref<SceneObject> picture, mask, black;
    Ref<SceneObject> effect, waitingEffect;
};
Background& Now() {
    static PerGame<Background> background;
    return *background;
}
Ref<SceneObject> Found(Ref<SceneObject>& known, const char* name) {
    if (!known && GUIScreenManager::RootCanvas()) known = GUIScreenManager::RootCanvas()->Owner().FindInTree(name);
    return known;
}
Ref<Image> ImageOf(const Ref<SceneObject>& object) { return object ? object->Get<Image>() : nullptr; }
} // namespace

Ref<Image> GUIScreenManager::BGSprite() {
    HOOK_RETURN();
    return ImageOf(Found(Now().picture, "ui_GameBackgroud"));
}
Ref<Image> GUIScreenManager::BGMask() {
    HOOK_RETURN();
    return ImageOf(Found(Now().mask, "ui_GameBackgoud_mask"));
}
Ref<SceneObject> GUIScreenManager::BlackMask() {
    HOOK_RETURN();
    return Found(Now().black, "BlackMask");
}

// When one screen closes and the next one opens, the screen below is uncovered for a moment and asks for its own
// background. So only the last request counts, even if it is for the background that is already shown.

// ---- the picture. A name may stand for one in each language, so pictures are compared by their resolved names.

void GUIScreenManager::SetBGSprite(const std::string& resname, Action<> Complete) {
    HOOK(resname, Complete);
    auto picture = BGSprite();
    if (!picture || resname.empty() || resname == BACKGROUND_NONE) return;
    if (const std::string resolved = TolvanExtensions::ResNameByLanguage(resname);
        picture->sprite && picture->sprite->name == resolved) {
        Tol::AssetCount(picture->Owner()).m_readyAssetName = resolved;
        return;
    }
    TolvanExtensions::SetSprite(
        *picture, resname, [Complete](Ref<SceneObject>, const Value::List&) { Complete(); }, 0, true);
}

void GUIScreenManager::ShowBGSprite(const std::string& backgroundName) {
    HOOK(backgroundName);
    auto picture = BGSprite();
    if (!picture) return;
    picture->SetEnabled(backgroundName != BACKGROUND_NONE);
    if (backgroundName == BACKGROUND_NONE) return;
    auto& tracker = Tol::AssetCount(picture->Owner());
    const std::string resolved = TolvanExtensions::ResNameByLanguage(backgroundName);
    const auto& held = tracker.m_waitHolder;
    if (tracker.m_readyAssetName == resolved && held && held->asset && held->asset->name == resolved)
        tracker.UseAsset(nullptr);
}

void GUIScreenManager::SetBGSpriteVisible(bool isVisible) {
    HOOK(isVisible);
    if (auto picture = BGSprite()) picture->Owner().SetActive(isVisible);
}

// ---- the effect

void GUIScreenManager::SetBGEff(const std::string& resname, Action<> Complete) {
    HOOK(resname, Complete);
    if (resname.empty()) return;
    if (Now().effect && Now().effect->Name() == resname) return SetEffBG(*std::exchange(Now().effect, nullptr));
    Tol::inst().AddChild(resname, nullptr, [resname, Complete](Ref<SceneObject> effect, const Value::List&) {
        effect->SetName(resname);
        effect->KeepOverScenes();
        SetEffBG(*effect);
        effect->SetActive(false);
        Complete();
    });
}

void GUIScreenManager::SetEffBG(SceneObject& effObject) {
    HOOK(effObject);
    Destroy(Now().waitingEffect.get());
    Now().waitingEffect = &effObject;
}

void GUIScreenManager::SetBGEffBGVisible(bool isVisible) {
    HOOK(isVisible);
    Background& now = Now();
    if (!isVisible || now.waitingEffect) Destroy(std::exchange(now.effect, nullptr).get());
    if (!isVisible && now.waitingEffect) now.waitingEffect->SetActive(false);
    if (!isVisible) return;
    if (now.waitingEffect) now.effect = std::exchange(now.waitingEffect, nullptr);
    if (now.effect) now.effect->SetActive(true);
}

// ---- tint and black

void GUIScreenManager::SetBGMask(engine::Color mask) {
    HOOK(mask);
    auto tint = BGMask();
    if (!tint) return;
    tint->SetColor(mask);
    tint->SetEnabled(mask.a != 0);
}

void GUIScreenManager::SetGUIBlackMask(bool visible) {
    HOOK(visible);
    if (auto black = BlackMask()) black->SetActive(visible);
}

} // namespace TolvanEngine
