// Counts the attempts of one operation and paces them. Starting from 3 seconds, the waits grow to 6, 9, 15, 24...
#pragma once
#include "engine/object/Routine.h"

class RetryController {
public:
    using OutlivesRoutines = void;       // the routine that waits for it keeps it alive
    static constexpr int maxDelay = 100; // seconds

    RetryController(int firstWait, int attempts) : m_count(attempts), m_maxCount(attempts), m_duration(firstWait) {}

    void Retry();                   // an attempt has failed
    engine::Routine RetryAndWait(); // like `Retry`, and waits until the next attempt is due, if there is one
    int count() const { return m_maxCount - m_count; }
    bool failed() const { return m_count < 1; }
    bool isReadyForTry() const;

private:
    int m_count, m_maxCount; // attempts: left, and in all
    int m_duration, m_lastDuration = 0;
    double m_lastTried = -maxDelay; // real time
};
