// Runs the web API calls one after the other, and tells its listeners when each has ended. It neither reads replies nor
// tries again. ProtocolGame_HttpRequest creates the calls; the facade passes on the finished ones by name.
#pragma once
#include "game/framework/core/SingletonBehaviour.h"
#include "game/net/web/HttpRequest.h"

#include <queue>

namespace TolvanEngine::Net {

class HttpRequestManager : public SingletonBehaviour<HttpRequestManager> {
public:
    // A GET and a POST. The caller may watch the request, but its callbacks belong to the manager. With an empty
    // address it fails.
    Ptr<HttpRequest> Request(const std::string& name, const std::string& address, const FieldMap& query = {});
    Ptr<HttpRequest> PostRequest(const std::string& name, const std::string& address, const FieldMap& form,
                                 const FieldMap& query = {});
    // The caller sets its callbacks, starts it and disposes it.
    Ptr<HttpRequest> RequestNotInQuene(const std::string& name, const std::string& address, const FieldMap& query = {});

    static std::string GetURLWithFields(const std::string& address, FieldMap fields = {}); // the address of a page
    bool isWorking() const;

    Signal<Ptr<HttpRequest>> FinishCallback;
    bool m_processing = false;
    std::queue<Ptr<HttpRequest>> m_queue;

private:
    static constexpr float wait = 1; // seconds for which a reply is kept

    Ptr<HttpRequest> CreateHttpRequest(const std::string& address, const FieldMap& query);
    Ptr<HttpRequest> Queue(Ptr<HttpRequest> request);
    void Tick();
    void OnFinished(Ptr<HttpRequest> request);
    Routine AutoDispose(Ptr<HttpRequest> request);
};

} // namespace TolvanEngine::Net

using TolvanEngine::Net::HttpRequestManager;
