#include "game/assets/update/HttpPingManager.h"

#include "engine/base/Random.h"
#include "game/net/web/HttpRequestManager.h"

CLASS(HttpPingManager, Base<Component>, KEEPS(HttpPingManager, isPingFinish), Member<&HttpPingManager::Timeout>);

static constexpr float SecondsForOne = 8;

std::string CDNPing::ToString() const {
    HOOK_RETURN(this);
    return Format("CDN: {0} ,Ping: {1} Pingtime {2}", Url, PingName, pingtime);
}

void HttpPingManager::StartRequestPing(std::vector<Ptr<CDNPing>> CDNs) {
    HOOK(this, CDNs);
    isPingFinish = false;
    ClearAllRequest();
    bestCDN = nullptr;
    if (CDNs.empty()) throw std::invalid_argument("error CDNs Length is zero ");
    engine::effectRandom.Shuffle(CDNs);
    for (auto& cdn : CDNs) RequestPing(cdn);
    timer_ = StartRoutine(RequestTimeout());
}

void HttpPingManager::RequestPing(Ptr<CDNPing> cdn) {
    HOOK(this, cdn);
    engine::LogInfo("Start ping cdn: {0} ping: {1}", cdn->PingName, cdn->Url);
    auto request = HttpRequestManager::Instance()->RequestNotInQuene(cdn->PingName, cdn->Url);
    request->SetTimeout(SecondsForOne);
    request->mOnDone = request->mOnFail = HttpRequest::FinishedDelegate::Of<&HttpPingManager::OnPingDone>(this);
    RequestDic.emplace_back(request, cdn);
    request->Request();
}

void HttpPingManager::OnPingDone(Ptr<HttpRequest> request) {
    HOOK(this, request);
    auto open = std::ranges::find_if(RequestDic, [&](auto& entry) { return entry.first == request; });
    if (isPingFinish || open == RequestDic.end()) return;
    const Ptr<CDNPing> cdn = open->second;
    RequestDic.erase(open);
    const bool answered = !request->isError();
    request->Dispose();
    if (!answered) return;
    engine::LogInfo("cdn: {0} ping: {1}", cdn->PingName, request->PingTime);
    cdn->pingtime = request->PingTime;
    bestCDN = cdn;
    OnGetBestCDNDone(cdn);
}

void HttpPingManager::OnGetBestCDNDone(Ptr<CDNPing> best) {
    HOOK(this, best);
    ClearAllRequest();
    isPingFinish = true;
    OnGetBestCDNDel(best);
}

Routine HttpPingManager::RequestTimeout() {
    HOOK_ROUTINE(this);
    co_await Seconds(Timeout);
    engine::LogError("HttpPingManager RequestTimeout");
    OnGetBestCDNDone(nullptr);
}

void HttpPingManager::ClearAllRequest() {
    HOOK(this);
    timer_.Stop();
    for (auto& [request, cdn] : std::exchange(RequestDic, {})) request->Dispose();
}
