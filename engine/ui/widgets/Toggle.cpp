#include "engine/ui/widgets/Toggle.h"

#include "engine/input/PointerEvent.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/widgets/Touchable.h"

#include <algorithm>

namespace engine {

CLASS(Toggle, Base<Component>, Implements<ClickHandler>, Member<&Toggle::on>, Member<&Toggle::group>,
      Member<&Toggle::mark>, Call<&Toggle::SetOn>);
CLASS(ToggleGroup, Base<Component>, Member<&ToggleGroup::allowNone>);

void Toggle::OnCreate() {
    MakeTouchable(Owner());
    OnSettings();
}
void Toggle::OnSettings() {
    SetGroup(group.get());
    ShowMark();
}
void Toggle::ShowMark() {
    if (mark) mark->SetActive(on);
}

void Toggle::SetGroup(ToggleGroup* value) {
    if (group) std::erase(group->members_, Ref<Toggle>(this));
    group = value;
    if (!group) return;
    std::erase_if(group->members_, [](auto& member) { return !member; });
    group->members_.emplace_back(this);
}

void Toggle::SetOn(bool value) {
    if (value == on) return;
    on = value;
    ShowMark();
    if (on && group)
        for (auto& other : std::vector(group->members_))
            if (other && other != this) other->SetOn(false);
    if (on == value)
        onChanged.Guarded("a listener of a toggle", on); // unless another toggle's listener has changed it back
}

void Toggle::OnPointerClick(PointerEvent& event) {
    if (event.button != PointerButton::Primary) return;
    if (!on || !group || group->allowNone) SetOn(!on);
}

Toggle* ToggleGroup::Chosen() const {
    auto found = std::ranges::find_if(members_, [](auto& member) { return member && member->on; });
    return found == members_.end() ? nullptr : found->get();
}

} // namespace engine
