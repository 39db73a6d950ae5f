// Copies of templates, loaded by name.
#include "engine/content/Template.h"
#include "game/assets/bundles/AssetCount.h"
#include "game/assets/loading/AssetHolder.h"
#include "game/assets/loading/LoadEvent.h"
#include "game/assets/loading/ResManager.h"
#include "game/facade/Tol.h"
#include "game/framework/base/TolvanExtensions.h"

// `loaded` also runs, with null, if the template is missing.
static void CopyByName(const std::string& name, SceneObject* parent, Action<Ref<SceneObject>> loaded) {
    if (name.empty()) {
        engine::LogWarning("AddChild _name is not null");
        return loaded(nullptr);
    }
    Tol::inst().CreateManagers();
    const std::string resolved = TolvanExtensions::ResNameByLanguage(name);
    auto event = engine::New<LoadEvent>();
    event->ParamSet(
        [resolved, parent = Ref<SceneObject>(parent), loaded](Ptr<LoadEvent> ended) {
            const auto found = engine::Template::Of(ended->m_AssetHolder->asset.get());
            if (!found) {
                engine::LogError("_loadEvent2 asset is null :{0}", resolved);
                return loaded(nullptr);
            }
            if (parent.WasSet() && !parent) return; // nobody is left to take it
            SceneObject& copy = Tol::AddChild(*found, parent.get());
            Tol::AssetCount(copy).UseAsset(ended->m_AssetHolder);
            loaded(&copy);
        },
        nullptr);
    Tol::inst().resManager->LoadRes(resolved, event, LoadingPriority::HIGH, &typeid(engine::Template));
}

void Tol::AddChild(const std::string& name, SceneObject* parent, LoadDelegate complete, const Value::List& data,
                   Action<> failed) {
    HOOK(this, name, parent, complete, data, failed);
    CopyByName(name, parent, [complete, data, failed](Ref<SceneObject> copy) {
        if (copy)
            complete(copy, data);
        else
            failed();
    });
}

Ref<SceneObject> Tol::AddChildSync(const std::string& name, SceneObject* parent) {
    HOOK_RETURN(this, name, parent);
    auto made = std::make_shared<Ref<SceneObject>>(); // shared, because the copy may arrive after the return
    AddChild(name, parent, [made](Ref<SceneObject> copy, const Value::List&) { *made = copy; });
    if (!*made) engine::LogError("同步加载资源失败: {0}", TolvanExtensions::ResNameByLanguage(name));
    return *made;
}

void Tol::GUIResLoadASync(const std::string& name, Action<Ref<SceneObject>> loaded) {
    HOOK(this, name, loaded);
    CopyByName(name, nullptr, std::move(loaded));
}

SceneObject& Tol::AddChild(const engine::Template& template_, SceneObject* parent) {
    HOOK_RETURN(template_, parent);
    if (parent && template_.Root().Rect()) {
        SceneObject& copy = template_.Copy(parent);
        copy.Rect()->SetAnchoredPosition({0, 0});
        return copy;
    }
    SceneObject& copy = template_.Copy();
    if (parent) copy.GetTransform().SetParent(&parent->GetTransform());
    if (parent && template_.IsSkeleton()) copy.SetLayer(parent->Layer());
    copy.GetTransform().SetLocalPosition({0, 0, 0});
    copy.GetTransform().SetLocalScale({1, 1, 1});
    return copy;
}
