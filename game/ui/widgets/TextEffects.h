// Small components beside a text that change how it looks.
#pragma once
#include "engine/ui/MeshEffect.h"
#include "game/Common.h"

namespace engine {
class Outline;
class Text;
class TextMesh;
} // namespace engine

// One line of a text: where its letters are in the list of triangles, six corners each.
struct Line {
    Line(int startIndex, int length)
        : StartVertexIndex(startIndex), EndVertexIndex(startIndex + 6 * length - 1), VertexCount(6 * length) {}
    const int StartVertexIndex, EndVertexIndex, VertexCount;
};

// Moves the letters of a plain text apart. If the text has an outline, that component must come after this one.
class TextSpacing : public Component, public engine::MeshEffect {
public:
    float _textSpacing = 1; // in the text's units, for each letter

    void ChangeMesh(engine::Mesh& mesh) override;
    void OnEnable() override { Refresh(); }
    void OnDisable() override { Refresh(); }
    void OnSettings() override { Refresh(); }

private:
    void Refresh();
};

// A caption that moves to the left without end. The template places copies of its text below it, so that the next one
// follows where the first ends.
class AutoSrollText : public Component {
public:
    float ScrollSpeed = 3; // 1 is 20 units per second
    Ref<engine::Text> m_text;
    Ref<engine::TextMesh> m_textMesh;
    std::vector<Ref<engine::Text>> m_CloneTextObjects; // what shows the caption, the first one included
    std::vector<Ref<engine::TextMesh>> m_CloneTextMeshObjects;
    Vector2 startPosition, localposition;
    float scrollPosition = 0, width = 0;
    bool isDirty = false; // measured anew in the next frame

    std::string TextContent() const;
    void SetTextContent(const std::string& value);
    void Refresh();

    void OnCreate() override;
    void Start() override { Refresh(); }
    void Update() override;
};

// Greys the outline of a text, and gives it its first colour back.
class OutLineColor : public Component {
public:
    void GrayColor();
    void ResetColor();

    engine::Color oldColor;
    bool isOld = false; // `oldColor` has been stored

private:
    engine::Outline* Noted();
    Ref<engine::Outline> m_outline;
};

// Boldness, outline and shadow of a text, for its own material.
class TextMeshExtensions : public Component {
public:
    float FaceDilate = 0;
    bool m_outline = false;
    engine::Color m_out_Color{0, 0, 0, 1};
    float m_out_Width = 0;
    bool m_underlay = false;
    engine::Color m_under_Color{0, 0, 0, 0.5f};
    float m_under_OffsetX = 0, m_under_OffsetY = 0, m_under_Dilate = 0, m_under_Softness = 0;

    void RefreshShow(); // applies the settings after a change
    void Start() override { RefreshShow(); }
    void OnSettings() override { RefreshShow(); }
};
