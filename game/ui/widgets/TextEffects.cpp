#include "game/ui/widgets/TextEffects.h"

#include "engine/base/Strings.h"
#include "engine/object/Time.h"
#include "engine/picture/Mesh.h"
#include "engine/text/Outline.h"
#include "engine/text/Text.h"
#include "engine/text/TextMesh.h"
#include "game/framework/base/TolvanExtensions.h"

#include <cmath>

using engine::Text;
using engine::TextMesh;

CLASS(TextSpacing, Base<Component>, Implements<engine::MeshEffect>, Member<&TextSpacing::_textSpacing>);
CLASS(AutoSrollText, Base<Component>,
      KEEPS(AutoSrollText, m_CloneTextObjects, m_CloneTextMeshObjects, startPosition, localposition, scrollPosition,
            width, isDirty),
      Member<&AutoSrollText::ScrollSpeed>, Call<&AutoSrollText::SetTextContent>, Call<&AutoSrollText::Refresh>);
CLASS(OutLineColor, Base<Component>, KEEPS(OutLineColor, oldColor, isOld), Call<&OutLineColor::GrayColor>,
      Call<&OutLineColor::ResetColor>);
CLASS(TextMeshExtensions, Base<Component>, Member<&TextMeshExtensions::FaceDilate>,
      Member<&TextMeshExtensions::m_outline>, Member<&TextMeshExtensions::m_out_Color>,
      Member<&TextMeshExtensions::m_out_Width>, Member<&TextMeshExtensions::m_underlay>,
      Member<&TextMeshExtensions::m_under_Color>, Member<&TextMeshExtensions::m_under_OffsetX>,
      Member<&TextMeshExtensions::m_under_OffsetY>, Member<&TextMeshExtensions::m_under_Dilate>,
      Member<&TextMeshExtensions::m_under_Softness>, Call<&TextMeshExtensions::RefreshShow>);

// ---- spacing

void TextSpacing::Refresh() {
    if (auto* graphic = Owner().Get<engine::Graphic>()) graphic->SetDirty();
}

void TextSpacing::ChangeMesh(engine::Mesh& mesh) {
    HOOK(this, mesh);
    if (mesh.vertices.empty()) return;
    auto* text = Owner().Get<Text>();
    if (!text) return engine::LogError("Missing Text component");
    const auto pieces = engine::Split(text->text, "\n");
    int start = 0;
    for (size_t i = 0; i < pieces.size(); ++i) { // a line break is a letter, too
        const bool last = i > 0 && i + 1 == pieces.size();
        const Line line(start, int(engine::Utf16Length(pieces[i])) + !last);
        start = line.EndVertexIndex + 1;
        for (int letter = 1; letter < line.VertexCount / 6; ++letter) {
            const size_t corner = size_t(line.StartVertexIndex / 6 + letter) * 4;
            if (corner + 4 > mesh.vertices.size()) return;
            for (size_t k = corner; k < corner + 4; ++k) mesh.vertices[k].position.x += _textSpacing * float(letter);
        }
    }
}

// ---- a caption that moves

void AutoSrollText::OnCreate() {
    m_text = Owner().Get<Text>();
    m_textMesh = Owner().Get<TextMesh>();
}

std::string AutoSrollText::TextContent() const { return m_text ? m_text->text : m_textMesh ? m_textMesh->text : ""; }

void AutoSrollText::SetTextContent(const std::string& value) {
    if (m_text)
        m_text->SetText(value);
    else if (m_textMesh) {
        m_textMesh->SetText(value);
        TolvanExtensions::SetTextExt(*m_textMesh, value);
    }
    isDirty = true;
}

void AutoSrollText::Refresh() {
    UIRect& rect = *engine::Checked(Owner().Rect());
    width = m_text ? m_text->PreferredWidth() : m_textMesh ? m_textMesh->PreferredWidth() : 0;
    startPosition = {0, rect.AnchoredPosition().y};
    rect.SetAnchoredPosition(startPosition);
    scrollPosition = 0;

    const std::string content = TextContent();
    m_CloneTextObjects.clear();
    m_CloneTextMeshObjects.clear();
    if (m_text)
        for (Text* text : Owner().GetAllInChildren<Text>()) {
            m_CloneTextObjects.push_back(text);
            text->SetText(content);
        }
    else if (m_textMesh)
        for (TextMesh* text : Owner().GetAllInChildren<TextMesh>()) {
            m_CloneTextMeshObjects.push_back(text);
            TolvanExtensions::SetTextExt(*text, content);
        }
}

void AutoSrollText::Update() {
    if (std::exchange(isDirty, false)) Refresh();
    if (width > 0) scrollPosition = std::fmod(scrollPosition, width);
    localposition = {width > 0 ? -scrollPosition : 0, 0};
    Owner().Rect()->SetAnchoredPosition(startPosition + localposition);
    scrollPosition += ScrollSpeed * 20 * engine::Time::Delta();
}

// ---- the outline's colour

engine::Outline* OutLineColor::Noted() {
    if (!m_outline) m_outline = Owner().Get<engine::Outline>();
    if (m_outline && !std::exchange(isOld, true)) oldColor = m_outline->GetColor();
    return m_outline.get();
}

void OutLineColor::GrayColor() {
    HOOK(this);
    if (auto* outline = Noted()) outline->SetColor({150 / 255.0f, 150 / 255.0f, 150 / 255.0f, 128 / 255.0f});
}

void OutLineColor::ResetColor() {
    HOOK(this);
    if (auto* outline = Noted()) outline->SetColor(oldColor);
}

// ---- the material

void TextMeshExtensions::RefreshShow() {
    HOOK(this);
    auto* text = Owner().ActiveInHierarchy() ? Owner().Get<TextMesh>() : nullptr;
    if (!text) return;
    auto material = text->OwnMaterial();
    auto set = [&](const char* property, auto value) {
        if (!material->Has(property)) return;
        if constexpr (std::is_same_v<decltype(value), float>)
            material->SetFloat(property, value);
        else
            material->SetColor(property, value);
    };
    constexpr float strength = 0.5f; // the shader thickens letters twice as much as these settings mean
    set("dilate", FaceDilate * strength);
    material->SetKeyword("OUTLINE_ON", m_outline);
    if (m_outline) {
        set("outlineColor", m_out_Color);
        set("outlineWidth", m_out_Width * strength);
    }
    material->SetKeyword("UNDERLAY_ON", m_underlay);
    if (m_underlay) {
        set("underlayColor", m_under_Color);
        set("underlayX", m_under_OffsetX);
        set("underlayY", m_under_OffsetY);
        set("underlayDilate", m_under_Dilate);
        set("underlaySoftness", m_under_Softness);
    }
}
