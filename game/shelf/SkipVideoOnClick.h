// Tells of every press while the film player on the same object is there.
#pragma once
#include "game/Common.h"

namespace engine {
class FilmPlayer;
}

class SkipVideoOnClick : public Component {
public:
    Action<engine::FilmPlayer&> OnClick;
    void Update() override;
};
