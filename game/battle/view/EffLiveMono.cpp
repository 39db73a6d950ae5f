#include "game/battle/view/EffLiveMono.h"

#include "engine/skeleton/FigureRenderer.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/view/EffInfo.h"
#include "game/config/rows/SkillRows.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/TolvanExtensions.h"

CLASS(EffLiveMono, Base<BaseMono>,
      KEEPS(EffLiveMono, m_effInfo, m_SkeletonAnimation, m_startRound, m_durationRound, m_playTime, m_aniName,
            m_nextStop),
      Call<&EffLiveMono::DestoryEff>);

void EffLiveMono::SetEffInfo(EffInfo* effInfo) {
    HOOK(this, effInfo);
    m_effInfo = effInfo;
    m_durationRound = effInfo->durationRound;
    m_playTime = effInfo->m_effData->time;
}

void EffLiveMono::Start() {
    HOOK(this);
    if (!m_effInfo) return; // null if this is the copy of an effect that was playing
    m_startRound = BattleCache::Inst().m_halfRound;
    if (m_durationRound > 0)
        AddNotifyListener(NotifyConst::ROUND_START, Tol::NotifyDelegate::Of<&EffLiveMono::RoundStart>(this));

    const bool once = m_effInfo->m_effData->loop == 0;
    if (once) m_SkeletonAnimation = Owner().Get<engine::FigureRenderer>();
    if (m_SkeletonAnimation)
        m_SkeletonAnimation->GetTracks().completed.Add(
            Action<Ptr<engine::PlayedAnimation>>::Of<&EffLiveMono::PlayEnd>(this));
    else if (once)
        Invoke(Action<>::Of<&EffLiveMono::DestoryEff>(this), m_effInfo->m_effData->time);
    PlaySkeletonAni();
    if (m_SkeletonAnimation && !m_SkeletonAnimation->GetTracks().Playing()) DestoryEff(); // or it never ends
}

void EffLiveMono::PlaySkeletonAni() {
    HOOK(this);
    if (m_SkeletonAnimation && !m_aniName.empty())
        m_SkeletonAnimation->GetTracks().Set(0, m_aniName, m_effInfo->m_effData->loop == 0);
    else
        m_effInfo->Play();
}

void EffLiveMono::TurnAround() {
    HOOK(this);
    if (m_effInfo && m_effInfo->m_inst && m_effInfo->m_effData->loop == 1 && Owner().Active()) m_effInfo->Play();
}

void EffLiveMono::RoundStart(const Value::List& param) {
    HOOK(this, param);
    if (m_effInfo && BattleCache::Inst().m_halfRound >= m_effInfo->durationRound + m_startRound) DestoryEff();
}

void EffLiveMono::PlayEnd(Ptr<engine::PlayedAnimation> entry) {
    HOOK(this, entry);
    DestoryEff();
}

void EffLiveMono::WeatherCheck() {
    HOOK(this);
    if (m_durationRound != 0) DestoryEff();
}

void EffLiveMono::WeatherStop() {
    HOOK(this);
    m_nextStop = true;
}

void EffLiveMono::DestoryEff() {
    HOOK(this);
    DestroyEnhance(&Owner());
}

void EffLiveMono::OnDestroy() {
    HOOK(this);
    BaseMono::OnDestroy();
    if (m_effInfo && !m_nextStop) m_effInfo->PlayComplete();
}
