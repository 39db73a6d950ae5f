#include "engine/script/Hook.h"

#include "engine/base/Format.h"

#include <map>
#include <set>

extern "C" [[gnu::weak]] engine::hook::Site __start_hook_sites[], __stop_hook_sites[]; // set by the linker

namespace engine::hook {

bool loaded = false;

namespace {
using Slot = std::shared_ptr<Replacement>;
std::map<std::string, Slot, std::less<>> replacements;
uint32_t generation = 1; // grows with every change, so that each site looks up its replacement again

// The method that runs its own body the next time it is called.
Slot* original = nullptr;
bool originalAtOnce = false;

// "void ns::Unit::LevelUp(int)" and "LevelUp" make "Unit::LevelUp". A method of a template with a parameter Self
// belongs to that class.
std::string PlainMethod(std::string_view function, std::string_view method) {
    if (const size_t at = function.find("[Self = "); at != function.npos) {
        const std::string_view self = function.substr(0, function.find_first_of(",]", at));
        return std::string(self.substr(self.find_last_of(" :") + 1)) + "::" + std::string(method);
    }
    const size_t end = function.find("::" + std::string(method) + "(");
    if (end == function.npos) return std::string(method);
    const size_t from = function.find_last_of(" *&:", end - 1) + 1;
    return std::string(function.substr(from, end - from)) + "::" + std::string(method);
}

Slot* Find(std::string_view method) {
    auto at = replacements.find(method);
    return at == replacements.end() ? nullptr : &at->second;
}

void Changed() {
    ++generation;
    loaded = !replacements.empty();
    original = nullptr;
}

std::shared_ptr<Call> Prepare(std::initializer_list<Arg> args) {
    auto call = std::make_shared<Call>();
    call->args.reserve(args.size());
    for (auto& arg : args) call->args.push_back(arg.form->to(arg));
    return call;
}

Value Do(Site& site, const std::shared_ptr<Call>& call) {
    Slot replacement = *static_cast<Slot*>(site.script); // the script may replace the method while it runs
    return (*replacement)(call);
}

void TakeOuts(const Call& call, std::initializer_list<Arg> args) {
    size_t next = 0;
    for (auto& arg : args)
        if (arg.form->back && next < call.outs.size()) arg.form->back(const_cast<void*>(arg.at), call.outs[next++]);
}

Routine Rest(std::shared_ptr<Call> call, Value answer, bool* ownBody) {
    if (auto* shared = answer.AsShared()) {
        if (*shared->type == typeid(RoutineHandle))
            co_await RoutineHandle(*static_cast<RoutineHandle*>(shared->what.get()));
        else if (auto* made = static_cast<Routine*>(shared->what.get());
                 *shared->type == typeid(Routine) && made->Get())
            co_await std::move(*made);
    }
    *ownBody = call->ownBody;
}
} // namespace

bool Replaced(Site& site) {
    if (site.seen != generation) {
        site.seen = generation;
        site.script = Find(PlainMethod(site.function, site.method));
    }
    if (original) [[unlikely]] {
        if (std::exchange(original, nullptr) == site.script) return false;
        if (originalAtOnce) throw Overridden("overridden by " + PlainMethod(site.function, site.method));
    }
    return site.script;
}

bool Run(Site& site, std::initializer_list<Arg> args) {
    if (!Replaced(site)) return false;
    auto call = Prepare(args);
    Do(site, call);
    TakeOuts(*call, args);
    return !call->ownBody;
}

Answer RunForAnswer(Site& site, std::initializer_list<Arg> args) {
    if (!Replaced(site)) return {};
    auto call = Prepare(args);
    call->answers = true;
    Value value = Do(site, call);
    TakeOuts(*call, args);
    return {!call->ownBody, std::move(value)};
}

Routine RunRoutine(Site& site, std::initializer_list<Arg> args, bool& ownBody) {
    auto call = Prepare(args);
    call->routine = true;
    Value answer = Do(site, call);
    return Rest(std::move(call), std::move(answer), &ownBody);
}

// ---- arguments
const ArgForm Arg::Bool{[](const Arg& arg) { return Value(arg.integer != 0); }};
const ArgForm Arg::Integer{[](const Arg& arg) { return Value(arg.integer); }};
const ArgForm Arg::Real{[](const Arg& arg) { return Value(arg.real); }};
const ArgForm Arg::Text{From<std::string>};
const ArgForm Arg::AnObject{[](const Arg& arg) { return Value(static_cast<const Object*>(arg.at)); }};
Value Arg::Lend(const Arg& arg) { // without an owner, which tells the script layer to take it back
    if (!arg.at) return {};
    return Value::Shared{std::shared_ptr<void>(std::shared_ptr<void>(), const_cast<void*>(arg.at)), arg.form->type};
}

// ---- replacements
bool Exists(std::string_view method) {
    static const auto all = [] {
        std::set<std::string, std::less<>> names;
        for (const Site* site = __start_hook_sites; site != __stop_hook_sites; ++site)
            names.insert(PlainMethod(site->function, site->method));
        return names;
    }();
    return all.contains(method);
}
void Replace(std::string_view method, Replacement replacement) {
    replacements.insert_or_assign(std::string(method), std::make_shared<Replacement>(std::move(replacement)));
    Changed();
}
void Restore(std::string_view method) {
    if (auto at = replacements.find(method); at != replacements.end()) replacements.erase(at);
    Changed();
}
void RestoreAll() {
    replacements.clear();
    Changed();
}

void CallOriginal(std::string_view method, const std::function<void()>& call) {
    struct Back {
        ~Back() { original = nullptr; }
    } back;
    original = Find(method);
    originalAtOnce = true;
    call();
}

Routine OriginalRoutine(std::string method, Routine routine) {
    original = Find(method);
    originalAtOnce = false;
    co_await std::move(routine); // its hook line runs next
}

} // namespace engine::hook
