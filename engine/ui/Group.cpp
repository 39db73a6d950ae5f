#include "engine/ui/Group.h"

#include "engine/object/Class.h"
#include "engine/ui/Graphic.h"

namespace engine {

void Group::SetAlpha(float value) {
    if (value == alpha) return;
    alpha = value;
    ++Graphic::listChanges;
}
void Group::OnEnable() { ++Graphic::listChanges; }

CLASS(Group, Base<Component>, Member<&Group::alpha>, Member<&Group::blocksTaps>, Member<&Group::ignoresAbove>);

} // namespace engine
