// Texts whose arguments come as values, over the notification bus or from scripts: as Format does it.
#pragma once
#include "engine/base/Value.h"

namespace engine {

std::string FormatValues(std::string_view pattern, const Value::List& arguments);

} // namespace engine
