// Copies a tree of objects with the settings of its components. What the components created at run time (caches, bound
// callbacks, routines) isn't copied.
#pragma once

namespace engine {

struct ClassInfo;
class Component;
class Object;
class SceneObject;
struct Type;

class Copier {
public:
    static SceneObject& Copy(const SceneObject& source); // detached, so without callbacks yet

private:
    static void CopySettings(const Component& from, Component& to);
    static void Relink(const Type& type, void* value); // redirects references within the source tree to the copy
    static Object* Twin(Object* object);
};

} // namespace engine
