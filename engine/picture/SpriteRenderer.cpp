#include "engine/picture/SpriteRenderer.h"

#include "engine/object/Class.h"

namespace engine {

CLASS(SpriteRenderer, Base<Renderer>, Member<&SpriteRenderer::sprite>, Member<&SpriteRenderer::color>,
      Member<&SpriteRenderer::mirrorAt>);

void SpriteRenderer::Draw(Drawing& drawing) {
    if ((!sprite && materials.empty()) || color.a <= 0 || !SeenBy(drawing)) return;
    mesh_.Clear();
    if (!sprite) {
        mesh_.AddQuad({-0.5f, -0.5f, 1, 1}, {0, 0, 1, 1}, color.Bytes());
        return drawing.Add(MakePiece(drawing, mesh_, nullptr));
    }
    Vector2 size = sprite->Size() / sprite->pixelsPerUnit, low = -(sprite->pivot * size);
    mesh_.AddQuad({low.x, low.y, size.x, size.y}, sprite->UV(), color.Bytes(), mirrorAt);
    drawing.Add(MakePiece(drawing, mesh_, sprite->texture.get()));
}

} // namespace engine
