// Opens and closes screens directly, without the screen table or the server's data. For tools and samples.
#pragma once
#include "game/ui/stack/GUIScreen.h"

namespace TolvanEngine {

class GUIScreenManagerShow {
public:
    static void ShowScreen(ScreenType type, const std::string& assetName, ScreenAction Complete = {});
    static void CloseScreen(GUIScreen* popScreen, bool isForce = false);
    static void CloseAllScreen(bool isForce = false);
};

} // namespace TolvanEngine
