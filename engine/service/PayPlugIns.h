// Plug-ins that take the payment for an order that the game's server has created. They reply with a message to an
// object of a fixed name, and tell the server themselves.
#pragma once
#include <string>

namespace engine {

// "OnPurchaseSuccess" or "OnPurchaseFailed" goes to "AliPayManager", with the status as a number.
class OrderTextWallet {
public:
    static OrderTextWallet& Named(const std::string& className);
    virtual ~OrderTextWallet() = default;
    virtual void SetSandBoxEnable(bool on) = 0;
    virtual void Pay(std::string order) = 0;
};

// "OnPurchaseSuccess" or "OnPurchaseFailed" goes to "WePayManager", with the status as a number.
class PrepaidWallet {
public:
    struct Order {
        std::string appId, partnerId, prepayId, package, nonceStr, timeStamp, sign;
    };
    static PrepaidWallet& Named(const std::string& className);
    virtual ~PrepaidWallet() = default;
    virtual void Init() = 0;
    virtual bool isPaySupported() const = 0;
    virtual void Pay(Order order) = 0;
};

// A games portal with accounts of its own. "OnBSGameSdkCallback" goes to "BiliSDKManager", with a JSON object of
// "callbackType", "code" and "data".
class GamePortal {
public:
    struct Order {
        int uid = 0;
        std::string username, roleId, serverId;
        int totalFee = 0, gameMoney = 0; // the fee in hundredths of a yuan
        std::string outTradeNo, subject, body, extensionInfo, notifyUrl, orderSign;
    };
    static GamePortal& Inst();
    virtual ~GamePortal() = default;
    virtual void init(bool debug, std::string merchantId, std::string appId, std::string serverId,
                      std::string appKey) = 0;
    virtual void login() = 0;
    virtual void logout() = 0;
    virtual void notifyZone(std::string serverId, std::string serverName, std::string roleId, std::string roleName) = 0;
    virtual void createRole(std::string roleName, std::string roleId) = 0;
    virtual void pay(Order order) = 0;
    virtual void showToast(std::string text) = 0;
};

} // namespace engine
