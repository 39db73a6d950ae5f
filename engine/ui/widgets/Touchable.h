// A widget takes touches through the graphics on its object and below. If the object itself has none, this adds an
// empty one, so that the widget can be dragged or clicked in its gaps, too.
#pragma once

namespace engine {

class SceneObject;

void MakeTouchable(SceneObject& object);

} // namespace engine
