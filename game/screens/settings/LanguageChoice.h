// A language that the system settings offer for texts or for voices, and its toggle.
#pragma once
#include "game/Common.h"
#include "game/config/LanguageType.h"

namespace engine {
class ToggleGroup;
}

struct LanguageChoice {
    LanguageType language{};
    std::vector<std::string> parts; // of its row's value

    // Those of this edition among the system settings `first` to `last`. The language is the part at `place`; a row
    // that names none is logged and left out.
    static std::vector<LanguageChoice> Offered(int first, int last, size_t place);

    // Makes an item one toggle of the group. `changed` hears whether it is on, at once and at every change.
    static void MakeToggle(SceneObject& item, engine::ToggleGroup& group, bool on, Action<bool> changed);
};
