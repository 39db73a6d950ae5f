#include "engine/text/Outline.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/text/FontFile.h"
#include "engine/text/TextGraphic.h"

#include <algorithm>

namespace engine {

CLASS(Outline, Base<Component>, Implements<MeshEffect>, Member<&Outline::color>, Member<&Outline::width>);

void Outline::Refresh() {
    if (auto* graphic = Owner().Get<Graphic>()) graphic->SetDirty();
}

void Outline::SetColor(Color value) {
    color = value;
    Refresh();
}
void Outline::SetWidth(float value) {
    width = value;
    Refresh();
}

// Draws the letters again behind themselves, grown by the outline's width. The copies are last in the vertices, so that
// effects that count characters still work, and first in the triangles.
void Outline::ChangeMesh(Mesh& mesh) {
    auto* text = Owner().Get<TextGraphic>();
    if (!text || text->size <= 0) return;
    // As a fraction of the field's range. Near its end the edges of each letter's box would become visible, the sooner
    // the smaller the text is.
    constexpr float range = 2 * float(DistanceField::reach) / DistanceField::em; // relative to the size
    const float most = std::max(0.47f - 0.5f / (range * text->size), 0.0f);
    const float growth = std::clamp(width / (range * text->size), 0.0f, most);
    auto count = uint32_t(mesh.vertices.size());
    mesh.vertices.reserve(2 * count);
    for (uint32_t i = 0; i < count; ++i) {
        Vertex behind = mesh.vertices[i];
        behind.color = color.WithAlpha(color.a * float(behind.color.a) / 255).Bytes();
        behind.extra.y += growth;
        mesh.vertices.push_back(behind);
    }
    std::vector<uint32_t> letters = mesh.indices;
    for (uint32_t& index : mesh.indices) index += count;
    mesh.indices.insert(mesh.indices.end(), letters.begin(), letters.end());
}

} // namespace engine
