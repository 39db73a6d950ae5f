#include "engine/input/EventTrigger.h"

#include "engine/input/PointerEvent.h"
#include "engine/object/Class.h"

#include <algorithm>

namespace engine {

CLASS(EventTrigger, Base<Component>);

void EventTrigger::Add(PointerKind kind, Action<PointerEvent&> action) {
    entries_.emplace_back(kind, std::move(action));
}

bool EventTrigger::Has(PointerKind kind) const {
    return std::ranges::any_of(entries_, [kind](auto& entry) { return entry.first == kind && entry.second; });
}

void EventTrigger::Call(PointerKind kind, PointerEvent& event) {
    for (auto& [wanted, action] : std::vector(entries_)) {
        if (wanted != kind) continue;
        try {
            action(event);
        } catch (...) { LogException("an entry of an event trigger"); }
    }
}

} // namespace engine
