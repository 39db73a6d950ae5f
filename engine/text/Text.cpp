#include "engine/text/Text.h"

#include "engine/object/Class.h"

namespace engine {

CLASS(Text, Base<TextGraphic>);

// Materials for pictures can't draw letters; for the greyscale one, the colours are made grey instead.
Held<Material> Text::DrawMaterial() const {
    Held<Material> own = TextGraphic::DrawMaterial();
    return own->Shader() == "UI/Text" ? own : DefaultMaterial();
}

void Text::BuildMesh(Mesh& mesh) {
    BuildLetters(mesh, Shown(), true, color);
    if (mesh.vertices.size() >= 4) { // only the characters have quads, not the end of the text
        mesh.vertices.resize(mesh.vertices.size() - 4);
        mesh.indices.resize(mesh.indices.size() - 6);
    }
    if (!material || material->Shader() != "UI/Default-GrayScale") return;
    for (Vertex& vertex : mesh.vertices) {
        Color32& c = vertex.color;
        c.r = c.g = c.b = uint8_t((c.r * 299 + c.g * 587 + c.b * 114) / 1000);
    }
}

} // namespace engine
