#include "engine/ui/widgets/CloseUp.h"

#include "engine/content/Assets.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/picture/Graphics.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutGroup.h"

namespace engine {

static Held<Sprite> DrawAnew(const Sprite& small, float times) {
    const auto picture = Assets::Has(small.name) ? Assets::Load<Texture>(small.name) : nullptr;
    auto drawn = picture ? Texture::DrawSvg(picture->Drawing(), times * float(Graphics::Density())) : nullptr;
    if (!drawn) return nullptr; // it isn't a drawing, or would be too large
    auto large = Sprite::Whole(std::move(drawn), small.name);
    large->pivot = small.pivot;
    return large;
}

// Pictures may load late or change, so it checks them every frame.
void CloseUp::LateUpdate() {
    for (auto* image : Owner().GetAllInChildren<Image>()) {
        const Held<Sprite>& shown = image->sprite;
        if (!shown || image->mode != ImageMode::Simple || &image->Owner() == &Owner() ||
            image->Owner().Parent()->Get<LayoutGroup>())
            continue;
        auto [known, isNew] = drawn_.try_emplace(shown->name);
        if (isNew) known->second = DrawAnew(*shown, times);
        if (known->second) image->SetSprite(known->second);
    }
}

CLASS(CloseUp, Base<Component>, Member<&CloseUp::times>);

} // namespace engine
