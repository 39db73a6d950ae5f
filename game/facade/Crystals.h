#pragma once
#include "engine/base/Action.h"

bool SellsCrystals(); // for money, in this edition
// Tells the player that too few are left and, where they are sold, asks whether to get more.
void AskForCrystals(engine::Action<> toShop);
