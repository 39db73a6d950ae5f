// A widget is touched through the graphics of its object and of what lies below. One without any gets an empty area.
#pragma once

namespace engine {

class SceneObject;

void MakeTouchable(SceneObject& object); // needs a graphic of its own: it is dragged or clicked in its gaps, too

} // namespace engine
