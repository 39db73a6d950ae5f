// Brings the content up to date. There is no content server yet, so there is never anything newer.
#pragma once

class GameUpdateService {
public:
    static bool GameUpdateEnable(); // the client starts with the update screen
    static bool isPackNeedUpdate();
    static bool isAssetNeedUpdate_OnlyCheckVerion();
    static void StartCheckAssets(int number); // in the running game, when the server names another number
};
