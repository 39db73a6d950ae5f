#include "engine/ui/widgets/Button.h"

#include "engine/input/PointerEvent.h"
#include "engine/object/Class.h"
#include "engine/ui/widgets/Touchable.h"

namespace engine {

CLASS(Button, Base<Component>, Implements<ClickHandler>);

void Button::OnCreate() { MakeTouchable(Owner()); }
void Button::OnPointerClick(PointerEvent& event) {
    if (event.button == PointerButton::Primary) onClick.Guarded("a listener of a button");
}

} // namespace engine
