#include "game/shelf/SkipVideoOnClick.h"

#include "engine/input/Input.h"
#include "engine/video/FilmPlayer.h"

CLASS(SkipVideoOnClick, Base<Component>);

void SkipVideoOnClick::Update() {
    HOOK(this);
    auto* player = Owner().Get<engine::FilmPlayer>();
    if (player && engine::Input::PressedNow()) OnClick(*player);
}
