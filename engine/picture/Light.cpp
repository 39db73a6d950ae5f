#include "engine/picture/Light.h"

#include "engine/object/Class.h"

namespace engine {

CLASS(Light, Base<Component>, Member<&Light::kind>, Member<&Light::shadows>, Member<&Light::color>,
      Member<&Light::intensity>, Member<&Light::range>, Member<&Light::spotAngle>, Member<&Light::mask>);

} // namespace engine
