// A widget of a screen: its object, and its components as they are asked for. One that the template doesn't have reads
// as false, and has no components.
#pragma once
#include "game/Common.h"

namespace engine {
class Image;
class InputField;
class Outline;
class ScrollView;
class TextMesh;
class Toggle;
} // namespace engine

class UINode {
public:
    UINode() = default;
    // A label named "stl_str_" and the number of a word says that word, an input field gets the font of the language.
    explicit UINode(engine::SceneObject& widget);
    explicit operator bool() const { return bool(m_sceneObject); }

    const std::string& Name() const { return m_name; } // without spaces
    Ref<engine::SceneObject> SceneObject() const { return m_sceneObject; }
    Ref<engine::Transform> Transform() const { return m_transform; }
    Ref<engine::UIRect> UIRect() const;

    // None if the widget has no such component. All but Text log an error then.
    Ref<engine::TextMesh> Text() const;
    Ref<engine::TextMesh> TextMesh() const;
    Ref<engine::Image> Image() const;
    Ref<engine::InputField> InputField() const;
    Ref<engine::Toggle> Toggle() const;
    Ref<engine::ScrollView> ScrollView() const;
    Ref<engine::Outline> Outline() const;

private:
    friend class BaseNode;
    template <class T> Ref<T> Safe(Ref<T>& known) const;
    void LocalizeLabel() const;
    void LocalizeFont() const;

    std::string m_name;
    Ref<engine::SceneObject> m_sceneObject;
    Ref<engine::Transform> m_transform;
    mutable Ref<engine::TextMesh> m_text, m_textMesh;
    mutable Ref<engine::Image> m_image;
    mutable Ref<engine::InputField> m_input;
    mutable Ref<engine::Toggle> m_toggle;
    mutable Ref<engine::ScrollView> m_scrollView;
    mutable Ref<engine::Outline> m_outline;
};
