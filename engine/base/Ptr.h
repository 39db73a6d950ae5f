// A shared pointer to a record or a table row. Using a null one throws engine::Missing.
//
//   Ptr<ProtoItem> coins = New<ProtoItem>({.Id = 43000001, .Count = 5});
#pragma once
#include "engine/base/Missing.h"

#include <memory>
#include <utility>

namespace engine {

template <class T> struct Ptr : std::shared_ptr<T> {
    using std::shared_ptr<T>::shared_ptr;
    Ptr(std::shared_ptr<T> other) : std::shared_ptr<T>(std::move(other)) {}
    T* operator->() const { return Checked(this->get()); }
    T& operator*() const { return *Checked(this->get()); }
};

template <class T> Ptr<T> New(T value = {}) { return std::make_shared<T>(std::move(value)); }

} // namespace engine
