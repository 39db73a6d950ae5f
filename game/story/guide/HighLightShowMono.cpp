#include "game/story/guide/HighLightShowMono.h"

#include "game/config/TextList.h"
#include "game/config/rows/StoryRows.h"
#include "game/facade/NotifyConst.h"
#include "game/story/guide/GuideCheck.h"
#include "game/ui/kit/GUIScreenBaseMono.h"

CLASS(HighLightShowMono, Base<BaseMono>, KEEPS(HighLightShowMono, m_eff, m_click),
      Member<&HighLightShowMono::m_currentGuideId>, Call<&HighLightShowMono::GuideClick>);

void HighLightShowMono::Start() {
    HOOK(this);
    auto& step = Tol::inst().GetExcelData<GuidenoviceData>(m_currentGuideId);
    if (!step || step->scale <= 0 || step->bootType != GuideCheck::ScreenStep) return;
    m_eff = AddChildSync(Ring, &Owner());
    if (!m_eff) return;
    m_eff->GetTransform().SetLocalScale({step->scale, step->scale, 1});
    if (!step->aperture.empty()) m_eff->GetTransform().SetLocalPosition(Lenient::Point(step->aperture));
    PlayUISkeletonAni(m_eff.get(), 0, "loop", true);
}

void HighLightShowMono::GuideClick() {
    HOOK(this);
    if (std::exchange(m_click, true)) return;
    engine::Destroy(this);
    Notify(NotifyConst::UIGUIDE_NEXT, {m_currentGuideId});
}

void HighLightShowMono::OnDestroy() {
    HOOK(this);
    BaseMono::OnDestroy();
    engine::Destroy(m_eff.get());
    if (!m_click && !GUIScreenBaseMono::isQuiting()) Notify(NotifyConst::UIGUIDE_SKIP, {m_currentGuideId});
}
