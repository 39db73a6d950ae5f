// Takes pointer events for code that isn't a component of the touched object. It only handles those it has entries for.
//
//   object.GetOrAdd<EventTrigger>().Add(PointerKind::Down, Action<PointerEvent&>::Of<&Board::OnPointerDown>(this));
#pragma once
#include "engine/base/Enumeration.h"
#include "engine/object/Component.h"

#include <utility>
#include <vector>

namespace engine {

class PointerEvent;

ENUMERATION(PointerKind, int, Down, Up, Click, BeginDrag, Drag, EndDrag);

class EventTrigger : public Component {
public:
    void Add(PointerKind kind, Action<PointerEvent&> action);
    void Clear() { entries_.clear(); }

    bool Has(PointerKind kind) const;
    void Call(PointerKind kind, PointerEvent& event); // its entries, in the order added

private:
    std::vector<std::pair<PointerKind, Action<PointerEvent&>>> entries_;
};

} // namespace engine
