#include "engine/input/PointerEvent.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/picture/Camera.h"

namespace engine {

CLASS(PointerEvent, Member<&PointerEvent::button>, Member<&PointerEvent::id>, Member<&PointerEvent::position>,
      Member<&PointerEvent::pressPosition>, Member<&PointerEvent::pressCamera>, Member<&PointerEvent::under>,
      Member<&PointerEvent::down>, Member<&PointerEvent::dragging>, Member<&PointerEvent::clickCancelled>);

} // namespace engine
