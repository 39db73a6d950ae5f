// Reminders that the device shows while the game isn't open.
#pragma once
#include "game/framework/core/Service.h"

class NotificationServices : public Service<NotificationServices> {
public:
    virtual void CheckAllLocalNotification() {} // plans them anew
};
