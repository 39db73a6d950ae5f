// A widget of a screen: its object, its components, found when first needed, and shorthands for what it shows. One that
// the template doesn't have is false and has no components; calls on it only log its name, once.
//
//   n.lbl_level.text(LevelWord, hero.Level);
//   n.spr_icon.sprite(hero.Icon).grey(!open);
//   n.btn_up.click([this] { Up(); });
#pragma once
#include "game/Common.h"

class BtnState;
class LoadEvent;
class UIEventListener;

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
    // A label named "stl_str_" plus a word's number shows that word; an input field gets the language's font.
    explicit UINode(engine::SceneObject& widget);
    explicit operator bool() const { return bool(m_sceneObject); }

    const std::string& Name() const { return m_name; } // without spaces
    Ref<engine::SceneObject> SceneObject() const { return m_sceneObject; }
    Ref<engine::Transform> Transform() const { return m_transform; }
    Ref<engine::UIRect> UIRect() const;

    // Null if the widget has no such component. All but Text log an error then.
    Ref<engine::TextMesh> Text() const;
    Ref<engine::TextMesh> TextMesh() const;
    Ref<engine::Image> Image() const;
    Ref<engine::InputField> InputField() const;
    Ref<engine::Toggle> Toggle() const;
    Ref<engine::ScrollView> ScrollView() const;
    Ref<engine::Outline> Outline() const;
    Ref<::BtnState> BtnState() const; // looked for at each call

    // ---- what it shows
    const UINode& text(std::string_view content) const; // of a label or an input field
    const UINode& text(int word) const { return Say(word, {}); }
    template <class... A>
        requires(sizeof...(A) > 0)
    const UINode& text(int word, const A&... arguments) const { // they replace {0}, {1}... in the word
        return Say(word, {Value(arguments)...});
    }
    template <class... A>
        requires(sizeof...(A) > 0)
    const UINode& text(std::string_view pattern, const A&... arguments) const {
        return text(std::string_view(Format(pattern, arguments...)));
    }
    std::string text() const;                                                  // the text that it shows now
    const UINode& sprite(const std::string& name, float scale = 0) const;      // 1: in its own size
    const UINode& freshSprite(const std::string& name, float scale = 0) const; // shows nothing until it is loaded
    const UINode& spriteNow(const std::string& name) const;                    // loads it within this call
    const UINode& fill(float part) const;                                      // of an image, from 0 to 1
    const UINode& color(engine::Color color) const;                            // of an image or a text
    const UINode& grey(bool grey = true) const;                                // with all its children
    const UINode& show(bool shown = true) const;
    const UINode& hide() const { return show(false); }

    // ---- what it does. The last call counts.
    const UINode& click(Action<> action) const;
    const UINode& click(int sysId, Action<> action) const; // once that feature is open to the player
    const UINode& hold(Action<> action) const;             // pressed for a while

private:
    friend class BaseNode;
    const UINode& Say(int word, const Value::List& arguments) const;
    bool Missing() const; // logged once

    template <class T> Ref<T> Safe(Ref<T>& known) const;
    void LocalizeLabel() const;
    void LocalizeFont() const;
    static void LoadFontComplete(Ptr<LoadEvent> event);

    std::string m_name; // set even if the widget is missing
    mutable bool m_reported = false;
    Ref<engine::SceneObject> m_sceneObject;
    Ref<engine::Transform> m_transform;
    mutable Ref<engine::TextMesh> m_text, m_textMesh;
    mutable Ref<engine::Image> m_image;
    mutable Ref<engine::InputField> m_input;
    mutable Ref<engine::Toggle> m_toggle;
    mutable Ref<engine::ScrollView> m_scrollView;
    mutable Ref<engine::Outline> m_outline;

public:
    using Members = MEMBERS(UINode, m_name, m_sceneObject, m_transform);
};
