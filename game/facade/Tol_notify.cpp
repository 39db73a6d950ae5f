#include "game/facade/NotifyConst.h"
#include "game/facade/Tol.h"
#include "game/net/Request.h"
#include "game/net/wire/OpInfo.h"

using Tolvan::W5::Common::OperationCode;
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

// ---- answers of the web

void Tol::RegisterHttpCallBack(std::string_view code, OnHttpRequestFinish callback) {
    HOOK(this, code);
    HttpDic[code].Add(std::move(callback));
}

void Tol::UnRegisterHttpCallBack(std::string_view code, const OnHttpRequestFinish& callback) {
    HOOK(this, code);
    if (auto event = HttpDic.find(code); event != HttpDic.end()) return event->second.Remove(callback);
    engine::LogWarning("error: {0} UnRegister fail!", code);
}
