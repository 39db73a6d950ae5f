// What tweens can animate, and where to find it on an object.
#include "engine/base/Log.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/picture/Camera.h"
#include "engine/picture/SpriteRenderer.h"
#include "engine/text/Text.h"
#include "engine/text/TextMesh.h"
#include "engine/tween/Tweens.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"

namespace engine {

namespace {

SceneObject* ObjectOf(Object& target) { // null for an asset
    auto* component = dynamic_cast<Component*>(&target);
    return component ? &component->Owner() : dynamic_cast<SceneObject*>(&target);
}
template <class T> T* Find(Object& target) {
    if (T* itself = dynamic_cast<T*>(&target)) return itself;
    if constexpr (std::derived_from<T, Component>)
        if (SceneObject* object = ObjectOf(target)) return object->Get<T>();
    return nullptr;
}

// ---- converting values to numbers and back
int Put(std::initializer_list<float> numbers, float* v) {
    std::ranges::copy(numbers, v);
    return int(numbers.size());
}
int Spread(float value, float* v) { return Put({value}, v); }
int Spread(Vector2 value, float* v) { return Put({value.x, value.y}, v); }
int Spread(Vector3 value, float* v) { return Put({value.x, value.y, value.z}, v); }
int Spread(Color value, float* v) { return Put({value.r, value.g, value.b, value.a}, v); }
int Spread(Quaternion value, float* v) { return Put({value.x, value.y, value.z, value.w}, v); }
template <class V> V Gathered(const float* v) {
    if constexpr (std::is_same_v<V, float>)
        return v[0];
    else if constexpr (std::is_same_v<V, Vector2>)
        return {v[0], v[1]};
    else if constexpr (std::is_same_v<V, Vector3>)
        return {v[0], v[1], v[2]};
    else
        return {v[0], v[1], v[2], v[3]};
}

// A property of T, given its getter and setter.
template <class T, auto Get, auto Set>
constexpr TweenProperty propertyOf = [] {
    using V = std::remove_cvref_t<decltype(Get(std::declval<T&>()))>;
    return TweenProperty{int(sizeof(V) / sizeof(float)),
                         [](Object& o, float* v) { Spread(Get(static_cast<T&>(o)), v); },
                         [](Object& o, const float* v) { Set(static_cast<T&>(o), Gathered<V>(v)); },
                         std::is_same_v<V, Quaternion> ? TweenProperty::Turn : TweenProperty::Plain};
}();
constexpr TweenProperty nothing{1, nullptr, [](Object&, const float*) {}};

Tween Start(Object& target, const TweenProperty& property, std::initializer_list<float> to, float seconds) {
    return Tweens::Inst().Add(target, property, to, seconds);
}

// If the target lacks the property, the tween changes nothing but still completes, so that nothing waits for ever.
Tween MoveNothing(Object& target, std::string_view what, float seconds) {
    const SceneObject* object = ObjectOf(target);
    LogError("A tween finds no {0} on \"{1}\"", what, object ? object->Name() : "an asset");
    return Start(target, nothing, {}, seconds);
}

template <class T, auto Get, auto Set> Tween Move(Object& target, std::initializer_list<float> to, float seconds) {
    if (T* found = Find<T>(target)) return Start(*found, propertyOf<T, Get, Set>, to, seconds);
    return MoveNothing(target, ClassOf<T>().name, seconds);
}
template <auto Get, auto Set> Tween Place(Object& target, std::initializer_list<float> to, float seconds) {
    return Move<Transform, Get, Set>(target, to, seconds);
}

constexpr auto localPosition = [](Transform& t) { return t.LocalPosition(); };
constexpr auto setLocalPosition = [](Transform& t, Vector3 v) { t.SetLocalPosition(v); };
constexpr auto position = [](Transform& t) { return t.Position(); };
constexpr auto setPosition = [](Transform& t, Vector3 v) { t.SetPosition(v); };
constexpr auto scale = [](Transform& t) { return t.LocalScale(); };
constexpr auto setScale = [](Transform& t, Vector3 v) { t.SetLocalScale(v); };

template <auto Get, auto Set, float Vector3::* Axis> Tween OneAxis(Object& target, float to, float seconds) {
    return Place<[](Transform& t) { return Get(t).*Axis; },
                 [](Transform& t, float v) {
                     Vector3 now = Get(t);
                     now.*Axis = v;
                     Set(t, now);
                 }>(target, {to}, seconds);
}

} // namespace

// ---- places
Tween Tween::Position(Object& target, Vector3 to, float seconds) {
    return Place<position, setPosition>(target, {to.x, to.y, to.z}, seconds);
}
Tween Tween::Height(Object& target, float y, float seconds) {
    return OneAxis<position, setPosition, &Vector3::y>(target, y, seconds);
}
Tween Tween::LocalPosition(Object& target, Vector3 to, float seconds) {
    return Place<localPosition, setLocalPosition>(target, {to.x, to.y, to.z}, seconds);
}
Tween Tween::LocalX(Object& target, float to, float seconds) {
    return OneAxis<localPosition, setLocalPosition, &Vector3::x>(target, to, seconds);
}
Tween Tween::LocalY(Object& target, float to, float seconds) {
    return OneAxis<localPosition, setLocalPosition, &Vector3::y>(target, to, seconds);
}

Tween Tween::LocalRotation(Object& target, Vector3 degrees, float seconds) {
    const Quaternion to = Quaternion::Euler(degrees);
    return Place<[](Transform& t) { return t.LocalRotation(); },
                 [](Transform& t, Quaternion q) { t.SetLocalRotation(q); }>(target, {to.x, to.y, to.z, to.w}, seconds);
}

Tween Tween::Scale(Object& target, Vector3 to, float seconds) {
    return Place<scale, setScale>(target, {to.x, to.y, to.z}, seconds);
}
Tween Tween::ScaleX(Object& target, float to, float seconds) {
    return OneAxis<scale, setScale, &Vector3::x>(target, to, seconds);
}
Tween Tween::ScaleY(Object& target, float to, float seconds) {
    return OneAxis<scale, setScale, &Vector3::y>(target, to, seconds);
}

Tween Tween::AnchoredX(Object& target, float to, float seconds) {
    return Move<UIRect, [](UIRect& r) { return r.AnchoredPosition().x; },
                [](UIRect& r, float x) { r.SetAnchoredPosition({x, r.AnchoredPosition().y}); }>(target, {to}, seconds);
}
Tween Tween::Size(Object& target, Vector2 to, float seconds) {
    return Move<UIRect, [](UIRect& r) { return r.Size(); }, [](UIRect& r, Vector2 v) { r.SetSize(v); }>(
        target, {to.x, to.y}, seconds);
}
Tween Tween::Shake(Object& target, Vector2 strength, float seconds, float swings, float spread) {
    static constexpr TweenProperty shaken = [] {
        TweenProperty property = propertyOf<Transform, localPosition, setLocalPosition>;
        property.kind = TweenProperty::Swing;
        return property;
    }();
    auto* place = Find<Transform>(target);
    if (!place) return MoveNothing(target, "place", seconds);
    return Start(*place, shaken, {strength.x, strength.y, swings, spread}, seconds).Ease(engine::Ease::Linear);
}

// ---- looks
Tween Tween::Color(Object& target, engine::Color to, float seconds) {
    const std::initializer_list<float> v = {to.r, to.g, to.b, to.a};
    if (Find<Material>(target))
        return Move<Material, [](Material& m) { return m.GetColor("_Color"); },
                    [](Material& m, engine::Color c) { m.SetColor("_Color", c); }>(target, v, seconds);
    if (Find<SpriteRenderer>(target))
        return Move<SpriteRenderer, [](SpriteRenderer& r) { return r.color; },
                    [](SpriteRenderer& r, engine::Color c) { r.color = c; }>(target, v, seconds);
    return Move<Graphic, [](Graphic& g) { return g.color; }, [](Graphic& g, engine::Color c) { g.SetColor(c); }>(
        target, v, seconds);
}
Tween Tween::Alpha(Object& target, float to, float seconds) {
    if (Find<Material>(target))
        return Move<Material, [](Material& m) { return m.GetColor("_Color").a; },
                    [](Material& m, float a) { m.SetColor("_Color", m.GetColor("_Color").WithAlpha(a)); }>(target, {to},
                                                                                                           seconds);
    if (Find<Group>(target) && !dynamic_cast<Graphic*>(&target))
        return Move<Group, [](Group& g) { return g.alpha; }, [](Group& g, float a) { g.SetAlpha(a); }>(target, {to},
                                                                                                       seconds);
    if (Find<SpriteRenderer>(target))
        return Move<SpriteRenderer, [](SpriteRenderer& r) { return r.color.a; },
                    [](SpriteRenderer& r, float a) { r.color.a = a; }>(target, {to}, seconds);
    return Move<Graphic, [](Graphic& g) { return g.color.a; },
                [](Graphic& g, float a) { g.SetColor(g.color.WithAlpha(a)); }>(target, {to}, seconds);
}
Tween Tween::Fill(Object& target, float to, float seconds) {
    return Move<Image, [](Image& i) { return i.fill; }, [](Image& i, float v) { i.SetFill(v); }>(target, {to}, seconds);
}
Tween Tween::CameraSize(Object& target, float to, float seconds) {
    return Move<Camera, [](Camera& c) { return c.size; }, [](Camera& c, float v) { c.size = v; }>(target, {to},
                                                                                                  seconds);
}

// ---- texts and numbers
Tween Tween::Typewriter(Object& target, std::string text, float seconds) {
    static constexpr TweenProperty typed{
        1, nullptr, [](Object& o, const float* v) { static_cast<TextGraphic&>(o).SetVisible(int(*v)); },
        TweenProperty::Typing};
    auto* graphic = Find<TextGraphic>(target);
    if (!graphic) return MoveNothing(target, "text", seconds);
    graphic->SetText(std::move(text));
    graphic->SetVisible(0);
    float units = 0;
    for (auto& one :
         RichText::Read(graphic->text, graphic->size, graphic->rich, dynamic_cast<Text*>(graphic)).characters)
        units += one.code > 0xffff ? 2 : 1;
    return Start(*graphic, typed, {units}, seconds).Ease(engine::Ease::Linear);
}
Tween Tween::Number(Object& owner, float from, float to, float seconds, Action<float> step) {
    const Tween tween = Start(owner, nothing, {to}, seconds);
    auto& state = *Tweens::Inst().Find(tween);
    state.from[0] = from;
    state.MakeCalls().number = std::move(step);
    return tween;
}
Tween Tween::Count(Object& owner, int from, int to, float seconds, Action<int> step) {
    const Tween tween = Start(owner, nothing, {}, seconds);
    auto& calls = Tweens::Inst().Find(tween)->MakeCalls();
    calls.first = from;
    calls.last = to;
    calls.count = std::move(step);
    return tween;
}

} // namespace engine
