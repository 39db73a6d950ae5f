// The common log message for a component that should be there but isn't.
#pragma once
#include "game/Common.h"

void LogMissingComponent(const SceneObject& object, const std::type_info& type);
