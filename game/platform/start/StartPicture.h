// The template "StartPicture": what the player sees from the first frame on, until a screen stands in its place.
#pragma once
#include "game/Common.h"

class StartPicture : public Component {
public:
    static void Show(); // if the content has one

    void OnCreate() override;
    void Update() override;
};
