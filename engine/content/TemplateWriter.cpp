#include "engine/base/Curve.h"
#include "engine/base/Format.h"
#include "engine/base/Strings.h"
#include "engine/content/Template.h"
#include "engine/object/Class.h"
#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"

#include <pugixml.hpp>

#include <sstream>

namespace engine {

namespace {
class TemplateWriter {
public:
    explicit TemplateWriter(const SceneObject& root) : root_(root) {}

    void Write(const SceneObject& object, pugi::xml_node parent) {
        const UIRect* rect = object.Rect();
        auto node = parent.append_child(rect ? "ui" : "object");
        Put(node, "name", object.Name());
        if (!object.Active()) Put(node, "active", "false");
        const int usual = &object != &root_ ? object.Parent()->Layer() : rect ? LayerUI : LayerDefault;
        if (object.Layer() != usual) {
            const auto name = LayerName(object.Layer());
            Put(node, "layer", name.empty() ? std::to_string(object.Layer()) : std::string(name));
        }
        Place(object.GetTransform(), rect, node);
        for (Component* component : object.Components())
            if (!component->Class().Is(ClassOf<Transform>())) Write(*component, node);
        for (int i = 0; i < object.ChildCount(); ++i) Write(object.Child(i), node);
    }

private:
    static void Put(pugi::xml_node node, std::string_view name, const std::string& value) {
        node.append_attribute(std::string(name).c_str()) = value.c_str();
    }

    static std::string Numbers(std::initializer_list<float> numbers) {
        std::string text;
        for (float number : numbers) text += (text.empty() ? "" : " ") + Format("{0}", number);
        return text;
    }

    static void Place(const Transform& place, const UIRect* rect, pugi::xml_node node) {
        Vector3 at = place.LocalPosition();
        if (rect) {
            const Vector2 min = rect->AnchorMin(), max = rect->AnchorMax(), pivot = rect->Pivot(),
                          size = rect->SizeDelta(), moved = rect->AnchoredPosition();
            at.x = moved.x;
            at.y = moved.y;
            if (min != Vector2(0.5f, 0.5f) || max != min) Put(node, "anchors", Numbers({min.x, min.y, max.x, max.y}));
            if (pivot != Vector2(0.5f, 0.5f)) Put(node, "pivot", Numbers({pivot.x, pivot.y}));
            if (size != Vector2(100, 100)) Put(node, "size", Numbers({size.x, size.y}));
        }
        const Vector3 angles = place.LocalEuler(), scale = place.LocalScale();
        if (at != Vector3(0, 0, 0)) Put(node, "at", at.z == 0 ? Numbers({at.x, at.y}) : Numbers({at.x, at.y, at.z}));
        if (angles != Vector3(0, 0, 0)) Put(node, "rotation", Numbers({angles.x, angles.y, angles.z}));
        if (scale != Vector3(1, 1, 1)) Put(node, "scale", Numbers({scale.x, scale.y, scale.z}));
    }

    void Write(Component& component, pugi::xml_node parent) {
        const ClassInfo& info = component.Class();
        auto node = parent.append_child(info.name.c_str());
        if (!component.Enabled()) Put(node, "enabled", "false");
        std::unique_ptr<Object> fresh(info.make());
        for (const Setting* setting : info.AllSettings()) {
            pugi::xml_document own, usual;
            Write(*setting->type, setting->at(component), setting->name, own);
            Write(*setting->type, setting->at(*fresh), setting->name, usual);
            if (Text(own) == Text(usual)) continue;
            auto written = own.first_child();
            if (written.first_attribute() || written.first_child().type() == pugi::node_element)
                node.append_copy(written);
            else
                Put(node, setting->name, written.text().get());
        }
    }
    static std::string Text(const pugi::xml_document& document) {
        std::ostringstream text;
        document.save(text, "", pugi::format_raw | pugi::format_no_declaration);
        return text.str();
    }

    // Writes a value as an element, in the format that `SettingReader` reads.
    void Write(const Type& type, void* value, std::string_view name, pugi::xml_node parent) {
        auto node = parent.append_child(std::string(name).c_str());
        auto text = [&](std::string_view plain) { node.text().set(std::string(plain).c_str()); };
        switch (type.kind) {
        case Type::Bool: text(type.get(value).To<bool>() ? "true" : "false"); break;
        case Type::Int32:
        case Type::Int64: text(std::to_string(type.get(value).To<int64_t>())); break;
        case Type::Float: text(Format("{0}", type.get(value).To<float>())); break;
        case Type::Text: text(type.get(value).To<std::string>()); break;
        case Type::Enumeration: {
            const auto number = type.get(value).To<int64_t>();
            const auto known = type.nameOf ? type.nameOf(number) : std::string_view();
            text(known.empty() ? std::to_string(number) : std::string(known));
            break;
        }
        case Type::Numbers: {
            auto* numbers = static_cast<const float*>(value);
            std::string all;
            for (size_t i = 0; i < type.size / sizeof(float); ++i) all += (i ? " " : "") + Format("{0}", numbers[i]);
            text(all);
            break;
        }
        case Type::Curve: {
            std::string all;
            for (auto& key : static_cast<const Curve*>(value)->keys)
                all += (all.empty() ? "" : ", ") + Numbers({key.time, key.value, key.in, key.out});
            text(all);
            break;
        }
        case Type::Reference: text(NameOf(type.target(value))); break;
        case Type::List:
            for (size_t i = 0, n = type.count(value); i < n; ++i)
                Write(*type.element, type.item(value, i), "item", node);
            break;
        case Type::Record:
            for (auto& member : type.members) Write(*member.type, member.at(value), member.name, node);
            break;
        default: break;
        }
    }

    std::string NameOf(Object* target) const {
        if (auto* asset = dynamic_cast<Asset*>(target)) return asset->name;
        auto* component = dynamic_cast<Component*>(target);
        const SceneObject* object = component ? &component->Owner() : dynamic_cast<SceneObject*>(target);
        std::string path;
        for (; object && object != &root_; object = object->Parent()) path = "/" + object->Name() + path;
        return object ? path.empty() ? "/" : path : ""; // objects outside can't be named
    }

    const SceneObject& root_;
};
} // namespace

std::string Template::Write(const SceneObject& root) {
    pugi::xml_document document;
    TemplateWriter(root).Write(root, document);
    std::ostringstream text;
    document.save(text, "  ", pugi::format_indent | pugi::format_no_declaration);
    return text.str();
}

} // namespace engine
