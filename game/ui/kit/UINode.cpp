#include "game/ui/kit/UINode.h"

#include "engine/base/Strings.h"
#include "engine/content/Assets.h"
#include "engine/text/Font.h"
#include "engine/text/Outline.h"
#include "engine/text/Text.h"
#include "engine/text/TextMesh.h"
#include "engine/ui/Image.h"
#include "engine/ui/widgets/InputField.h"
#include "engine/ui/widgets/ScrollView.h"
#include "engine/ui/widgets/Toggle.h"
#include "game/assets/bundles/AssetCount.h"
#include "game/assets/loading/AssetHolder.h"
#include "game/assets/loading/LoadEvent.h"
#include "game/facade/Tol.h"
#include "game/framework/base/BaseMono.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/widgets/ButtonStates.h"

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
    if (auto label = Text() ? Text() : TextMesh()) TolvanExtensions::SetTextExt(*label, word);
}

void UINode::LocalizeFont() const {
    auto input = InputField();
    if (!TolvanExtensions::NeedsFont(input->GetFont().get())) return;
    auto event = engine::New<LoadEvent>();
    event->ParamSet(&LoadFontComplete, input.get());
    TolvanExtensions::LoadFont(event);
}

void UINode::LoadFontComplete(Ptr<LoadEvent> event) {
    auto* font = dynamic_cast<engine::Font*>(event->m_AssetHolder->asset.get());
    if (auto input = event->GetInst<engine::InputField>(); input && font) input->SetFont(font);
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

Ref<::BtnState> UINode::BtnState() const {
    return m_sceneObject ? BaseMono::GetSafeComponent<::BtnState>(*m_sceneObject) : nullptr;
}

// ---- shorthands

// A widget that was destroyed with its screen is no error.
bool UINode::Missing() const {
    if (m_sceneObject) return false;
    if (!m_sceneObject.WasSet() && !std::exchange(m_reported, true))
        engine::LogError("the template has no widget {0}", m_name);
    return true;
}

const UINode& UINode::text(std::string_view content) const {
    if (Missing()) return *this;
    if (auto* input = m_sceneObject->Get<engine::InputField>())
        input->SetText(std::string(content));
    else if (auto label = TextMesh())
        TolvanExtensions::SetTextExt(*label, std::string(content));
    return *this;
}

const UINode& UINode::Say(int word, const Value::List& arguments) const {
    if (Missing()) return *this;
    if (auto* withPictures = m_sceneObject->Get<engine::Text>()) {
        if (const auto font = engine::Assets::Load<engine::Font>(Tol::inst().m_fontSDFName()))
            withPictures->SetFont(font);
        withPictures->SetText(Tol::inst().Word(word, arguments));
    } else if (auto label = TextMesh())
        TolvanExtensions::SetTextExt(*label, word, arguments);
    return *this;
}

std::string UINode::text() const {
    if (Missing()) return "";
    if (auto* input = m_sceneObject->Get<engine::InputField>()) return input->text;
    auto label = TextMesh();
    return label ? label->text : "";
}

const UINode& UINode::sprite(const std::string& name, float scale) const {
    if (Missing()) return *this;
    if (auto image = Image()) TolvanExtensions::SetSprite(*image, name, {}, scale);
    return *this;
}

const UINode& UINode::freshSprite(const std::string& name, float scale) const {
    if (Missing()) return *this;
    const std::string resolved = TolvanExtensions::ResNameByLanguage(name);
    if (auto image = Image(); image && image->sprite && image->sprite->name != resolved) image->SetSprite(nullptr);
    return sprite(name, scale);
}

const UINode& UINode::spriteNow(const std::string& name) const {
    if (Missing()) return *this;
    const auto loaded = engine::Assets::Load<engine::Sprite>(TolvanExtensions::ResNameByLanguage(name));
    if (auto image = Image(); image && loaded) {
        image->SetSprite(loaded);
        if (image->color.a == AssetCount::Unseen) image->SetColor(image->color.WithAlpha(1));
    }
    return sprite(name); // so that no earlier request replaces it
}

const UINode& UINode::fill(float part) const {
    if (Missing()) return *this;
    if (auto image = Image()) image->SetFill(part);
    return *this;
}

const UINode& UINode::color(engine::Color color) const {
    if (Missing()) return *this;
    if (auto* graphic = m_sceneObject->Get<engine::Graphic>()) graphic->SetColor(color);
    return *this;
}

const UINode& UINode::grey(bool grey) const {
    if (!Missing()) BaseMono::BtnState(*m_sceneObject, !grey, true);
    return *this;
}

const UINode& UINode::show(bool shown) const {
    if (!Missing()) m_sceneObject->SetActive(shown);
    return *this;
}

static Action<SceneObject&> Alone(Action<> action) {
    return action ? Action<SceneObject&>([action](SceneObject&) { action(); }) : nullptr;
}

const UINode& UINode::click(Action<> action) const {
    if (!Missing()) UIEventListener::Get(*m_sceneObject).onClick = Alone(std::move(action));
    return *this;
}

const UINode& UINode::click(int sysId, Action<> action) const {
    if (!Missing()) UIEventListener::Get(*m_sceneObject, sysId).onClick = Alone(std::move(action));
    return *this;
}

const UINode& UINode::hold(Action<> action) const {
    if (!Missing()) UIEventListener::Get(*m_sceneObject).onLongClick = Alone(std::move(action));
    return *this;
}
