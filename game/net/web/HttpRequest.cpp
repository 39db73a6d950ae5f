#include "game/net/web/HttpRequest.h"

#include "engine/base/Random.h"
#include "engine/base/Strings.h"
#include "engine/object/Time.h"
#include "game/net/web/Addresses.h"

using engine::Time;

namespace TolvanEngine::Net {

struct HttpRequest::Members : MEMBERS(HttpRequest, RequestCode, method, url, timeOut, m_isDone, PingTime) {};
RECORDS(HttpRequest);

static constexpr size_t LongestReply = 16 << 20;

HttpRequest::HttpRequest(Component* owner, std::string address, float seconds)
    : owner(owner), url(std::move(address)), timeOut(seconds) {}
HttpRequest::HttpRequest(Component* owner, const std::string& address, const std::string& suffix)
    : HttpRequest(owner, address + suffix) {}
HttpRequest::HttpRequest(Component* owner, const std::string& address, const FieldMap& query)
    : HttpRequest(owner, address.empty() ? "" : CreateURL({address}, "", query)) {}

void HttpRequest::AddHeader(const std::string& name, const std::string& value) {
    HOOK(this, name, value);
    if (mHeaders.contains(name)) throw std::invalid_argument("the request has the header " + name + " already");
    mHeaders[name] = value;
}

void HttpRequest::AddData(const std::string& field, const std::string& value) {
    HOOK(this, field, value);
    wwwFrom.AddText(field, value);
}

void HttpRequest::AddRangeData(const FieldMap& fields) {
    HOOK(this, fields);
    for (auto& [field, value] : fields) AddData(field, value);
}

void HttpRequest::AddBinaryData(const std::string& field, const std::string& bytes, const std::string& fileName,
                                const std::string& mediaType) {
    HOOK(this, field, bytes, fileName, mediaType);
    wwwFrom.AddBinary(field, bytes, fileName, mediaType);
}

void HttpRequest::Request() {
    HOOK(this);
    owner->StartRoutine(Run());
}

Routine HttpRequest::Run() {
    const Ptr<HttpRequest> self = shared_from_this();
    const double start = Time::Now();
    if (IsWebAddress(url)) {
        Send();
        co_await Until([this] { return www->Done(); });
        PingTime = float(Time::Now() - start);
        co_await CheckTimeout();
    } else {
        co_await NextFrame();
    }
    PingTime = float(Time::Now() - start);
    m_isDone = true;
    // The callbacks may hold the request, which would then never be freed.
    const auto done = std::exchange(mOnDone, {}), failed = std::exchange(mOnFail, {});
    const auto disposed = std::exchange(mOnDisposed, {});
    (mDisposed ? disposed : error().empty() ? done : failed)(self);
}

void HttpRequest::Send() {
    url = ResetCache(url);
    www = std::make_shared<engine::WebRequest>(url);
    if (method == "POST")
        www->SetForm(wwwFrom);
    else if (method != "GET" && method != kHttpVerbTexture && method != kHttpVerbAudioClip)
        www->SetVerb(method);
    for (auto& [name, value] : mHeaders) www->SetHeader(name, value);
    www->SetTimeout(timeOut);
    www->SetReplyLimit(LongestReply);
    www->Send();
}

Routine HttpRequest::CheckTimeout() {
    HOOK_ROUTINE(this);
    for (const double start = Time::Now(); !mDisposed && !www->Done(); co_await NextFrame())
        if (timeOut > 0 && Time::Now() - start >= timeOut) {
            engine::LogError("HTTP request timeout : {0}", RequestCode);
            Dispose();
            break;
        }
    co_await NextFrame();
}

bool HttpRequest::isError() const {
    HOOK_RETURN(this);
    return !www || www->NetworkError() || !www->Error().empty() || !www->HasReply() || www->Status() != 200;
}

void HttpRequest::Dispose() {
    HOOK(this);
    if (www && !std::exchange(mDisposed, true)) www->Dispose();
}

Routine HttpRequest::CheckConnection(std::string address, Action<bool> reached) {
    HOOK_ROUTINE(address, reached);
    engine::WebRequest request(address);
    request.SetTimeout(timeout);
    request.Send();
    co_await Until([&] { return request.Done(); });
    reached(request.Error().empty());
}

std::string HttpRequest::CreateURL(const std::vector<std::string>& parts, const std::string& extension,
                                   const FieldMap& fields) {
    HOOK_RETURN(parts, extension, fields);
    std::string address = engine::Join(parts, "/");
    if (!extension.empty()) address += "." + extension;
    char separator = '?';
    for (auto& [key, value] : fields) address += std::exchange(separator, '&') + key + "=" + EncodedValue(value);
    return address;
}

std::string HttpRequest::ResetCache(const std::string& address) {
    HOOK_RETURN(address);
    const char separator = address.find('?') == address.npos ? '?' : '&';
    return address + separator + std::to_string(engine::effectRandom.Int(0, 1'000'000));
}

} // namespace TolvanEngine::Net
