// The banners that slide in from a unit's side of the screen and name a passive skill as it acts. Each row of the board
// has a lane on each side; the banners of one lane play one after another.
#pragma once
#include "game/framework/base/BaseMono.h"

#include <array>

class BaseSkillEff;
class PassivenameNode;

class PassiveSkillMono : public BaseMono {
public:
    static constexpr int Lanes = 4;

    void PlaySkillUI(BaseSkillEff* seInfo);
    void SortPlay();  // starts what waits on the left
    void SortPlay1(); // starts what waits on the right

    Ref<PassivenameNode> p_node;
    std::array<float, Lanes> m_uix = {-180, -60, 60, 180};                  // the heights of the lanes
    std::array<std::vector<Ref<SceneObject>>, Lanes> m_playDic, m_play1Dic; // left and right, the oldest first
    std::array<bool, Lanes> m_playingDic = {}, m_play1ingDic = {};

private:
    void PlayLanes(bool left);
};
