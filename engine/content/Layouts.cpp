#include "engine/content/Layouts.h"

#include "engine/base/Log.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Text.h"
#include "engine/content/Assets.h"
#include "engine/content/Template.h"
#include "engine/object/Class.h"
#include "engine/object/Copier.h"
#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"

#include <algorithm>

namespace engine {

namespace {
std::vector<std::pair<std::string_view, std::string_view>>& Lists() {
    static auto* lists = new std::vector<std::pair<std::string_view, std::string_view>>;
    return *lists;
}

// What a widget is, by its name. The first rule that fits counts.
struct Rule {
    enum Where { Begins, Contains } where;
    std::string_view part, className;
    Vector2 size;
};
constexpr Rule rules[] = {
    {Rule::Begins, "lbl_", "TextMesh", {200, 36}},
    {Rule::Begins, "stl_str_", "TextMesh", {200, 36}},
    {Rule::Begins, "btn_", "Image", {160, 52}},
    {Rule::Begins, "inp_", "InputField", {200, 44}},
    {Rule::Begins, "raw_", "RawImage", {64, 64}},
    {Rule::Begins, "ui_eff_", "SkeletonGraphic", {64, 64}},
    {Rule::Begins, "eff_", "SkeletonGraphic", {64, 64}},
    {Rule::Begins, "obj_", "", {100, 52}},
    {Rule::Begins, "point_", "", {100, 52}},
    {Rule::Begins, "pos_", "", {100, 52}},
    {Rule::Contains, "rankScroll", "RecyclingList", {200, 120}},
    {Rule::Contains, "Scrollbar", "", {20, 52}},
    {Rule::Contains, "Scroll", "ScrollView", {200, 120}},
    {Rule::Contains, "Grid", "GridLayout", {200, 52}},
    {Rule::Contains, "Slider", "Slider", {200, 36}},
    {Rule::Contains, "Toggle", "Toggle", {52, 52}},
    {Rule::Begins, "spr_", "Image", {64, 52}},
    {Rule::Contains, "mask", "Image", {64, 52}},
};
constexpr Rule plain{Rule::Contains, "", "", {100, 52}};

const Rule& RuleFor(std::string_view name) {
    for (auto& rule : rules)
        if (rule.where == Rule::Begins ? name.starts_with(rule.part) : name.find(rule.part) != name.npos) return rule;
    return plain;
}

struct Widget {
    std::string name, className; // no class: by the rules
};

std::vector<Widget> Expanded(std::string_view templateName) {
    std::vector<Widget> all;
    OrderedSet<std::string> known;
    auto add = [&](const std::string& name, const std::string& className) {
        if (name.empty() || known.insert(name).second) all.push_back({name, className});
    };
    for (auto& [owner, widgets] : Lists()) {
        if (owner != templateName) continue;
        for (auto& one : Split(widgets, ",", true)) {
            std::string name = Trim(one), className;
            if (size_t colon = name.find(':'); colon != name.npos) {
                className = Trim(std::string_view(name).substr(colon + 1));
                name = Trim(std::string_view(name).substr(0, colon));
            }
            if (name.ends_with('_')) name.pop_back(); // kept apart from a reserved word
            if (name.find("{0}") == name.npos)
                add(name, className);
            else
                for (char digit = '0'; digit <= '9'; ++digit)
                    add(Replace(name, "{0}", std::string_view(&digit, 1)), className);
        }
    }
    return all;
}

class Builder {
public:
    Builder(std::string_view name, std::vector<Widget> widgets) : name_(name), widgets_(std::move(widgets)) {
        for (auto& widget : widgets_) names_.insert(widget.name);
        // Lists come first: they lie behind the others, and a widget named "Content" is theirs.
        std::ranges::stable_partition(widgets_, [](auto& widget) { return IsList(ClassOf(widget)); });
    }

    SceneObject& Build() {
        SceneObject& root = SceneObject::MakeDetached(name_, true);
        root.SetLayer(LayerUI);
        root.Rect()->Stretch();
        for (auto& widget : widgets_) {
            if (widget.name.empty())
                AddClass(root, widget.className);
            else if (!built_.contains(widget.name))
                Place(Make(root, widget));
        }
        return root;
    }

private:
    SceneObject& Make(SceneObject& root, const Widget& widget) {
        for (auto& drawn : {name_ + "." + widget.name, "widget." + widget.name})
            if (auto fragment = Assets::Has(drawn) ? Assets::Load<Template>(drawn) : nullptr) {
                SceneObject& copy = Copier::Copy(fragment->Root());
                copy.SetName(widget.name);
                copy.GetTransform().SetParent(&root.GetTransform(), false);
                for (SceneObject* inner : copy.Tree()) built_.insert(inner->Name());
                return copy;
            }
        SceneObject& object = Child(root, widget.name);
        object.Rect()->SetSizeDelta(RuleFor(widget.name).size);
        Component* component = AddClass(object, ClassOf(widget));
        if (IsList(ClassOf(widget))) {
            SceneObject& viewport = Inner(object, "Viewport");
            AddClass(viewport, "Mask");
            SceneObject& content = Inner(viewport, "Content");
            Set(component, "viewport", viewport);
            Set(component, "content", content);
        }
        return object;
    }

    static std::string_view ClassOf(const Widget& widget) {
        return widget.className.empty() ? RuleFor(widget.name).className : widget.className;
    }
    static bool IsList(std::string_view className) { return className == "ScrollView" || className == "RecyclingList"; }
    static SceneObject& Child(SceneObject& parent, const std::string& name) {
        SceneObject& object = SceneObject::MakeUI(name, &parent);
        object.SetLayer(LayerUI);
        return object;
    }
    // A part of a widget. Where the game asks for a widget of this name, this is the one.
    SceneObject& Inner(SceneObject& parent, std::string name) {
        if (names_.contains(name) && !built_.insert(name).second) name += " of " + parent.Name();
        SceneObject& object = Child(parent, name);
        object.Rect()->Stretch();
        return object;
    }

    static Component* AddClass(SceneObject& object, std::string_view className) {
        if (className.empty()) return nullptr;
        if (FindClass(className)) return object.Add(className);
        LogWarning("\"{0}\" gets no {1}: there is no such class", object.Name(), className);
        return nullptr;
    }
    static void Set(Component* component, std::string_view name, SceneObject& to) {
        const Setting* setting = component ? component->Class().FindSetting(name) : nullptr;
        if (!setting || setting->type->kind != Type::Reference) return;
        void* at = setting->at(*component);
        if (!setting->type->point(at, &to)) setting->type->point(at, &to.GetTransform());
    }

    // In rows, from the top left corner on.
    void Place(SceneObject& widget) {
        UIRect& rect = *widget.Rect();
        const Vector2 size = rect.SizeDelta();
        if (x_ > 0 && x_ + size.x > 1334) x_ = 0, y_ += row_ + gap, row_ = 0;
        rect.SetAnchors({0, 1}, {0, 1});
        rect.SetPivot({0.5f, 0.5f});
        rect.SetAnchoredPosition({x_ + size.x / 2, -y_ - size.y / 2});
        x_ += size.x + gap;
        row_ = std::max(row_, size.y);
    }

    static constexpr float gap = 6;
    std::string name_;
    std::vector<Widget> widgets_;
    OrderedSet<std::string> names_, built_;
    float x_ = 0, y_ = 0, row_ = 0;
};
} // namespace

bool Layouts::Add(std::string_view templateName, std::string_view widgets) {
    Lists().emplace_back(templateName, widgets);
    return true;
}

std::vector<std::string> Layouts::Names() {
    std::vector<std::string> names;
    for (auto& [name, widgets] : Lists()) names.emplace_back(name);
    std::ranges::sort(names);
    names.erase(std::ranges::unique(names).begin(), names.end());
    return names;
}

std::vector<std::string> Layouts::Widgets(std::string_view templateName) {
    std::vector<std::string> names;
    for (auto& widget : Expanded(templateName))
        if (!widget.name.empty()) names.push_back(widget.name);
    return names;
}

Held<Template> Layouts::Build(std::string_view templateName) {
    auto widgets = Expanded(templateName);
    const bool known = std::ranges::any_of(Lists(), [&](auto& one) { return one.first == templateName; });
    if (!known) return nullptr;
    return MakeAsset<Template>(std::string(templateName), Builder(templateName, std::move(widgets)).Build());
}

} // namespace engine
