// Sits on the copy of an effect and ends it: after one run of its animation, after its row's time, or after so many
// rounds. When the copy is destroyed, for any reason, the effect's owner is told.
#pragma once
#include "game/framework/base/BaseMono.h"

class EffInfo;

namespace engine {
class FigureRenderer;
struct PlayedAnimation;
} // namespace engine

class EffLiveMono : public BaseMono {
public:
    void SetEffInfo(EffInfo* effInfo);
    void Start() override;
    void PlaySkeletonAni();
    void TurnAround(); // call it when its unit has turned
    void RoundStart(const Value::List& param);
    void PlayEnd(Ptr<engine::PlayedAnimation> entry);
    void WeatherCheck(); // a new wave ends the weather that a skill has made
    void WeatherStop();  // its end won't be reported to the owner
    void DestoryEff();
    void OnDestroy() override;

    Ref<EffInfo> m_effInfo;
    Ref<engine::FigureRenderer> m_SkeletonAnimation; // only of an effect that plays once
    float m_startRound = 0, m_durationRound = 0, m_playTime = 0;
    std::string m_aniName; // of an after-image, in place of the row's
    bool m_nextStop = false;
};
