// The template "StartPicture": what the player sees from the first frame until a screen replaces it.
#pragma once
#include "game/Common.h"

class StartPicture : public Component {
public:
    static void Show(); // if the content has one

    void OnCreate() override;
    void Update() override;
};
