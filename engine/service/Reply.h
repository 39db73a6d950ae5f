// How the stand-ins reply: always in the next frame.
#pragma once
#include "engine/content/Assets.h"
#include "engine/service/StandIns.h"

#include <functional>

namespace engine {

// `effect` is what a success changes in the service itself.
template <class T>
void Deliver(const char* what, Answer<T> answer, Action<Answer<T>> done, std::function<void()> effect = {}) {
    auto work = [succeeded = answer.outcome == Outcome::Success, effect = std::move(effect)]() -> Held<Asset> {
        if (succeeded && effect) effect();
        return nullptr;
    };
    Assets::Later(what, work, [done, answer](Held<Asset>) { done(answer); });
}

// A failure has the code and message set in ServiceScript.
template <class T>
void Reply(const char* what, Outcome outcome, T value, std::function<void()> effect, Action<Answer<T>> done) {
    Answer<T> answer{outcome};
    if (outcome == Outcome::Success) answer.value = std::move(value);
    if (outcome == Outcome::Failure) {
        answer.code = ServiceScript::Inst().errorCode;
        answer.message = ServiceScript::Inst().errorMessage;
    }
    Deliver(what, std::move(answer), std::move(done), std::move(effect));
}

inline void Reply(const char* what, Outcome outcome, std::function<void()> effect, Action<Answer<>> done) {
    Reply(what, outcome, Nothing(), std::move(effect), std::move(done));
}

} // namespace engine
