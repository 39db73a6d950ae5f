// The English publisher's edition. `ZelShareSDK` logs in and out; it takes no payment.
#include "game/platform/channels/PlainChannel.h"

#include "game/framework/core/MadeSingleton.h"
#include "game/net/web/HttpRequest.h"
#include "game/net/web/ServerConst.h"
#include "game/platform/channels/ZelShareSDK.h"
#include "game/platform/stores/PayFailure.h"

class SDKHandler_ZelShare : public PlainChannel<SDKHandler_ZelShare> {
public:
    void Init() override {
        HOOK(this);
        Listen<&SDKHandler_ZelShare::OnGetLoginToken>(this, ServerConst::API_Login);
    }

    void Login() override {
        HOOK(this);
        MadeSingleton<ZelShareSDK>().Login();
    }

    void LogOut(bool changeAccount) override {
        HOOK(this, changeAccount);
        MadeSingleton<ZelShareSDK>().LoginOut();
    }

    void Charge(const std::string& productID, const Value& extra) override {
        HOOK(this, productID, extra);
        PayFailed(PayFailure::NotStarted, "IAP is not supported on this device");
    }

    void OnGetLoginToken(WebRequest request) {
        HOOK(this, request);
        LogInWith(request, SDKLoginType::ZELSHARE);
    }
};
CLASS(SDKHandler_ZelShare, Base<SDKHandler_Web>);
