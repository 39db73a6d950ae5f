// One plug-in for many small channels: their login, payment, toolbar and pages. It reports to a single listener.
#pragma once
#include "engine/object/Component.h"

#include <string>

namespace engine {

struct AggregatorUser {
    std::string uid, userName;
    std::string token; // a secret
};
struct AggregatorRole {
    std::string server, id, name, level;
};
struct AggregatorOrder {
    std::string orderId, goodsName;
    double amount = 0;
};
struct PayResult {
    std::string orderId;
};

class AggregatorListener : public Component {
public:
    virtual void onInitSuccess() = 0;
    virtual void onInitFailed(const std::string& message) = 0;
    virtual void onLoginSuccess(const AggregatorUser& userInfo) = 0;
    virtual void onSwitchAccountSuccess(const AggregatorUser& userInfo) = 0;
    virtual void onLoginFailed(const std::string& errMsg) = 0; // also when cancelled
    virtual void onLogoutSuccess() = 0;
    virtual void onSucceed(const std::string& infos) = 0; // the result of callFunction: JSON, with its "FunctionType"
    virtual void onFailed(const std::string& message) = 0;
    virtual void onPaySuccess(const PayResult& payResult) = 0;
    virtual void onPayFailed(const PayResult& payResult) = 0;
    virtual void onPayCancel(const PayResult& payResult) = 0;
    virtual void onExitSuccess() = 0;
};

class Aggregator {
public:
    enum Function { Forum = 101, UserCenter = 102, RealName = 105, CustomerCenter = 108, QueryGoods = 109 };
    enum class ToolbarPlace { TopLeft, TopRight, BottomLeft, BottomRight };

    static Aggregator& Inst();
    virtual ~Aggregator() = default;
    virtual void setListener(AggregatorListener& listener) = 0; // also starts the platform

    virtual void login() = 0;
    virtual void logout() = 0;
    virtual void pay(AggregatorOrder order, AggregatorRole role) = 0;
    virtual void createRole(AggregatorRole role) = 0;
    virtual void enterGame(AggregatorRole role) = 0;
    virtual void updateRole(AggregatorRole role) = 0;
    virtual void showToolbar(ToolbarPlace place) = 0;
    virtual void hideToolbar() = 0;
    virtual bool isFunctionSupported(int type) const = 0;
    virtual void callFunction(int type) = 0;
    virtual bool isChannelHasExitDialog() const = 0;
    virtual void exit() = 0; // asks the player whether to quit
    virtual void exitGame() = 0;

    virtual std::string userId() const = 0;
    virtual int channelType() const = 0;
    virtual std::string configValue(const std::string& key) const = 0;
    virtual std::string deviceId() const = 0;
};

} // namespace engine
