// States by id, each with callbacks for entering it, for every frame and for leaving it.
#pragma once
#include "game/Common.h"

#include <optional>

template <class T> class StateMachine {
public:
    using StateFunc = Action<>;
    struct State {
        StateFunc Enter, Update, Leave;
    };

    void Add(T id, StateFunc enter, StateFunc update, StateFunc leave) { // each id once
        if (!m_States.try_emplace(id, State{enter, update, leave}).second)
            throw std::invalid_argument("The state is there already");
    }
    void SwitchTo(T state) { // the old state stays the current one until the new one has been entered
        const StateFunc enter = m_States.at(state).Enter;
        if (m_CurrentState) Call(&State::Leave);
        enter();
        m_CurrentState = state;
    }
    void Update() {
        if (m_CurrentState) Call(&State::Update);
    }
    void Shutdown() {
        if (m_CurrentState) Call(&State::Leave);
        m_CurrentState.reset();
    }
    const std::optional<T>& CurrentState() const { return m_CurrentState; }

private:
    void Call(StateFunc State::* what) { StateFunc(m_States.at(*m_CurrentState).*what)(); }

    OrderedMap<T, State> m_States;
    std::optional<T> m_CurrentState;
};
