// Opens a screen by its class, and passes it to `prepare` before it loads anything.
//
//   ShowScreen<CallPanelMono>([weapon](auto& screen) { screen.Demand(weapon); }, /*in place of*/ this);
#pragma once
#include "game/ui/stack/GUIScreenManager.h"

template <class Mono, class Prepare> void ShowScreen(Prepare prepare, GUIScreen* close = nullptr) {
    GUIScreenManager::ShowScreen(
        Mono::Info.asset,
        [prepare](Ref<GUIScreen> screen) {
            if (auto* mono = dynamic_cast<Mono*>(screen.get())) prepare(*mono);
        },
        close);
}
