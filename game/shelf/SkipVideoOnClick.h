// Reports every press while there is a film player on the same object.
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
