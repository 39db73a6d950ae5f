#include "game/platform/AndroidEscape.h"

CLASS(AndroidEscape, Base<Component>);

void AndroidEscape::SetAlert(std::string newTitle, std::string newMessage, std::string newYes, std::string newNo) {
    HOOK(this, newTitle, newMessage, newYes, newNo);
    title = std::move(newTitle), message = std::move(newMessage), yes = std::move(newYes), no = std::move(newNo);
}

void AndroidEscape::ShowExitAlert() { HOOK(); } // there is no such question on a desktop
