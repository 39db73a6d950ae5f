// The scene singleton of a class, created if there is none. Its first use would do the same, but would log it; while
// the start builds its services, that is no surprise.
#pragma once
#include "game/Common.h"

template <class T> T& MadeSingleton() {
    if (!T::hasInstance()) SceneObject::Make("Singleton_" + engine::ClassOf<T>().qualified).template Add<T>();
    return *T::Instance();
}
