#include "game/ui/kit/LevelUpPopup.h"

#include "engine/tween/Tween.h"
#include "game/framework/base/BaseMono.h"
#include "game/framework/base/Constants.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/ui/kit/UINode.h"

using engine::Tween;

void LevelUpPopup::LoadEffect(BaseMono& popup, const std::string& name, const UINode& parent,
                              Ref<SceneObject>& effect) {
    auto arrived = [&effect](Ref<SceneObject> loaded, const Value::List&) {
        effect = loaded;
        TolvanExtensions::SetChildLayer(*loaded, LayerConst::UI);
        loaded->SetActive(false);
    };
    BaseMono::AddChild(name, parent.SceneObject().get(), {&popup, arrived});
}

void LevelUpPopup::SlideValuesIn(BaseMono& popup, const UINode& values, const Ref<SceneObject>& effect) {
    auto shine = [&effect] { BaseMono::PlayUISkeletonAni(effect.get(), 0, "in", false); };
    Tween::LocalX(*values.show().Transform(), SlideWay, SlideSeconds).From().OnComplete({&popup, shine});
}

void LevelUpPopup::StampTip(BaseMono& popup, const UINode& line, const Ref<SceneObject>& effect) {
    constexpr float delay = 0.8f, seconds = 0.2f;
    auto appear = [&line, &effect] {
        line.show();
        BaseMono::PlayUISkeletonAni(effect.get(), 0, "in", false);
    };
    Tween::Scale(*line.Transform(), {2, 2, 0}, seconds)
        .From()
        .Ease(engine::Ease::Linear)
        .Delay(delay)
        .OnStart({&popup, appear});
}
