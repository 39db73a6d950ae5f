// Sprites by name, and what is drawn in front of what. A sprite appears when it is loaded, unless another has been
// asked for meanwhile.
#include "engine/picture/SpriteRenderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/assets/bundles/AssetCount.h"
#include "game/assets/loading/AssetHolder.h"
#include "game/assets/loading/LoadEvent.h"
#include "game/assets/loading/ResManager.h"
#include "game/facade/Tol.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/ui/kit/BaseNode.h"
#include "game/ui/stack/GUIScreen.h"

using engine::Image;
using engine::Sprite;
using engine::SpriteRenderer;

// Only the latest request for a target is completed.
static void Load(const std::string& name, const Component& target, Action<Ptr<LoadEvent>> loaded,
                 const TolvanExtensions::LoadDelegate& complete, Value::List param = {}) {
    Tol::inst().CreateManagers(); // some screens open before the start is finished
    auto event = engine::New<LoadEvent>(std::move(param));
    event->ParamSet(std::move(loaded), &target, complete, true);
    Tol::inst().resManager->LoadRes(name, event, LoadingPriority::MIDDLE);
}

// The loaded sprite, if it is still the one that the object waits for.
static Sprite* Wanted(const LoadEvent& event, SceneObject& object) {
    auto* sprite = dynamic_cast<Sprite*>(event.m_AssetHolder->asset.get());
    return sprite && sprite->name == Tol::AssetCount(object).m_readyAssetName ? sprite : nullptr;
}

static void Complete(LoadEvent& event, const Ref<Component>& target) {
    if (target) event.Complete(&target->Owner());
}

void TolvanExtensions::SetSprite(SpriteRenderer& renderer, const std::string& name, LoadDelegate loadDelegate) {
    HOOK(renderer, name, loadDelegate);
    if (name.empty())
        engine::LogError("{0} SetSprite _name is null", renderer.Name());
    else {
        const std::string resolved = ResNameByLanguage(name);
        Tol::AssetCount(renderer.Owner()).m_readyAssetName = resolved;
        if (!renderer.sprite || renderer.sprite->name != resolved) {
            if (renderer.color.a == 1 && !renderer.sprite) renderer.color.a = AssetCount::Unseen;
            return Load(resolved, renderer, &SpriteRendererComplete, loadDelegate);
        }
    }
    loadDelegate(&renderer.Owner(), {});
}

void TolvanExtensions::SetSprite(Image& image, const std::string& name, LoadDelegate loadDelegate, float _scale,
                                 bool isWait) {
    HOOK(image, name, loadDelegate, _scale, isWait);
    if (name.empty())
        engine::LogError("{0}  SetSprite _name is null", image.Name());
    else {
        const std::string resolved = ResNameByLanguage(name);
        // Set even if the sprite is already shown, because another one may be loading.
        Tol::AssetCount(image.Owner()).m_readyAssetName = resolved;
        if (!image.sprite || image.sprite->name != resolved) {
            if (image.color.a == 1 && !image.sprite) image.SetColor(image.color.WithAlpha(AssetCount::Unseen));
            return Load(resolved, image, &ImageComplete, loadDelegate, {_scale, isWait});
        }
    }
    loadDelegate(&image.Owner(), {});
}

void TolvanExtensions::SpriteRendererComplete(Ptr<LoadEvent> event) {
    HOOK(event);
    auto renderer = event->GetInst<SpriteRenderer>();
    try {
        if (auto* sprite = renderer ? Wanted(*event, renderer->Owner()) : nullptr) {
            renderer->sprite = sprite;
            Tol::AssetCount(renderer->Owner()).UseAsset(event->m_AssetHolder);
            if (renderer->color.a == AssetCount::Unseen) renderer->color.a = 1;
        }
    } catch (const std::exception& error) {
        engine::LogError("{0}  ex: {1}", event->m_AssetHolder->AssetName, error.what());
    }
    Complete(*event, renderer);
}

void TolvanExtensions::ImageComplete(Ptr<LoadEvent> event) {
    HOOK(event);
    auto image = event->GetInst<Image>();
    try {
        if (auto* sprite = image && event->m_param.size() >= 2 ? Wanted(*event, image->Owner()) : nullptr) {
            auto& counter = Tol::AssetCount(image->Owner());
            if (event->m_param[1].To<bool>())
                counter.WaitAssetHorder(event->m_AssetHolder);
            else {
                image->SetSprite(sprite);
                counter.UseAsset(event->m_AssetHolder);
                const float scale = event->m_param[0].To<float>();
                if (scale == 1)
                    image->SetNativeSize();
                else if (scale != 0)
                    image->Rect().SetSize(sprite->Size() * scale); // its texture may contain other sprites
                if (image->color.a == AssetCount::Unseen) image->SetColor(image->color.WithAlpha(1));
            }
        }
    } catch (const std::exception& error) {
        engine::LogError("{0} ex: {1}", event->m_AssetHolder->AssetName, error.what());
    }
    Complete(*event, image);
}

void TolvanExtensions::ShowStar(BaseNode& node, int star) {
    HOOK(node, star);
    for (int p = 1; p <= 6; ++p) {
        UINode* widget = node.GetUINode(Append("spr_star_{0}", {p}));
        if (!widget) continue;
        SetActiveCheck(widget->SceneObject(), star >= p);
        if (auto image = widget->Image())
            SetSprite(*image, star >= 7 && p <= star - 6 ? "common_star_2" : "common_star_1");
    }
}

int TolvanExtensions::GetCanvaOrder(const SceneObject& object) {
    HOOK_RETURN(object);
    if (auto* canvas = object.Get<engine::Canvas>()) return canvas->order;
    if (auto* renderer = object.Get<engine::Renderer>()) return renderer->order;
    if (auto* screen = object.Get<TolvanEngine::GUIScreen>()) return screen->LayerSortingOrder();
    engine::LogError("{0} get sortingOrder fail", object.Name());
    return 0;
}
