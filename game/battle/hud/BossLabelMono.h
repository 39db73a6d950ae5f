// The label over a boss that names its next skill: a ribbon unrolls, and then the name appears on it.
#pragma once
#include "game/framework/base/BaseMono.h"

namespace engine {
class TextMesh;
}

class BossLabelMono : public BaseMono {
public:
    void InitAndPlay(const std::string& skillname);

    Ref<engine::Image> spr_skbg;
    Ref<engine::TextMesh> lbl_sklab;
};
