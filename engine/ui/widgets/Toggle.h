// A switch. In a group only one is on: turning it on turns the others off.
#pragma once
#include "engine/input/Handlers.h"
#include "engine/object/Component.h"

#include <vector>

namespace engine {

class ToggleGroup;

class Toggle : public Component, public ClickHandler {
public:
    bool on = false;
    Ref<ToggleGroup> group;
    Ref<SceneObject> mark;  // shown while it is on
    Signal<bool> onChanged; // only when the state really changes

    void SetOn(bool value);
    void SetGroup(ToggleGroup* value);

    void OnPointerClick(PointerEvent& event) override;
    void OnCreate() override;
    void OnSettings() override;

private:
    void ShowMark();
};

class ToggleGroup : public Component {
public:
    bool allowNone = false; // a click may turn off the one that is on

    Toggle* Chosen() const; // the one that is on

private:
    friend class Toggle;
    std::vector<Ref<Toggle>> members_;
};

} // namespace engine
