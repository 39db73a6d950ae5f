// What appears over the battle for a moment: the banners that announce a boss or an intruder, and the labels that name
// the skill a boss is about to use. The wave goes on when its banner has played, or at once if that can't be shown.
#pragma once
#include "game/framework/base/BaseMono.h"

namespace engine {
struct PlayedAnimation;
}

class BattleUIMono : public BaseMono {
public:
    void SetShowWarning(bool isshow);
    void SetShowIntrusion(bool isshow);
    void WaringPlayComplete(Ptr<engine::PlayedAnimation> entry);
    void IntrusionPlayComplete(Ptr<engine::PlayedAnimation> entry);

    void CreateSkillLabel(const std::string& skillname, Vector3 labpos); // at a point in the world
    void KillSkillLab();

    Ref<SceneObject> ui_eff_waring, ui_eff_intrusion; // null until first shown
    std::vector<Ref<SceneObject>> list_skilllab;

private:
    struct Banner;
    void ShowBanner(const Banner& banner, bool isshow);

    int labelsKilled_ = 0; // how often KillSkillLab has run: labels that it found still loading are dropped
};
