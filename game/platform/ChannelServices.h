// The channel through which this edition is sold: its login, its purchases, its own exit question.
#pragma once
#include "game/framework/core/Service.h"

struct ValidatingProduct;

class ChannelServices : public Service<ChannelServices> {
public:
    virtual bool isLoading() { return false; }      // the player waits for it
    virtual bool isWaitServer() { return false; }   // a purchase is over once the game server has confirmed it
    virtual bool isShowTips() { return true; }      // a failed purchase is explained
    virtual bool isHasSDKExitUI() { return false; } // see ShowExitDialog
    virtual void ShowExitDialog() {}
    virtual void OnPurchaseComplete(const ValidatingProduct& /*product*/) {}
};
