#include "engine/ui/Scaler.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Canvas.h"

#include <algorithm>

namespace engine {

float Scaler::Factor(Vector2 pixels) const {
    if (!(reference.x > 0 && reference.y > 0)) return 1;
    return std::min(pixels.x / reference.x, pixels.y / reference.y);
}

void Scaler::OnEnable() {
    if (Canvas* canvas = Owner().Get<Canvas>()) canvas->OnSettings();
}

CLASS(Scaler, Base<Component>, Member<&Scaler::reference>);

} // namespace engine
