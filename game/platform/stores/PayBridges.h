// The bridges to the two wallets' plug-ins, which answer with messages to the object that has the bridge's name.
#pragma once
#include "engine/base/Enumeration.h"
#include "game/framework/core/SingletonBehaviour.h"

ENUMERATION(AliPayResultStatus, int, Other = -1, Success = 9000, Processing = 8000, Failed = 4000, RepeatRequest = 5000,
            Canel = 6001, NetError = 6002, ResultUnknow = 6004);
ENUMERATION(WePayErrCode, int, ERR_OK = 0, ERR_COMM = -1, ERR_USER_CANCEL = -2, ERR_SENT_FAILED = -3,
            ERR_AUTH_DENIED = -4, ERR_UNSUPPORT = -5, ERR_BAN = -6, Other = -9999);
ENUMERATION(WePayErrCodeResp, int, ERR_OK = 0, ERR_COMM = -1, ERR_USER_CANCEL = -2, ERR_SENT_FAILED = -3,
            ERR_AUTH_DENIED = -4, ERR_UNSUPPORT = -5, ERR_BAN = -6);

class AliPayManager : public SingletonBehaviour<AliPayManager> {
public:
    using ResultStatus = AliPayResultStatus;

    static std::string fullClassName();
    void SetSandBoxEnable(bool enable);
    void Purchase(const std::string& orderInfo);
    void OnPurchaseSuccess(const std::string& status);
    void OnPurchaseFailed(const std::string& status);
    static bool TryParse(const std::string& text, ResultStatus& value); // a name in any case, or a number

    void OnCreate() override;

    Signal<ResultStatus, std::string> ActionOnPurchaseSuccess, ActionOnPurchaseFailed;
};

class WePayManager : public SingletonBehaviour<WePayManager> {
public:
    using ErrCode = WePayErrCode;
    using ErrCodeResp = WePayErrCodeResp; // the codes that the plug-in itself knows
    using Text = const std::string&;

    static std::string fullClassName();
    void Init(const std::string& appId);
    bool isPaySupported();
    void Purchase(Text appId, Text partnerId, Text prepayId, Text package, Text nonceStr, Text timeStamp, Text sign);
    void OnPurchaseSuccess(const std::string& status);
    void OnPurchaseFailed(const std::string& status);
    static bool TryParse(const std::string& text, ErrCode& value);

    void OnCreate() override;

    Signal<ErrCode, std::string> ActionOnPurchaseSuccess, ActionOnPurchaseFailed;
};
