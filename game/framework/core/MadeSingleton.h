// Returns the scene singleton of a class and creates it if there is none. `Instance` does the same, but logs a warning
// when it has to create one.
#pragma once
#include "game/Common.h"

template <class T> T& MadeSingleton() {
    if (!T::hasInstance()) SceneObject::Make("Singleton_" + engine::ClassOf<T>().qualified).template Add<T>();
    return *T::Instance();
}
