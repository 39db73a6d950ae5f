// The entry to the menu scene: opens the screens that must be there before any other, shows the opening movie once on
// each device, and leads to the login.
#pragma once
#include "game/framework/base/BaseMono.h"

class EntranceScript : public BaseMono {
public:
    void OnCreate() override;
    void Start() override;

    static void Open();
    static void OpenNext();
    static void GoToLoginGate();

private:
    Routine Enter();
};
