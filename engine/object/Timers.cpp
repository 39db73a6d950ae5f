#include "engine/object/Timers.h"

#include "engine/base/Log.h"
#include "engine/object/ClassInfo.h"
#include "engine/object/Component.h"
#include "engine/object/PerGame.h"
#include "engine/object/Time.h"

#include <algorithm>
#include <limits>

namespace engine {

Timers& Timers::Inst() {
    static PerGame<Timers> one;
    return *one;
}

void Timers::After(Component& host, std::string name, Action<> action, float seconds, float period) {
    due_ = std::min(due_, Time::Now() + seconds - Slack);
    timers_.push_back({&host, std::move(name), std::move(action), Time::Now() + seconds - Slack, period});
}

bool Timers::Pending(const Component& host, std::string_view name) const {
    return std::ranges::any_of(timers_, [&](auto& t) { return t.host == &host && (name.empty() || t.name == name); });
}

void Timers::Cancel(const Component& host, std::string_view name) {
    bool found = false;
    for (auto& timer : timers_)
        if (timer.host == &host && (name.empty() || timer.name == name)) {
            timer.host = nullptr;
            found = true;
        }
    if (found && !running_) std::erase_if(timers_, [](auto& t) { return !t.host; });
}

void Timers::Run() {
    const size_t count = timers_.size();
    if (!count || Time::Now() < due_) return;
    running_ = true;
    bool ended = false;
    for (size_t i = 0; i < count; ++i) {
        if (!timers_[i].host) {
            ended = true;
            continue;
        }
        if (Time::Now() < timers_[i].due) continue;
        Action<> action = timers_[i].action;
        Ref<Component> host = timers_[i].host;
        if (timers_[i].period > 0)
            timers_[i].due += timers_[i].period;
        else {
            timers_[i].host = nullptr;
            ended = true;
        }
        try {
            action();
        } catch (...) { LogException(Format("a timer of {0}", host ? host->Class().name : "")); }
    }
    running_ = false;
    if (ended) std::erase_if(timers_, [](auto& t) { return !t.host; });
    due_ = std::numeric_limits<double>::infinity();
    for (auto& timer : timers_) due_ = std::min(due_, timer.due);
}

double Timers::NextDue() const {
    double next = -1;
    for (auto& timer : timers_)
        if (const double due = std::max(timer.due + Slack - Time::Now(), 0.0); timer.host && (next < 0 || due < next))
            next = due;
    return next;
}

std::vector<std::string> Timers::Waiting() const {
    std::vector<std::string> lines;
    for (auto& timer : timers_)
        if (timer.host)
            lines.push_back(Format("timer \"{0}\" of {1} on \"{2}\" in {3:0.##} s", timer.name,
                                   timer.host->Class().name, timer.host->Name(), timer.due - Time::Now()));
    return lines;
}

} // namespace engine
