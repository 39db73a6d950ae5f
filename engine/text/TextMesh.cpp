#include "engine/text/TextMesh.h"

#include "engine/object/Class.h"

namespace engine {

CLASS(TextMesh, Base<TextGraphic>);

Held<Material> TextMesh::OwnMaterial() {
    if (!own_ || !(ownOf_ == material)) {
        own_ = TextGraphic::DrawMaterial()->Copy();
        ownOf_ = material;
        SetDirty();
    }
    return own_;
}

Held<Material> TextMesh::DrawMaterial() const {
    return own_ && ownOf_ == material ? own_ : TextGraphic::DrawMaterial();
}

void TextMesh::BuildMesh(Mesh& mesh) { BuildLetters(mesh, Shown(), false, color); }

} // namespace engine
