// Takes taps on its whole rectangle and draws nothing.
#pragma once
#include "engine/ui/Graphic.h"

namespace engine {

class EmptyTap : public Graphic {};

} // namespace engine
