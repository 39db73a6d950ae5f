#include "game/Common.h"

#include "game/assets/update/GameUpdateService.h"

bool GameUpdateService::GameUpdateEnable() {
    HOOK_RETURN();
    return false;
}
bool GameUpdateService::isPackNeedUpdate() {
    HOOK_RETURN();
    return false;
}
bool GameUpdateService::isAssetNeedUpdate_OnlyCheckVerion() {
    HOOK_RETURN();
    return false;
}
void GameUpdateService::StartCheckAssets(int number) { HOOK(number); }
