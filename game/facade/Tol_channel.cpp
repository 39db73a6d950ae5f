// What the facade and the web API ask the channel and the present account. Both can be asked before those exist.
#include "game/facade/Tol.h"
#include "game/net/web/ProtocolGame_HttpRequest.h"
#include "game/platform/channels/SDKManager.h"
#include "game/platform/login/LoginManager.h"
#include "game/platform/login/WebViewUIShow.h"

std::string Tol::advertisingIdentifier() const {
    HOOK_RETURN(this);
    return SDKManager::hasInstance() ? SDKManager::Instance()->advertisingIdentifier() : "";
}

void Tol::Show_QA_EN() {
    HOOK(this);
    WebViewUIShow::ShowPelmoQAWeb();
}

std::string ProtocolGame_HttpRequest::retailID() {
    HOOK_RETURN();
    return std::to_string(SDKManager::hasInstance() ? SDKManager::Instance()->Retail() : SDKManager::Internal_Retail());
}

std::string ProtocolGame_HttpRequest::Token() {
    HOOK_RETURN();
    return LoginManager::hasInstance() ? LoginManager::Instance()->UserInfo->Token : "";
}
