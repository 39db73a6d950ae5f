#include "game/devtools/console/DebugManager.h"

CLASS(DebugManager, Base<Component>, Call<&DebugManager::DebugEnabled>);

bool DebugManager::DebugEnabled() {
    HOOK_RETURN();
    return false;
}

bool DebugMenu::IsAvailable() const {
    HOOK_RETURN(this);
    return false;
}
void DebugMenu::Update() { HOOK(this); }
void DebugMenu::Dispose() { HOOK(this); }
