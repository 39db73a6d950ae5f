#include "engine/cutscene/Motion.h"

#include "engine/cutscene/MotionPlayer.h"
#include "engine/cutscene/MotionStates.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Time.h"
#include "engine/object/Transform.h"
#include "engine/picture/SpriteRenderer.h"
#include "engine/skeleton/Figure.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Group.h"

#include <algorithm>

namespace engine {

struct MotionState::Members : MEMBERS(MotionState, name, lines, length, loop, next, trigger) {};

// ---- one property
namespace {
float& PartOf(Color& color, MotionKind kind) {
    switch (kind) {
    case MotionKind::Alpha: return color.a;
    case MotionKind::Red: return color.r;
    case MotionKind::Green: return color.g;
    default: return color.b;
    }
}

void Paint(SceneObject& object, MotionKind kind, float value) {
    auto changed = [=](Color color) {
        PartOf(color, kind) = value;
        return color;
    };
    if (auto* group = kind == MotionKind::Alpha ? object.Get<Group>() : nullptr) return group->SetAlpha(value);
    if (auto* graphic = object.Get<Graphic>()) return graphic->SetColor(changed(graphic->color));
    if (auto* sprite = object.Get<SpriteRenderer>()) {
        sprite->color = changed(sprite->color);
        return;
    }
    if (auto* figure = object.Get<Figure>()) figure->GetPose().SetColor(changed(figure->GetPose().GetColor()));
}
} // namespace

void MotionLine::Apply(SceneObject& carrier, float time) const {
    if (object.WasSet() && !object) return; // gone
    SceneObject& to = object ? *object : carrier;
    Transform& place = to.GetTransform();
    const float value = curve.At(time);
    Vector3 scale = place.LocalScale();
    switch (kind) {
    case MotionKind::X:
    case MotionKind::Y:
    case MotionKind::Z: {
        UIRect* rect = kind == MotionKind::Z ? nullptr : to.Rect();
        Vector3 at = rect ? Vector3(rect->AnchoredPosition()) : place.LocalPosition();
        (kind == MotionKind::X ? at.x : kind == MotionKind::Y ? at.y : at.z) = value;
        if (rect) return rect->SetAnchoredPosition(at.XY());
        return place.SetLocalPosition(at);
    }
    case MotionKind::Scale: return place.SetLocalScale({value, value, scale.z});
    case MotionKind::ScaleX: return place.SetLocalScale({value, scale.y, scale.z});
    case MotionKind::ScaleY: return place.SetLocalScale({scale.x, value, scale.z});
    case MotionKind::Turn: return place.SetLocalEuler({0, 0, value});
    case MotionKind::Active: return to.SetActive(value > 0);
    default: Paint(to, kind, value);
    }
}

void ApplyMotion(const std::vector<MotionLine>& lines, SceneObject& carrier, float time) {
    for (size_t i = 0; i < lines.size(); ++i) lines[i].Apply(carrier, time);
}
float LengthOf(const std::vector<MotionLine>& lines) {
    float length = 0;
    for (auto& line : lines)
        if (!line.curve.keys.empty()) length = std::max(length, line.curve.keys.back().time);
    return length;
}

// ---- the player
CLASS(MotionPlayer, Base<Component>, Member<&MotionPlayer::lines>, Member<&MotionPlayer::loop>,
      Member<&MotionPlayer::speed>, Call<&MotionPlayer::Restart>);

void MotionPlayer::Restart() {
    time_ = 0;
    playing_ = true;
    ApplyMotion(lines, Owner(), 0);
}
void MotionPlayer::Update() {
    if (!playing_) return;
    const float length = LengthOf(lines);
    time_ += Time::Delta() * speed;
    if (time_ >= length) {
        playing_ = loop && length > 0;
        time_ = playing_ ? std::fmod(time_, length) : length;
    }
    ApplyMotion(lines, Owner(), time_);
}

// ---- the states
CLASS(MotionStates, Base<Component>, Member<&MotionStates::states>, Member<&MotionStates::speed>,
      Call<&MotionStates::SetTrigger>, Call<&MotionStates::ResetTrigger>, Call<&MotionStates::Present>);

void MotionStates::OnEnable() {
    triggers_.clear();
    present_ = -1;
    if (!states.empty()) Enter(0);
}
void MotionStates::SetTrigger(const std::string& trigger) {
    if (std::ranges::find(triggers_, trigger) == triggers_.end()) triggers_.push_back(trigger);
}
void MotionStates::ResetTrigger(const std::string& trigger) { std::erase(triggers_, trigger); }
std::string MotionStates::Present() const {
    return size_t(present_) < states.size() ? states[size_t(present_)].name : "";
}

void MotionStates::Enter(int state) {
    present_ = state;
    time_ = 0;
    ApplyMotion(states[size_t(state)].lines, Owner(), 0);
}
void MotionStates::Change(int to) {
    const std::string name = Present();
    Enter(to);
    left.Guarded("the end of a motion's state", name);
}

void MotionStates::Update() {
    if (size_t(present_) >= states.size()) return;
    for (size_t i = 0; i < states.size(); ++i)
        if (!states[i].trigger.empty() && std::erase(triggers_, states[i].trigger)) return Change(int(i));

    const MotionState& state = states[size_t(present_)];
    const float length = state.length > 0 ? state.length : LengthOf(state.lines);
    time_ += Time::Delta() * speed;
    if (state.loop && length > 0) time_ = std::fmod(time_, length);
    ApplyMotion(state.lines, Owner(), std::min(time_, length));
    if (state.loop || time_ < length || state.next.empty()) return;
    auto next = std::ranges::find(states, state.next, &MotionState::name);
    if (next != states.end()) Change(int(next - states.begin()));
}

} // namespace engine
