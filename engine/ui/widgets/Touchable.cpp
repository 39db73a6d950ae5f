#include "engine/ui/widgets/Touchable.h"

#include "engine/object/SceneObject.h"
#include "engine/ui/EmptyTap.h"

namespace engine {

void MakeTouchable(SceneObject& object) {
    if (!object.Get<Graphic>()) object.Add<EmptyTap>();
}

} // namespace engine
