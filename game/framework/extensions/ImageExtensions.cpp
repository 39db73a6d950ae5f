#include "game/framework/extensions/ImageExtensions.h"

#include "engine/ui/AspectFitter.h"
#include "engine/ui/Image.h"

// Small sprites share a texture, so the sprite's own size counts.
void TolvanEngine::Extensions::UIImageSetNativeAsceptRadio(engine::Image& image) {
    auto* fitter = image.Owner().Get<engine::AspectFitter>();
    if (fitter && image.sprite) fitter->SetRatio(image.sprite->area.width / image.sprite->area.height);
}
