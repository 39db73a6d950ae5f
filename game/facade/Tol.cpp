#include "game/facade/Tol.h"

#include "game/assets/bundles/AssetCount.h"
#include "game/assets/loading/AssetInfoManager.h"
#include "game/assets/loading/ResManager.h"

Tol& Tol::inst() {
    static PerGame<Tol> facade;
    return *facade;
}

void Tol::LoadUp() {
    HOOK(this);
    ++num;
}

void Tol::LoadDown() {
    HOOK(this);
    if (--num == 0) LoadComplete();
}

AssetCount& Tol::AssetCount(SceneObject& object) {
    HOOK_RETURN(object);
    return object.GetOrAdd<class AssetCount>();
}

void Tol::CreateManagers() {
    HOOK(this);
    if (TolvanKing) return;
    TolvanKing = &SceneObject::Make("TolvanKing");
    if (!AssetLoader::hasInstance()) TolvanKing->Add<AssetLoader>();
    if (!AssetInfoManager::hasInstance()) TolvanKing->Add<AssetInfoManager>();
    resManager = &TolvanKing->Add<ResManager>();
}

void Tol::FinalInitCallBack() {
    HOOK(this);
    act();
}
