// What all records sent over the network are built from.
#pragma once
#include "engine/base/DateTime.h"
#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"
#include "game/net/wire/Enumerations.h"

#include <concepts>
#include <optional>
#include <string>
#include <vector>

namespace Tolvan::W5::Common {
using engine::Field;
using engine::Fields;
using engine::OrderedMap;
using engine::Ptr;
using engine::Tag;

// A record with a Status. A deleted one removes the player's own copy.
template <class T>
concept IModel = requires(T& record) {
    { record.Status } -> std::same_as<ObjectStatus&>;
};

} // namespace Tolvan::W5::Common
