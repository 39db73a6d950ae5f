#include "game/shelf/samples/GUIScreenManagerShow.h"

#include "game/ui/stack/GUIScreenManager.h"

namespace TolvanEngine {

void GUIScreenManagerShow::ShowScreen(ScreenType type, const std::string& assetName, ScreenAction Complete) {
    engine::LogInfo("ShowScreen: {0}", assetName);
    GUIScreenManager::Instance()->ShowScreenInQuene(type, assetName, std::move(Complete));
}

void GUIScreenManagerShow::CloseScreen(GUIScreen* popScreen, bool isForce) {
    if (!popScreen) return;
    engine::LogInfo("CloseScreen: {0} isForce: {1}", popScreen->Name(), isForce);
    GUIScreenManager::Instance()->PopScreenInQuene(popScreen, isForce);
}

void GUIScreenManagerShow::CloseAllScreen(bool isForce) {
    engine::LogInfo("PopAllScreenInQuene");
    GUIScreenManager::Instance()->PopAllScreenInQuene(isForce);
}

} // namespace TolvanEngine
