// The hook for a method that returns a reference to a value that it keeps, such as a cached list. What a script returns
// instead is kept for the next few calls.
//
//   const Range& Skill::Cells(bool toRight) { HOOK_RETURN_KEPT(Range, this, toRight); ... }
#pragma once
#include "engine/script/Hook.h"

#include <array>

namespace engine::hook {
template <class T> T& Keep(const Answer& answer) {
    static std::array<T, 64> kept;
    static size_t next = 0;
    T& one = kept[next++ % kept.size()];
    one = answer.value.To<T>();
    return one;
}
} // namespace engine::hook

#define HOOK_RETURN_KEPT(Type, ...)                                                                                    \
    HOOK_CHECK_(__VA_ARGS__);                                                                                          \
    if (engine::hook::loaded) [[unlikely]]                                                                             \
        if (HOOK_SITE_; auto answer = engine::hook::RunForAnswer(site, {__VA_ARGS__}))                                 \
    return engine::hook::Keep<Type>(answer)

// Like HOOK_RETURN_KEPT, for a method that returns a reference to a shared record.
#define HOOK_RETURN_SHARED(Type, ...)                                                                                  \
    HOOK_CHECK_(__VA_ARGS__);                                                                                          \
    if (engine::hook::loaded) [[unlikely]]                                                                             \
        if (HOOK_SITE_; auto answer = engine::hook::RunForAnswer(site, {__VA_ARGS__}))                                 \
    return *engine::hook::Keep<engine::Ptr<Type>>(answer)
