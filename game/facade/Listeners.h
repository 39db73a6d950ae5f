// Who listens to one notification, and who waits for the answers of one operation.
#pragma once
#include "game/Common.h"

namespace Tolvan::W5::Net {
class Request;
}

struct NotifyEvent {
    Signal<const Value::List&> execute;
    void Notify(const Value::List& arguments) const;
};

struct NetEvent {
    Signal<Ptr<Tolvan::W5::Net::Request>> execute;
    void callBack(Ptr<Tolvan::W5::Net::Request> request) const;
};
