// What the facade and the web API ask of the channel and of the present account.
#include "game/data/GamePlayerInfomation.h"
#include "game/facade/Tol.h"
#include "game/net/web/ProtocolGame_HttpRequest.h"
#include "game/platform/GameSetting.h"
#include "game/ui/stack/GUIScreenManager.h"

std::string Tol::GetPlatform() {
    HOOK_RETURN();
    return "google";
}

std::string Tol::advertisingIdentifier() const {
    HOOK_RETURN(this);
    return "";
}

void Tol::StoreLoadProductList() { HOOK(); }

void Tol::Show_QA_EN() {
    HOOK(this);
    GUIScreenManager::ShowScreen("WebPanel");
}

std::string ProtocolGame_HttpRequest::retailID() {
    HOOK_RETURN();
    return std::to_string(int(GameSetting::Instance()->retailID));
}

std::string ProtocolGame_HttpRequest::Token() {
    HOOK_RETURN();
    return GamePlayerInfomation::LoginToken();
}
