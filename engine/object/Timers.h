// The calls that components have asked for at a later time (`CallAfter` and `CallEvery`), in order of asking. A
// timer belongs to its component and goes with it; one on an inactive object runs on.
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
    // Waiting times are compared with a little slack, so that ten frames of a tenth are a second.
    static constexpr double Slack = 1e-6;

    void After(Component& host, std::string name, Action<> action, float seconds, float period); // period 0 for once
    bool Pending(const Component& host, std::string_view name) const;
    void Cancel(const Component& host, std::string_view name); // an empty name cancels all of the host
    void Run();                                                // those that are due in this frame

    double NextDue() const;                   // in game seconds from now; below 0 if there is none
    std::vector<std::string> Waiting() const; // one line each

private:
    struct Timer {
        Ref<Component> host; // none once it is cancelled or over
        std::string name;
        Action<> action;
        double due;
        float period; // 0 for once
    };
    std::vector<Timer> timers_;
    double due_ = 0; // none is due before
    bool running_ = false;
};

} // namespace engine
