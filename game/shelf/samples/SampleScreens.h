// Minimal screens, to try out the screen manager.
#pragma once
#include "game/ui/stack/GUIScreen.h"

class GUIScreen_Menu : public TolvanEngine::GUIScreen {
public:
    TolvanEngine::GUILayerType LayerType() const override { return TolvanEngine::GUILayerType::Menu; }
};

class GUIScreen_Test : public TolvanEngine::GUIScreen {
public:
    void OnCreate() override;
    void OnStart();
};

class GUIScreen_Test2 : public TolvanEngine::GUIScreen {
public:
    void OnCreate() override;
};
