// The reply of a phone's service. Every call gets one, on the main thread and in a later frame, never inside the call.
#pragma once
#include "engine/base/Enumeration.h"

#include <string>

namespace engine {

ENUMERATION(Outcome, int, Success, Failure, Cancel);

struct Nothing {};

template <class T = Nothing> struct Answer {
    Outcome outcome = Outcome::Success;
    int code = 0; // of a failure
    std::string message;
    T value{}; // of a success
};

} // namespace engine
