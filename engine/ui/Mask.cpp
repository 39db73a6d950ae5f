#include "engine/ui/Mask.h"

#include "engine/object/Class.h"
#include "engine/ui/Graphic.h"

namespace engine {

void Mask::SetShowGraphic(bool value) {
    showGraphic = value;
    OnEnable();
}
void Mask::OnEnable() { ++Graphic::listChanges; }

CLASS(Mask, Base<Component>, Member<&Mask::showGraphic>);

} // namespace engine
