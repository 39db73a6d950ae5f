#include "engine/input/EventSystem.h"

#include "engine/object/Class.h"
#include "engine/object/PerGame.h"

namespace engine {

CLASS(EventSystem, Base<Component>);

static PerGame<Ref<EventSystem>> current;

EventSystem* EventSystem::Current() { return current->get(); }

bool EventSystem::Suspended() { return Current() && !Current()->ActiveAndEnabled(); }

void EventSystem::OnCreate() {
    if (!Current()) *current = this;
}

} // namespace engine
