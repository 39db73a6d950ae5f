// How the game opens and closes screens.
#include "game/facade/Tol.h"
#include "game/framework/core/LogManager.h"
#include "game/framework/extensions/RichTextExtension.h"
#include "game/net/wire/Enumerations.h"
#include "game/net/wire/OperationCode.h"
#include "game/ui/stack/GUIScreenLoaderW5.h"
#include "game/ui/stack/GUIScreenManager.h"

using engine::LogLevel;

namespace TolvanEngine {

namespace Rich = Extensions::RichTextExtension;

// Screens that open once the game server's answer has come, by the code of that answer.
static OrderedMap<Tolvan::W5::Common::OperationCode, Ptr<GUIScreenParam>>& Parked() {
    static PerGame<OrderedMap<Tolvan::W5::Common::OperationCode, Ptr<GUIScreenParam>>> parked;
    return *parked;
}

void GUIScreenManager::ShowScreen(const std::string& assetName, ScreenAction Complete, GUIScreen* Close, bool CloseAll,
                                  bool isForce) {
    HOOK(assetName, Complete, Close, CloseAll, isForce);
    _ShowScreen(GUIScreenLoaderW5::GetTypeFromAssetName(assetName), assetName, std::move(Complete), Close, CloseAll,
                isForce);
}

void GUIScreenManager::_ShowScreen(ScreenType type, const std::string& assetName, ScreenAction Complete,
                                   GUIScreen* Close, bool CloseAll, bool isForce) {
    HOOK(type, assetName, Complete, Close, CloseAll, isForce);
    if (!assetName.empty()) logger().LogFormat(LogLevel::Information, logtag, "ShowScreen: {0}", assetName);
    Ptr<GUIScreenParam> param =
        std::make_shared<GUIScreenParam>(type, assetName, std::move(Complete), Close, CloseAll, isForce);
    OperationCode code;
    if (!GUIScreenLoaderW5::IsSendRequest(param, code)) return ShowScreen2(param);
    Tol::inst().Log(Rich::White(Format("{0} Send Server OperationCode >>> {1}", assetName, engine::NameOfValue(code))));
}

void GUIScreenManager::ShowScreen2(Ptr<GUIScreenParam> param) {
    HOOK(param);
    if (!param) return Tol::inst().Log(Rich::White("ShowScreen2 _param is null"));
    auto manager = Instance();
    if (param->isAll)
        manager->PopAllScreenInQuene(param->isForce);
    else if (param->Close)
        manager->PopScreenInQuene(param->Close.get(), param->isForce);
    if (!param->assetName.empty()) manager->ShowScreenInQuene(param->type, param->assetName, param->Complete);
}

void GUIScreenManager::CloseScreen(GUIScreen* Close, bool isForce) {
    HOOK(Close, isForce);
    if (!Close || !Close->Alive()) return;
    logger().LogFormat(LogLevel::Information, logtag, "CloseScreen: {0} isForce: {1}", Close->Name(), isForce);
    ShowScreen("", {}, Close, false, isForce);
}

void GUIScreenManager::CloseAllScreen(bool isForce) {
    HOOK(isForce);
    ShowScreen("", {}, nullptr, true, isForce);
}

void GUIScreenManager::AddCodeParamDic(OperationCode code, Ptr<GUIScreenParam> param) {
    HOOK(code, param);
    Parked()[code] = std::move(param);
}

bool GUIScreenManager::IsAwaited(OperationCode code) {
    HOOK_RETURN(code);
    return Parked().contains(code);
}

bool GUIScreenManager::RequsetBack(OperationCode code) {
    HOOK_RETURN(code);
    auto entry = Parked().find(code);
    if (entry == Parked().end()) return false;
    const auto param = entry->second;
    ShowScreen2(param);
    Parked().erase(code);
    return true;
}

void GUIScreenManager::RequestRefused(OperationCode code) {
    HOOK(code);
    Parked().erase(code);
}

void GUIScreenManager::ForgetRequests() {
    HOOK();
    Parked().clear();
    for (auto& entry : Instance()->m_PrepList) entry->failed = true; // a screen still loading would show the old game
}

} // namespace TolvanEngine
