// Applies a list of skins, one over the other, a few frames after being enabled.
#pragma once
#include "game/framework/base/BaseMono.h"

class AniSkinSettingMono : public BaseMono {
public:
    std::vector<std::string> skinNames;
    int Frame = 10;
    int currentFrame = 0;

    void OnEnable() override { currentFrame = 0; }
    void Update() override;
    bool CanSetSkin() const;
    void ChangeSkin();
};
