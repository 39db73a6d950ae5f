// Copies of templates, loaded by name.
#include "engine/content/Template.h"
#include "game/facade/Tol.h"
#include "game/framework/base/TolvanExtensions.h"

// Always answers, with none if there is no such template.
static void LoadTemplate(const std::string& name, Action<Held<engine::Template>> loaded) {
    Tol::inst().LoadUp();
    engine::Assets::LoadAsync<engine::Template>(name, [loaded](Held<engine::Template> found) {
        Tol::inst().LoadDown();
        loaded(found);
    });
}

// `loaded` also gets the none of a template that is missing.
static void CopyByName(const std::string& name, SceneObject* parent, Action<Ref<SceneObject>> loaded) {
    if (name.empty()) {
        engine::LogWarning("AddChild _name is not null");
        return loaded(nullptr);
    }
    const std::string resolved = TolvanExtensions::ResNameByLanguage(name);
    LoadTemplate(resolved, [resolved, parent = Ref<SceneObject>(parent), loaded](Held<engine::Template> found) {
        if (!found) {
            engine::LogError("_loadEvent2 asset is null :{0}", resolved);
            return loaded(nullptr);
        }
        if (parent.WasSet() && !parent) return; // nobody is left to take it
        loaded(&Tol::AddChild(*found, parent.get()));
    });
}

void Tol::AddChild(const std::string& name, SceneObject* parent, LoadDelegate complete, const Value::List& data) {
    HOOK(this, name, parent, complete, data);
    CopyByName(name, parent, [complete, data](Ref<SceneObject> copy) {
        if (copy) complete(copy, data);
    });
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
    copy.GetTransform().SetLocalPosition({0, 0, 0});
    copy.GetTransform().SetLocalScale({1, 1, 1});
    return copy;
}
