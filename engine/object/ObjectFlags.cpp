#include "engine/object/ObjectFlags.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

namespace engine {

CLASS(ObjectFlags, Base<Component>, Member<&ObjectFlags::tag>, Member<&ObjectFlags::hideFlags>,
      Member<&ObjectFlags::isStatic>);

bool HasTag(const SceneObject& object, std::string_view tag) {
    const auto* flags = object.Get<ObjectFlags>();
    return flags && flags->tag == tag;
}

} // namespace engine
