// The delayed calls of components (`CallAfter` and `CallEvery`), in the order they were requested. A timer belongs to
// its component and ends with it, but keeps running while the object is inactive.
#pragma once
#include "engine/base/Action.h"
#include "engine/object/Object.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Component;

class Timers {
public:
    static Timers& Inst();
    // Waiting times are compared with a little slack, so that ten frames of 0.1 seconds make a second.
    static constexpr double Slack = 1e-6;

    void After(Component& host, std::string name, Action<> action, float seconds, float period); // period 0 for once
    bool Pending(const Component& host, std::string_view name) const;
    void Cancel(const Component& host, std::string_view name); // an empty name cancels all of the host's
    void Run();                                                // runs the timers that are due in this frame

    double NextDue() const;                   // in game seconds from now; below 0 if there is none
    std::vector<std::string> Waiting() const; // one line each

private:
    struct Timer {
        Ref<Component> host; // null once it is cancelled or over
        std::string name;
        Action<> action;
        double due;
        float period; // 0 for once
    };
    std::vector<Timer> timers_;
    double due_ = 0; // no timer is due before this
    bool running_ = false;
};

} // namespace engine
