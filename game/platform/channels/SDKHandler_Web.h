// What the handlers of the other editions have in common: they pass the web API's reply to a login to `LoginManager`,
// and follow an order to its end. They derive from it through `PlainChannel`.
#pragma once
#include "game/facade/Tol.h"
#include "game/platform/channels/SDKHandler.h"
#include "game/platform/login/LoginUserInfo.h"

struct Response_CreatePayOrder;
struct Response_GetLoginToken;

class SDKHandler_Web : public SDKHandler {
public:
    using WebRequest = Ptr<TolvanEngine::Net::HttpRequest>;

    bool m_isShowTips = true, m_isWaitServer = true;

protected:
    template <auto Method, class Handler> void Listen(Handler* handler, const char* call) {
        listening_.emplace_back(call, Tol::OnHttpRequestFinish::Of<Method>(handler));
        Tol::inst().RegisterHttpCallBack(call, listening_.back().second);
    }
    void StopListening();

    // True if the reply grants a token. Any other reply is dealt with here.
    static bool IsGranted(const WebRequest& request, Response_GetLoginToken& reply);
    static void LogInWith(const WebRequest& request, SDKLoginType type);
    static void LoginUnreadable();
    static void LogRefusal(int status, const std::string& desc);

    // True if the reply is an order of this pay type. A failure is reported here, with the prefix before its reason.
    static bool IsOrder(const WebRequest& request, const char* payType, const std::string& prefix,
                        Response_CreatePayOrder& reply);
    void FollowOrder(const Response_CreatePayOrder& reply);
    static void PayFailed(int code, const std::string& reason);

private:
    std::vector<std::pair<const char*, Tol::OnHttpRequestFinish>> listening_;
};
