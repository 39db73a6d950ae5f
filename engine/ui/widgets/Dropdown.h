// Shows the chosen one of several options; a click opens the list of all.
#pragma once
#include "engine/input/Handlers.h"
#include "engine/object/Component.h"

#include <string>
#include <vector>

namespace engine {

class TextGraphic;

class Dropdown : public Component, public ClickHandler, public TypingHandler {
public:
    std::vector<std::string> options;
    int value = 0;            // the index of the chosen option
    Ref<TextGraphic> caption; // shows the chosen option
    Ref<SceneObject> list;    // shown while it is open, over everything
    Ref<SceneObject> row;     // below the list: copied for each option; its first text shows the option
    Signal<int> onChanged;

    void SetOptions(std::vector<std::string> to);
    void SetValue(int to); // out of range means first or last
    const std::string& Chosen() const;

    bool IsOpen() const;
    void Open();
    void Close();

    void OnPointerClick(PointerEvent& event) override;
    void OnTyped(const std::string&) override {}
    void OnKey(Key key) override;
    void OnFocusLost() override; // a press elsewhere closes the list
    void OnCreate() override;
    void OnDisable() override { Close(); }
    void OnSettings() override { Show(); }

private:
    void Show();
    std::vector<Ref<SceneObject>> rows_;
};

} // namespace engine
