#include "game/screens/rewards/Reveal.h"

#include "engine/base/Curve.h"
#include "engine/object/PerGame.h"
#include "engine/object/Time.h"
#include "engine/skeleton/FigureGraphic.h"
#include "engine/skeleton/FigureRenderer.h"
#include "engine/tween/Tween.h"
#include "engine/ui/LayoutGroup.h"
#include "game/screens/items/EquipItemMono.h"
#include "game/ui/kit/UIEventListener.h"

using engine::Tween;

namespace {
enum { ForgeSound = 86001029 };
enum { GoodSound = 86001031, RareSound = 86001032, RarestSound = 86001033, PlainSound = 86001035 };
} // namespace

float reveal::Play(SceneObject* object, const std::string& first, const std::string& loop) {
    if (!object) return 0;
    object->SetActive(true);
    engine::Figure* figure = object->Get<engine::FigureGraphic>();
    if (!figure) figure = object->Get<engine::FigureRenderer>();
    auto has = [&](const std::string& name) {
        if (name.empty()) return false;
        if (figure && figure->Ready() && figure->skeleton->FindAnimation(name)) return true;
        engine::LogError("{0} has no animation \"{1}\"", object->Name(), name);
        return false;
    };
    const bool once = has(first), repeats = has(loop);
    if (!once && !repeats) return 0;
    const std::string now = once ? first : loop, next = repeats ? loop : "";
    if (dynamic_cast<engine::FigureGraphic*>(figure))
        BaseMono::PlayUISkeletonAni(object, 0, now, !once, next);
    else
        BaseMono::PlaySkeletonAni(object, 0, now, !once, next);
    return once ? figure->skeleton->FindAnimation(first)->duration : 0;
}

float reveal::Play(const UINode& figure, const std::string& first, const std::string& loop) {
    return Play(figure.show().SceneObject().get(), first, loop);
}

void reveal::FadeIn(const UINode& widget, float seconds) {
    if (auto* graphic = widget ? widget.SceneObject()->Get<engine::Graphic>() : nullptr) {
        Tween::Complete(*graphic); // else an earlier fade's colour would count as its own
        Tween::Color(*graphic, {1, 1, 1, 0}, seconds).From();
    }
}

bool reveal::MayFlash() {
    static engine::PerGame<double> last;
    const double now = engine::Time::RealNow();
    return now - std::exchange(*last, now) >= 0.85;
}

void reveal::Tap(const UINode& widget, Action<> action) {
    if (widget) UIEventListener::Get(*widget.SceneObject(), false).onClick = [action](SceneObject&) { action(); };
}

void reveal::Wipe::Reset() const {
    for (auto* mask : {&outlineMask, &finishedMask})
        if (*mask) Tween::Kill(*mask->SceneObject());
    outlineMask.fill(1);
    finishedMask.fill(0);
}

Tween reveal::Wipe::Run(float seconds, const engine::Curve* curve) const {
    auto fill = [&](const UINode& mask, float to) {
        if (!mask) return Tween();
        const Tween tween = Tween::Fill(*mask.SceneObject(), to, seconds);
        return curve ? tween.Ease(*curve) : tween.Ease(engine::Ease::Linear);
    };
    fill(outlineMask, 0);
    return fill(finishedMask, 1);
}

Routine reveal::ForgeWeapon(Forge stage, std::string lineAnimation, int quality) {
    Play(stage.fire, "in1", "loop2");
    Play(stage.line, lineAnimation);
    Play(stage.glow, Format("quality_{0}", quality));
    stage.wipe.Reset();
    co_await Seconds(0.5f);
    BaseMono::SoundPlay(ForgeSound);
    co_await Seconds(0.2f);
    stage.wipe.Run(3.53f);
    co_await Seconds(4.23f);
}

int reveal::QualitySound(int quality) {
    switch (quality) {
    case 2: return GoodSound;
    case 3:
    case 4: return RareSound;
    case 5: return RarestSound;
    default: return PlainSound;
    }
}

void reveal::PlayGrade(const UINode& burst, const UINode& light, int grade, bool flashes) {
    if (flashes) Play(burst, Format("quality_{0}_0", grade));
    Play(light, flashes ? Format("quality_{0}_1", grade) : "", Format("loop{0}", grade));
}

Routine reveal::ShowName(UINode plate, UINode name, int star) {
    Play(plate, Format("in{0}", star), Format("loop{0}", star));
    co_await Seconds(0.8f);
    if (name.show()) Tween::Color(*name.SceneObject(), {1, 1, 1, 1}, 0.5f);
}

void reveal::SlideIn(SceneObject& grid, Action<> landed) {
    constexpr float way = 1400, seconds = 0.2f;
    if (auto* layout = grid.Get<engine::GridLayout>()) layout->SetEnabled(false);
    for (int i = 0; i < grid.ChildCount(); ++i) {
        Transform& icon = grid.Child(i).GetTransform();
        Tween::LocalX(icon, icon.LocalPosition().x + way, seconds)
            .From()
            .Ease(engine::Ease::Linear)
            .Delay(float(i) * seconds)
            .OnComplete(landed);
    }
}

void reveal::ShowIcon(const UINode& grid, int place, int id, int count) {
    auto icon = BaseMono::EquipItemShow(grid.SceneObject().get(), id, count, true, false, {}, false, place);
    if (auto row = icon && id > 0 ? Tol::inst().GetBaseData(id) : nullptr; row && row->iconshow == 1)
        icon->ShowCallEff();
}
