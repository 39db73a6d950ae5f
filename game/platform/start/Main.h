// The first thing that runs: it gets the services ready and hands over to the facade.
#pragma once
#include "game/Common.h"

class Main : public Component {
public:
    void Start() override;
    void Init();

private:
    Routine Boot();
};
