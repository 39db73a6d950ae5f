#include "game/data/DataCache.h"
#include "game/facade/Crystals.h"
#include "game/facade/NotifyConst.h"
#include "game/facade/Tol.h"
#include "game/net/Request.h"
#include "game/net/web/HttpRequest.h"
#include "game/net/wire/ErrorCode.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/SocialRecords.h"
#include "game/screens/exam/Belts.h"
#include "game/ui/stack/GUIScreen.h"
#include "game/ui/stack/GUIScreenManager.h"

using Tolvan::W5::Common::ErrorCode, Tolvan::W5::Common::OperationCode;
using Tolvan::W5::Net::Request;

void NotifyEvent::Notify(const Value::List& arguments) const {
    HOOK(this, arguments);
    execute(arguments);
}

void NetEvent::callBack(Ptr<Request> request) const {
    HOOK(this, request);
    execute(request);
}

// ---- notifications

void Tol::AddNotifyListener(std::string_view key, NotifyDelegate listener) {
    HOOK(this, key, listener);
    notifyDic[key].execute.Add(std::move(listener));
}

void Tol::RemoveNotifyListener(std::string_view key, const NotifyDelegate& listener) {
    HOOK(this, key, listener);
    auto event = notifyDic.find(key);
    if (event == notifyDic.end()) return engine::LogWarning("error: {0} remove fail!", key);
    event->second.execute.Remove(listener);
}

void Tol::Notify(std::string_view key, const Value::List& arguments) {
    HOOK(this, key, arguments);
    if (auto event = notifyDic.find(key); event != notifyDic.end()) event->second.Notify(arguments);
}

// ---- answers of the game server

void Tol::RegisterDataProccessCallBack(OperationCode code, OnProccessRequestFinish callback) {
    HOOK(this, code, callback);
    netDic[code].execute.Add(std::move(callback));
}

void Tol::UnRegisterDataProccessCallBack(OperationCode code, const OnProccessRequestFinish& callback) {
    HOOK(this, code, callback);
    if (auto event = netDic.find(code); event != netDic.end()) return event->second.execute.Remove(callback);
    std::string_view name = engine::NameOfValue(code);
    engine::LogWarning("error: {0} UnRegister fail!", name.empty() ? std::to_string(int(code)) : std::string(name));
}

// Tells the player why, and what to do about it.
static void TellRefusal(int code) {
    constexpr int usual = 0;
    if (code == ErrorCode::AddEnergy)
        Tol::inst().TipsText(code, usual, [] { GUIScreenManager::ShowScreen("BuyEnergyPanel"); }, usual);
    else if (code == ErrorCode::LackCrystals) {
        auto openTab = [](Ref<TolvanEngine::GUIScreen> shop) {
            if (shop) shop->DemandOpen("10");
        };
        auto openShop = [openTab] { GUIScreenManager::ShowScreen("ShopNewPanel", openTab, nullptr, true); };
        AskForCrystals(openShop);
    } else
        Tol::inst().TipsText(code); // the server's codes are words
}

void Tol::DataProccessCallBack(Ptr<Request> request) {
    HOOK(this, request);
    const auto& answer = *request->Res;
    if (answer.ReturnCode != 0) {
        const bool screenWaited = GUIScreenManager::IsAwaited(answer.OpCode);
        GUIScreenManager::RequestRefused(answer.OpCode);
        Notify(NotifyConst::OPERATION_REQUEST_ERROR, {request});
        if (!request->IsQuiet || screenWaited) TellRefusal(answer.ReturnCode);
    } else if (GUIScreenManager::RequsetBack(answer.OpCode)) { // the answer has opened a screen that waited for it
        if (answer.OpCode != OperationCode::GetExam) return;
        belts::Keep(request);
        if (answer.Exam) dataCache->m_examTimes = answer.Exam->ExamTimes;
    } else if (auto event = netDic.find(answer.OpCode); event != netDic.end())
        event->second.callBack(request);
}

// ---- answers of the web

void Tol::RegisterHttpCallBack(std::string_view code, OnHttpRequestFinish callback) {
    HOOK(this, code, callback);
    HttpDic[code].Add(std::move(callback));
}

void Tol::UnRegisterHttpCallBack(std::string_view code, const OnHttpRequestFinish& callback) {
    HOOK(this, code, callback);
    if (auto event = HttpDic.find(code); event != HttpDic.end()) return event->second.Remove(callback);
    engine::LogWarning("error: {0} UnRegister fail!", code);
}

void Tol::DoHttpCallBack(Ptr<HttpRequest> request) {
    HOOK(this, request);
    if (!request->www)
        engine::LogError("HTTP ERROR: www is null : {0}", request->RequestCode);
    else if (request->isError())
        engine::LogError("NET ERROR Code: {0},responseCode: {1} ,error: {2} ", request->RequestCode,
                         request->responseCode(), request->error());
    if (auto event = HttpDic.find(request->RequestCode); event != HttpDic.end()) event->second(request);
}
