#include "game/battle/view/PropPlayMono.h"

#include "engine/skeleton/FigureRenderer.h"
#include "game/battle/board/PropNews.h"
#include "game/framework/base/Constants.h"

CLASS(PropPlayMono, Base<BaseMono>, KEEPS(PropPlayMono, news), Call<&PropPlayMono::Ani_Use>,
      Call<&PropPlayMono::DestroyProp>);

void PropPlayMono::Ani_Use() {
    HOOK(this);
    auto* figure = Owner().Get<engine::FigureRenderer>();
    auto use = figure && figure->Ready() ? figure->GetTracks().Set(0, AniConst::PROPUSE, false) : nullptr;
    if (!use) return DestroyProp();
    StartRoutineSafeExt(WaitUseEnd(use->duration));
}

Routine PropPlayMono::WaitUseEnd(float duration) {
    HOOK_ROUTINE(this, duration);
    co_await Seconds(duration);
    DestroyProp();
}

void PropPlayMono::DestroyProp() {
    HOOK(this);
    if (news) news->m_propPlayMono = nullptr;
    DestroyEnhance(&Owner());
}
