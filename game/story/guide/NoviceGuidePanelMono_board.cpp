// A step on the board: a hand that taps a cell, or shows a drag again and again.
#include "game/story/guide/NoviceGuidePanelMono.h"

#include "game/battle/director/BattleCache.h"
#include "game/battle/view/BattleCenter.h"
#include "game/config/TextList.h"
#include "game/config/rows/StoryRows.h"
#include "game/story/guide/GuideMask.h"

#include <cmath>
#include <numbers>

using engine::Ease;
using engine::Tween;

static constexpr engine::Color Seen{1, 1, 1, 1}, Unseen{1, 1, 1, 0};

static Tween Fade(const UINode& image, engine::Color to, float seconds) {
    return Tween::Color(*image.SceneObject(), to, seconds);
}

// Shows the widget over a cell of the board, and returns its local position there.
static Vector3 ShowOver(const UINode& widget, Vector2 cell) {
    Transform& place = *widget.show().Transform();
    const SceneObject& ground = *engine::Checked(BattleCache::Inst().GetTerrain(cell));
    place.SetPosition(Tol::inst().battleCenter->WorldToUIPosition(ground.GetTransform().Position()));
    place.SetLocalPosition(Vector3(place.LocalPosition().XY()));
    return place.LocalPosition();
}

Vector2 NoviceGuidePanelMono::StrToVector2(const std::string& text) const {
    HOOK_RETURN(this, text);
    return Lenient::Point(text).XY();
}

void NoviceGuidePanelMono::ShowBattleGuide() {
    HOOK(this);
    m_currentUI = nullptr;
    HideBoardSigns();
    const auto cells = engine::Split(m_guide()->clickName, "|");
    const Vector2 first = StrToVector2(cells.at(0)), last = StrToVector2(cells.at(1));
    const Vector3 start = ShowOver(n.terrainActionTip, first);

    if (first == last) {
        n.spr_hand.color(Seen);
        n.terrainActionTip.Transform()->SetLocalPosition(start + Vector3(20, -20, 0));
        Tween::LocalPosition(*n.terrainActionTip.Transform(), start, 0.5f).Ease(Ease::Linear).BackAndForth();
    } else {
        for (auto* sign : {&n.spr_end, &n.spr_hand, &n.spr_guide_arrow}) sign->color(Unseen);
        const Vector3 end = ShowOver(n.endPoint, last), way = end - start;
        UIRect& arrow = *n.spr_guide_arrow.show().UIRect();
        arrow.SetSize({std::hypot(way.x, way.y), 100});
        arrow.SetLocalPosition(start);
        arrow.SetLocalEuler({0, 0, std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>});
        auto showTheWay = [this, start, end] { PlayBattleGuideAni(start, end, 0.1f); };
        Fade(n.spr_end, Seen, 0.1f).Ease(Ease::Linear).BackAndForth(6).OnComplete({this, showTheWay});
    }
    n.click.hide();
    showing_.Stop();
    showing_ = StartRoutineSafeExt(ShowControl());
}

void NoviceGuidePanelMono::PlayBattleGuideAni(Vector3 start, Vector3 end, float delay) {
    HOOK(this, start, end, delay);
    const Action<> vanish(this, [this, start, end] {
        Fade(n.spr_end, Unseen, 0.5f).Delay(0.5f);
        Fade(n.spr_guide_arrow, Unseen, 0.5f).Delay(0.5f);
        auto again = [this, start, end] { PlayBattleGuideAni(start, end, 0.5f); };
        Fade(n.spr_hand, Unseen, 0.5f).Delay(0.5f).OnComplete({this, again});
    });
    const Action<> drag(this, [this, end, vanish] {
        Tween::LocalPosition(*n.terrainActionTip.Transform(), end, 1).OnComplete(vanish);
    });
    const Action<> press(this, [this, start, drag] {
        n.terrainActionTip.Transform()->SetLocalPosition(start);
        Fade(n.spr_hand, Seen, 0.3f).OnComplete(drag);
    });
    Fade(n.spr_end, Seen, 0.5f).Delay(delay);
    Fade(n.spr_guide_arrow, Seen, 0.5f).Delay(delay).OnComplete(press);
}

void NoviceGuidePanelMono::HideBoardSigns() {
    for (auto* sign : {&n.terrainActionTip, &n.spr_end, &n.spr_guide_arrow, &n.spr_hand})
        Tween::Kill(*sign->SceneObject());
    for (auto* sign : {&n.terrainActionTip, &n.spr_guide_arrow, &n.endPoint}) sign->hide();
    n.obj_back_ray.SceneObject()->GetOrAdd<GuideMask>();
}
