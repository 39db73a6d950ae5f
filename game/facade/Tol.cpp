#include "game/facade/Tol.h"

Tol& Tol::inst() {
    static PerGame<Tol> facade;
    return *facade;
}

void Tol::LoadUp() {
    HOOK(this);
    ++num;
}

void Tol::LoadDown() {
    HOOK(this);
    if (--num == 0) LoadComplete();
}
