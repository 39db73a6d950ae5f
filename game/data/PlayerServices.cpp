#include "game/data/PlayerServices.h"

PlayerServices*& PlayerServices::Inst() {
    static PerGame<PlayerServices*> services;
    return *services;
}
