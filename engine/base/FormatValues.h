// Format for arguments that come as Values, from the notification bus or from scripts.
#pragma once
#include "engine/base/Value.h"

namespace engine {

std::string FormatValues(std::string_view pattern, const Value::List& arguments);

} // namespace engine
