#include "engine/script/Hook.h"

#include <map>

namespace engine::hook {

bool loaded = false;

namespace {
std::map<std::string, std::shared_ptr<Replacement>, std::less<>> replacements;
uint32_t generation = 1; // grows with every change, so that each site looks again
Site* running = nullptr;

// "void ns::Unit::LevelUp(int)" and "LevelUp" make "Unit::LevelUp".
std::string_view PlainMethod(std::string_view function, std::string_view method) {
    std::string tail = "::" + std::string(method) + "(";
    size_t end = function.find(tail);
    if (end == function.npos) return method;
    size_t from = function.find_last_of(" *&:", end - 1) + 1;
    return function.substr(from, end - from + 2 + method.size());
}
void Changed() {
    ++generation;
    loaded = !replacements.empty();
}
} // namespace

bool Replaced(Site& site) {
    if (site.seen != generation) {
        site.seen = generation;
        auto at = replacements.find(PlainMethod(site.function, site.method));
        site.script = at == replacements.end() ? nullptr : &at->second;
    }
    return site.script && !std::exchange(site.original, false);
}

Answer Run(Site& site, std::initializer_list<Arg> args) {
    auto replacement = *static_cast<std::shared_ptr<Replacement>*>(site.script); // it may replace itself
    std::vector<Value> values;
    bool outs = false;
    for (auto& arg : args) values.push_back(arg.to(arg.at)), outs |= arg.back != nullptr;

    struct Running {
        Site* outer;
        ~Running() { running = outer; }
    } guard{std::exchange(running, &site)};
    Value result = (*replacement)(values);
    if (!outs) return {result};

    const auto& results = result.AsList();
    size_t next = 1;
    for (auto& arg : args)
        if (arg.back && next < results.size()) arg.back(const_cast<void*>(arg.at), results[next++]);
    return {results.empty() ? Value() : results[0]};
}

Condition Rest(const Answer& answer) {
    if (!answer.value) return While([] { return false; });
    if (answer.value.AsShared() && *answer.value.AsShared()->type == typeid(RoutineHandle))
        return While([handle = answer.value.To<RoutineHandle>()] { return !handle.Done(); });
    return While([value = answer.value] { return value({}).To<bool>(); });
}

void Replace(std::string_view name, Replacement replacement) {
    replacements.insert_or_assign(std::string(name), std::make_shared<Replacement>(std::move(replacement)));
    Changed();
}
void Restore(std::string_view name) {
    if (auto at = replacements.find(name); at != replacements.end()) replacements.erase(at);
    Changed();
}
void RestoreAll() {
    replacements.clear();
    Changed();
}

void CallOriginal(const std::function<void()>& call) {
    if (!running) throw std::logic_error("no replaced method is running");
    Site& site = *running;
    site.original = true;
    struct Back {
        Site& site;
        ~Back() { site.original = false; }
    } back{site};
    call();
}

} // namespace engine::hook
