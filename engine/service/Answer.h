// What a service of the phone answers. Answers come on the main thread in a later frame, never inside the call, and
// every call gets one.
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
