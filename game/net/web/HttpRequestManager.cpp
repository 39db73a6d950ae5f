#include "game/net/web/HttpRequestManager.h"

#include "engine/base/DateTime.h"
#include "game/framework/core/LogManager.h"

namespace TolvanEngine::Net {

CLASS(HttpRequestManager, Base<Component>, KEEPS(HttpRequestManager, FinishCallback, m_processing),
      Call<&HttpRequestManager::isWorking>);

Ptr<HttpRequest> HttpRequestManager::CreateHttpRequest(const std::string& address, const FieldMap& query) {
    HOOK_RETURN(this, address, query);
    Ptr<HttpRequest> request = std::make_shared<HttpRequest>(this, address, query);
    request->AddHeader("Cache-Control", "no-cache");
    request->AddHeader("Pragma", "no-cache");
    return request;
}

Ptr<HttpRequest> HttpRequestManager::RequestNotInQuene(const std::string& name, const std::string& address,
                                                       const FieldMap& query) {
    HOOK_RETURN(this, name, address, query);
    auto request = CreateHttpRequest(address, query);
    request->RequestCode = name;
    return request;
}

Ptr<HttpRequest> HttpRequestManager::Request(const std::string& name, const std::string& address,
                                             const FieldMap& query) {
    HOOK_RETURN(this, name, address, query);
    return Queue(RequestNotInQuene(name, address, query));
}

Ptr<HttpRequest> HttpRequestManager::PostRequest(const std::string& name, const std::string& address,
                                                 const FieldMap& form, const FieldMap& query) {
    HOOK_RETURN(this, name, address, form, query);
    auto request = RequestNotInQuene(name, address, query);
    request->method = "POST";
    request->AddRangeData(form);
    return Queue(request);
}

Ptr<HttpRequest> HttpRequestManager::Queue(Ptr<HttpRequest> request) {
    m_queue.push(request);
    Tick();
    return request;
}

void HttpRequestManager::Tick() {
    HOOK(this);
    if (m_processing || m_queue.empty()) return;
    const Ptr<HttpRequest> request = std::move(m_queue.front());
    m_queue.pop();
    m_processing = true;
    request->Request();
    LogManager::NetworkLogger().Log("HttpRequest :" + request->url);
    request->mOnFail = request->mOnDone = request->mOnDisposed =
        HttpRequest::FinishedDelegate::Of<&HttpRequestManager::OnFinished>(this);
}

void HttpRequestManager::OnFinished(Ptr<HttpRequest> request) {
    HOOK(this, request);
    FinishCallback.Guarded("the end of a web request", request);
    StartRoutine(AutoDispose(request));
    m_processing = false;
    Tick();
}

Routine HttpRequestManager::AutoDispose(Ptr<HttpRequest> request) {
    HOOK_ROUTINE(this, request);
    co_await Seconds(wait);
    request->Dispose();
}

bool HttpRequestManager::isWorking() const {
    HOOK_RETURN(this);
    return m_processing || !m_queue.empty();
}

std::string HttpRequestManager::GetURLWithFields(const std::string& address, FieldMap fields) {
    HOOK_RETURN(address, fields);
    fields["RandomCache"] = std::to_string(engine::DateTime::Now().ticks);
    return HttpRequest::CreateURL({address}, "", fields);
}

} // namespace TolvanEngine::Net
