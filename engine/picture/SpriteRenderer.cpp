#include "engine/picture/SpriteRenderer.h"

#include "engine/object/Class.h"

namespace engine {

CLASS(SpriteRenderer, Base<Renderer>, Member<&SpriteRenderer::sprite>, Member<&SpriteRenderer::color>);

void SpriteRenderer::Draw(Drawing& drawing) {
    if (!sprite || color.a <= 0 || !SeenBy(drawing)) return;
    Vector2 size = sprite->Size() / sprite->pixelsPerUnit, low = -(sprite->pivot * size);
    mesh_.Clear();
    mesh_.AddQuad({low.x, low.y, size.x, size.y}, sprite->UV(), color.Bytes());
    drawing.Add(MakePiece(drawing, mesh_, sprite->texture.get()));
}

} // namespace engine
