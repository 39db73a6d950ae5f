#include "game/battle/hud/BossLabelMono.h"

#include "engine/text/TextMesh.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "game/framework/base/TolvanExtensions.h"

CLASS(BossLabelMono, Base<BaseMono>, KEEPS(BossLabelMono, spr_skbg, lbl_sklab), Call<&BossLabelMono::InitAndPlay>);

void BossLabelMono::InitAndPlay(const std::string& skillname) {
    HOOK(this, skillname);
    spr_skbg = GetSelfChildComponent<engine::Image>("spr_skbg");
    lbl_sklab = GetSelfChildComponent<engine::TextMesh>("lbl_sklab");
    TolvanExtensions::SetTextExt(*lbl_sklab, skillname);
    auto showName = [this] { lbl_sklab->Owner().SetActive(true); };
    engine::Tween::Size(spr_skbg->Rect(), {180, 44}, 0.5f).OnComplete({this, showName});
}
