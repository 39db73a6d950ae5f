// Notes on an object for tools and searches. Few objects have any, so this is a component.
#pragma once
#include "engine/base/Enumeration.h"
#include "engine/object/Component.h"

namespace engine {

FLAGS(HideFlags, int, None = 0, HideInHierarchy = 1, HideInInspector = 2, NotEditable = 8, DontSave = 52);

class ObjectFlags : public Component {
public:
    std::string tag;
    HideFlags hideFlags = HideFlags::None; // for editors; the engine doesn't read it
    bool isStatic = false;                 // its author's promise that it doesn't move; the engine doesn't read it
};

bool HasTag(const SceneObject& object, std::string_view tag);

} // namespace engine
