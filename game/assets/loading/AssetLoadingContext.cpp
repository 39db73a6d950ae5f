#include "game/assets/loading/AssetLoadingContext.h"

#include "engine/object/Time.h"
#include "game/assets/loading/AssetHolder.h"

#include <algorithm>

const Ptr<AssetLoadingContext>& AssetLoadingContext::nullContext() {
    static PerGame<Ptr<AssetLoadingContext>> done;
    if (!*done) {
        *done = std::make_shared<AssetLoadingContext>(AssetLocation(), "");
        (*done)->LoadingProgress = (*done)->m_progress = 1;
    }
    return *done;
}

void AssetLoadingContext::AddObserver(Callback callback, int timeout, std::string_view label) {
    m_observers.push_back({std::move(callback), std::string(label), engine::Time::Now(), timeout});
}

static void Deliver(const std::vector<AssetLoadingContext::Observation>& observers, const Ptr<AssetHolder>& holder) {
    for (auto& observer : observers) {
        try {
            observer.callback(holder);
        } catch (...) { engine::LogException("the end of loading " + holder->AssetName); }
    }
}

void AssetLoadingContext::ProcessTimeouts() {
    const double now = engine::Time::Now();
    auto late = std::ranges::stable_partition(
        m_observers, [now](const Observation& one) { return one.timeout < 1 || now - one.startAt <= one.timeout; });
    const std::vector<Observation> given(std::make_move_iterator(late.begin()), std::make_move_iterator(late.end()));
    m_observers.erase(late.begin(), late.end());
    Deliver(given, AssetHolder::NULL_());
}

void AssetLoadingContext::Finish(Ptr<AssetHolder> holder) {
    m_progress = LoadingProgress = 1;
    for (auto& observer : m_observers) holder->Acquire(observer.label);
    holder->Release(label); // the load's own hold
    InvokeFinish(std::move(holder));
}

void AssetLoadingContext::InvokeFinish(Ptr<AssetHolder> holder) { Deliver(std::exchange(m_observers, {}), holder); }
