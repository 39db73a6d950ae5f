#include "game/assets/update/RetryController.h"

#include "engine/object/Time.h"
#include "game/Common.h"

void RetryController::Retry() {
    const int next = std::min(m_duration + m_lastDuration, maxDelay);
    m_lastDuration = std::exchange(m_duration, next);
    --m_count;
    m_lastTried = engine::Time::RealNow();
}

Routine RetryController::RetryAndWait() {
    engine::LogInfo("RetryAndWait");
    Retry();
    co_await Until([this] { return isReadyForTry(); });
    engine::LogInfo("RetryAndWait End");
}

bool RetryController::isReadyForTry() const {
    return failed() || engine::Time::RealNow() > m_lastTried + std::min(m_duration, maxDelay);
}
