// The queue of calls to the web API.
#pragma once
#include "game/framework/core/Service.h"

class WebServices : public Service<WebServices> {
public:
    virtual bool isWorking() { return false; } // an answer is awaited
};
