// Whoever looks for a component that should be there logs in the same words that there is none.
#pragma once
#include "game/Common.h"

void LogMissingComponent(const SceneObject& object, const std::type_info& type);
