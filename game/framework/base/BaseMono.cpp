#include "game/framework/base/BaseMono.h"

#include "game/assets/loading/ResManager.h"
#include "game/framework/base/ClickShield.h"
#include "game/framework/base/MissingComponent.h"
#include "game/net/Request.h"
#include "game/net/web/HttpRequest.h"

#include <algorithm>

using Tolvan::W5::Common::OperationCode;

CLASS(BaseMono, Base<Component>, KEEPS(BaseMono, ResRoutine), Call<&BaseMono::AddNotifyListener>);

BaseMono::BaseMono() = default;
BaseMono::~BaseMono() = default;

// ---- notifications

void BaseMono::AddNotifyListener(std::string_view key, Tol::NotifyDelegate listener) {
    HOOK(this, key, listener);
    auto& [_, kept] = notifyCache.emplace_back(key, listener.BoundTo(this));
    Tol::inst().AddNotifyListener(key, kept);
}

void BaseMono::Notify(std::string_view key, const Value::List& arguments) {
    HOOK(key, arguments);
    Tol::inst().Notify(key, arguments);
}

void BaseMono::RemoveAllNotify() {
    HOOK(this);
    for (auto& [key, listener] : notifyCache) Tol::inst().RemoveNotifyListener(key, listener);
}

// ---- answers

template <class Cache, class Key> static auto Registered(Cache& cache, const Key& key) {
    return std::ranges::find_if(cache, [&](auto& entry) { return entry.first == key; });
}

void BaseMono::RegisterDataProccessCallBack(OperationCode code, Tol::OnProccessRequestFinish callback) {
    HOOK(this, code, callback);
    if (Registered(netCache, code) != netCache.end()) return;
    auto& [_, kept] = netCache.emplace_back(code, callback.BoundTo(this));
    Tol::inst().RegisterDataProccessCallBack(code, kept);
}

void BaseMono::UnRegisterDataProccessCallBack(OperationCode code) {
    HOOK(this, code);
    auto entry = Registered(netCache, code);
    if (entry == netCache.end()) return;
    Tol::inst().UnRegisterDataProccessCallBack(code, entry->second);
    netCache.erase(entry);
}

void BaseMono::RegisterHttpRequestCallBack(std::string_view name, Tol::OnHttpRequestFinish callback) {
    HOOK(this, name, callback);
    if (Registered(httpCache, name) != httpCache.end()) return;
    auto& [_, kept] = httpCache.emplace_back(name, callback.BoundTo(this));
    Tol::inst().RegisterHttpCallBack(name, kept);
}

void BaseMono::UnRegisterHttpRequestCallBack(std::string_view name) {
    HOOK(this, name);
    auto entry = Registered(httpCache, name);
    if (entry == httpCache.end()) return;
    Tol::inst().UnRegisterHttpCallBack(name, entry->second);
    httpCache.erase(entry);
}

void BaseMono::RemoveAllNetCache() {
    HOOK(this);
    for (auto& [code, callback] : netCache) Tol::inst().UnRegisterDataProccessCallBack(code, callback);
}

void BaseMono::RemoveAllHttpCache() {
    HOOK(this);
    for (auto& [name, callback] : httpCache) Tol::inst().UnRegisterHttpCallBack(name, callback);
}

// ---- routines

// Always active while it exists, so that routines keep running there.
static Component* ResourceHost() { return Tol::inst().resManager.get(); }

RoutineHandle BaseMono::StartRoutineSafeExt(Routine routine, bool forceSafe) {
    HOOK_RETURN(this, routine, forceSafe);
    Component* host = ResourceHost();
    if (Owner().ActiveInHierarchy() && (!forceSafe || !host)) return StartRoutine(std::move(routine));
    if (!host) return {};
    std::erase_if(ResRoutine, [](const RoutineHandle& handle) { return handle.Done(); });
    return ResRoutine.emplace_back(host->StartRoutine(std::move(routine)));
}

void BaseMono::StopAllResRoutine() {
    HOOK(this);
    while (!ResRoutine.empty()) {
        RoutineHandle last = std::move(ResRoutine.back());
        ResRoutine.pop_back();
        last.Stop();
    }
}

void BaseMono::Invoke(Action<> action, float seconds) {
    HOOK(this, action, seconds);
    StartRoutineSafeExt(YieldWaitExecute(std::move(action), seconds));
}

Routine BaseMono::YieldWaitExecute(Action<> action, float seconds) {
    HOOK_ROUTINE(this, action, seconds);
    co_await Seconds(seconds);
    action();
}

Routine BaseMono::BlockClickEvent(float seconds) {
    HOOK_ROUTINE(this, seconds);
    ClickShield shield;
    co_await Seconds(seconds);
}

// ---- finding

Ref<SceneObject> BaseMono::GetChildByName(SceneObject& parent, std::string_view name) {
    HOOK_RETURN(parent, name);
    return parent.FindInTree(name);
}

Ref<SceneObject> BaseMono::GetSelfChild(std::string_view name) {
    HOOK_RETURN(this, name);
    return GetChildByName(Owner(), name);
}

void BaseMono::ReportNoComponent(const SceneObject& object, const std::type_info& type) {
    LogMissingComponent(object, type);
}

// ---- destruction

void BaseMono::OnDestroy() {
    HOOK(this);
    try {
        OnDestroyBefore();
    } catch (...) { // the rest must still run, or the routines would outlive the component
        engine::LogException("OnDestroyBefore of " + Name());
    }
    RemoveAllNotify();
    RemoveAllNetCache();
    RemoveAllHttpCache();
    StopAllResRoutine();
    StopRoutines();
    OnDestroyAfter();
}

void BaseMono::OnDestroyBefore() { HOOK(this); }

void BaseMono::OnDestroyAfter() { HOOK(this); }
