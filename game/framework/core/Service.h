// What one part of the game asks of another that may not be there. The class itself answers for the missing one: not
// there, not busy. Who offers the service derives from it and enters itself.
//
//   BattleHost::Inst().GoHome();
//   BattleHost::Enter(this);
#pragma once
#include "game/Common.h"

template <class T> class Service {
public:
    virtual ~Service() = default;
    static T& Inst() {
        static T nobody;
        return *Entered() ? **Entered() : nobody;
    }
    static void Enter(T* service) { *Entered() = service; } // none takes it off

private:
    static PerGame<T*>& Entered() {
        static PerGame<T*> service;
        return service;
    }
};
