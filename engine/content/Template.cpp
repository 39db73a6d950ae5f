#include "engine/content/Template.h"

#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/content/Data.h"
#include "engine/object/Class.h"
#include "engine/object/Copier.h"
#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/picture/Graphics.h"
#include "engine/skeleton/FigureGraphic.h"
#include "engine/skeleton/FigureRenderer.h"

#include <algorithm>

namespace engine {

Template::Template(SceneObject& detachedRoot) : root_(&detachedRoot) {}
Template::~Template() { SceneObject::Discard(*root_); }

SceneObject& Template::Copy(SceneObject* parent) const {
    SceneObject& copy = root_->Copy(parent);
    if (ofSkeleton_ && parent) copy.SetLayer(parent->Layer());
    return copy;
}
SceneObject& Template::CopyAt(Vector3 position, Quaternion rotation, SceneObject* parent) const {
    return root_->CopyAt(position, rotation, parent);
}

Held<Template> Template::Of(Asset* asset) {
    auto* skeleton = dynamic_cast<Skeleton*>(asset);
    if (!skeleton) return dynamic_cast<Template*>(asset);
    if (Graphics::Ready()) skeleton->Picture(); // draws its parts, if only a portrait has used it so far
    SceneObject& object = SceneObject::MakeDetached(skeleton->name, skeleton->inInterface);
    Figure* figure = nullptr;
    if (skeleton->inInterface) {
        auto& graphic = object.Add<FigureGraphic>();
        graphic.takesTaps = false;
        object.SetLayer(LayerUI);
        figure = &graphic;
    } else {
        figure = &object.Add<FigureRenderer>();
    }
    figure->skeleton = skeleton;
    figure->animation = skeleton->plays;
    auto made = MakeAsset<Template>(skeleton->name, object);
    made->ofSkeleton_ = true;
    return made;
}

// ---- reading. First the whole tree is made, then the settings are read, so that they can name any object.
namespace {
class TemplateReader {
public:
    explicit TemplateReader(const AssetFile& file) : file_(file), settings_(file) {}

    SceneObject* Read(const Data& root) {
        SceneObject* made = Make(root, nullptr);
        if (!made) return nullptr;
        if (!root.Find("name")) made->SetName(file_.name);
        for (auto& [component, data] : filled_) {
            settings_.findObject = [&](std::string_view path) { return Find(component->Owner(), path); };
            Data rest = *data;
            if (const Data* enabled = rest.Find("enabled")) {
                component->SetEnabled(enabled->text != "false");
                rest.parts.erase(rest.parts.begin() + (enabled - rest.parts.data()));
            }
            settings_.Read(component->Class(), *component, rest);
        }
        return made;
    }

private:
    static constexpr int mostObjects = 50'000; // templates may come from outside, and nest

    static bool IsObject(const Data& data) { return data.name == "ui" || data.name == "object" || data.name == "use"; }

    SceneObject* Make(const Data& data, SceneObject* parent) {
        SceneObject* object = nullptr;
        if (!IsObject(data)) {
            settings_.Complain(data, Format("an object is written as ui, object or use, not as {0}", data.name));
            return nullptr;
        }
        if (data.name == "use") {
            auto inner = file_.Load<Template>(data.Text("template"));
            if (!inner) {
                settings_.Complain(data, Format("there is no template \"{0}\"", data.Text("template")));
                return nullptr;
            }
            if (!Count(data, int(inner->Root().Tree().size()))) return nullptr;
            object = &Copier::Copy(inner->Root());
            object->SetName(inner->Root().Name());
        } else {
            if (!Count(data, 1)) return nullptr;
            object = &SceneObject::MakeDetached("", data.name == "ui");
            object->SetLayer(parent ? parent->Layer() : object->Rect() ? LayerUI : LayerDefault);
        }
        if (parent) object->GetTransform().SetParent(&parent->GetTransform(), false);
        Change(data, *object, data.name != "use");
        return object;
    }

    bool Count(const Data& data, int more) {
        objects_ += more;
        if (objects_ > mostObjects) settings_.Complain(data, "too many objects");
        return objects_ <= mostObjects;
    }

    // Gives an object what `data` says about it: its own attributes, components and children. In an object that comes
    // from another template a component of the same class is changed, not added.
    void Change(const Data& data, SceneObject& object, bool isNew) {
        Place(data, object);
        std::vector<Component*> old;
        if (!isNew) old.assign(object.Components().begin(), object.Components().end());
        for (const Data& part : data.parts) {
            if (part.attribute) continue;
            if (IsObject(part)) {
                Make(part, &object);
            } else if (part.name == "edit") {
                if (SceneObject* inner = Find(object, part.Text("name")))
                    Change(part, *inner, false);
                else
                    settings_.Complain(part, Format("there is no object \"{0}\" to edit", part.Text("name")));
            } else if (const ClassInfo* info = ComponentClass(part)) {
                auto same = std::ranges::find(old, info, [](Component* one) { return one ? &one->Class() : nullptr; });
                Component* component = same == old.end() ? &object.Add(*info) : std::exchange(*same, nullptr);
                filled_.emplace_back(component, &part);
            }
        }
    }

    const ClassInfo* ComponentClass(const Data& data) {
        const ClassInfo* info = FindClass(data.name);
        if (info && info->make && info->Is(ClassOf<Component>()) && !info->Is(ClassOf<Transform>())) return info;
        settings_.Complain(data, Format("there is no component class \"{0}\"", data.name));
        return nullptr;
    }

    // "." is the object itself, ".." its parent, and a path that begins with "/" starts at the root. Any other begins
    // with the first object of that name below this one, or else in the whole template.
    static SceneObject* Find(SceneObject& from, std::string_view path) {
        SceneObject* root = &from;
        while (root->Parent()) root = root->Parent();
        auto first = path.substr(0, path.find('/'));
        auto rest = path.substr(std::min(path.size(), first.size() + 1));
        SceneObject* found = nullptr;
        if (first == ".")
            found = &from;
        else if (first == "..")
            found = from.Parent();
        else if (first.empty())
            found = root;
        else {
            found = from.FindInTree(first);
            if (!found) found = root->FindInTree(first);
        }
        return found && !rest.empty() ? found->Find(rest) : found;
    }

    // ---- the object's own attributes
    template <class T> bool Take(const Data& data, std::string_view name, T& value) {
        const Data* found = data.Find(name);
        if (found && found->attribute) settings_.Read(TypeOf<T>(), &value, *found);
        return found && found->attribute;
    }

    void Place(const Data& data, SceneObject& object) {
        for (const Data& part : data.parts) {
            static constexpr std::string_view all[] = {"name", "active", "layer", "at",      "rotation", "scale",
                                                       "dock", "pivot",  "size",  "anchors", "stretch"};
            const size_t known = object.Rect() ? std::size(all) : 6;
            if (part.attribute && std::find(all, all + known, part.name) == all + known &&
                !(part.name == "template" && data.name == "use") && !(part.name == "as" && data.name == "edit"))
                settings_.Complain(part, Format("an object has no \"{0}\"", part.name));
        }
        if (const Data* name = data.Find(data.name == "edit" ? "as" : "name")) object.SetName(name->text);
        if (bool active = true; Take(data, "active", active)) object.SetActive(active);
        if (int layer = 0; Take(data, "layer", layer)) object.SetLayer(layer);
        Transform& place = object.GetTransform();
        if (UIRect* rect = object.Rect()) PlaceRect(data, *rect);
        if (const Data* at = data.Find("at")) {
            Vector3 position = place.LocalPosition();
            Vector2 flat;
            if (Split(Trim(at->text), " ", true).size() == 3) {
                Take(data, "at", position);
                flat = {position.x, position.y};
            } else if (Take(data, "at", flat)) {
                position.x = flat.x;
                position.y = flat.y;
            }
            place.SetLocalPosition(position);
            if (UIRect* rect = object.Rect()) rect->SetAnchoredPosition(flat);
        }
        if (const Data* turn = data.Find("rotation")) {
            float around = 0; // a single number turns it about z
            Vector3 angles;
            if (TryParse(turn->text, around))
                place.SetLocalEuler({0, 0, around});
            else if (Take(data, "rotation", angles))
                place.SetLocalEuler(angles);
        }
        if (Vector3 scale; Take(data, "scale", scale)) place.SetLocalScale(scale);
    }

    void PlaceRect(const Data& data, UIRect& rect) {
        if (const Data* dock = data.Find("dock")) {
            Vector2 min{0.5f, 0.5f}, max = min, pivot = min;
            for (auto& word : Split(dock->text, " ", true)) {
                if (word == "left" || word == "right")
                    min.x = max.x = pivot.x = word == "right";
                else if (word == "bottom" || word == "top")
                    min.y = max.y = pivot.y = word == "top";
                else if (word == "wide") {
                    min.x = 0;
                    max.x = 1;
                } else if (word == "tall") {
                    min.y = 0;
                    max.y = 1;
                } else if (word != "center")
                    settings_.Complain(*dock, Format("\"{0}\" is not a side to dock to", word));
            }
            rect.SetAnchors(min, max);
            rect.SetPivot(pivot);
            rect.SetAnchoredPosition({0, 0});
        }
        if (Vector4 anchors; Take(data, "anchors", anchors))
            rect.SetAnchors({anchors.x, anchors.y}, {anchors.z, anchors.w});
        if (Vector2 pivot; Take(data, "pivot", pivot)) rect.SetPivot(pivot);
        if (Vector2 size; Take(data, "size", size)) rect.SetSizeDelta(size);
        if (const Data* stretch = data.Find("stretch")) {
            Vector4 edge; // left, bottom, right, top
            float all = 0;
            if (TryParse(stretch->text, all))
                edge = {all, all, all, all};
            else
                Take(data, "stretch", edge);
            const Vector2 pivot = rect.Pivot(), taken{edge.x + edge.z, edge.y + edge.w};
            rect.SetAnchors({0, 0}, {1, 1});
            rect.SetSizeDelta({-taken.x, -taken.y});
            rect.SetAnchoredPosition({edge.x - pivot.x * taken.x, edge.y - pivot.y * taken.y});
        }
    }

    const AssetFile& file_;
    SettingReader settings_;
    std::vector<std::pair<Component*, const Data*>> filled_;
    int objects_ = 0;
};
} // namespace

Held<Template> Template::Read(const AssetFile& file) {
    Data root;
    std::string error;
    if (!ReadXml(file.bytes, root, error)) {
        LogError("{0}:{1}", file.Place(), error);
        return nullptr;
    }
    SceneObject* made = TemplateReader(file).Read(root);
    return made ? MakeAsset<Template>(file.name, *made) : nullptr;
}

ASSET_KIND(Template, ".xml", Template::Read);

} // namespace engine
