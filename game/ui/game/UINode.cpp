#include "game/ui/game/UINode.h"

#include "engine/base/Text.h"
#include "engine/content/Assets.h"
#include "engine/text/Font.h"
#include "engine/text/Outline.h"
#include "engine/text/TextMesh.h"
#include "engine/ui/Image.h"
#include "engine/ui/widgets/InputField.h"
#include "engine/ui/widgets/ScrollView.h"
#include "engine/ui/widgets/Toggle.h"
#include "game/facade/LanguageType.h"
#include "game/facade/Tol.h"
#include "game/framework/base/BaseMono.h"

static constexpr std::string_view labelPrefix = "stl_str_";

UINode::UINode(engine::SceneObject& widget)
    : m_name(widget.Name()), m_sceneObject(&widget), m_transform(&widget.GetTransform()) {
    std::erase(m_name, ' ');
    if (m_name.starts_with(labelPrefix))
        LocalizeLabel();
    else if (widget.Get<engine::InputField>())
        LocalizeFont();
}

// ---- in the player's language

void UINode::LocalizeLabel() const {
    int word = 0;
    if (!engine::TryParse(engine::Replace(m_name, labelPrefix, ""), word))
        return engine::LogError("{0}parse error, put index after the last '_' plz !!!", m_name);
    if (auto label = Text() ? Text() : TextMesh()) label->SetText(Tol::inst().Word(word));
}

void UINode::LocalizeFont() const {
    const std::string suffix = "__" + std::string(engine::NameOfValue(Tol::inst().language));
    auto input = InputField();
    if (auto font = input->GetFont())
        if (font->name.find("__") == std::string::npos || font->name.find(suffix) != std::string::npos) return;
    engine::Assets::LoadAsync<engine::Font>("commonFont_SDF" + suffix, {input.get(), [input](Held<engine::Font> font) {
                                                                            if (font) input->SetFont(font);
                                                                        }});
}

// ---- components

template <class T> Ref<T> UINode::Safe(Ref<T>& known) const {
    if (!known && m_sceneObject) known = BaseMono::GetSafeComponent<T>(*m_sceneObject);
    return known;
}

Ref<engine::UIRect> UINode::UIRect() const { return m_sceneObject ? m_sceneObject->Rect() : nullptr; }
Ref<engine::TextMesh> UINode::Text() const {
    if (!m_text && m_sceneObject) m_text = m_sceneObject->Get<engine::TextMesh>();
    return m_text;
}
Ref<engine::TextMesh> UINode::TextMesh() const { return Safe(m_textMesh); }
Ref<engine::Image> UINode::Image() const { return Safe(m_image); }
Ref<engine::InputField> UINode::InputField() const { return Safe(m_input); }
Ref<engine::Toggle> UINode::Toggle() const { return Safe(m_toggle); }
Ref<engine::ScrollView> UINode::ScrollView() const { return Safe(m_scrollView); }
Ref<engine::Outline> UINode::Outline() const { return Safe(m_outline); }
