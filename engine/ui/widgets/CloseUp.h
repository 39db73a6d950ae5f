// Enlarges small pictures: those below it are drawn again, `times` as large, and stay as sharp as the rest. Pictures
// that a layout arranges keep their size, and so do those that aren't drawings.
#pragma once
#include "engine/object/Component.h"
#include "engine/picture/Sprite.h"

#include <map>

namespace engine {

class CloseUp : public Component {
public:
    float times = 2;
    void LateUpdate() override;

private:
    std::map<std::string, Held<Sprite>, std::less<>> drawn_; // by name; null for what isn't a drawing
};

} // namespace engine
