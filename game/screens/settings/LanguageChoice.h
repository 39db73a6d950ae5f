// A language that the system settings offer for texts or for voices, and its toggle.
#pragma once
#include "game/Common.h"
#include "game/config/LanguageType.h"

namespace engine {
class ToggleGroup;
}

struct LanguageChoice {
    LanguageType language{};
    std::vector<std::string> parts; // the parts of its row's value

    // The languages of this edition among the system settings `first` to `last`. Part `place` of a row names the
    // language; a row that names none is logged and skipped.
    static std::vector<LanguageChoice> Offered(int first, int last, size_t place);

    // Makes an item a toggle of the group. `changed` gets its state, at once and at every change.
    static void MakeToggle(SceneObject& item, engine::ToggleGroup& group, bool on, Action<bool> changed);
};
