// The record that an untyped argument holds, or null if it holds anything else.
//
//   if (auto piece = RecordOf<EquipInfo>(entry)) ...
#pragma once
#include "game/Common.h"

template <class T> Ptr<T> RecordOf(const Value& value) {
    auto* shared = value.AsShared();
    return shared && *shared->type == typeid(T) ? value.To<Ptr<T>>() : nullptr;
}
