// Counts installs, sessions and milestones for the game's advertisers.
#pragma once
#include "engine/base/Action.h"
#include "engine/service/Answer.h"

#include <cstdint>
#include <string>
#include <vector>

namespace engine {

struct AttributionSettings {
    std::string appToken;        // a secret
    std::vector<int64_t> secret; // a secret too: its id and the four numbers
    bool production = true, sendInBackground = false, buffersEvents = false, opensDeferredLinks = true;
};

struct AttributionEvent {
    std::string token;
    double revenue = 0;   // ignored without a currency
    std::string currency; // "KRW"
};

class Attribution {
public:
    static Attribution& Inst();
    virtual ~Attribution() = default;
    virtual void Begin(AttributionSettings settings) = 0;
    virtual void Track(AttributionEvent event, Action<Answer<>> done = {}) = 0;

    Signal<Answer<>> sessionCounted;
    Signal<std::string> deferredLink; // the address that led to the install
};

} // namespace engine
