#include "engine/picture/SpriteRenderer.h"

#include "engine/object/Class.h"

namespace engine {

CLASS(SpriteRenderer, Base<Renderer>, Member<&SpriteRenderer::sprite>, Member<&SpriteRenderer::color>);

void SpriteRenderer::Draw(Drawing& drawing) {
    if (!sprite || color.a <= 0 || !SeenBy(drawing)) return;
    Vector2 size = sprite->Size() / sprite->pixelsPerUnit, low = -(sprite->pivot * size), high = low + size;
    Rect uv = sprite->UV();
    Vector2 from = uv.Min(), to = uv.Max();
    Color32 tint = color.Bytes();
    mesh_.Clear();
    mesh_.AddQuad({{low.x, low.y, 0}, from, tint}, {{low.x, high.y, 0}, {from.x, to.y}, tint},
                  {{high.x, high.y, 0}, to, tint}, {{high.x, low.y, 0}, {to.x, from.y}, tint});
    drawing.Add(MakePiece(drawing, mesh_, sprite->texture.get()));
}

} // namespace engine
