#pragma once
#include "engine/base/Action.h"

bool SellsCrystals(); // for money, in this edition
// Tells that too few are left, and asks whether to get some more where they are sold.
void AskForCrystals(engine::Action<> toShop);
